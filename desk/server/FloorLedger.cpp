#include "desk/server/FloorLedger.h"
#include "base/Text.h"
#include "engine/Engine.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/DraggablesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/NpcLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/backend/records/MiniGameStruct.h"
#include "game/screens/ScreenManager.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"

constexpr double INTERVAL = 500; // milliseconds

/// All that may change but who dug what: that the game tells by itself.
static std::string describe(const MineLoader& floor) {
    std::string visible;
    std::vector<std::string> before = split(floor.getMineData().tiles, ";");
    Dynamic ground = Dynamic::array(); // where scripts have changed it: cell, kind, status, look
    Dynamic npcs = Dynamic::array(), beacons = Dynamic::array(), drags = Dynamic::array();
    for (const Ref<MineTile>& tile : floor.getTiles()) {
        auto record = [&](int id) {
            return Dynamic::object({{"def_id", id}, {"column", tile->mineX}, {"row", tile->mineY}});
        };
        visible += tile->wasSeen() ? '1' : '0';
        // A puzzle brings its tile or its guest each time, and takes it away for good.
        const MiniGameStruct* puzzle = tile->getMiniGame();
        bool isGround = !puzzle || !puzzle->isTileTrigger(), isGuest = puzzle && puzzle->isNpcTrigger();
        if (isGround &&
            Dynamic(before[size_t(tile->mineIndex)].substr(0, before[size_t(tile->mineIndex)].find(','))).toInt() !=
                tile->getOriginalTileId())
            ground.push(std::to_string(tile->mineIndex) + "," + std::to_string(tile->getOriginalTileId()) + "," +
                        std::to_string(tile->tileStatus) + "," + std::to_string(tile->tileSubtype));
        if (tile->npcId && !isGuest) npcs.push(record(tile->npcId));
        if (tile->isBeaconPart())
            beacons.push(record(tile->miscId)
                             .set("part", tile->beacon->beaconPart)
                             .set("state", tile->beacon->beaconActive ? 1 : 0));
        if (tile->draggableId) drags.push(record(tile->draggableId).set("state", int(tile->draggableStatus)));
    }
    return Dynamic::object(
               {{"visible", visible}, {"ground", ground}, {"npcs", npcs}, {"beacons", beacons}, {"drags", drags}})
        .toJson();
}

/// What draws the floor that he is on, or has just left.
static WeakRef<MineRenderer> renderer;

/// While a table couldn't be had, floors lack all that it names. It comes back with the table, unless that was reported.
static bool isWhole() {
    LoadersManager& tables = *Core::instance->getLoadersManager();
    return !tables.getTilesLoader()->getKeys().empty() && !tables.getNpcLoader()->getKeys().empty() &&
           !tables.getDraggablesLoader()->getKeys().empty();
}

static void look() {
    static std::string reported;
    static int mine = 0, level = 0;
    if (!renderer || !renderer->isRendering() || !renderer->getMineLoader() ||
        renderer->getMineLoader()->getTiles().empty() || !isWhole())
        return;
    const MineLoader& floor = *renderer->getMineLoader();
    std::string now = describe(floor);
    bool isAnother = mine != floor.getMineId() || level != floor.getFloorId();
    mine = floor.getMineId();
    level = floor.getFloorId();
    if (now == std::exchange(reported, now) || isAnother) return;
    Core::instance->getDataManager()->addTask(
        DataStackTask("desk_floor").quiet().element("loc_id", mine).element("level", level).element("floor", now),
        SendTime::UNSCHEDULED);
}

/// It looks now and then, to know each floor as the hero finds it, and when a packet leaves.
void FloorLedger::follow() {
    static double waited = 0;
    static WeakRef<DataManager> queue;
    Engine::instance().onUpdate.add(bind([](double delta) {
        if (DataManager* now = Core::instance ? Core::instance->getDataManager() : nullptr; now && now != queue) {
            queue = now;
            now->onPacketLeaves.add(bind(look));
        }
        ScreenManager* screens = Core::instance ? Core::instance->getScreenManager() : nullptr;
        auto* screen = screens ? dynamic_cast<MineScreen*>(screens->getActiveScreenComponent()) : nullptr;
        if (screen && screen->getMineRenderer() != renderer) {
            renderer = screen->getMineRenderer();
            renderer->onFloorLeft.add(bind(look));
        }
        if ((waited += delta) < INTERVAL) return;
        waited = 0;
        look();
    }));
}
