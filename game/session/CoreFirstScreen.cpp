// The game stands: its first screen, and what follows in the seconds after it.
#include "client/Config.h"
#include "client/Screen.h"
#include "client/SystemUtil.h"
#include "client/capabilities/ICapabilities.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/records/Tutorial.h"
#include "game/backend/tracking/TimeTracking.h"
#include "game/managers/GameManagers.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/shop/TieredOffersManager.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/screens/AbstractScreen.h"
#include "game/screens/Curtain.h"
#include "game/screens/Greeting.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/loading/LoadingNew.h"
#include "game/screens/tracking/PlayerSettingsTracking.h"
#include "game/session/Attribution.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/tutorial/TutorialManager.h"
#include "game/world/hero/OnStartSkinSelectionManager.h"
#include "host/services/IAppsFlyerExtension.h"
#include "host/services/IVideoManager.h"
#include "host/services/StaticNativeExtension.h"

void Core::gameManagersInitialized() {
    if (isDisposed()) return;
    setLoadingProgressStep("game_init6");
    TimeTracking::tutorialTrackingEnabled = !isTutorialFinished() && !SystemUtil::instance().isFakeLoginUsed();
    createPayments();
    _firstScreenReadyToBeShown = true;
    if (!Session::isEligibleForFreeSkinOnStartup) showFirstScreenAfterSkinSelect();
    else if (getOnStartSkinSelectManagerInstance()->skinAlreadySelected()) skinChosen();
}

OnStartSkinSelectionManager* Core::getOnStartSkinSelectManagerInstance() {
    if (!_onStartSkinSelectionManager && !isDisposed())
        _onStartSkinSelectionManager = make<OnStartSkinSelectionManager>(this, _coreNode);
    return _onStartSkinSelectionManager;
}

PopupManager* Core::getOnStartSkinSelectPopupManager() const {
    return _onStartSkinSelectionManager ? _onStartSkinSelectionManager->getPopupManager() : nullptr;
}

/// A new player's digger. While he thinks about it the game loads. Who left after that isn't asked again.
void Core::chooseSkin() {
    OnStartSkinSelectionManager* choice = getOnStartSkinSelectManagerInstance();
    if (choice->skinAlreadySelected()) return;
    choice->onSkinSelect.addOnce(bind(this, [this] {
        _onStartSkinSelectionManager->hide();
        _curtain->showLoadingContent();
        if (_firstScreenReadyToBeShown) skinChosen();
    }));
    if (LoadingNew* loading = _curtain->getInitialLoading()) loading->showSkinSelectBg();
    choice->show();
}

/// The game stands, and he knows whom he wants. The server has the last word.
void Core::skinChosen() {
    Session::isEligibleForFreeSkinOnStartup = false;
    int skin = _onStartSkinSelectionManager->getSkinSelectedId();
    _onStartSkinSelectionManager->forget();
    _dataManager->murroSkinSelectCharacter(skin, bind(this, [this, skin] {
                                               _gameManagers->getMurroSkinManager()->addOwnedSkin(skin, false);
                                               _gameManagers->getMurroSkinManager()->changeActiveSkin(skin);
                                               showFirstScreenAfterSkinSelect();
                                           }));
}

void Core::showFirstScreenAfterSkinSelect() {
    setFirstScreen();
    _topMenu->show();
    initAppsFlyer();
    PersistentStorageService::instance().setBool("first_session", true);
    _canUpdateLogic = true;
    _container->setVisible(false); // until the loading screen goes
}

/// The tutorial knows where a newcomer goes on. Everybody else is greeted by the offer in tiers, as long as there is
/// something left to buy.
static TutorialScreenStruct findFirstScreen(Core& core) {
    if (!core.isTutorialFinished()) return core.getTutorialManager()->getFirstScreen();
    TieredOffersManager& offers = *core.getGameManagers()->getTieredOffersManager();
    int offer = offers.getActiveOfferId();
    bool hasTiers =
        offer > 0 && !offers.isEveryTierBoughtForOffer(offer, *core.getLoadersManager()->getTieredOffersLoader());
    return {hasTiers ? ScreenType::TIERED_OFFER : ScreenType::CAMP_UPPER};
}

/// Where he may find himself at first: a mine that grows back, or never comes, sends him on.
static const std::vector<std::string>& getFirstPlaces() {
    static const std::vector<std::string> places = {ScreenType::CAMP_UPPER,
                                                    ScreenType::CAMP_LOWER,
                                                    ScreenType::MINE,
                                                    ScreenType::CITY,
                                                    ScreenType::MAP_SHELVES,
                                                    ScreenType::MAP,
                                                    ScreenType::SHOP,
                                                    ScreenType::STORAGE,
                                                    ScreenType::QUEST,
                                                    ScreenType::PRODUCTION_CARAVAN,
                                                    ScreenType::PRODUCTION_KITCHEN,
                                                    ScreenType::PRODUCTION_METALURG,
                                                    ScreenType::TIERED_OFFER};
    return places;
}

