#pragma once
#include "game/world/mine/ISearchableFloor.h"
#include <memory>

class AStarLib;
class MineLoader;

/// A mine's floor as the tile finder sees it: what the hero could still open counts as open.
class SearchableMine : public ISearchableFloor {
public:
    explicit SearchableMine(MineLoader& floor);
    ~SearchableMine() override;
    PathArray getPath(int sx, int sy, int xx, int yy) override;
    int getOrderID() const override;
    int getLocationID() const override;
    const Dynamic& getMineJson() const override;
    const std::vector<int>& getEntrances() const override;
    const std::vector<int>& getExits() const override;
    std::vector<int> getUndugTiles() const override;
    std::vector<int> getTeleports() const override;
    void updateTFPathfinding(bool walkableNpcs) override;

private:
    MineLoader& _floor;
    std::unique_ptr<AStarLib> _astar_tf;
};
