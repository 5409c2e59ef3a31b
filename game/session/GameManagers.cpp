#include "game/managers/GameManagers.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/SpecialWeeksLoaderCSV.h"
#include "game/backend/login/AppTrackingTransparencyPopupManager.h"
#include "game/backend/login/DeleteAccountManager.h"
#include "game/media/particles/ParticlesManager.h"
#include "game/money/ads/CrossPromoManager.h"
#include "game/money/ads/OfferWallManager.h"
#include "game/money/payments/PriceLevelManager.h"
#include "game/people/news/DirectMessagesManager.h"
#include "game/people/news/InquiryQuestionsManager.h"
#include "game/people/news/NewsPopupsManager.h"
#include "game/people/notifications/PushNotificationsManager.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/chest/TeamChestManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/player/shop/OffersManager.h"
#include "game/player/shop/TieredOffersManager.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/seasons/builder/BuilderEventManager.h"
#include "game/seasons/cooking/CookingEventManager.h"
#include "game/seasons/crafting/CraftingEventManager.h"
#include "game/seasons/daily/DailyRewardsManager.h"
#include "game/seasons/daily/DailyRewardsPopup.h"
#include "game/seasons/daily/DailyTasksManager.h"
#include "game/seasons/games/pairs/FindThePairManager.h"
#include "game/seasons/games/puzzles/MiniGameManager.h"
#include "game/seasons/mysterybox/MysteryBoxManager.h"
#include "game/seasons/passes/EventPassManager.h"
#include "game/seasons/passes/StoryPassManager.h"
#include "game/seasons/tower/TowerEventManager.h"
#include "game/session/FirebaseTracking.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/finder/TileFinderManager.h"
#include "game/world/mine/PassiveEffectsManager.h"
#include "game/world/museum/RizavidManager.h"

namespace {

int getPlayerLevel() { return Core::instance->getInventoryManager()->getLevel(); }

bool askForTracking(const Dynamic& data, bool alwaysOnTop) {
    PopupManager* popups = Core::instance ? Core::instance->getPopupManager() : nullptr;
    return popups && popups->showDialog("AppTrackingTransparencyPopup", data, {.alwaysOnTop = alwaysOnTop});
}

} // namespace

