#include "game/world/mine/MineScreen.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/Screen.h"
#include "client/log/MurroError.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/LocationReplacesManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/INpcQuests.h"
#include "game/backend/records/QuestChange.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/tracking/TimeTracking.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/money/payments/PaymentPopupFactory.h"
#include "game/player/hud/ResourceBars.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/CalendarChanged.h"
#include "game/screens/Curtain.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/SettingsEvents.h"
#include "game/screens/popups/ExitGamePopup.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/finder/GUITileFinderButtonElement.h"
#include "game/world/finder/TileFinderManager.h"
#include "game/world/finder/TileFinderPopup.h"
#include "game/world/hero/Character.h"
#include "game/world/hero/CharacterSpineAnimation.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/LeaveMinePopup.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/museum/AchievementManager.h"
#include "gui/cameras/IMurroCameraController.h"

static const Register<MineScreen, AbstractScreen> registered("MineScreen");

int MineScreen::getMineId() const { return _data["mineId"].isNull() ? -1 : _data["mineId"].toInt(); }
Ref<ScreenAssetWrapper> MineScreen::getAssetWrapperInstance() { return make<ScreenAssetWrapper>(_core.get(), "mine"); }

void MineScreen::initBeforeFirstShow_custom() {
    _mineRenderer = GNode::createWithComponent<MineRenderer>("mine");
    _mineLoader = make<MineLoader>(_core, _mineRenderer);
    _mineRenderer->getNode()->setCameraGroup(_core->getMineCamera()->getContextCamera().mask);
    _mineRenderer->setup(_core);
    _core->getEventAggregator()->Register<IndicatorSwitched>(bind(this, [this](const IndicatorSwitched&) {
        if (isShown()) _mineRenderer->refreshMurroIndicator();
    }));
    _core->getEventAggregator()->Register<CalendarChanged>(
        bind(this, [this](const CalendarChanged&) { tellClosed(); }));
    _mineRenderer->onExit.add(bind(this, &MineScreen::exitMine_handler));
    _mineRenderer->onMineFinished.add(bind(this, &MineScreen::mineFinished_handler));
    _mineRenderer->onBreakTileFinished.add(bind(this, &MineScreen::updateTilesToDig));
    _mineRenderer->getNode()->setVisible(false); // until a floor stands
    getNode()->addChild(_mineRenderer->getNode());
    _core->onLastMoment.add(bind(_mineRenderer.get(), &MineRenderer::prepareToLeave));
    setupUI();
}

// Loading

void MineScreen::showStart() {
    MapLocation* location = _core->getMapManager()->getLocation(getMineId());
    // Its event may have ended while he was in the shop.
    bool isOver = _data["back"].toBool() && MapManager::isMineDisabled(_core, getMineId());
    _loads = !location->isRefreshing() && !isOver;
    _wasFloorShown = _wasToldClosed = false;
    if (VideoRewardsManager* videos = VideoRewardsManager::of(_core)) videos->preloadInterstitials();
    // The way back doesn't lead here again.
    if (!_loads)
        return _core->showScreen(ScreenType::MAP_SHELVES, Dynamic::object(), {.addCurrentScreenToScreenStack = false});
    load();
}

void MineScreen::load() {
    int event = _core->getMapManager()->getLocation(getMineId())->getEventId();
    _mineLoader->load(getMineId(), _core->getStoriesManager()->getSegmentedRegionId(event),
                      bind(this, &MineScreen::mineLoadedHandler));
}

/// Also called for each further floor.
void MineScreen::mineLoadedHandler() {
    _mineRenderer->setInteractable(true);
    _mineRenderer->render(bind(this, &MineScreen::floorDrawn), _mineLoader);
    if (!_mineLoader->isTowerFloor()) return _core->getTopMenu()->setupBars({});
    _core->getTopMenu()->setupBars(
        {.xp = false, .energy = false, .coins = false, .gems = false, .towerEnergy = true, .towerCoins = true});
    _core->getTopMenu()->showTowerCrownsPanel(_mineLoader->getTowerFloor());
}

