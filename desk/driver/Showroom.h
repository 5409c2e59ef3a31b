#pragma once
#include <string>

/// Shows one prototype of the game's screens by itself, with the shipped art: how a new one is looked at.
class Showroom {
public:
    /// `path` as among the shipped files. Throws what is wrong with it. Of a figure (its .json) all movements are shown,
    /// or the one that `state` names from start to end.
    static void show(const std::string& path, const std::string& state = "");
    static void close();
    static void loadArt(); // once; what the game has loaded already stays
};
