#pragma once
#include <string>

/// The camp below the ground: its lines, what covers them, the labels below, and the prototype that puts all together.
/// That one is made here too, since it is mostly six times 24 equal slots.
struct LowerCamp {
    static void save(const std::string& assets);
    static std::string getSkins();
};
