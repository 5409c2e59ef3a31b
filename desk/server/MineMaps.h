#pragma once
#include "base/Dynamic.h"
#include "desk/server/TableRows.h"
#include <map>
#include <string>
#include <vector>

/// The mines of the desk's world. Each file of `desk/cdn/mines/` is a location that is drawn with letters; what its
/// lines mean is told in the README beside them. This makes the game's floor plans and its tables of locations.
class MineMaps {
public:
    MineMaps(const std::string& folder, TableRows& rows); // throws with file and line where one is broken
    /// Writes one file for each location: its floors, each with "start", what the server knows of it at first.
    void writePlans(int onlyThis = 0) const;
    static Dynamic readPlan(int mineId); // null: there is no such mine
    static inline std::string folder; // of the plans

private:
    static std::string getFile(int mineId);
    void read(int id, const std::string& text);

    TableRows& _rows;
    std::map<int, Dynamic> _plans; // by location
};