/// Each may use those before it. The whole order, for features that come: daily rewards, skins, special weeks, pantheon,
/// regions, mystery box, particles, offers, offer wall, tiered offers, direct messages, tile finder, news, production,
/// questions, cross promotion, price level, builder event, passive effects, event pass, story pass, crafting, pairs,
/// cooking, tracking, teams, team chest, daily tasks, push notifications, deletion of accounts, mini-games, tower.
void GameManagers::init(Core* p_core) {
    _core = p_core;
    LoadersManager* loaders = p_core->getLoadersManager();
    _dailyRewardsManager = addManager<DailyRewardsManager>();
    const Dynamic& profile = p_core->getDataManager()->getMainXml();
    _dailyRewardsManager->init(readInt(profile["dr_id"]), profile["dr_time"].toDouble(),
                               readInt(profile["dr_tz_offset"]), loaders->getDailyRewardsLoader());
    _murroSkinManager = addManager<MurroSkinManager>();
    _murroSkinManager->init(loaders, p_core->getDataManager(), p_core->getPopupManager());
    p_core->getInventoryManager()->setOwnedSkins(_murroSkinManager);
    _specialWeeksManager = addManager<SpecialWeeksManager>();
    _specialWeeksManager->init(*loaders->getSpecialWeeksLoader());
    _rizavidManager = addManager<RizavidManager>();
    _rizavidManager->init(p_core);
    _regionsManager = addManager<RegionsManager>();
    _regionsManager->init(loaders->getCitiesLoader(), loaders->getRegionsLoader(), p_core->getQuestManager());
    _mysteryBoxManager = addManager<MysteryBoxManager>();
    _mysteryBoxManager->init(p_core);
    _particlesManager = addManager<ParticlesManager>();
    _offersManager = addManager<OffersManager>();
    _tieredOffersManager = addManager<TieredOffersManager>();
    _offerWallManager = addManager<OfferWallManager>();
    _offerWallManager->init(p_core);
    _tileFinderManager = addManager<TileFinderManager>();
    ConfigsLoaderCSV& configs = *loaders->getConfigsLoader();
    _tileFinderManager->init(profile["tile_finder"]["last_use_date"].toDouble(),
                             profile["tile_finder"]["locations"].toText(), configs.getTileFinderSpeedupGems(),
                             configs.getTileFinderCooldown(), configs.getTileFinderTreshold());
    _newsPopupsManager = addManager<NewsPopupsManager>();
    _newsPopupsManager->init(p_core);
    _productionManager = addManager<ProductionManager>();
    _productionManager->init(loaders, p_core->getDataManager(), p_core->getInventoryManager(),
                             p_core->getGlobalTaskManager());
    _findThePairManager = addManager<FindThePairManager>();
    _findThePairManager->init(p_core, _specialWeeksManager);
    _builderEventManager = addManager<BuilderEventManager>();
    _builderEventManager->init(p_core);
    _appTrackingManager = addManager<AppTrackingTransparencyPopupManager>();
    _appTrackingManager->init(loaders->getIdfaPopupLoader(), getPlayerLevel, askForTracking);
    _teamsManager = addManager<TeamsManager>();
    _teamsManager->init(p_core);
    _teamChestManager = addManager<TeamChestManager>();
    _teamChestManager->init(p_core);
    _dailyTasksManager = addManager<DailyTasksManager>();
    _dailyTasksManager->init(p_core);
    _pushNotificationsManager = addManager<PushNotificationsManager>();
    _pushNotificationsManager->init(p_core);
    _deleteAccountManager = addManager<DeleteAccountManager>();
    _deleteAccountManager->init(p_core->getDataManager(), loaders->getConfigMobileLoader());
    _minigamesManager = addManager<MiniGameManager>();
    _minigamesManager->init(p_core);
    _passiveEffectsManager = addManager<PassiveEffectsManager>();
    _passiveEffectsManager->init(loaders->getPassiveExtensionsLoader(), p_core->getInventoryManager());
    _eventPassManager = addManager<EventPassManager>();
    _eventPassManager->init(p_core);
    _storyPassManager = addManager<StoryPassManager>();
    _storyPassManager->init(p_core);
    _craftingEventManager = addManager<CraftingEventManager>();
    _craftingEventManager->init(p_core);
    _cookingEventManager = addManager<CookingEventManager>();
    _cookingEventManager->init(p_core);
    _directMessagesManager = addManager<DirectMessagesManager>();
    _directMessagesManager->init(p_core);
    _inquiryQuestionsManager = addManager<InquiryQuestionsManager>();
    _inquiryQuestionsManager->init(p_core);
    _crossPromoManager = addManager<CrossPromoManager>();
    _crossPromoManager->setDependencies(p_core);
    addManager<FirebaseTracking>()->init(p_core);
    _priceLevelManager = addManager<PriceLevelManager>();
    _priceLevelManager->setDependencies(p_core->getBackendManagers()->getServerApi());
    _tieredOffersManager->revalidateOffers(*p_core);
    _offersManager->filterSales(loaders->getOffersLoader(), loaders->getExtrasLoader(), p_core->getInventoryManager(),
                                _murroSkinManager, p_core->getDataManager()->getLastRegion());
    _towerEventManager = addManager<TowerEventManager>();
    _towerEventManager->init(p_core);
    _dailyRewardsManager->onRewardReady().add(bind(this, [this] { DailyRewardsPopup::open(*_core); }));
    _dailyRewardsManager->checkAndActivateDailyReward(*p_core);
    p_core->getQuestManager()->onQuestFinished.add(
        bind(this, [this](int) { _dailyRewardsManager->checkAndActivateDailyReward(*_core); }));
    if (const SpecialWeeksInstance* week = _specialWeeksManager->getFreePremiumEvent();
        week && !week->getInfoArr().empty())
        p_core->getStoriesManager()->setFreePremiumStory(week->getInfoArr().front(), week->time_start,
                                                         week->time_finish);
    _mysteryBoxManager->refreshOffer();
    _onManagersInitialized.dispatch();
}

void GameManagers::update() {
    for (size_t i = 0; i < _managers.size(); ++i) _managers[i]->update();
}

void GameManagers::dispose_protected() {
    _onManagersInitialized.dispose();
    for (const Ref<GameManagerInstance>& manager : std::exchange(_managers, {})) manager->dispose();
    AbstractGameObject::dispose_protected();
}
