#include "game/managers/GameManagers.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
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
#include "game/screens/CalendarChanged.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/PopupManager.h"
#include "game/screens/login/AppTrackingTransparencyPopup.h"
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
#include "game/session/NextMines.h"
#include "game/session/Presence.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/finder/TileFinderManager.h"
#include "game/world/mine/PassiveEffectsManager.h"
#include "game/world/museum/RizavidManager.h"
#include "host/services/IDevConsole.h"
#include <memory>

namespace {

int getPlayerLevel() { return Core::instance->getInventoryManager()->getLevel(); }

bool askForTracking(const Dynamic& data, bool alwaysOnTop) {
    PopupManager* popups = Core::instance ? Core::instance->getPopupManager() : nullptr;
    return popups && popups->showDialog<AppTrackingTransparencyPopup>(data, {.alwaysOnTop = alwaysOnTop});
}

} // namespace

/// Each may listen to those before it. What it asks waits until it begins.
void GameManagers::init(Core* p_core) {
    _core = p_core;
    areGuestsComing = true;
    std::unique_ptr<bool, void (*)(bool*)> coming(&areGuestsComing, [](bool* are) { *are = false; }); // one may throw
    LoadersManager* loaders = p_core->getLoadersManager();
    addManager<DailyRewardsManager>()->init(loaders->getDailyRewardsLoader());
    addManager<MurroSkinManager>()->init(loaders, p_core->getDataManager(), p_core->getPopupManager());
    p_core->getInventoryManager()->setOwnedSkins(getMurroSkinManager());
    p_core->onLastMoment.add(bind(getMurroSkinManager(), &MurroSkinManager::saveChangedSkin));
    addManager<SpecialWeeksManager>()->init(*loaders->getSpecialWeeksLoader());
    addManager<RizavidManager>()->init(p_core);
    addManager<RegionsManager>()->init(loaders->getCitiesLoader(), loaders->getRegionsLoader(),
                                       p_core->getQuestManager());
    addManager<MysteryBoxManager>()->init(p_core);
    addManager<ParticlesManager>();
    addManager<OffersManager>();
    addManager<TieredOffersManager>();
    addManager<OfferWallManager>()->init(p_core);
    ConfigsLoaderCSV& configs = *loaders->getConfigsLoader();
    addManager<TileFinderManager>()->init(configs.getTileFinderSpeedupGems(), configs.getTileFinderCooldown(),
                                          configs.getTileFinderTreshold());
    addManager<NewsPopupsManager>()->init(p_core);
    addManager<ProductionManager>()->init(loaders, p_core->getDataManager(), p_core->getInventoryManager(),
                                          p_core->getGlobalTaskManager());
    addManager<FindThePairManager>()->init(p_core, getSpecialWeeksManager());
    addManager<BuilderEventManager>()->init(p_core);
    addManager<AppTrackingTransparencyPopupManager>()->init(loaders->getIdfaPopupLoader(), getPlayerLevel,
                                                            askForTracking);
    addManager<TeamsManager>()->init(p_core);
    addManager<TeamChestManager>()->init(p_core);
    addManager<DailyTasksManager>()->init(p_core);
    addManager<PushNotificationsManager>()->init(p_core);
    addManager<DeleteAccountManager>()->init(p_core->getDataManager(), loaders->getConfigMobileLoader());
    addManager<MiniGameManager>()->init(p_core);
    addManager<PassiveEffectsManager>()->init(loaders->getPassiveExtensionsLoader(), p_core->getInventoryManager());
    addManager<EventPassManager>()->init(p_core);
    addManager<StoryPassManager>()->init(p_core);
    addManager<CraftingEventManager>()->init(p_core);
    addManager<CookingEventManager>()->init(p_core);
    addManager<DirectMessagesManager>()->init(p_core);
    addManager<InquiryQuestionsManager>()->init(p_core);
    addManager<CrossPromoManager>()->setDependencies(p_core);
    addManager<FirebaseTracking>()->init(p_core);
    addManager<NextMines>()->init(p_core);
    addManager<Presence>()->init(p_core);
    addManager<PriceLevelManager>()->setDependencies(p_core->getBackendManagers()->getServerApi());
    addManager<TowerEventManager>()->init(p_core);
    coming.reset();
    getSpecialWeeksManager()->onWeeksChanged.add(bind(this, [this] {
        if (const SpecialWeeksInstance* week = getSpecialWeeksManager()->getFreePremiumEvent();
            week && !week->getInfoArr().empty())
            _core->getStoriesManager()->setFreePremiumStory(week->getInfoArr().front(), week->time_start,
                                                            week->time_finish);
    }));
    for (size_t i = 0; i < _managers.size(); ++i) _managers[i].manager->begin();
    getTieredOffersManager()->revalidateOffers(*p_core);
    getOffersManager()->filterSales(*p_core);
    getDailyRewardsManager()->onRewardReady().add(bind(this, [this] {
        // A tester who has moved the time would get one after the other.
        bool isMoved = Session::isTester() && DevConsoleFactory::getDevConsole()->getTimeOffset();
        if (!isMoved) DailyRewardsPopup::open(*_core);
    }));
    getDailyRewardsManager()->checkAndActivateDailyReward(*p_core);
    p_core->getQuestManager()->onQuestFinished.add(
        bind(this, [this](int) { getDailyRewardsManager()->checkAndActivateDailyReward(*_core); }));
    // Each manager has heard of it before the screens do.
    auto tell = bind(this, [this] { _core->getEventAggregator()->Trigger(CalendarChanged{}); });
    getSpecialWeeksManager()->onWeeksChanged.add(tell);
    StoriesManager& stories = *p_core->getStoriesManager();
    for (GCallback1<int>* change : {&stories.onStoryStart, &stories.onDeadlineStory, &stories.onStorySaleEnd})
        change->add(bind(this, [tell](int) { tell(); }));
    _onManagersInitialized.dispatch();
}

void GameManagers::join(GameManagerInstance* manager) { manager->readProfile(_core->getDataManager()->getMainXml()); }

void GameManagers::update() {
    for (size_t i = 0; i < _managers.size(); ++i) _managers[i].manager->update();
}

void GameManagers::dispose_protected() {
    for (size_t i = 0; i < _managers.size(); ++i) _managers[i].manager->dispose();
    _managers.clear();
    AbstractGameObject::dispose_protected();
}
