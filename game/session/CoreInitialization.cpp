// Makes the managers, a few in each frame, once all tables are here.
//
// The whole order, for features that come: 0 tasks, sound, stories, achievements, treasures; 1 quests, tutorial;
// 2 energy, inventory, location replaces, map, screens; 3 events that features tell each other, popups; 4 backend;
// 5 features (see GameManagers); 6 prototypes, top menu, bottom menu, fly-outs, then packs and payments. No step needs a
// manager of a later one.
#include "base/Numbers.h"
#include "client/SystemUtil.h"
#include "client/log/MurroError.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/CameraType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/money/payments/PackManagerServerApi.h"
#include "game/money/payments/PackOffers.h"
#include "game/money/payments/PaymentManager.h"
#include "game/money/payments/PurchaseGrant.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/inventory/LevelupPopup.h"
#include "game/player/inventory/TreasureManager.h"
#include "game/player/tasks/TaskManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/PopupManager.h"
#include "game/screens/RatingTime.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/loading/LoadingProgressCounterManager.h"
#include "game/seasons/passes/PassPurchases.h"
#include "game/session/DeviceReport.h"
#include "game/story/events/EventEnd.h"
#include "game/story/quests/QuestFinishedPopup.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/quests/QuestPopup.h"
#include "game/story/tutorial/TutorialManager.h"
#include "game/world/hero/HeroEvents.h"
#include "game/world/map/MapManager.h"
#include "game/world/museum/AchievementManager.h"
#include "gui/cameras/CameraDragManager.h"
#include "gui/scroll/DragController.h"
#include "host/services/IChartboostExtension.h"
#include "host/services/IChatExtension.h"
#include "host/services/IPushNotificationExtension.h"
#include "host/services/StaticNativeExtension.h"
#include "host/wrapper/Button.h"
#include <iterator>

namespace {

constexpr int WEAK_DEVICE_FRAMES = 5; // for each step
constexpr double WEAK_DEVICE_VIDEOS = 30; // seconds until they are looked for

} // namespace

/// All tables are here. An outdated version goes no further: its player sees why.
void Core::initializeGame() {
    if (isDisposed()) return;
    _loadersManager->getConfigsLoader()->setConfigID(readInt(_dataManager->getMainXml()["config_id"]), _dataManager);
    DeviceReport::send(Session::contentVersion, LocalizationManager::getLang());
    if (!checkClientVersion()) return MurroError::info("Core.initializeGame - checkClientVersion false");
    _ratingTime->checkRateTime();
    _initializeGameStep = 0;
    addUpdateListener(bind(this, &Core::initializeGame_update));
}

void Core::initializeGame_update() {
    static constexpr void (Core::*STEPS[])() = {
        &Core::createTasksAndSound,   &Core::createQuests,          &Core::createScreens, &Core::createPopups,
        &Core::createBackendManagers, &Core::createFeatureManagers, &Core::createLayers};
    int frames = SystemUtil::instance().isWeakDevice() ? WEAK_DEVICE_FRAMES : 1;
    int counter = _initializeGameStep++;
    const int step = counter / frames;
    if (counter % frames != 0 || step >= int(std::size(STEPS))) return;
    auto run = STEPS[step];
    MurroError::info("Core.initializeGame " + formatNumber(step));
    if (step < 6) setLoadingProgressStep("game_init" + std::to_string(step));
    (this->*run)();
}

