/*
 * Finds the picture and the turn that fit a set of neighbour bits, by turning each listed mask
 * until it equals the set. No mask has a corner next to one of its sides, so such corners must be
 * removed with withoutHiddenCorners() before of() can find a match.
 */
#include "game/mine/ShadowType.h"
#include <numbers>
#include <utility>

static int quarterTurn(int neighbours) {
    constexpr std::pair<int, int> TURNS[] = {{ShadowType::N, ShadowType::E},   {ShadowType::E, ShadowType::S},   {ShadowType::S, ShadowType::W},   {ShadowType::W, ShadowType::N},
                                             {ShadowType::NE, ShadowType::SE}, {ShadowType::SE, ShadowType::SW}, {ShadowType::SW, ShadowType::NW}, {ShadowType::NW, ShadowType::NE}};
    // Collected apart from the input, so that a bit already moved isn't moved again.
    int turned = 0;
    for (auto [from, to] : TURNS)
        if (neighbours & from) turned |= to;
    return turned;
}

ShadowType ShadowType::of(int neighbours) {
    // "stena" are walls, "roh" corners, "kombo" both
    constexpr std::pair<const char*, int> PICTURES[] = {
        {"stena1", E}, {"stena2", E | S}, {"stena3", W | E}, {"stena4", W | E | S}, {"stena5", N | W | E | S},
        {"roh1", SW}, {"roh2", SW | SE}, {"roh3", NE | SW}, {"roh4", NE | SW | SE}, {"roh5", NW | NE | SW | SE},
        {"kombo0", NW | S}, {"kombo1", NE | S}, {"kombo2", NW | NE | S}, {"kombo3", NE | W | S},
    };
    // S | W is 72: "stena2" starts as E | S, 80, and becomes 72 after one turn, so the rotation is
    // a quarter. No neighbours, 0, match nothing and give an empty textureId.
    for (auto [name, mask] : PICTURES)
        for (int turns = 0; turns < 4; ++turns, mask = quarterTurn(mask))
            if (mask == neighbours) return {std::string("assets/shadows/shadows.png_") + name, turns * std::numbers::pi / 2};
    return {};
}

int ShadowType::withoutHiddenCorners(int neighbours) {
    // N | NE | SE, 134, becomes 130: NE lies beside N and goes, SE has neither E nor S and stays.
    for (auto [corner, sides] : {std::pair(NW, N | W), {NE, N | E}, {SW, W | S}, {SE, E | S}})
        if (neighbours & sides) neighbours &= ~corner;
    return neighbours;
}
