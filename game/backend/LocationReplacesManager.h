#pragma once
#include "base/Dynamic.h"
#include <map>

class LocationReplacesLoaderCSV;

/// Knows which mine is shown and entered in place of another.
class LocationReplacesManager : public Object {
public:
    /// `instancedLocations`: the player's records of locations.
    void init(LocationReplacesLoaderCSV* replacesLoader, const Dynamic& instancedLocations);
    int getReplaceID(int locationId) const;

private:
    std::map<int, int> _replaces;
};
