// Changing screens, covering the time that it takes, and telling the player what went wrong.
#include "base/Class.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/SystemUtil.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/login/LoginManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/people/teams/TeamsManager.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/NoConnectionIndicator.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/AbstractScreen.h"
#include "game/screens/ErrorView.h"
#include "game/screens/MouseLock.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/loading/ILoadingSnapshot.h"
#include "game/screens/loading/LoadingNew.h"
#include "game/screens/loading/LoadingProgressCounterManager.h"
#include "game/screens/popups/LoadingPopup.h"
#include "game/screens/popups/WarningPopup.h"
#include "game/screens/utils/GameHelper.h"
#include "host/services/IDevConsole.h"
#include "host/services/IPushNotificationExtension.h"
#include "host/services/StaticNativeExtension.h"
#include <algorithm>
#include <cmath>
#include <functional>

namespace {

constexpr int HTTP_NOT_FOUND = 404;        // nobody answered
constexpr int STACK_LINES = 10;
constexpr double HIDE_DELAY = 0.1;

std::string shortInfo() { return "UID: " + Session::getUid() + " | DID: " + AuthDeviceId::getDeviceId(); }

/// Trouble with rewarded videos is counted apart.
bool isAboutVideos(const std::string& message) {
    for (const char* action : {"process_waiting_rewards", "schedule_ltf_video_reward",
                               "schedule_no_energy_video_reward", "schedule_wheel_of_fortune_video_reward",
                               "schedule_achievement_video_reward", "PrepareVideoAdForTaskCooldownRevoke"})
        if (contains(message, action)) return true;
    return false;
}

/// A screen that is made for one event has nothing to show without it: a link in a message may come too late.
bool isItsEventOver(const StoriesManager& stories, const std::string& screen) {
    std::function<bool(int)> isMeant;
    if (screen == ScreenType::CRAFTING_EVENT_SCREEN) isMeant = [&](int id) { return stories.isCraftingEvent(id); };
    else if (screen == ScreenType::COOKING_EVENT_SCREEN) isMeant = [&](int id) { return stories.isCookingEvent(id); };
    else if (screen == ScreenType::TOWER_SCREEN) isMeant = [&](int id) { return stories.isTowerEvent(id); };
    else if (screen == ScreenType::BUILDER_EVENT_SCREEN)
        isMeant = [&](int id) { return stories.getGlobalContractId(id) > 0; };
    else return false;
    return std::ranges::none_of(stories.getStoryInstances(), [&](const StoryDef* story) {
        return stories.isStoryActiveByDef(story, true) && isMeant(story->getId());
    });
}

} // namespace

// Screens

void Core::showScreen(const std::string& p_id, const Dynamic& p_data, bool p_loading, bool p_force,
                      bool p_initialLoading, bool p_addCurrentScreenToScreenStack) {
    if (!_screenManager || _isError) return;
    if (isItsEventOver(*_storiesManager, p_id)) {
        showWarning(getText("GUI3639"));
        if (getShowingScreen().empty()) showScreen(ScreenType::CAMP_UPPER, {}, p_loading, false, p_initialLoading);
        return;
    }
    if (p_id == ScreenType::CAMP_UPPER) // a pack may have come while he was elsewhere
        _screenManager->getScreen(p_id)->onShowEnd.addOnce(bind(this, &Core::showNewPacks));
    _screenManager->showScreen(p_id, p_data, p_loading, p_force, p_initialLoading, p_addCurrentScreenToScreenStack);
    _topMenu->showTopMenu();
    _topMenu->refresh();
}

/// Screens made from templates are shown like all others: by the id in their record.
void Core::showScreenByScreenId(const Dynamic& p_screenId, const Dynamic& p_data, bool p_loading, bool p_force,
                                bool p_initialLoading) {
    showScreen(p_screenId.isText() ? p_screenId.toText() : p_screenId["Type"].toText(), p_data, p_loading, p_force,
               p_initialLoading);
}

void Core::screenChanged() {
    _topMenu->refresh();
    _bottomMenu->refreshAfterScreenChange();
}

/// A place of an event has its map there; other maps are pages of the atlas.
void Core::showMapScreen(int p_region_id, const std::string& p_filter, int p_story_id,
                         const std::string& p_scroll_mobile_filter, int p_locationId) {
    if (p_story_id > 0) return showScreen(ScreenType::EVENT_SCREEN, Dynamic::object({{"eventId", p_story_id}}));
    AtlasLoaderCSV& pages = *_loadersManager->getAtlasLoader();
    int page = pages.getByRegionFilter(p_region_id, p_filter);
    if (!page) return showScreen(ScreenType::MAP_SHELVES, Dynamic::object());
    showScreen(ScreenType::MAP,
               Dynamic::object({{"region", p_region_id},
                                {"filter", p_filter},
                                {"title", LocalizationManager::transToUpperCase(pages.getNameLoc(page))},
                                {"background", pages.getBgGraphics(page)},
                                {"mapId", page},
                                {"scroll_mobile_filter", p_scroll_mobile_filter},
                                {"locationId", p_locationId}}));
}

