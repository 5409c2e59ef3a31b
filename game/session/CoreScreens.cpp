// Changing screens, what the player is asked and told over them, and his language.
#include "base/Class.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/money/payments/GemsPopupFactory.h"
#include "game/people/teams/TeamsManager.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/AbstractScreen.h"
#include "game/screens/Curtain.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/popups/ConfirmGemsSpentPopup.h"
#include "game/screens/popups/WarningPopup.h"
#include "game/story/events/EventScreen.h"
#include "game/world/map/MapManager.h"
#include "host/services/IPushNotificationExtension.h"
#include "host/services/StaticNativeExtension.h"
#include <algorithm>
#include <cmath>
#include <functional>

namespace {

constexpr int HTTP_NOT_FOUND = 404; // nobody answered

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

void Core::showScreen(const std::string& p_id, const Dynamic& p_data, const ScreenOptions& options) {
    if (!_screenManager || isError()) return;
    if (isItsEventOver(*_storiesManager, p_id)) {
        showWarning(getText("GUI3639"));
        if (getShowingScreen().empty())
            showScreen(ScreenType::CAMP_UPPER, {},
                       {.loading = options.loading, .initialLoading = options.initialLoading});
        return;
    }
    _screenManager->showScreen(p_id, p_data, options);
    _topMenu->refresh();
}

void Core::screenChanged() {
    _topMenu->refresh();
    _bottomMenu->refreshAfterScreenChange();
}

/// A place of an event has its map there; other maps are pages of the atlas.
void Core::showMapScreen(int p_region_id, const std::string& p_filter, int p_story_id,
                         const std::string& p_scroll_mobile_filter, int p_locationId) {
    if (p_story_id > 0)
        return showScreen(ScreenType::EVENT_SCREEN,
                          Dynamic::object({{"eventId", p_story_id}, {"force_open_tab", EventScreen::MAP_TAB}}));
    AtlasLoaderCSV& pages = *_loadersManager->getAtlasLoader();
    int page = pages.getByRegionFilter(p_region_id, p_filter);
    if (!page) return showScreen(ScreenType::MAP_SHELVES, Dynamic::object());
    showScreen(ScreenType::MAP, Dynamic::object({{"region", p_region_id},
                                                 {"filter", p_filter},
                                                 {"background", pages.getBgGraphics(page)},
                                                 {"mapId", page},
                                                 {"scroll_mobile_filter", p_scroll_mobile_filter},
                                                 {"locationId", p_locationId}}));
}

void Core::showCityScreen(const Dynamic& p_data, bool p_loading) {
    _gameManagers->getRegionsManager()->lastCity = p_data["city_id"].toInt();
    showScreen(ScreenType::CITY, p_data, {.loading = p_loading});
}

std::string Core::getActiveScreen() const { return _screenManager ? _screenManager->getActiveScreen() : ""; }
std::string Core::getShowingScreen() const { return _screenManager ? _screenManager->getShowingScreen() : ""; }

bool Core::back(bool p_loading) {
    if (_isChangingScreen || !_screenManager || !_screenManager->back(p_loading)) return false;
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

/// A newcomer is sold nothing for money before the tutorial has come that far.
void Core::showGemScreen() {
    if (isUnlockedUI("gems")) GemsPopupFactory::openGemsPopup(this, true);
}

// What the player is asked and told

void Core::showWarning(const std::string& p_text, const Dynamic& p_callback) {
    if (_popupManager)
        _popupManager->showDialog<WarningPopup>(Dynamic::object({{"text", p_text}, {"callback", p_callback}}),
                                                {.alwaysOnTop = true, .keepOnTop = true}); // read before what follows
}

bool Core::displayPushDialog(bool p_forced, int p_text) {
    return StaticNativeExtension::instance().pushNotificationExtension()->displayPushDialog(
        p_forced, std::floor(ServerTime::getTimestamp()), _popupManager, p_text);
}

void Core::checkGemsConfirmation(const std::function<int()>& price, const Callback<>& callback,
                                 const Callback<>& cancelCallback) {
    int gems = price();
    if (gems < 1 || !_playerSettings->isGemConfirmation() || !_popupManager || !_inventoryManager ||
        _inventoryManager->getItemAmount(ItemType::MATERIAL, ItemId::ITEM_GEM) < gems)
        return callback();
    _popupManager->hideDialogsByClass(Class::of<ConfirmGemsSpentPopup>());
    _popupManager
        ->showDialog<ConfirmGemsSpentPopup>(Dynamic::object({{"cancelCallback", cancelCallback}}),
                                            {.alwaysOnTop = true, .keepOnTop = true})
        ->setPrice(price, callback);
}

// Trouble with the server

void Core::serverError(const std::string& p_msg_for_player, const std::string& p_msg_for_console,
                       const Dynamic& p_error, const std::string& p_errorKey, const std::string& p_overridenLogName) {
    if (p_error.toInt() == HTTP_NOT_FOUND) return IOError_handler();
    _curtain->error(p_msg_for_player, p_errorKey, p_msg_for_console);
    VideoRewardsManager* videos = isAboutVideos(p_msg_for_console) ? VideoRewardsManager::of(this) : nullptr;
    if (videos) return videos->addDebugLog(p_msg_for_console, true);
    MurroError::warning(p_overridenLogName.empty() ? "Core.serverError" : p_overridenLogName, p_msg_for_console);
}

void Core::errorTeamsServerWarning() {
    MurroError::warning("Core.errorTeamsServerWarning", "TEAMS CORE ERROR TEAMS SERVER WARNING!");
    if (_gameManagers && _gameManagers->getTeamsManager()) _gameManagers->getTeamsManager()->resetScreen();
}

// Language

/// In the game the texts are fetched, and the screen is shown again when they are here; before it, the start begins
/// anew.
void Core::changeLang(const std::string& p_lang) {
    std::string lang = LocalizationManager::getKnownLang(p_lang), old = LocalizationManager::getLang();
    if (lang == old) return;
    hideAllDialogs();
    if (!isInGame()) {
        LocalizationManager::clear();
        LocalizationManager::setLang(lang);
        return restart();
    }
    Callback<> stay = bind(this, [this, old] {
        LocalizationManager::stopLoading();
        _curtain->hideSwitchLoading();
        _dataManager->changeLanguage(old); // the server has heard of the other one
    });
    _curtain->showLoading({}, false, stay);
    LocalizationManager::load(_loadersManager->getLocalizationLoaders(), lang,
                              bind(this,
                                   [this, lang] {
                                       LocalizationManager::setLang(lang);
                                       changeLang_loaded();
                                   }),
                              true, bind(this, [this, stay] {
                                  stay();
                                  showWarning(getText("MOB204"));
                              }));
}

void Core::changeLang_loaded() {
    LocalizationManager::initLangData();
    if (_topMenu) _topMenu->refreshLocalizations();
    if (_bottomMenu) _bottomMenu->refreshLocalizations();
    if (_mapManager) _mapManager->refreshLocalizations();
    AbstractScreen* active = _screenManager ? _screenManager->getActiveScreenComponent() : nullptr;
    if (active) showScreen(active->screenId, active->getData(), {.force = true});
    else _curtain->hideSwitchLoading();
}
