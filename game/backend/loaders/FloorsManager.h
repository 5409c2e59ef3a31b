#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include <map>

struct LoadError;
struct Resource;

/// The plans of all floors: how they look, what their beacons do, where things are found. One file a location.
class FloorsManager : public AbstractGameObject {
public:
    static std::string getFile(int mineId); // the plan of a location, on the delivery network
    /// False when the file is not on the device yet. `failed` gets a message for the log when it can't be had.
    bool loadFloor(int mineId, const Callback<>& callback, const Callback<const std::string&>& failed);
    Dynamic getFloor(int mineId, int floorId, bool logError = false) const; // null: none, which is logged

private:
    std::map<int, Dynamic> _floors;
};
