#include "desk/driver/Driver.h"
#include "desk/driver/Visits.h"
#include "desk/server/MineFloor.h"
#include "desk/server/MineMaps.h"
#include "game/Core.h"
#include "game/screens/ScreenManager.h"
#include "game/world/hero/Character.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"
#include <algorithm>
#include <map>
#include <set>
#include <stdexcept>
#include <tuple>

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

Character& hero() { return *mine().getMineRenderer()->getCharacter(); }

/// What he needs for the next blow, push or turn there.
int costOf(const MineTile& tile) {
    constexpr int A_PUSH = 10; // all the way: who has begun doesn't leave in between
    return tile.isBreakable() ? tile.getStaminaCost() : tile.isWalkable() && !tile.canManipulate() ? 0 : A_PUSH;
}

void digTo(Driver& driver, int x, int y);

void dig(Driver& driver, int x, int y) {
    auto tile = [&] { return mine().getMineLoader()->getTileAt(x, y); };
    if (!tile()) throw std::runtime_error("there is no such tile");
    int fromX = hero().mineX, fromY = hero().mineY;
    Visits::rest(driver, costOf(*tile())); // behind it the mine may be another object
    if (hero().mineX != fromX || hero().mineY != fromY) digTo(driver, fromX, fromY); // he takes things from that side
    if (tile()->isBreakable()) Visits::blocks++;
    hero().go(tile());
    mine().getMineRenderer()->onTileClicked.dispatch(tile());
    driver.frame();
    waitWhile(
        driver, [] { return hero().isBusy() && !Visits::isPuzzled(); }, 60);
    if (Visits::solvePuzzle(driver))
        waitWhile(
            driver, [] { return hero().isBusy(); }, 60);
}

/// Whatever he can get to, the nearest first; or only half of what there is now.
void digAll(Driver& driver, bool half) {
    auto count = [] {
        const std::vector<Ref<MineTile>>& tiles = mine().getMineLoader()->getTiles();
        return std::count_if(tiles.begin(), tiles.end(),
                             [](const Ref<MineTile>& tile) { return tile->isVisible() && tile->isBreakable(); });
    };
    for (auto left = half ? count() / 2 : 0; count() > left;) {
        const MineLoader& floor = *mine().getMineLoader();
        MineTile* nearest = nullptr;
        size_t steps = 0;
        for (const Ref<MineTile>& tile : floor.getTiles())
            if (tile->isVisible() && tile->isBreakable())
                if (auto path = floor.findPath(hero().mineX, hero().mineY, *tile, true);
                    path && (!nearest || path->size() < steps))
                    nearest = tile, steps = path->size();
        if (!nearest) return;
        int x = nearest->mineX, y = nearest->mineY;
        dig(driver, x, y);
        if (mine().getMineLoader()->getTileAt(x, y)->isBreakable()) throw std::runtime_error("he couldn't dig there");
    }
}

/// The way to a tile that takes the least energy, and of these the shortest: each tile's next one.
std::map<MineTile*, MineTile*> wayTo(MineTile* target, MineTile* start) {
    constexpr int BLOW = 1000; // one energy weighs more than any number of steps
    const MineLoader& floor = *mine().getMineLoader();
    std::map<MineTile*, MineTile*> next{{target, target}}; // looked for from its end
    std::map<MineTile*, int> costs{{target, 0}};
    std::set<std::tuple<int, int, MineTile*>> open{{0, 0, target}};
    for (int order = 0; !open.empty();) {
        auto [cost, _, at] = *open.begin();
        open.erase(open.begin());
        if (cost > costs[at]) continue;
        if (at == start) break;
        for (auto [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}}) {
            MineTile* tile = floor.getTileAt(at->mineX + dx, at->mineY + dy);
            bool passes = tile && tile->isVisible() &&
                          (tile == start || tile->isWalkable() ||
                           (tile->isBreakable() && !tile->isNpc() && !tile->hasActiveTileMiniGame()));
            if (!passes) continue;
            int sum = cost + 1 + (tile->isBreakable() ? tile->getStaminaCost() * BLOW : 0);
            if (auto known = costs.find(tile); known != costs.end() && known->second <= sum) continue;
            costs[tile] = sum, next[tile] = at;
            open.emplace(sum, ++order, tile);
        }
    }
    if (!next.contains(start)) throw std::runtime_error("there is no way to it");
    return next;
}

/// Digs his way to a tile, and does there what there is to do. He looks again after each blow: he may have been away.
void digTo(Driver& driver, int x, int y) {
    while (true) {
        const MineLoader& floor = *mine().getMineLoader();
        MineTile *target = floor.getTileAt(x, y), *at = floor.getTileAt(hero().mineX, hero().mineY);
        if (!target) throw std::runtime_error("there is no such tile");
        auto next = wayTo(target, at);
        do at = next[at];
        while (at != target && !at->isBreakable());
        int nextX = at->mineX, nextY = at->mineY;
        dig(driver, nextX, nextY);
        auto isLeft = [&] { return mine().getMineLoader()->getTileAt(nextX, nextY)->isBreakable(); };
        if (isLeft()) dig(driver, nextX, nextY); // something came between: a popup, or a room that lights up
        if (nextX == x && nextY == y) return;
        if (isLeft()) throw std::runtime_error("he couldn't dig there");
    }
}

/// A cell is told by its column and row, or by its letter on the map.
void digAt(Driver& driver, const Driver::Words& w, size_t first, void (*way)(Driver&, int x, int y)) {
    std::string mark = first < w.size() ? w[first] : "";
    if (mark.size() != 1 || mark[0] < 'A' || mark[0] > 'Z')
        return way(driver, MineFloor::MARGIN + number(w, first), MineFloor::MARGIN + number(w, first + 1));
    const MineLoader& floor = *mine().getMineLoader();
    Dynamic place = MineMaps::readPlan(floor.getMineId())["floor"][floor.getFloorId() - 1]["marks"][mark];
    if (place.isNull()) throw std::runtime_error("there is no " + mark + " on this floor");
    way(driver, place["column"].toInt(), place["row"].toInt());
}

/// `enter 1` goes into a mine; `dig 14 3` taps the tile of that column and row of its map, and waits until the hero has gone
/// there and done what there is to do; `dig to 14 3` digs the way there that takes the least energy.
const bool worded = [] {
    Driver::addWord("enter", [](Driver& driver, const Driver::Words& w) {
        waitWhile(
            driver,
            [] { // the game is still logging in
                Core* core = Core::instance;
                return !core || !core->getScreenManager() || !core->getScreenManager()->getActiveScreenComponent();
            },
            60);
        Visits::awaitMine(driver, number(w, 1));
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
        if (w.size() > 1 && (w[1] == "all" || w[1] == "half")) return digAll(driver, w[1] == "half");
        bool all = w.size() > 1 && w[1] == "to";
        digAt(driver, w, all ? 2 : 1, all ? digTo : dig);
    });
    return true;
}();

} // namespace
