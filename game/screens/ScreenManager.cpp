#include "game/screens/ScreenManager.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/records/INpcQuests.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/tracking/TimeTracking.h"
#include "game/screens/AbstractScreen.h"
#include "game/screens/Curtain.h"
#include "game/screens/DecalTarget.h"
#include "game/screens/LoadTally.h"
#include "game/screens/MouseLock.h"
#include "game/screens/NoticeScreen.h"
#include "game/screens/PopupManager.h"
#include "game/screens/templates/HostScreen.h"
#include "game/screens/utils/GameHelper.h"
#include "host/services/IVideoManager.h"
#include <algorithm>

static const Register<ScreenManager, GComponent> registered("ScreenManager");

namespace {

/// All screens, in the order in which they lie over each other. Each is found by the name of its class; until its
/// feature is built a notice stands in for it.
struct ScreenEntry {
    const std::string& id;
    const char* screenClass;
    struct {
        bool main = false, showLoading = false, ofCamp = false;
    } flags = {};
};
const std::vector<ScreenEntry>& entries() {
    static const std::vector<ScreenEntry> all = {
        {ScreenType::SHOP, "ShopScreen"},
        {ScreenType::TIERED_OFFER, "TieredOfferScreen"},
        {ScreenType::STORAGE, "StorageScreen"},
        {ScreenType::CAMP_UPPER, "CampUpperScreen", {.main = true}},
        {ScreenType::CAMP_LOWER, "CampLowerScreen", {.showLoading = true, .ofCamp = true}},
        {ScreenType::MINE, "MineScreen", {.main = true}},
        {ScreenType::MAP_SHELVES, "MapManagerScreen", {.main = true}},
        {ScreenType::MAP, "MapScreen", {.main = true}},
        {ScreenType::QUEST, "QuestScreen", {.showLoading = true}},
        {ScreenType::CITY, "CityScreen", {.main = true}},
        {ScreenType::PRODUCTION_CARAVAN, "ProductionCaravanScreen", {.showLoading = true, .ofCamp = true}},
        {ScreenType::PRODUCTION_KITCHEN, "ProductionKitchenScreen", {.showLoading = true, .ofCamp = true}},
        {ScreenType::PRODUCTION_METALURG, "ProductionMetalurgScreen", {.showLoading = true, .ofCamp = true}},
        {ScreenType::PRODUCTION_OPTIONS, "ProductionSlotOptionsScreen", {.ofCamp = true}},
        {ScreenType::MUSEUM, "MuseumScreen", {.main = true}},
        {ScreenType::STORY_DETAIL, "StoryDetailScreen", {.main = true}},
        {ScreenType::EVENT_PASS, "StoryPassScreenBehaviour", {.showLoading = true}},
        {ScreenType::EVENT_SCREEN, "EventScreen", {.main = true, .showLoading = true}},
        {ScreenType::TEAM, "TeamScreen", {.showLoading = true}},
        {ScreenType::TEAM_CHEST, "TeamChestScreen", {.showLoading = true}},
        {ScreenType::CRAFTING_EVENT_SCREEN, "CraftingEventScreen"},
        {ScreenType::COOKING_EVENT_SCREEN, "CookingEventScreen"},
        {ScreenType::DAILY_TASKS, "DailyTasksScreen", {.showLoading = true}},
        {ScreenType::TOWER_SCREEN, "TowerScreenBehaviour", {.main = true, .showLoading = true}},
        {ScreenType::STORYPASS_SCREEN, "StoryPassScreenBehaviour", {.main = true, .showLoading = true}},
        {ScreenType::BUILDER_EVENT_SCREEN, "BuilderEventScreenBehaviour", {.main = true, .showLoading = true}},
    };
    return all;
}

/// Then the player gets his input back, whatever hangs.
constexpr double LONGEST_SWITCH = 150; // seconds; actions are sent again for up to 114, a silent file is asked for 125

LoadTally loads;

/// Another page than the one that is shown, another tab, something to say.
bool asksForMore(const Dynamic& wanted, const Dynamic& shown) {
    return std::ranges::any_of(wanted.keys(), [&](const std::string& key) {
        return key != "previous" && key != "back" && !wanted[key].isNull() && !(wanted[key] == shown[key]);
    });
}

} // namespace