void Core::setFirstScreen() {
    TutorialScreenStruct first = findFirstScreen(*this);
    Dynamic data = Dynamic::object();
    if (first.mineId) {
        data.set("mineId", first.mineId);
        _soundManager->setRegion(_dataManager->getLastRegion(), false);
    }
    MurroError::info("Core.setFirstScreen " + first.screenId);
    for (const std::string& place : getFirstPlaces())
        if (AbstractScreen* screen = _screenManager->getScreen(place))
            screen->onShowEnd.addOnce(bind(this, &Core::onShowEnd));
    showScreen(first.screenId, data, {.initialLoading = true});
}

void Core::initAppsFlyer() {
    MurroError::info("Sending user id to appsflyer: " + Session::getUid());
    StaticNativeExtension::instance().appsflyerExtension()->init(this);
    Attribution::start(_dataManager);
    _dataManager->trackAnalytics(_inventoryManager->getStoredEnergy());
    PlayerSettingsTracking::report(this, false, 10);
}

/// Who looks around in a shop or a journal has no eye for news: they wait until he is back.
static void whenFree(Core* core, const Callback<>& tell) {
    constexpr double AGAIN = 2;
    if (core->getBottomMenu()->getNode()->isActive()) return tell();
    GTween::delay(AGAIN, bind(core, [core, tell] { whenFree(core, tell); }));
}

void Core::checkAutoQuests() {
    GTween::delay(SystemUtil::instance().isWeakDevice() ? 2 : 1, bind(this, [this] {
                      _questManager->begin();
                      whenFree(this, bind(_questManager.get(), &QuestManager::tellUnread));
                      _tutorialManager->checkTriggers();
                  }));
}

/// A new player sees how it all began, once. Small tablets can't play the film. The first quest comes when it is over.
void Core::playIntro() {
    const std::string setting = "intro_seen_" + Session::getUid();
    bool isSmallTablet = Capabilities::instance()->isIPad() && Screen::screenWidth < 2048;
    TutorialManager* tutorial = getTutorialManager();
    if (isSmallTablet || _inventoryManager->getLevel() > 1 ||
        readInt(_dataManager->getMainXml()["config_intro_video_log"]) == 4 || !tutorial || tutorial->isFinished() ||
        !tutorial->playIntroVideo() || PersistentStorageService::instance().getBool(setting))
        return checkAutoQuests();
    _topMenu->hide();
    _bottomMenu->getNode()->setVisible(false);
    _screenManager->hideScreenDuringVideo();
    _videoManager->playVideo("embedded_assets/app_assets/intro_720p.mp4", !_soundManager->isMusicOn(), true, 0,
                             bind(this, [this, setting] {
                                 PersistentStorageService::instance().setBool(setting, true);
                                 _topMenu->show();
                                 _bottomMenu->getNode()->setVisible(true);
                                 _screenManager->showScreenAfterVideo();
                                 checkAutoQuests();
                             }));
}

/// The first screen is here, and with it the session. Popups wait until the player has looked around.
void Core::onShowEnd() {
    for (const std::string& place : getFirstPlaces())
        if (AbstractScreen* screen = _screenManager->getScreen(place))
            screen->onShowEnd.remove(bind(this, &Core::onShowEnd));
    playIntro();
    _restarting = false;
    double pace = SystemUtil::instance().isWeakDevice() ? 2 : 1;
    GTween::delay(6 * pace, bind(this, [this] { _soundManager->onGameInitialized(); }));
    for (const Greeting& greeting : Greeting::all()) {
        if (greeting.isDue && !greeting.isDue(*this)) continue;
        Callback<> tell = bind(this, [this, &greeting] { greeting.tell(*this); });
        GTween::delay(greeting.after * pace,
                      greeting.waits ? bind(this, [this, tell] { whenFree(this, tell); }) : tell);
    }
}

void Core::getAdvertisingID() {
    Capabilities::instance()->requestAdvertisingIdentifier(
        bind(this, [](const std::string& id, bool isTrackingAllowed, const std::string&, const std::string&) {
            if (isTrackingAllowed && !id.empty())
                DWHEvents::sendEventDeviceAdIdObtained(id, Config::isOperationSystem(Config::OS_IOS) ? "IDFA" : "AAID");
        }));
}
