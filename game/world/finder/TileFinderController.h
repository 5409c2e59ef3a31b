#pragma once
#include "base/Object.h"
#include "game/world/mine/ISearchableFloor.h"

/// Finds the way to the nearest tile that is still to be dug, over stairs and teleports. Where floors are not known yet,
/// it leads to the stairs that go there.
class TileFinderController : public Object, public ITileFinderController {
public:
    static constexpr int ENTRANCE = 1, EXIT = 2, TELEPORT = 3;

    void init(int locationId, const std::map<int, ISearchableFloor*>& floors, int totalFloorsCount,
              bool walkableNpcs) override;
    PathArray find(int heroX, int heroY, ISearchableFloor* currentFloor) override;
    bool isInitialized() const override { return _locationId != 0; }
    void clear() override;
    int getLocationID() const override { return _locationId; }
    bool isFloorInitialized(int floorOrderId) const override { return _floors.contains(floorOrderId); }
    void removeReferenceVertex(int floorOrderId, int vertexType, int x, int y) override;

private:
    struct Door {
        // the floor; 0: the next or the one before, or a teleport's target
        int floor, x, y, type, id, leadsTo;
    };
    std::vector<Door> doorsOf(ISearchableFloor& floor) const;
    int otherSide(const std::vector<Door>& doors, const Door& door) const; // -1: its floor isn't known
    int _locationId = 0, _floorCount = 0;
    std::map<int, ISearchableFloor*> _floors; // by their number
    std::map<int, std::vector<Door>> _doors;
};
