#pragma once
#include "base/Dynamic.h"
#include <vector>

/// What a file says of one floor: how it looks, what its beacons do, where things are found. The server tells how the
/// player has left it. Records are those of the file; null: there is none.
class FloorPlan {
public:
    FloorPlan() = default;
    explicit FloorPlan(const Dynamic& json) : _json(json) {}
    bool exists() const { return _json.isObject(); }
    const Dynamic& getJson() const { return _json; }
    int getFloorId() const; // under which stairs name it

    Dynamic getBeacon(int id) const;
    Dynamic getBeaconPart(int id, int partId) const;
    Dynamic getTeleport(int id) const;
    Dynamic getEntrance(int id) const;
    Dynamic getExit(int id) const;
    Dynamic getHint(int id) const;

    /// The records of a group, as in `getList("addons", "addon")`.
    std::vector<Dynamic> getList(const char* group, const char* name) const { return getList(_json, group, name); }
    /// The steps of a beacon's script.
    static Dynamic getActions(const Dynamic& beacon);

private:
    static std::vector<Dynamic> getList(const Dynamic& owner, const char* group, const char* name);
    static Dynamic find(const std::vector<Dynamic>& records, const char* idKey, int id);
    Dynamic _json;
};
