#pragma once
#include "base/Dynamic.h"
#include <set>
#include <string>
#include <vector>

/// Switches of a floor that hang together: a lever with its gate, and all that light, crates and plates do to each other.
/// Who has begun to work one goes on with it as long as the map has the same; else it begins anew, as a whole.
struct FloorMachine {
    static std::vector<FloorMachine> findAll(const Dynamic& plan); // of a floor

    std::string sign; // what it is, in short; where its rooms lie and how large they are makes no difference
    std::set<int> switches; // their ids
    std::set<std::string> ground; // "row,column" of cells that it turns into something else
    bool hasThings = false; // that he moves
};
