#pragma once
#include <string>

/// The pieces of shadow on a mine's floor. Fourteen pictures, turned by quarters, serve all neighbourhoods.
struct ShadowType {
    // Neighbours that cast a shadow on the cell
    static constexpr int NW = 1, N = 2, NE = 4, W = 8, E = 16, SW = 32, S = 64, SE = 128;

    struct Picture {
        const char* name;
        int neighbours; // as it is drawn
    };
    static constexpr Picture PICTURES[] = {
        // "stena" are walls, "roh" corners, "kombo" both
        {"stena1", E},
        {"stena2", E | S},
        {"stena3", W | E},
        {"stena4", W | E | S},
        {"stena5", N | W | E | S},
        {"roh1", SW},
        {"roh2", SW | SE},
        {"roh3", NE | SW},
        {"roh4", NE | SW | SE},
        {"roh5", NW | NE | SW | SE},
        {"kombo0", NW | S},
        {"kombo1", NE | S},
        {"kombo2", NW | NE | S},
        {"kombo3", NE | W | S},
    };

    std::string textureId;
    double rotation = 0; // radians

    static ShadowType of(int neighbours);
    static int withoutHiddenCorners(int neighbours); // a side's shadow covers those of its corners
};
