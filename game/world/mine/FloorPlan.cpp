/*
 * Looks up records in a floor's JSON by group and id. Each getter unpacks the nested list with
 * getList and lets find search it from the start, so nothing is indexed or cached.
 */
#include "game/world/mine/FloorPlan.h"
#include "game/screens/utils/GameHelper.h"

// The owner may be the whole floor or a single record, which is how getBeaconPart reads the parts
// inside a beacon.
std::vector<Dynamic> FloorPlan::getList(const Dynamic& owner, const char* group, const char* name) {
    return GameHelper::getArrayFromJSON(owner[group][name]).items();
}

// If an id occurs twice, the first record wins; without a match the result is a null Dynamic.
Dynamic FloorPlan::find(const std::vector<Dynamic>& records, const char* idKey, int id) {
    for (const Dynamic& record : records)
        if (GameHelper::getIntFromJSON(record, idKey) == id) return record;
    return {};
}

int FloorPlan::getFloorId() const { return GameHelper::getIntFromJSON(_json, "floor_id"); }
Dynamic FloorPlan::getActions(const Dynamic& beacon) {
    return GameHelper::getArrayFromJSON(beacon["actions"]["action"]);
}

Dynamic FloorPlan::getBeacon(int id) const { return find(getList("beacons", "beacon"), "beacon_id", id); }
Dynamic FloorPlan::getBeaconPart(int id, int partId) const {
    return find(getList(getBeacon(id), "parts", "part"), "part_id", partId);
}
Dynamic FloorPlan::getTeleport(int id) const { return find(getList("teleports", "teleport"), "teleport_id", id); }
Dynamic FloorPlan::getEntrance(int id) const { return find(getList("entrances", "entrance"), "entrance_id", id); }
Dynamic FloorPlan::getExit(int id) const { return find(getList("exits", "exit"), "exit_id", id); }
Dynamic FloorPlan::getHint(int id) const { return find(getList("hints", "hint"), "hint_id", id); }
