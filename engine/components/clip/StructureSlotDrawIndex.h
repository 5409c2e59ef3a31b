#pragma once
#include <string>

/// Where a slot of the document stands in the drawing order, and the symbol that it draws.
struct StructureSlotDrawIndex {
    std::string name; // of the symbol
    int index = 0;
};
