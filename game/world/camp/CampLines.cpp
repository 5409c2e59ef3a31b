/*
 * Answers where buildings may stand on the lower camp's lines. Nothing is stored here: each answer
 * comes from the inventory's buildings and rubble as they are now, and for buildings only those of
 * the shown camp count. A building takes the slots from its own up to its columns, and has to end
 * before the first covered one.
 */
#include "game/world/camp/CampLines.h"
#include "base/Lists.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/player/inventory/CampRope.h"
#include "game/player/inventory/InventoryManager.h"
#include <algorithm>

int CampLines::getSize(int line) {
    static constexpr int SIZES[BUILDLINES] = {2, 2, 3, 3, 4, 4};
    return SIZES[line - 1];
}

bool CampLines::checkRopeReq(int line) const { return CampRope::reaches(*_core, line); }

int CampLines::getFirstDebris(int line) const {
    return _core->getInventoryManager()->getDebrisInstance()[size_t(line - 1)];
}

// Ranges that only touch don't intersect: 3 columns at slot 4 end with slot 6, so a neighbour at 7
// is free to stand and one at 6 is not.
bool CampLines::isIntersect(int slot1, int columns1, int slot2, int columns2) {
    return (slot1 >= slot2 && slot1 < slot2 + columns2) || (slot2 >= slot1 && slot2 < slot1 + columns1);
}

int CampLines::findRoom(int line, int columns, int instance) const {
    int camp = _core->getDataManager()->getCampState();
    std::vector<bool> taken(SLOTS);
    for (const Ref<CampBuilding>& building : _core->getInventoryManager()->getCampBuildings())
        if (building->hasCampState(camp) && building->getLineId(camp) == line && building->instanceId != instance)
            for (int i = 0; i < building->columns; ++i)
                if (int slot = building->getSlot(camp) + i; slot >= 0 && slot < SLOTS) taken[size_t(slot)] = true;
    // Counts free slots in a row and starts over at a taken one. For 3 columns with slot 2 taken,
    // the count reaches 3 at slot 5, which gives 3.
    for (int slot = 0, free = 0; slot < getFirstDebris(line); ++slot) {
        free = taken[size_t(slot)] ? 0 : free + 1;
        if (free == columns) return slot + 1 - columns;
    }
    return -1;
}

CampLines::Place CampLines::getBestPositionForBuilding(int rows, int columns) const {
    constexpr int NEW = -1;
    Place first{1, 0};
    // Runs from the bottom up, so the topmost line that qualifies is the one that stays, as the
    // fallback and as the start of the search.
    for (int line = BUILDLINES; line >= 1; --line)
        if (getSize(line) >= rows && checkRopeReq(line)) first.line = line;
    for (int line = first.line; line <= BUILDLINES; ++line)
        if (int slot = checkRopeReq(line) && getSize(line) >= rows ? findRoom(line, columns, NEW) : -1; slot >= 0)
            return {line, slot};
    return first;
}

int CampLines::getBestSlot(int line, const CampBuilding& building) const {
    return std::max(0, findRoom(line, building.columns, building.instanceId));
}

int CampLines::stopAtDebris(int line, int slot, int columns) const {
    // With rubble from slot 20, a building of 3 columns wanted at 19 gets 17; with rubble from
    // slot 2 it gets -1.
    return std::min(slot, getFirstDebris(line) - columns);
}

std::vector<Ref<CampBuilding>> CampLines::getDisplaced(int line, int slot, const CampBuilding& building) const {
    int camp = _core->getDataManager()->getCampState();
    std::vector<Ref<CampBuilding>> displaced;
    for (const Ref<CampBuilding>& other : _core->getInventoryManager()->getCampBuildings())
        if (other != &building && other->hasCampState(camp) && other->getLineId(camp) == line &&
            isIntersect(other->getSlot(camp), other->columns, slot, building.columns))
            displaced.push_back(other);
    return displaced;
}

std::vector<Ref<CampBuilding>> CampLines::getCrowdedOut() const {
    int camp = _core->getDataManager()->getCampState();
    std::vector<Ref<CampBuilding>> out;
    for (const Ref<CampBuilding>& building : _core->getInventoryManager()->getCampBuildings()) {
        // One that is already out pushes nobody else out. So of two that overlap, the earlier in
        // the inventory stays, if it fits by itself.
        if (!building->hasCampState(camp) || contains(out, building)) continue;
        int line = building->getLineId(camp), slot = building->getSlot(camp);
        bool fits = line > 0 && slot >= 0 && building->rows <= getSize(line) &&
                    stopAtDebris(line, slot, building->columns) == slot;
        if (!fits) out.push_back(building);
        else
            for (const Ref<CampBuilding>& other : getDisplaced(line, slot, *building)) addUnique(out, other);
    }
    return out;
}