void Core::createTasksAndSound() {
    setLoadingInfo(Curtain::LOAD_PROGRESS_GAME);
    _globalTaskManager = make<GlobalTaskManager>();
    ConfigMobilesLoaderCSV* config = _loadersManager->getConfigMobileLoader();
    _soundManager = make<SoundManager>(
        config->getSound(), config->getMusic(),
        MusicSurroundings{
            .activeScreen = [this] { return getActiveScreen(); },
            .lastRegion = [this] { return _dataManager->getLastRegion(); },
            .campMusic = [this](int region) { return _loadersManager->getRegionsLoader()->getCampMusic(region); },
            .regionMusic = [this](int region) { return _loadersManager->getRegionsLoader()->getMusic(region); }});
    DragController::quickSwipeSound =
        bind(this, [this] { _soundManager->playSound(SoundManager::SND_SHOP_QUICK_SWIPE); });
    wrapper::Button::clickSound = bind(this, [this] { _soundManager->playSound(SoundManager::SND_BTN); });
    StaticNativeExtension::instance().chartboostExtension()->init();
    _storiesManager = make<StoriesManager>(this, _loadersManager->getStoriesLoader(), _dataManager);
    _achievementsManager = make<AchievementManager>(_loadersManager, _dataManager, _storiesManager);
    _treasureManager = make<TreasureManager>(_dataManager, _loadersManager, _storiesManager);
    _storiesManager->onStoryStart.add(bind(_treasureManager.get(), &TreasureManager::eventTreasureStart));
    _treasureManager->onPieceFound.add(bind(this, [this] { _tutorialManager->unlockUI("treas"); }));
    EventEnd::listen(*this);
}

void Core::createQuests() {
    _questManager = make<QuestManager>(this, _loadersManager, _dataManager);
    _questManager->load();
    _tutorialManager = make<TutorialManager>(this, _questManager, _dataManager->getTutorialId());
    if (int event = _tutorialManager->getTutorialEventStory()) {
        _storiesManager->filterOutEvents(event);
    } else if (_dataManager->getTutorialId() < 1) { // everything would be open to him
        removeUpdateListener(bind(this, &Core::initializeGame_update));
        MurroError::error("Core.initializeGame_update", "tutorial_id == 0");
    }
}

void Core::createInventory() {
    _energyManager = make<EnergyManagers>();
    _inventoryManager = make<InventoryManager>(_dataManager, _loadersManager, _globalTaskManager, _energyManager);
    _inventoryManager->load();
    _questManager->setInventoryManager(_inventoryManager);
    StaticNativeExtension::instance().pushNotificationExtension()->setData(_dataManager, _inventoryManager);
    _energyManager->init(_dataManager, _loadersManager, _globalTaskManager, _inventoryManager);
    _treasureManager->setInventoryManager(_inventoryManager);
    _locationReplacesManager = make<LocationReplacesManager>();
    _locationReplacesManager->init(_loadersManager->getLocationReplacesLoader(),
                                   _dataManager->getMainXml()["loc_prog"]);
    _mapManager =
        make<MapManager>(_loadersManager, _dataManager, _questManager, _inventoryManager, _locationReplacesManager);
}

void Core::createScreens() {
    createInventory();
    _screenManager = GNode::createWithComponent<ScreenManager>("screens");
    _container->addChild(_screenManager->getNode());
    if (!isTutorialFinished() && _tutorialManager->getFirstScreen().screenId == ScreenType::MINE)
        for (const char* step : {"mine_init", "mine_load1", "mine_load2", "mine_load3", "mine_load4", "mine_load5",
                                 "mine_sounds", "mine_render"})
            _curtain->addProgress(step, 96);
    _curtain->addProgress(LoadingProgressCounterManager::PROGRESS_END, 99);
}

void Core::createPopups() {
    _eventAggregator = make<EventAggregator>(); // screens and popups listen from their set-up on
    _screenManager->setup(this);
    _popupManager = GNode::createWithComponent<PopupManager>("popups");
    _container->addChild(_popupManager->getNode());
    _popupManager->setup(this);
    CameraDragManager::isPopupVisible = [] {
        return instance && instance->getPopupManager() && instance->getPopupManager()->getFrontPopup();
    };
}

void Core::createBackendManagers() {
    _backendManagers = make<BackendManagers>();
    _backendManagers->init(this, _dataManager, make<VideoRewardsManager>());
}