const Class* ScreenManager::findScreenClass(const std::string& name) const { return Class::find(name); }

void ScreenManager::setup(Core* core) {
    _core = core;
    for (const ScreenEntry& entry : entries()) {
        bool isOldJournal = entry.id == ScreenType::QUEST && !INpcQuests::IS_NEW_QUEST_SCREEN;
        const Class* found = findScreenClass(isOldJournal ? "QuestScreenOld" : entry.screenClass);
        if (found && Screens::find(entry.id)) found = &Class::of<HostScreenHolder>(); // built from a template
        GComponent* component = GNode::createWithComponent(found ? *found : Class::of<NoticeScreen>(), entry.id);
        auto* screen = dynamic_cast<AbstractScreen*>(component);
        if (!screen) {
            MurroError::error("ScreenManager.setup", std::string(entry.screenClass) + " is no screen");
            continue;
        }
        screen->screenId = entry.id;
        screen->isMainScreen = entry.flags.main;
        screen->showLoading = entry.flags.showLoading;
        getNode()->addChild(screen->getNode());
        screen->setup(core);
        screen->getNode()->setActive(false);
        _screens.push_back(screen);
    }
    for (const ScreenEntry& entry : entries())
        if (entry.flags.ofCamp) getScreen(ScreenType::CAMP_UPPER)->addSlaveScreen(getScreen(entry.id));
}

AbstractScreen* ScreenManager::getScreen(const std::string& id) const {
    for (const WeakRef<AbstractScreen>& screen : _screens)
        if (screen && screen->screenId == id) return screen;
    return nullptr;
}

std::string ScreenManager::getActiveScreen() const {
    return _activeScreen.screen ? _activeScreen.screen->screenId : "";
}
std::string ScreenManager::getShowingScreen() const {
    return _showingScreen.screen ? _showingScreen.screen->screenId : "";
}

// A change begins

/// During a change the newest request counts: what is under way ends in it.
void ScreenManager::showScreen(std::string id, const Dynamic& screenData, const ScreenOptions& options) {
    if (!_core) return MurroError::warning("ScreenManager.showScreen", "core is null!");
    if (id.empty()) {
        MurroError::warning("ScreenManager.showScreen", "p_screenId=" + id);
        id = ScreenType::CAMP_UPPER;
    }
    AbstractScreen* target = getScreen(id);
    if (!target) return MurroError::warning("ScreenManager.showScreen", "There is no screen " + id);
    Dynamic data = screenData.isNull() ? Dynamic::object() : screenData;
    // Another mine, town or page of the map is another place, though its screen has the same id.
    bool isHere = id == getShowingScreen() && !(target->isMainScreen && asksForMore(data, _showingScreen.data));
    if (isHere && !options.force) return;

    if (_phase == Phase::COMING) _currentMainScreen = _prevMainScreen; // nobody has seen the one that was coming
    else if (_currentMainScreen) _prevMainScreen = _currentMainScreen;
    if (AbstractScreen* master = target->getMasterScreen()) _currentMainScreen = master;
    else if (target->isMainScreen) _currentMainScreen = target;
    data.set("previous", getActiveScreen().empty() ? Dynamic() : Dynamic(getActiveScreen()));
    _showingScreen = {target, data};
    _wanted = options;
    if (!options.addCurrentScreenToScreenStack && _prevMainScreen) removeFromScreenStack(_prevMainScreen->screenId);
    loads.begin();
    _core->setChangingScreen(true);
    _core->getCurtain()->disableMouse(MouseLock::SCREEN_MANAGER_LOCK);
    GameHelper::disposeTween(_watchdog);
    _watchdog = GTween::delay(LONGEST_SWITCH, bind(this, &ScreenManager::giveUp));
    Phase before = std::exchange(_phase, Phase::COMING);
    onShowScreen.dispatch(id);
    if (before == Phase::STILL) startSwitch();
    // A screen may send the player on while it is being shown: it has to be through with that first.
    if (before == Phase::SHOWING) GTween::delay(0, bind(this, &ScreenManager::startSwitch));
}