/// Another city is another screen, though both have the same id.
void Core::showCityScreen(const Dynamic& p_data, bool p_loading) {
    AbstractScreen* city = _screenManager ? _screenManager->getScreen(ScreenType::CITY) : nullptr;
    bool isAnother =
        city && !city->getData().isNull() && city->getData()["city_id"].toInt() != p_data["city_id"].toInt();
    _gameManagers->getRegionsManager()->lastCity = p_data["city_id"].toInt();
    showScreen(ScreenType::CITY, p_data, p_loading, isAnother);
}

std::string Core::getActiveScreen() const { return _screenManager ? _screenManager->getActiveScreen() : ""; }
std::string Core::getShowingScreen() const { return _screenManager ? _screenManager->getShowingScreen() : ""; }

bool Core::back(bool p_loading) {
    if (_isChangingScreen || !_screenManager || !_screenManager->back(p_loading)) return false;
    _topMenu->showTopMenu();
    _topMenu->refresh();
    return true;
}

bool Core::isBackPossible() const { return _screenManager && _screenManager->isBackPossible(); }
bool Core::hasCampUpperInScreenStack() const { return _screenManager && _screenManager->hasCampUpperInScreenStack(); }

void Core::setTitle(const std::string& p_title) {
    if (_topMenu) _topMenu->setTitle(p_title);
}

void Core::setChangingScreen(bool value) { _changingScreenSignal.dispatch(_isChangingScreen = value); }

/// "#KEY" as an element's model stands for the text of that key.
Dynamic Core::dataModelCallback(const Dynamic& p_value) {
    if (!p_value.isText() || !p_value.toText().starts_with("#")) return p_value;
    return LocalizationManager::trans(p_value.toText().substr(1));
}

// Loading

void Core::showLoading(const Dynamic& p_callback, const Dynamic& p_callbackParams, bool p_initialLoading) {
    MurroError::info("Core.showLoading");
    if (p_initialLoading && _initialLoading) {
        _initialLoading->show(p_callback, p_callbackParams);
    } else if (_popupManager) {
        if (_switchScreenLoading) _popupManager->hideDialog(_switchScreenLoading);
        _switchScreenLoading = _popupManager->showDialog<LoadingPopup>(
            Dynamic::object({{"callback", p_callback}, {"callbackParams", p_callbackParams}}), {.alwaysOnTop = true});
    } else {
        p_callback(p_callbackParams);
    }
    _showingLoadingSignal.dispatch(true);
}

void Core::hideSwitchLoading() {
    GTween::delay(HIDE_DELAY, bind(this, [this, shown = WeakRef<AbstractPopup>(_switchScreenLoading)] {
                      if (!shown || shown != _switchScreenLoading || !_popupManager)
                          return;   // another one has taken its place
                      _popupManager->hideDialog(shown);
                      _switchScreenLoading = nullptr;
                      _showingLoadingSignal.dispatch(false);
                  }));
}

void Core::hideIntroLoading() {
    if (_loadingProgress) _loadingProgress->finish(bind(this, &Core::hideLoadingIntro_callback));
    else GTween::delay(HIDE_DELAY, bind(this, &Core::hideLoadingIntro_callback));
}

void Core::hideLoadingIntro_callback() {
    if (!_coreNode || _isError) return;
    _container->setVisible(true);
    if (_initialLoading) _initialLoading->hide();
}

bool Core::isShowingLoading() const { return _switchScreenLoading; }
void Core::setLoadingInfo(const std::string& p_info) { MurroError::info("Loading: " + p_info); }

void Core::setLoadingProgressStep(const std::string& p_step_id) {
    // Whoever logs in from the game leaves it: what he did meanwhile would belong to nobody.
    if (p_step_id == LoadingProgressCounterManager::LOGIN && isInGame() && !isShowingLoading()) showLoading();
    if (_loadingProgress) _loadingProgress->setStep(p_step_id);
}

void Core::onLoadingProgress(double p_value, const std::string& p_text) {
    if (_initialLoading) _initialLoading->setProgressWithText(p_value, p_text);
}

void Core::displayPidInLoading() {
    if (_initialLoading) _initialLoading->setPidText(Session::getUid());
}

ILoadingSnapshot* Core::getLoadingSnapshot() {
    if (!_loadingSnapshot) _loadingSnapshot = LoadingSnapshotFactory::createLoadingSnapshot();
    return _loadingSnapshot;
}

// Errors

