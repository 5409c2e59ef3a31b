#pragma once
#include <string>

/// Bakes one font into a page of letters with its `.fnt` description: Latin, Greek and Cyrillic, white, so that the game
/// can tint them.
struct FontPage {
    static constexpr double SCALE_ONE = 54; // units high at scale 1: what the game's own scales count with
    static double scaleOf(double size) { return size / SCALE_ONE; }

    std::string file; // RobotoCondensed-Bold.ttf
    std::string edge; // colour of the outline; "" without
    double edgeWidth = 0; // in thousandths of the font's size
    double shadow = 0; // the same, downwards
    void save(const std::string& path) const; // PATH.png and PATH.fnt
};
