#pragma once
#include "base/Object.h"
#include "game/world/mine/ISearchableFloor.h"
#include <map>

/// Finds the way to the nearest tile that is still to be dug, over stairs and teleports. Where floors are not known yet,
/// it leads to the stairs that go there.
class TileFinderController : public Object {
public:
    /// `floors` by the ids that stairs name.
    void init(int locationId, const std::map<int, ISearchableFloor*>& floors, int totalFloorsCount, bool walkableNpcs);
    /// The floor that he is on is looked at as it is now, and not as it was at `init`.
    PathArray find(int heroX, int heroY, ISearchableFloor* currentFloor);
    bool isInitialized() const { return _locationId != 0; }
    void clear();

private:
    enum Type { ENTRANCE, EXIT, TELEPORT };
    struct Door {
        int floor, x, y;
        Type type;
        int id, toFloor, toId; // where it leads: the floor's number, and the door there
        bool namesFloor;
        bool leadsTo(const Door& other) const;
    };
    struct Search;
    std::vector<Door> doorsOf(ISearchableFloor& floor) const;

    int _locationId = 0, _floorCount = 0;
    bool _walkableNpcs = false;
    std::map<int, ISearchableFloor*> _floors; // by their numbers
    std::map<int, int> _numbers; // of floors, by the ids that doors name
};