void MineScreen::floorDrawn() {
    _core->getMineCamera()->enable();
    _core->getMineCamera()->clearTouches();
    uncoverHero();
    _core->setTitle(getTopTitle());
    showEnd();
    const Character& hero = *_mineRenderer->getCharacter();
    for (const Ref<MineTile>& tile : _mineLoader->getTiles())
        if (tile->beacon) tile->beacon->feelWeight(hero.mineX, hero.mineY);
    _mineLoader->adhocMusicLoad();
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    if (std::exchange(_wasFloorShown, true) && videos) videos->showInterstitials("change_level", getMineId());
    INpcQuests::instance->doQuestAction(QuestAction::create("get", _mineLoader->getMineId(), "create_mine"));
}

/// A plan may have put him under fog, from where he could go nowhere.
void MineScreen::uncoverHero() {
    Character& hero = *_mineRenderer->getCharacter();
    MineTile* tile = _mineLoader->getTileAt(hero.mineX, hero.mineY);
    if (!tile || tile->isVisible()) return;
    tile->setVisible(true);
    tile->updateRenderers();
    _mineRenderer->updateCameraBounds();
    _mineRenderer->focus(hero.mineX, hero.mineY, {.force = true});
    _core->showWarning(LocalizationManager::trans("GUI2971"));
    MurroError::warning("MineRenderer.render", "_shadowMap.visible=false at pos=" + formatNumber(hero.mineX) + "," +
                                                   formatNumber(hero.mineY) + ", mine_id=" + formatNumber(getMineId()) +
                                                   ",floor" + formatNumber(_mineLoader->getFloorId()));
}

void MineScreen::showEnd() {
    onMineEnter.dispatch(getMineId());
    MineGuest::tell(&MineGuest::floorReady, _mineLoader.get());
    _core->getGameManagers()->getMurroSkinManager()->getMurroSkinChangeSignal().add(
        bind(this, &MineScreen::refreshMurroSkin));
    INpcQuests::instance->onChange.add(bind(this, &MineScreen::questChanged));
    INpcQuests::instance->onActiveObjectiveWithNpcReady.add(
        bind(_mineRenderer.get(), &MineRenderer::parsePossibleNpcsForQuest));
    CampGuest::onChanged.add(bind(this, &MineScreen::invalidateStoryPassElement));
    _core->getTopMenu()->onStoryPassBarClicked.add(bind(this, &MineScreen::openStoryPass));
    AbstractScreen::showEnd();
    if (_wasFloorShown) // else the change of screens ends here, and tells it
        TimeTracking::stopTrackSwitchScreen(screenId, _core->getDataManager());
    _core->getCurtain()->hideSwitchLoading();
    _core->getCurtain()->hideIntroLoading();
    PaymentPopupFactory::openWaitingForAccount(_core);
    showTileCount();
    int event = _core->getMapManager()->getLocation(getMineId())->getEventId();
    if (_core->getStoriesManager()->isStoryActive(event)) return;
    GTween::delay(0, bind(this, [this] { // it has ended while the mine was loading
                      _core->showScreen(ScreenType::CAMP_UPPER,
                                        Dynamic::object({{"showWarning", LocalizationManager::trans("WAR213")}}));
                  }));
}

/// Some events close their mines before the end. He may dig on, but needs to know.
void MineScreen::tellClosed() {
    if (!isShown() || _wasToldClosed) return;
    _wasToldClosed =
        MineGuest::ask(&MineGuest::closesMinesOf, _core->getMapManager()->getLocation(getMineId())->getEventId());
    if (_wasToldClosed) _core->showWarning(LocalizationManager::trans("EVE003"));
}

