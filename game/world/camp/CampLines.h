#pragma once
#include "base/Object.h"
#include <vector>

class CampBuilding;
class Core;

/// The lower camp's lines, numbered from the top, and their slots, from the left: how high they are, which of them the
/// player's rope reaches, what rubble covers, and where a building fits.
class CampLines {
public:
    static constexpr int BUILDLINES = 6, SLOTS = 24;
    explicit CampLines(Core* core) : _core(core) {}

    static int getSize(int line); // its height in slots
    bool checkRopeReq(int line) const; // is the player's rope long enough?
    int getFirstDebris(int line) const; // its first covered slot; SLOTS: it is all clear
    bool isDebris(int line, int slot) const { return slot >= getFirstDebris(line); }
    /// Do two buildings want the same slot?
    static bool isIntersect(int slot1, int columns1, int slot2, int columns2);

    struct Place {
        int line, slot;
    };
    /// Where nothing stands yet, on any line that is high enough; else the first slot of one.
    Place getBestPositionForBuilding(int rows, int columns) const;
    int getBestSlot(int line, const CampBuilding& building) const; // on that line; 0: it is full
    int stopAtDebris(int line, int slot, int columns) const; // the slot that it gets instead; below 0: it has no room
    /// Those of the shown camp that would have to give way.
    std::vector<Ref<CampBuilding>> getDisplaced(int line, int slot, const CampBuilding& building) const;
    /// Those of the shown camp that have no room any more: the tables may have made buildings larger.
    std::vector<Ref<CampBuilding>> getCrowdedOut() const;

private:
    int findRoom(int line, int columns, int instance) const; // beside all but that one; -1: there is none
    WeakRef<Core> _core;
};