void Core::createFeatureManagers() {
    _gameManagers = make<GameManagers>();
    _gameManagers->onManagersInitialized().add(bind(this, &Core::getAdvertisingID), true);
    _gameManagers->init(this);
}

void Core::createLayers() {
    removeUpdateListener(bind(this, &Core::initializeGame_update));
    _achievementsManager->listen(this);
    _prototypesCache = make<PrototypesCache>();
    createMenus();
    _decalManagerUI = createDecals<DecalContainer>(CameraType::UI_CAMERA);
    _decalManagerPopup = createDecals<DecalContainer>(CameraType::POPUP_CAMERA);
    _decalManagerUIHD = static_cast<DecalContainerHD*>(createDecals<DecalContainerHD>(CameraType::UI_CAMERA_NEW));
    _decalManagerPopupHD = createDecals<DecalContainer>(CameraType::POPUP_CAMERA_NEW);
    _tutorialManager->start();
    startFilms();
    gameManagersInitialized();
    if (SystemUtil::instance().isSessionFirst() || !isTutorialFinished())
        StaticNativeExtension::instance().chatExtension()->logout();
}

/// The network's library is heavy, but starts only once. After that it may tell at once of a film from before this login,
/// and whatever that pays for has to be there.
void Core::startFilms() {
    VideoRewardsManager* films = VideoRewardsManager::of(this);
    bool isEased = SystemUtil::instance().isWeakDevice() && !films->isIronSourceInitialized();
    GTween::delay(isEased ? WEAK_DEVICE_VIDEOS : 0, bind(films, &VideoRewardsManager::startIronSource));
}

void Core::createMenus() {
    _topMenu = GNode::createWithComponent<TopMenu>("topMenu");
    _container->addChild(_topMenu->getNode());
    _topMenu->setup(this);
    _bottomMenu = GNode::createWithComponent<BottomMenu>("bottomMenu");
    _container->addChild(_bottomMenu->getNode());
    _bottomMenu->setup(this);
    _screenManager->setBottomMenu(_bottomMenu->getElement());
    // Before the change: a screen that comes without the bar hides it then.
    _screenManager->onShowScreen.add(bind(this, [this](const std::string&) { _topMenu->showTopMenu(); }));
    _screenManager->onScreenChanged.add(bind(this, &Core::screenChanged));
    LevelupPopup::listen(*this);
    QuestPopup::listen(*this);
    QuestFinishedPopup::listen(*this);
}

/// Purchases for real money, and packs that are offered.
void Core::createPayments() {
    _packManager = make<PackManagerServerApi>(_loadersManager, _dataManager, _backendManagers->getServerApi());
    _packManager->init(_dataManager->getMainXml());
    _paymentManager =
        make<PaymentManager>(_packManager, _loadersManager->getProductsLoader(), _loadersManager->getPacksLoader());
    _packOffers = make<PackOffers>(*this);
    PackOffers* offers = _packOffers;
    _questManager->onQuestAccepted.add(
        bind(offers, [offers](QuestDef* quest) { offers->askForPackOf(quest->getDefId()); }));
    _questManager->onQuestFinished.add(bind(offers, &PackOffers::askForPackOf));
    _eventAggregator->Register<HeroActed>(bind(offers, [offers](const HeroActed& event) {
        if (event.kind == HeroActed::digStarted || event.kind == HeroActed::lacksEnergy)
            offers->offerEnergy(event.kind == HeroActed::lacksEnergy);
    }));
    _purchaseGrant->listen();
    PassPurchases::install(*this);
    _paymentManager->initService(Session::country, Session::getUid(), Session::campaignId);
}

template<class T> DecalContainer* Core::createDecals(int cameraGroup) {
    T* layer = GNode::createWithComponent<T>();
    layer->getNode()->setCameraGroup(cameraGroup);
    _container->addChild(layer->getNode());
    layer->setup(this);
    return layer;
}