/// What takes time is covered first.
void ScreenManager::startSwitch() {
    bool covers = _wanted.loading;
    if (isSwitchWithoutAtlasLoading()) covers = _showingScreen.screen->showLoading && !isLeftShown();
    else TimeTracking::startTrackSwitchScreen(getShowingScreen(), _showingScreen.data, _core->getDataManager());
    if (covers && !_isCovered)
        _core->getCurtain()->showLoading(bind(this, &ScreenManager::loading_shown), _wanted.initialLoading);
    else switchScreen();
}

void ScreenManager::loading_shown() {
    if (_phase != Phase::COMING) return;
    _isCovered = true;
    switchScreen();
}

/// The place stays the same and lies ready below. The mine is always entered anew.
bool ScreenManager::isSwitchWithoutAtlasLoading() const {
    return _prevMainScreen && _prevMainScreen == _currentMainScreen && _prevMainScreen->screenId != ScreenType::MINE &&
           !_wanted.force && _prevMainScreen->isShown() && !beginsAnew();
}

/// It lies ready, but with something else on it.
bool ScreenManager::beginsAnew() const {
    const AbstractScreen* target = _showingScreen.screen;
    return target->isMainScreen && !target->isHidden() && asksForMore(_showingScreen.data, target->getData());
}

// From one place to another

void ScreenManager::switchScreen() {
    if (isSwitchWithoutAtlasLoading()) return switchScreenWithoutAtlasLoading();
    if (!_activeScreen.screen) return showTarget();
    _activeScreen.screen->hide(bind(this, [this](AbstractScreen*) {
        endWaiting(nullptr);
        showTarget();
    }));
}

/// All that was left under another screen, but for the place where he is. The uppermost first: it may show the pictures of
/// what lies below it.
void ScreenManager::endWaiting(const AbstractScreen* place) {
    for (auto screen = _screens.rbegin(); screen != _screens.rend(); ++screen)
        if (*screen && screen->get() != place && !(*screen)->isHidden()) (*screen)->hide();
}

void ScreenManager::showTarget() {
    if (!_showingScreen.screen) return;
    activateShowingScreen();
    _activeScreen.screen->show(_activeScreen.data, bind(this, &ScreenManager::screenShow_handler));
}

void ScreenManager::activateShowingScreen() {
    removeFromScreenStack(getShowingScreen());
    _screenStack.push_back(_showingScreen);
    _activeScreen = _showingScreen;
    _phase = Phase::SHOWING;
}

/// One from which the player was sent on comes too late.
bool ScreenManager::isWanted(AbstractScreen* screen) const {
    return _core && _phase == Phase::SHOWING && _activeScreen.screen == screen;
}

void ScreenManager::screenShow_handler(AbstractScreen* screen) {
    if (!isWanted(screen)) return;
    IVideoManager* video = _core->getVideoManager();
    bool playing = video && video->isVideoPlaying();
    switchScreenEnd();
    _core->setTitle(screen->getTopTitle());
    if (playing) hideScreenDuringVideo(screen);
    else finish();
}

// Over the same place

/// It waits as it was, below the one that goes.
bool ScreenManager::isLeftShown() const {
    AbstractScreen *target = _showingScreen.screen, *active = _activeScreen.screen;
    return target->isShown() && !target->isHidden() && active && !active->isMainScreen &&
           (target->isMainScreen || _showingScreen.data["back"].toBool());
}

