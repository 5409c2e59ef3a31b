#pragma once
#include "base/Dynamic.h"
#include <map>
#include <vector>

/// A way over a floor: x, y, x, y .. without its start; empty when there is none.
using PathArray = std::vector<int>;

/// A floor as the tile finder sees it.
class ISearchableFloor {
public:
    virtual ~ISearchableFloor() = default;
    virtual PathArray getPath(int sx, int sy, int xx, int yy) = 0;     // through what the hero could still open
    virtual int getOrderID() const = 0;                    // its number in the location
    virtual int getLocationID() const = 0;
    virtual const Dynamic& getMineJson() const = 0;        // with "entrances" and "exits"
    virtual const std::vector<int>& getEntrances() const = 0;  // that are there now
    virtual const std::vector<int>& getExits() const = 0;
    virtual std::vector<int> getUndugTiles() const = 0;    // x, y, x, y ..
    virtual std::vector<int> getTeleports() const = 0;     // id, target's id, x, y, ..
    virtual void updateTFPathfinding(bool walkableNpcs) = 0;
};

/// Searches the way to the nearest tile that is still to be dug, over all floors. The mine makes the registered class
/// "TileFinderController" when the player has the finder.
class ITileFinderController {
public:
    virtual ~ITileFinderController() = default;
    /// `floors` by the id that entrances and exits name.
    virtual void init(int locationId, const std::map<int, ISearchableFloor*>& floors, int totalFloorsCount,
                      bool walkableNpcs) = 0;
    virtual PathArray find(int heroX, int heroY, ISearchableFloor* currentFloor) = 0;
    virtual bool isInitialized() const = 0;
    virtual void clear() = 0;
    virtual int getLocationID() const = 0;
    virtual bool isFloorInitialized(int floorOrderId) const = 0;
    /// 1 an entrance, 2 an exit: it has gone.
    virtual void removeReferenceVertex(int floorOrderId, int vertexType, int x, int y) = 0;
};