/// From here on only the view lives: the frame does no more work for the game, and its button begins a new session.
ErrorView* Core::showErrorView() {
    if (_isError) return _errorView->restartBtnVisible(true); // nobody is left without a way out
    _isError = true;
    _restarting = false;                                   // it ended here: the next long absence may try again
    if (_connectionIndicator) _connectionIndicator->getNode()->dispose();
    _connectionIndicator = nullptr;
    if (_loginManager) _loginManager->giveUp();
    hideLoginScreen();
    hideAllDialogs();
    if (_loadersManager) _loadersManager->stopLoading();
    if (_soundManager) {
        _soundManager->hold(); // whatever comes to its end now
        _soundManager->stopMusic();
        _soundManager->stopSounds();
    }
    if (_initialLoading) _initialLoading->hide();
    _container->setVisible(false);
    _coreNode->setVisible(true);
    enableMouse(MouseLock::REMOVE_ALL_LOCKS);
    _errorView = GNode::createWithComponent<ErrorView>("error");
    _coreNode->addChild(_errorView->getNode());
    if (consoleAllowed()) DevConsoleFactory::getDevConsole()->showConsole();
    return _errorView;
}

void Core::serverError(const std::string& p_msg_for_player, const std::string& p_msg_for_console,
                       const Dynamic& p_error, const std::string& p_errorKey, const std::string& p_overridenLogName) {
    if (p_error.toInt() == HTTP_NOT_FOUND) return IOError_handler();
    error(p_msg_for_player, p_errorKey, p_msg_for_console);
    VideoRewardsManager* videos = isAboutVideos(p_msg_for_console) ? VideoRewardsManager::of(this) : nullptr;
    if (videos) return videos->addDebugLog(p_msg_for_console, true);
    MurroError::warning(p_overridenLogName.empty() ? "Core.serverError" : p_overridenLogName, p_msg_for_console);
}

void Core::error(const std::string& p_desc, const std::string& p_errorKey, const std::string& p_developerMessage) {
    showErrorView()
        ->setTitle(getText("MOB166"))
        ->setDesc(p_desc)
        ->setDeveloperMessage(p_developerMessage)
        ->setDeveloperInfo(shortInfo() + " | EID: " + p_errorKey)
        ->setCallback(bind(this, &Core::restart));
}

void Core::errorNewServerVersion() {
    showErrorView()->setTitle(getText("MOB167"))->showGameUpdatedIcon()->setCallback(bind(this, &Core::restart));
}

void Core::errorNewClientVersion() {
    ConfigMobilesLoaderCSV* config = _loadersManager ? _loadersManager->getConfigMobileLoader() : nullptr;
    bool leadsToStore = config && config->getInappUpdate() == 1;
    showErrorView()
        ->setTitle(getText("MOB168"))
        ->showGameUpdatedIcon()
        ->setCallback(bind(this, &Core::gotoAppstoreUpdate), false)
        ->restartBtnVisible(leadsToStore);
}

void Core::errorSupport() {
    showErrorView()
        ->setTitle(getText("MOB165"))
        ->restartBtnDesc(getText("MOB169"))
        ->setCallback(bind(this, &Core::openSupportCallback));
}
bool Core::displayPushDialog(bool p_forced, int p_text) {
    return StaticNativeExtension::instance().pushNotificationExtension()->displayPushDialog(
        p_forced, std::floor(ServerTime::getTimestamp()), _popupManager, p_text);
}

void Core::errorTeamsServerWarning() {
    MurroError::warning("Core.errorTeamsServerWarning", "TEAMS CORE ERROR TEAMS SERVER WARNING!");
    if (_gameManagers && _gameManagers->getTeamsManager()) _gameManagers->getTeamsManager()->resetScreen();
}

/// Somebody reported an error: the player learns that there was one, support gets its first lines.
void Core::onMurroErrorHandler(const std::string& p_errorKey, const std::string& p_msg) {
    _wasError = true;
    if (_screenManager) _screenManager->onError();
    if (_popupManager) _popupManager->hideAllTextInputs();
    std::string message = GameHelper::trimStackMessage(p_msg, STACK_LINES);
    std::vector<std::string> lines = split(message, "\n");
    if (lines.size() > 2) lines.resize(2);
    std::string brief = join(lines, "\n");
    MurroError::warning("Core.onMurroErrorHandler", brief, true, message);
    error(getText("CLMA09"), p_errorKey, brief);
}

void Core::openSupport(bool p_resetGame) {
    openSupportCallback();
    if (p_resetGame) restart();
}

void Core::openSupportCallback() {
    if (!Session::FRESHDESK_URL.empty()) GetUrlUtil::getUrl(Session::FRESHDESK_URL);
}

void Core::showNoConnectionIndicator() {
    if (_isError || !_coreNode) return;
    if (!_connectionIndicator) _connectionIndicator = GNode::createWithComponent<NoConnectionIndicator>("noConnection");
    _coreNode->addChild(_connectionIndicator->getNode());  // above all that came meanwhile
    _connectionIndicator->showAnimation();
}

void Core::hideNoConnectionIndicator() {
    if (_connectionIndicator) _connectionIndicator->hideAnimation();
}

void Core::showWarning(const std::string& p_text, const Dynamic& p_callback) {
    if (_popupManager)
        _popupManager->showDialog<WarningPopup>(Dynamic::object({{"text", p_text}, {"callback", p_callback}}),
                                                {.alwaysOnTop = true});
}
