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
    /// What is meant for a mine holds for the one that stands in for it, too.
    bool isMeant(int meant, int entered) const { return entered == meant || entered == getReplaceID(meant); }

private:
    std::map<int, int> _replaces;
};
