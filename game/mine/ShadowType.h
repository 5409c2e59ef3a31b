#pragma once
#include <string>

/// The pieces of shadow on a mine's floor. Fourteen pictures, turned by quarters, serve all neighbourhoods.
struct ShadowType {
    // Neighbours that cast a shadow on the cell
    static constexpr int NW = 1, N = 2, NE = 4, W = 8, E = 16, SW = 32, S = 64, SE = 128;

    std::string textureId;
    double rotation = 0;                                   // radians

    static ShadowType of(int neighbours);
    static int withoutHiddenCorners(int neighbours);       // a side's shadow covers those of its corners
};
