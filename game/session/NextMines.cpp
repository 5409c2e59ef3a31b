#include "game/session/NextMines.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/FloorsManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/AddonsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/BackgroundsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/DraggablesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/storage/LocalStorageService.h"
#include "game/media/assets/AssetManager.h"
#include "game/story/quests/QuestManager.h"

void NextMines::init(Core* core) {
    _core = core;
    _tables = core->getLoadersManager();
    IMineGraphics::instance = this;
    core->getQuestManager()->onQuestAccepted.add(bind(this, [this](QuestDef* quest) {
        for (int mine : _core->getQuestManager()->getNextMines(quest->getDefId())) preload(mine);
    }));
    core->getChangingScreenSignal().add(bind(this, [this](bool isChanging) {
        _core->getAssetManager()->getAssetsPreloader()->onChangingScreen_handler(isChanging, _core->getActiveScreen());
    }));
}

void NextMines::preload(int mineId) {
    LocationsLoaderCSV& mines = *_tables->getLocationLoader();
    std::string name = "Mine " + formatNumber(mineId) + " not preloaded - locked by ";
    double wait = mines.getReqStartTime(mineId) - ServerTime::getTimestamp();
    if (mines.getTest(mineId)) MurroError::info(name + "test=1");
    else if (wait > 0) MurroError::info(name + "time. Will be unlocked in " + formatNumber(wait) + " seconds");
    else _core->getAssetManager()->getAssetsPreloader()->preloadMine(mineId);
}

/// A plan that can't be had now is no fault: the player hasn't asked for it.
void NextMines::loadFloors(int mineId, const Callback<const std::vector<Dynamic>&>& done) {
    bool found = LocalStorageService::assets()->load(
        FloorsManager::getFile(mineId),
        bind(this, [done](const Resource& resource) { done(resource.getAsObject()["floor"].items()); }),
        bind(this, [done](const LoadError&) { done({}); }));
    if (!found) done({});
}

std::string NextMines::backgroundGraphic(int id) { return _tables->getBackgroundsLoader()->getMobileAsset(id); }
std::string NextMines::backgroundSound(int id) { return _tables->getBackgroundsLoader()->getMobileSoundAsset(id); }
std::string NextMines::addonGraphic(int id) { return _tables->getAddonsLoader()->getMobileAsset(id); }
std::string NextMines::subtypeGraphic(int id) { return _tables->getTilesLoader()->subtypes().getMobileAsset(id); }
std::string NextMines::draggableGraphic(int id) { return _tables->getDraggablesLoader()->getMobileAsset(id); }
std::string NextMines::tokenGraphic(int id) { return _tables->getTokensLoader()->getMobileAsset(id); }
std::string NextMines::objectGraphic(int id, const std::string& type) {
    return _tables->getObjectMobileAsset(id, type);
}

void NextMines::dispose_protected() {
    if (IMineGraphics::instance == this) {
        IMineGraphics::instance = nullptr;
        AssetManager::getInstance()->getAssetsPreloader()->mineGraphicsGone();
    }
    GameManagerInstance::dispose_protected();
}
