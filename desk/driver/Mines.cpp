#include "desk/driver/Driver.h"
#include "desk/server/MineFloor.h"
#include "engine/Engine.h"
#include "game/Core.h"
#include "game/screens/ScreenManager.h"
#include "game/world/hero/Character.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"
#include "gui/cameras/IMurroCameraController.h"
#include <deque>
#include <map>
#include <stdexcept>

namespace {

int number(const Driver::Words& words, size_t index) {
    return index < words.size() ? std::atoi(words[index].c_str()) : 0;
}

MineScreen& mine() {
    ScreenManager* screens = Core::instance ? Core::instance->getScreenManager() : nullptr;
    MineScreen* screen = screens ? dynamic_cast<MineScreen*>(screens->getActiveScreenComponent()) : nullptr;
    if (!screen || !screen->getMineRenderer() || !screen->getMineRenderer()->isRendering())
        throw std::runtime_error("the player is in no mine");
    return *screen;
}

void waitWhile(Driver& driver, bool (*busy)(), double seconds) {
    for (int frame = 0; busy(); ++frame) {
        if (frame > seconds * 60) throw std::runtime_error("it took too long");
        driver.frame();
    }
}

void dig(Driver& driver, MineTile& tile) {
    MineRenderer& renderer = *mine().getMineRenderer();
    renderer.getCharacter()->go(&tile);
    renderer.onTileClicked.dispatch(&tile);
    driver.frame();
    waitWhile(
        driver, [] { return mine().getMineRenderer()->getCharacter()->isBusy(); }, 60);
}

/// Whatever he can get to, the nearest first.
void digAll(Driver& driver) {
    while (true) {
        const MineLoader& floor = *mine().getMineLoader();
        const Character& hero = *mine().getMineRenderer()->getCharacter();
        MineTile* nearest = nullptr;
        size_t steps = 0;
        for (const Ref<MineTile>& tile : floor.getTiles())
            if (tile->isVisible() && tile->isBreakable())
                if (auto path = floor.findPath(hero.mineX, hero.mineY, *tile, true);
                    path && (!nearest || path->size() < steps))
                    nearest = tile, steps = path->size();
        if (!nearest) return;
        dig(driver, *nearest);
        if (nearest->isBreakable()) throw std::runtime_error("he couldn't dig there");
    }
}

/// Digs his way to a tile, where it takes the fewest steps, and does there what there is to do.
void digTo(Driver& driver, int x, int y) {
    const MineLoader& floor = *mine().getMineLoader();
    const Character& hero = *mine().getMineRenderer()->getCharacter();
    MineTile *target = floor.getTileAt(x, y), *start = floor.getTileAt(hero.mineX, hero.mineY);
    std::map<MineTile*, MineTile*> from{{target, target}};  // looked for from its end
    std::deque<MineTile*> open{target};
    while (!open.empty() && !from.contains(start)) {
        MineTile* at = open.front();
        open.pop_front();
        for (auto [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}}) {
            MineTile* next = floor.getTileAt(at->mineX + dx, at->mineY + dy);
            bool passes = next && next->isVisible() &&
                          (next == start || next->isWalkable() || (next->isBreakable() && !next->isNpc()));
            if (passes && from.try_emplace(next, at).second) open.push_back(next);
        }
    }
    if (!from.contains(start)) throw std::runtime_error("there is no way to it");
    for (MineTile* at = start; at != target; at = from[at])
        if (from[at]->isBreakable() || from[at] == target) dig(driver, *from[at]);
}

/// `enter 1` goes into a mine; `dig 14 3` taps the tile of that column and row of its map, and waits until the hero has gone
/// there and done what there is to do; `dig to 14 3` digs the way there.
const bool worded = [] {
    Driver::addWord("enter", [](Driver& driver, const Driver::Words& w) {
        MapManager::checkAndEnterMine(Core::instance, number(w, 1));
        waitWhile(
            driver,
            [] {
                AbstractScreen* screen = Core::instance->getScreenManager()->getActiveScreenComponent();
                return Core::instance->isChangingScreen() || !dynamic_cast<MineScreen*>(screen) || !screen->isShown();
            },
            30);
    });
    Driver::addWord("dig", [](Driver& driver, const Driver::Words& w) {
        if (w.size() > 1 && w[1] == "all") return digAll(driver);
        if (w.size() > 3 && w[1] == "to")
            return digTo(driver, MineFloor::MARGIN + number(w, 2), MineFloor::MARGIN + number(w, 3));
        MineTile* tile =
            mine().getMineLoader()->getTileAt(MineFloor::MARGIN + number(w, 1), MineFloor::MARGIN + number(w, 2));
        if (!tile) throw std::runtime_error("there is no such tile");
        dig(driver, *tile);
    });
    return true;
}();

} // namespace
