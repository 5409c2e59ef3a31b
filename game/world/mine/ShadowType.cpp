/*
 * Finds the picture and the quarter turns that reproduce a mask of neighbours. of() compares whole
 * masks, so corners beside a set side have to be removed with withoutHiddenCorners() first; a mask
 * without a match gives an empty textureId.
 */
#include "game/world/mine/ShadowType.h"
#include <numbers>
#include <utility>

static int quarterTurn(int neighbours) {
    constexpr std::pair<int, int> TURNS[] = {{ShadowType::N, ShadowType::E},   {ShadowType::E, ShadowType::S},
                                             {ShadowType::S, ShadowType::W},   {ShadowType::W, ShadowType::N},
                                             {ShadowType::NE, ShadowType::SE}, {ShadowType::SE, ShadowType::SW},
                                             {ShadowType::SW, ShadowType::NW}, {ShadowType::NW, ShadowType::NE}};
    int turned = 0;
    for (auto [from, to] : TURNS)
        if (neighbours & from) turned |= to;
    return turned;
}

// W | S is 72: "stena2" starts as E | S, 80, and matches after one turn, giving pi / 2.
ShadowType ShadowType::of(int neighbours) {
    for (auto [name, mask] : PICTURES)
        for (int turns = 0; turns < 4; ++turns, mask = quarterTurn(mask))
            if (mask == neighbours)
                return {std::string("assets/shadows/shadows.png_") + name, turns * std::numbers::pi / 2};
    return {};
}

int ShadowType::withoutHiddenCorners(int neighbours) {
    // NW | N | SE becomes N | SE, since neither E nor S is set.
    for (auto [corner, sides] : {std::pair(NW, N | W), {NE, N | E}, {SW, W | S}, {SE, E | S}})
        if (neighbours & sides) neighbours &= ~corner;
    return neighbours;
}