/// Somebody comes or goes with a step of a quest.
void MineScreen::questChanged(const QuestChange& change) {
    if (change.place != QuestChange::FLOOR ||
        !_core->getReplacesManager()->isMeant(change.mineId, _mineLoader->getMineId()) ||
        change.floorId != _mineLoader->getFloorId())
        return;
    if (change.kind == QuestChange::SPAWN_NPC) _mineLoader->spawnNpc(change.objectId, change.column, change.row);
    else if (MineTile* tile = _mineLoader->getTileAt(change.column, change.row)) tile->removeNpc(false);
}

void MineScreen::hideStart() {
    _TESTER_dismissMassDig();
    INpcQuests::instance->onChange.remove(bind(this, &MineScreen::questChanged));
    INpcQuests::instance->onActiveObjectiveWithNpcReady.remove(
        bind(_mineRenderer.get(), &MineRenderer::parsePossibleNpcsForQuest));
    _core->getGameManagers()->getMurroSkinManager()->getMurroSkinChangeSignal().remove(
        bind(this, &MineScreen::refreshMurroSkin));
    if (_loads) {
        _mineLoader->cancel();
        reportHero();
        _mineRenderer->clear();
        const ScreenManager& screens = *_core->getScreenManager();
        bool goesHome =
            screens.getShowingScreen() == ScreenType::CAMP_UPPER || screens.getShowingScreen() == ScreenType::CITY;
        bool isSentHome = !screens.getShowingData()["showWarning"].isNull(); // then he reads why, and no advert
        VideoRewardsManager* videos = VideoRewardsManager::of(_core);
        if (videos && goesHome && !isSentHome) videos->showInterstitials("exit_mine", getMineId());
    }
    _mineRenderer->handleScreenHide();
    if (_finderButton) _finderButton->dispose();
    _finderButton = nullptr;
    _ui->getRoot()->disposeChildren();
    _tileCount = nullptr;
    _core->getMineCamera()->disable();
    if (_core->isMemoryCleaned()) {
        _mineLoader->disposeUsedAssets();
        _mineRenderer->disposeTexture();
    }
    CampGuest::onChanged.remove(bind(this, &MineScreen::invalidateStoryPassElement));
    _core->getTopMenu()->onStoryPassBarClicked.remove(bind(this, &MineScreen::openStoryPass));
    _core->getTopMenu()->setStoryPassBarVisibility(false);
    _core->getTopMenu()->hideTowerCrownsPanel();
    AbstractScreen::hideStart();
}

void MineScreen::reportHero() {
    if (!_mineRenderer || !_mineRenderer->getNode()->isVisible()) return; // he hasn't set foot on that floor yet
    const Character& hero = *_mineRenderer->getCharacter();
    _core->getDataManager()->leaveMine(getMineId(), _mineLoader->getFloorId(), hero.mineX, hero.mineY);
}

void MineScreen::refreshMurroSkin() {
    Character& hero = *_mineRenderer->getCharacter();
    if (_core->getGameManagers()->getMurroSkinManager()->isCorrectSkinDisplayed(hero.getActiveSkinId()))
        hero.refreshState();
    else hero.getCharacterSpineAnimation()->refreshAtSamePosition();
}

// Other floors, and out

void MineScreen::exitMine_handler(int exitId, const std::string& direction) {
    if (!_core || _core->isDisposed() || _core->isChangingScreen()) return;
    bool up = direction == "up";
    if (!up && _mineLoader->isTowerFloor()) {
        // the back key may have asked while he looked at his crown
        _core->getPopupManager()->hideDialogsByClass(Class::of<ExitGamePopup>());
        return exitMine();
    }
    bool takesTurns = !_core->getLoadersManager()->getLocationLoader()->getRotationKeys(getMineId()).empty();
    if (up && (_mineLoader->getFloorId() == 1 || takesTurns)) {
        _core->getPopupManager()->showDialog<LeaveMinePopup>(
            Dynamic::object({{"mineRenderer", Dynamic(_mineRenderer.get())}}));
        return;
    }
    TimeTracking::startTrackMineChangedLevel(getMineId(), _core->getDataManager());
    if (_core->getSoundManager()) _core->getSoundManager()->playSound("SND_ENTER_FLOOR");
    rebuild(bind(this, [this, exitId, direction] { _mineLoader->changeLevel(exitId, direction); }));
}

