#pragma once
#include "base/Dynamic.h"
#include "game/world/mine/AStarLib.h"
#include <vector>

/// A floor as the tile finder sees it.
class ISearchableFloor {
public:
    virtual ~ISearchableFloor() = default;
    virtual PathArray getPath(int sx, int sy, int xx, int yy) = 0; // through what the hero could still open
    virtual int getOrderID() const = 0; // its number in the location
    virtual int getLocationID() const = 0;
    virtual const Dynamic& getMineJson() const = 0; // with "entrances" and "exits"
    virtual const std::vector<int>& getEntrances() const = 0; // that are there now
    virtual const std::vector<int>& getExits() const = 0;
    virtual std::vector<int> getUndugTiles() const = 0; // x, y, x, y ..
    virtual std::vector<int> getTeleports() const = 0; // id, target's id, x, y, ..
    virtual void updateTFPathfinding(bool walkableNpcs) = 0;
};