void ScreenManager::switchScreenWithoutAtlasLoading() {
    AbstractScreen *target = _showingScreen.screen, *active = _activeScreen.screen;
    bool stays = target == active && active->isShown(), wasBelow = isLeftShown(); // `stays`: back before it was gone
    bool isBack = _showingScreen.data["back"].toBool();
    if (stays) _showingScreen = _activeScreen;
    else if (wasBelow) _showingScreen.data = target->getData();
    activateShowingScreen();
    if (stays) return switchedWithoutAtlasLoading(target);
    if (!target->showLoading) moveToFront(target);
    // Nothing waits over a place that is seen again, nor over a screen that begins anew.
    if (target->isMainScreen || (!wasBelow && !target->isHidden())) endWaiting(_currentMainScreen);
    if (wasBelow || isBack || !active->isShown()) active->hide();
    else active->pauseScreen();
    if (wasBelow) return switchedWithoutAtlasLoading(target);
    target->show(_activeScreen.data, bind(this, &ScreenManager::switchedWithoutAtlasLoading));
}

void ScreenManager::switchedWithoutAtlasLoading(AbstractScreen* screen) {
    if (!_core) return MurroError::warning("ScreenManager.handler_switchWithoutAtlasLoading", "Core is null!");
    if (!isWanted(screen)) return;
    switchScreenEnd();
    if (screen->showLoading) moveToFront(screen);
    for (const WeakRef<AbstractScreen>& other : _screens) // those that wait stay as they are, unseen
        if (other) other->getNode()->setActive(other == screen);
    screen->unpauseScreen();
    _core->setTitle(screen->getTopTitle());
    finish();
}

void ScreenManager::moveToFront(AbstractScreen* screen) {
    if (GNode* parent = screen->getNode()->getParent()) parent->putChildToFront(screen->getNode());
}

// Its end

void ScreenManager::switchScreenEnd() {
    if (!_core) return;
    bool isPlace = getActiveScreen() == ScreenType::CITY || getActiveScreen() == ScreenType::MINE;
    MurroError::info("[ScreenLoading] " + getActiveScreen() + " " + (isPlace ? loads.end() : ""));
    _core->setChangingScreen(false);
    onScreenChanged.dispatch(_activeScreen.screen);
}

void ScreenManager::finish() {
    if (!_core) return;
    GameHelper::disposeTween(_watchdog);
    PopupManager* popups = _core->getPopupManager();
    if (popups && popups->getNode()) popups->getNode()->setActive(true);
    _phase = Phase::STILL;
    _isCovered = _hasGivenUp = false;
    _core->rest();
    _core->getCurtain()->enableMouse(MouseLock::SCREEN_MANAGER_LOCK);
    _core->getCurtain()->hideSwitchLoading();
    _core->getCurtain()->hideIntroLoading();
    TimeTracking::stopTrackSwitchScreen(getActiveScreen(), _core->getDataManager());
}

/// Something hangs: the player gets back the screen that he came from, and in any case his input.
void ScreenManager::giveUp() {
    MurroError::warning("ScreenManager.showScreen", getShowingScreen() + " never came", false);
    if (_phase == Phase::SHOWING && isBackPossible() && !std::exchange(_hasGivenUp, true)) return void(back());
    _showingScreen = _activeScreen;
    switchScreenEnd();
    finish();
}

void ScreenManager::resetActiveScreen() {
    if (_phase != Phase::STILL || !_activeScreen.screen) return;
    _phase = Phase::COMING;
    _core->getCurtain()->disableMouse(MouseLock::SCREEN_MANAGER_LOCK);
    _activeScreen.screen->hide(bind(this, [this](AbstractScreen*) {
        if (_showingScreen.screen == _activeScreen.screen) showTarget();
        else startSwitch(); // he has asked for another one meanwhile
    }));
}