/// Who has gone on doesn't wait for it: the mine is new when he comes again.
void MineScreen::rebuild(const Callback<>& build) {
    if (isHidden()) return;
    auto begin = [this, build] {
        if (!isHidden()) {
            _mineRenderer->clear();
            build();
        } else if (!_core->isChangingScreen()) {
            _core->getCurtain()->hideSwitchLoading(); // nobody else would
        }
    };
    _core->getCurtain()->showLoading(bind(this, begin), false, bind(this, &MineScreen::exitMine));
}

void MineScreen::exitMine() {
    const MapLocation& mine = *_core->getMapManager()->getLocation(getMineId());
    bool isOnMap = mine.getEventId() > 0 || _core->getLoadersManager()->getAtlasLoader()->getByRegionFilter(
                                                mine.getRegionId(), mine.mobile_filter) > 0;
    if (_mineLoader->isTowerFloor()) _core->showScreen(ScreenType::TOWER_SCREEN, Dynamic::object({{"tabIndex", 2}}));
    else if (!isOnMap) _core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object());
    else MapManager::openMapOf(_core, getMineId());
}

bool MineScreen::handleSystemBackButton() {
    if (!_mineRenderer->isInteractable()) return false;
    return _core->isBackPossible() && _core->hasCampUpperInScreenStack() && _core->back();
}

void MineScreen::clearDiggingQueue() {
    if (_mineRenderer) _mineRenderer->getCharacter()->diggingQueue->clear();
}

// The last tile of a location

void MineScreen::mineFinished_handler() {
    MapLocation* location = _core->getMapManager()->getLocation(_mineLoader->getMineId());
    INpcQuests::instance->doQuestAction(QuestAction::create("get", location->def_id, "clear_mine"));
    MineGuest::tell(&MineGuest::mineFinished, location->getEventId());
    bool refreshable = location->isRefreshable();
    if (_mineLoader->isTowerFloor() ||
        (location->getRewardExp(_mineLoader->getSegmentedRegionId()) < 1 && !refreshable))
        return;
    AchievementManager* achievements = _core->getAchievementManager();
    if (refreshable) {
        achievements->achievementChange("refresh_mine", "collect", 0, 1);
        achievements->achievementChange("refresh_mine", "collect", location->def_id, 1);
    } else if (!location->getEventId()) {
        achievements->achievementChange("clear_mine", "collect", 0, 1);
        achievements->achievementChange("clear_mine", "collect", location->getRegionId(), 1);
    }
    if (refreshable) {
        location->setRefreshTime(ServerTime::getTimestamp() + location->reset_cd);
        GTween::delay(0, bind(location, &MapLocation::refreshMineCompleted));
    }
    _core->getPopupManager()->showDialog(
        "MineFinishedPopup",
        Dynamic::object({{"location", Dynamic(location)}, {"callback", bind(this, &MineScreen::mineRefresh_handler)}}));
}

void MineScreen::mineRefresh_handler() { rebuild(bind(this, &MineScreen::load)); }

// What lies over the mine

std::string MineScreen::getTopTitle() const {
    if (!_mineLoader || _mineLoader->isTowerFloor()) return "";
    std::string name = _core->getMapManager()->getLocation(getMineId())->getName();
    return Session::isTester() ? name + " lvl " + formatNumber(_mineLoader->getFloorId()) : name;
}

