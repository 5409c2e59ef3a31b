#pragma once
#include <string>

/// The camp below the ground: its slots, what covers them, and the labels below.
struct LowerCamp {
    static void save(const std::string& assets);
    static std::string getSkins();
};