void ScreenManager::hideScreenDuringVideo(AbstractScreen* screen) {
    if (!screen) screen = _activeScreen.screen;
    IVideoManager* video = _core ? _core->getVideoManager() : nullptr;
    if (!screen || !video) return;
    if (_core->getPopupManager() && _core->getPopupManager()->getNode())
        _core->getPopupManager()->getNode()->setActive(false);
    screen->getNode()->setActive(false);
    video->onVideoFinished().addOnce(bind(this, [this, hidden = WeakRef<AbstractScreen>(screen)] {
        if (hidden && !hidden->isHidden()) hidden->getNode()->setActive(true);
        if (_phase != Phase::COMING) finish();
    }));
}

/// A film that begins forgets who waited for the last one: whoever starts it says himself that it is over.
void ScreenManager::showScreenAfterVideo() {
    if (!_activeScreen.screen) return;
    _activeScreen.screen->getNode()->setActive(true);
    if (_phase != Phase::COMING) finish();
}

// The way back

bool ScreenManager::back(bool loading) {
    if (!isBackPossible()) {
        MurroError::warning("Core.back", "_screenStack.length=" + formatNumber(int(_screenStack.size())));
        return false;
    }
    _screenStack.pop_back();
    ScreenData target = _screenStack.back();
    if (!target.screen) return false;
    target.data.set("back", true);
    showScreen(target.screen->screenId, target.data, {.loading = loading});
    return true;
}

void ScreenManager::removeFromScreenStack(const std::string& screenId) {
    std::erase_if(_screenStack,
                  [&](const ScreenData& entry) { return !entry.screen || entry.screen->screenId == screenId; });
}

std::string ScreenManager::getPreviousScreenId() const {
    return isBackPossible() ? _screenStack[_screenStack.size() - 2].screen->screenId : "";
}

bool ScreenManager::hasCampUpperInScreenStack() const {
    return std::any_of(_screenStack.begin(), _screenStack.end(), [](const ScreenData& entry) {
        return entry.screen && entry.screen->screenId == ScreenType::CAMP_UPPER;
    });
}

// The active screen

void ScreenManager::update(double delta) {
    if (_activeScreen.screen) _activeScreen.screen->update(delta);
}

bool ScreenManager::onSystemBackButton() { return _activeScreen.screen && _activeScreen.screen->onSystemBackButton(); }

void ScreenManager::onError() {
    hideAllTextInputs();
    if (_activeScreen.screen) _activeScreen.screen->onError();
}

void ScreenManager::hideAllTextInputs() {
    if (_activeScreen.screen) _activeScreen.screen->hideTextInputs();
}

void ScreenManager::restoreTextInputs() {
    if (_activeScreen.screen) _activeScreen.screen->restoreTextInputs();
}

// Where rewards fly to

void ScreenManager::setBottomMenu(GUIElement* bottomMenu) { _bottomMenu = bottomMenu; }

/// What has no counter goes into the storage; a thing that a quest asks for goes to the quests.
GUIElement* ScreenManager::getDecalTargetElement(const std::string& type, int id, bool allowBottomMenuTargets) const {
    if (std::optional<GUIElement*> counter = DecalTarget::find(type, id)) return *counter;
    if (!allowBottomMenuTargets || !_bottomMenu || !_bottomMenu->isVisible()) return nullptr;
    bool isForQuest = type == ItemType::TOKEN && _core->getLoadersManager()->getTokensLoader()->getQuestId(id) > 0;
    if (type != ItemType::TOKEN && type != ItemType::MURRO_SKIN && type != ItemType::TABLET &&
        type != ItemType::USABLE && type != ItemType::MATERIAL)
        return nullptr;
    GUIElement* button = _bottomMenu->getChildByName(isForQuest ? "quest" : "storage", true);
    return button && button->isVisible() ? button->getChildByName(isForQuest ? "quest_icon" : "storage_icon", true)
                                         : nullptr;
}

void ScreenManager::onEndDecal(GUIElement* target) {
    if (target) DecalTarget::tell(&DecalTarget::decalLanded, *target);
}

void ScreenManager::onDispose() { GComponent::onDispose(); }