/// So many tiles of the location are dug. It goes when all are.
void MineScreen::showTileCount() {
    _ui->getRoot()->disposeChildren();
    _tileCount =
        GPrototypeFactory::create<GUIElement>(*_core->getPrototypesCache()->get("assets/hud/tile_count_prototype.xml"));
    _tileCount->getChildByName("caption")->setModel(LocalizationManager::trans("GUI3618"));
    _ui->getRoot()->addChild(_tileCount);
    fitScreen(); // each floor has a new one
    updateTilesToDig();
    invalidateStoryPassElement();
    if (!TileFinderManager::isOwned(*_core) || _core->getMapManager()->getLocation(getMineId())->reset_cd) return;
    Ref<GUITileFinderButtonElement> finder = make<GUITileFinderButtonElement>();
    finder->setAnchorX(420);
    _tileCount->addChild(finder);
    _finder = finder.get();
    _finderButton = Button::create(finder, bind(this, &MineScreen::finderTapped), _core);
    invalidateTileFinderElement();
}

void MineScreen::updateTilesToDig() {
    if (!_tileCount) return;
    int dug = _mineLoader->getProgress(), all = _mineLoader->getProgressMax();
    _tileCount->getChildByName("count")->setModel(GameHelper::formatNumber(dug) + " / " +
                                                  GameHelper::formatNumber(all));
    _tileCount->setVisible(dug < all);
    _core->getTopMenu()->setMineProgress(
        dug, all, _core->getMapManager()->getLocation(getMineId())->getRewardExp(_mineLoader->getSegmentedRegionId()));
}

/// Each dig in the story's mines brings on its pass. The counter of tiles makes room for it.
void MineScreen::invalidateStoryPassElement() {
    constexpr int BELOW_PASS = 300, ALONE = 150;
    TopMenu& menu = *_core->getTopMenu();
    CampGuest::StoryPass pass = CampGuest::ask(&CampGuest::getStoryPass);
    bool isOfStory = !_core->getMapManager()->getLocation(getMineId())->getEventId() && !_mineLoader->isTowerFloor();
    menu.invalidateStoryPassProgress(pass.progress, pass.getCount(), pass.unclaimed);
    menu.setStoryPassBarVisibility(isOfStory && pass.active);
    if (_tileCount) _tileCount->setAnchorY(menu.isStoryPassBarVisible() ? BELOW_PASS : ALONE);
}

void MineScreen::openStoryPass() {
    if (!_mineRenderer->isInteractable()) return;
    _mineRenderer->getCharacter()->stopWalk();
    _core->showScreen(ScreenType::STORYPASS_SCREEN, Dynamic::object());
}

void MineScreen::fitScreen() {
    constexpr int OVER_THE_EDGE = -40, BELOW_THE_BARS = 110;
    if (_tileCount) _tileCount->setAnchorX(_core->getScreenShape()->hasNotch() ? BELOW_THE_BARS : OVER_THE_EDGE);
    _mineRenderer->viewChanged();
    GPoint window(Screen::screenWidth, Screen::screenHeight);
    if (std::exchange(_window, window) != window) _mineRenderer->findHero();
}

void MineScreen::update_protected(double) { invalidateTileFinderElement(); }

void MineScreen::invalidateTileFinderElement() {
    if (!_finder) return;
    using Finder = GUITileFinderButtonElement;
    const TileFinderManager& finder = *_core->getGameManagers()->getTileFinderManager();
    bool isOn = finder.wasActivatedInLocation(getMineId()), isCharged = finder.getRemainingTime() <= 0;
    if (_mineLoader->getProgressMax() - _mineLoader->getProgress() > finder.getThreshold())
        _finder->setIconState(Finder::STATE_INACTIVE);
    else if (_finder->getIconState() != Finder::STATE_USE) // that it stays until he leaves
        _finder->setIconState(isCharged ? Finder::STATE_ACTIVATE : isOn ? Finder::STATE_USE : Finder::STATE_CHARGE);
}

void MineScreen::finderTapped() {
    if (_core->getGameManagers()->getTileFinderManager()->wasActivatedInLocation(getMineId()))
        return _mineLoader->findTile();
    _core->getPopupManager()->showDialog<TileFinderPopup>(
        Dynamic::object({{"tiles_left", _mineLoader->getProgressMax() - _mineLoader->getProgress()}}));
}

void MineScreen::onDispose() {
    if (_mineLoader) _mineLoader->dispose();
    AbstractScreen::onDispose();
}
