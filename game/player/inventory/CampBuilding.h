#pragma once
#include "base/Object.h"

class BuildingsLoaderCSV;

/// A building of the lower camp that gives energy. The player lays out two camps and switches between them; one building
/// can stand in both.
class CampBuilding : public Object {
public:
    static constexpr int CAMP_STATE_1 = 1, CAMP_STATE_2 = 2;
    CampBuilding(BuildingsLoaderCSV* loader, int instanceId, int def_id);

    void addInstance(int campState, int lineNumber, int slot); // puts it there, or elsewhere
    void removeInstance(int campState);
    bool hasCampState(int states) const { return (_campState & states) == states; }
    int getCampState() const { return _campState; } // both: 3
    // the first; -1: not placed
    int getSlot(int campState) const { return _places[campState == CAMP_STATE_2].slot; }
    // the line's number, from 1
    int getLineId(int campState) const { return _places[campState == CAMP_STATE_2].line; }

    int instanceId, def_id;
    int columns = 0, rows = 0; // its size in slots
    int regen = 0, storage = 0; // what it adds to the energy
    int badge_mark = 0;

private:
    struct Place {
        int line = 0, slot = -1;
    };
    Place _places[2];
    int _campState = 0;
};
