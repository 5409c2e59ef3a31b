/*
 * Chooses between leaving the camera alone, showing hero and target together, and looking at the
 * target alone, depending on the room that the screen has.
 */
#include "game/world/mine/Glance.h"
#include "game/world/hero/Character.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include <cmath>

void Glance::at(MineRenderer& renderer, int x, int y) {
    constexpr double SIDES = 1.5, BARS = 2, A_LOOK = 1; // tiles, and seconds
    if (!renderer.isFocusNeeded(x, y, SIDES, SIDES, BARS, BARS)) return;
    const Character& hero = *renderer.getCharacter();
    const MineLoader& floor = *renderer.getMineLoader();
    GPoint room = floor.getVisibleTiles();
    // With 10 tiles across, 10 - 3 leaves 7, so a target 6 columns away fits. A hero at column 4
    // and a target at 10 give a view centred on 7.
    if (std::abs(hero.mineX - x) < room.x - 2 * SIDES && std::abs(hero.mineY - y) < room.y - 2 * BARS)
        return renderer.focus((hero.mineX + x) / 2, (hero.mineY + y) / 2, {.force = true});
    MineTile* tile = floor.getTileAt(x, y);
    bool isWayOpen = tile && floor.findPath(hero.mineX, hero.mineY, *tile, true);
    renderer.focus(x, y,
                   {.force = true,
                    .returns = !isWayOpen,
                    .delay = A_LOOK,
                    .returnPosition = GPoint{double(hero.mineX), double(hero.mineY)}});
}
