#include "game/money/payments/PackOffers.h"
#include "base/Lists.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/PacksLoaderCSV.h"
#include "game/backend/records/ITutorialLocations.h"
#include "game/backend/records/ScreenType.h"
#include "game/money/payments/PackManagerServerApi.h"
#include "game/money/payments/PaymentManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"

static constexpr double SERVER_KNOWS_LEVEL = 12; // seconds after a new one: then it may offer other packs

PackOffers::PackOffers(Core& core) : _core(core) {
    IPackManager* packs = core.getPackManager();
    packs->evaluatePacks(true);
    core.getPaymentManager()->getPackUpdate().add(bind(this, [this] {
        _isNewPack = true;
        showNewPacks();
    }));
    core.getPaymentManager()->getFetchDone().add(bind(this, [this] {
        _was_fetch = true;
        showNewPacks();
    }));
    core.getScreenManager()->onScreenChanged.add(bind(this, [this](AbstractScreen*) { showNewPacks(); }));
    core.getInventoryManager()->onNewLevelFinish.add(bind(this, [this, packs](const std::vector<int>&) {
        GTween::delay(SERVER_KNOWS_LEVEL, bind(this, [packs] {
                          if (packs->getViewedPackCount() == 0) packs->evaluatePacks();
                      }));
    }));
}

void PackOffers::askForPackOf(int quest) {
    IPackManager* packs = _core.getPackManager();
    bool isTaught = !_core.isTutorialFinished() || ITutorialLocations::instance->getTutorialEventStory();
    if (!isTaught || packs->haveActivePacks()) return;
    if (_core.getLoadersManager()->getPacksLoader()->getPacksWithQuestId(quest).empty()) return;
    _core.getDataManager()->ping(bind(packs, [packs] { packs->evaluatePacks(); }));
}

void PackOffers::offerEnergy(bool isOut) {
    constexpr const char* LAST_TIME = "energy_threshold_pack_last_time";
    if (BottomMenu::isOnTowerFloor(_core)) return; // it takes another energy
    EnergyManagers& energy = *_core.getEnergyManager();
    double threshold = _core.getLoadersManager()->getConfigsLoader()->getCascadePacksEnergyThreshold() / 100.0 *
                       energy.getMaxEnergy(EnergyManagers::STAMINA);
    bool isLow = isOut || energy.getCurrentEnergy(EnergyManagers::STAMINA) <= threshold;
    PersistentStorageService& settings = PersistentStorageService::instance();
    double now = ServerTime::getTimestamp();
    if (!isLow || now <= settings.getInt(LAST_TIME) + PackManagerServerApi::ENERGY_THRESHOLD_PACK_SERVER_PING_COOLDOWN)
        return;
    _core.getPackManager()->evaluatePacks();
    settings.setInt(LAST_TIME, int(now));
}

void PackOffers::showNewPacks() {
    bool isGoodMoment = _core.getActiveScreen() == ScreenType::CAMP_UPPER || _core.isTutorialFinished();
    if (!_was_fetch || !isGoodMoment || !std::exchange(_isNewPack, false)) return;
    const PackDef* pack = _core.getPackManager()->getPackWithHighestDefId();
    if (!pack || contains(_packs_shown, pack->id)) return;
    int id = pack->id;
    _packs_shown.push_back(id);
    _core.getPopupManager()->showPackPopup(PackDef::toDynamic(_core.getPackManager()->getPacksWithDefId(id)), {}, id);
}
