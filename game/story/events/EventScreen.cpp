#include "game/story/events/EventScreen.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "game/Core.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/HudButton.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/Gems.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/events/InfoTab.h"
#include "game/story/events/MapTab.h"
#include "game/story/events/ShopTab.h"
#include "game/story/events/StoryStart1Popup.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"

static const Register<EventScreen, AbstractScreen> registered("EventScreen");

// The way there from the camp. Of several events the player chooses on the map.

static std::vector<StoryDef*> eventsOf(Core& core) {
    return core.getStoriesManager() ? core.getStoriesManager()->getActiveEvents(
                                          {.withShopTime = true, .withTowerEvent = false, .withBuilderEvent = false})
                                    : std::vector<StoryDef*>();
}

/// Each with its picture, and the time until it ends; its shop may stay open.
static std::vector<HudButton::Entry> getStories(Core& core) {
    std::vector<HudButton::Entry> stories;
    for (StoryDef* story : eventsOf(core)) {
        int left = core.getStoriesManager()->getMinesFinished(story->getId()) - ServerTime::now();
        stories.push_back(
            {story->getId(),
             "graphics/map/" + core.getLoadersManager()->getStoriesLoader()->getShelfGraphics(story->getId()),
             left > 0 ? LocalizationManager::formatTime(left, 24) : LocalizationManager::transToUpperCase("GUI3647")});
    }
    return stories;
}

static const HudButton::Register button(
    {.name = "storyButton",
     .icon = "ico_event",
     .isShown = [](Core& core) { return core.getActiveScreen() == ScreenType::CAMP_UPPER && !eventsOf(core).empty(); },
     .getEntries = getStories,
     .openEntry =
         [](Core& core, int id) {
             core.showScreen(ScreenType::EVENT_SCREEN, Dynamic::object({{"eventId", id}}));
         },
     .isFolded = true});

static const HudButton::Register freeButton(
    {.name = "freeStoryButton",
     .icon = "ico_event_free",
     .isShown =
         [](Core& core) {
             return core.getActiveScreen() == ScreenType::CAMP_UPPER && core.getStoriesManager()->getFreePremiumStory();
         },
     .open =
         [](Core& core) {
             if (StoryDef* story = core.getStoriesManager()->getFreePremiumStory())
                 core.showScreen(ScreenType::EVENT_SCREEN,
                                 Dynamic::object({{"free_event", true}, {"eventId", story->getId()}}));
         },
     .getText =
         [](Core& core) {
             StoryDef* story = core.getStoriesManager()->getFreePremiumStory();
             return story ? LocalizationManager::formatTime(int(story->getFinished() - ServerTime::getTimestamp()))
                          : std::string();
         }});

namespace {

struct Page {
    const char *name, *button, *prototype, *title;
};
constexpr Page PAGES[] = {
    {EventScreen::INFO_TAB, "info_tab_button", "assets/event/tabs/event_tab_info_prototype.xml", "GUI3331"},
    {EventScreen::MAP_TAB, "map_tab_button", "assets/event/tabs/mapTab/event_tab_map_prototype.xml", "GUI0017"},
    {EventScreen::SHOP_TAB, "shop_tab_button", "assets/event/tabs/shopTab/event_tab_shop_prototype.xml", "GUI0022"}};
constexpr double ICON = 200, BESIDE_BACK = 196;

} // namespace

Ref<ScreenAssetWrapper> EventScreen::getAssetWrapperInstance() { return make<EventScreenAssetWrapper>(_core.get()); }
std::string EventScreen::getTopTitle() const {
    return isMapOnly()                  ? LocalizationManager::transToUpperCase("GUI0017")
           : _data["no_title"].toBool() ? ""
                                        : LocalizationManager::trans("GUI3637");
}
bool EventScreen::isMapOnly() const {
    return _data.has("hide_other_tabs") && _data["force_open_tab"].toText("") == MAP_TAB;
}
int EventScreen::getEventId() const { return readInt(_data["eventId"]); }
/// The offer may begin and end while he looks at it.
bool EventScreen::isEventFree() const {
    StoryDef* free = _core->getStoriesManager()->getFreePremiumStory();
    return free && free->getId() == getEventId() && !_core->getStoriesManager()->isBought(getEventId());
}
bool EventScreen::isEventActive() const { return _core->getStoriesManager()->isStoryActive(getEventId()); }
bool EventScreen::isAfterEventShopAvailable() const {
    return _core->getStoriesManager()->isStoryActive(getEventId(), true);
}
bool EventScreen::isForSale() const {
    return _core->getLoadersManager()->getStoriesLoader()->getGemsPrice(getEventId()) > 0;
}
void EventScreen::keepDrag(const Ref<DragController>& drag) { addDragController(drag); }
void EventScreen::initBeforeFirstShow_custom() { setupUI(); }

void EventScreen::showStart() {
    setContent("assets/event/event_screen_prototype.xml");
    _core->getBottomMenu()->hide();
    _buttons.push_back(
        Button::create(getGUIElement("btn_back"), bind(this, [this] { handleSystemBackButton(); }), _core));
    createTabs();
    openTab(getFirstTab());

    StoriesLoaderCSV& table = *_core->getLoadersManager()->getStoriesLoader();
    ImageAsset* icon = _assetWrapper->createAsset(table.getShelfGraphics(getEventId()), false, "graphics/map/");
    AssetSkin::show(getGUIElement("event_icon"), icon, ICON);
    GameHelper::setTextModel(getGUIElement("event_buy_text"), LocalizationManager::trans("MOB104"));
    GameHelper::setTextModel(getGUIElement("event_gem_price"),
                             GameHelper::formatNumber(table.getGemsPrice(getEventId())));
    GameHelper::setTextModel(getGUIElement("free_event_text"), LocalizationManager::trans("GUI2298"));
    GameHelper::setTextModel(getGUIElement("event_has_ended_text"), LocalizationManager::trans("GUI3337"));
    _buttons.push_back(
        Button::create(getGUIElement("activate_event_button"), bind(this, &EventScreen::buyEvent), _core));
    _buttons.push_back(
        Button::create(getGUIElement("get_free_event_button"), bind(this, &EventScreen::offerFreeEvent), _core));
    _core->getStoriesManager()->onStoryStart.add(bind(this, &EventScreen::storyStarted));
    checkEventStatus();
    _assetWrapper->loadAssets();
    HudBars bars;
    if (isMapOnly())
        bars = {
            .xp = false, .energy = false, .coins = false, .gems = false}; // a map has its title, and nothing beside it
    _core->getTopMenu()->setupBars(bars);
    if (_data.has("hide_hud") && !isMapOnly()) _core->getTopMenu()->hide();
    showEnd();
    if (_data["free_event"].toBool() && isEventFree()) offerFreeEvent();
}

void EventScreen::fitScreen() {
    GameHelper::extendElements(getCamera()->getViewport(), *_prototypeInstance, {"event_bg", "event_border"});
    GUIElement* back = getGUIElement("btn_back");
    back->setAnchorX(getCamera()->getViewport().screenLeft + GameHelper::getNotchOffset(*_core) + 34);
    getGUIElement("tab_buttons_holder")->setAnchorX(back->getAnchorX() + BESIDE_BACK);
    for (const auto& [name, tab] : _tabs) tab->fitScreen();
}

// Tabs

void EventScreen::createTabs() {
    for (const Page& page : PAGES) {
        Ref<GUIElement> element = _assetWrapper->createGUIElement(page.prototype);
        getGUIElement("tab_content")->addChild(element);
        std::string name = page.name;
        if (name == INFO_TAB) _tabs[name] = make<InfoTab>(this, element);
        else if (name == MAP_TAB) _tabs[name] = make<MapTab>(this, element);
        else _tabs[name] = make<ShopTab>(this, element);
        GUIElement* button = getGUIElement(page.button);
        GameHelper::setTextModel(button->getChildByName("text", true),
                                 LocalizationManager::transToUpperCase(page.title));
        button->setVisible(!_data["hide_other_tabs"].toBool() ||
                           (_data["force_open_tab"].toText() == name && name != MAP_TAB));
        _buttons.push_back(Button::create(button,
                                          bind(this,
                                               [this, name] {
                                                   _core->getSoundManager()->playSound(SoundManager::SND_TAB);
                                                   _data.set("force_open_tab", name); // for who comes back to it
                                                   openTab(name);
                                               }),
                                          _core));
        _buttons.back()->setSoundEnabled(false);
    }
}

std::string EventScreen::getFirstTab() const {
    std::string wanted = readText(_data["force_open_tab"]);
    if (!wanted.empty()) return _tabs.contains(wanted) ? wanted : INFO_TAB;
    return isEventActive() ? MAP_TAB : isAfterEventShopAvailable() ? SHOP_TAB : INFO_TAB;
}

/// The open one stands higher and in another skin.
void EventScreen::openTab(const std::string& name) {
    for (const Page& page : PAGES) {
        bool isOpen = page.name == name;
        GUIElement* button = getGUIElement(page.button);
        button->setAnchorY(isOpen ? -20 : 0);
        button->setSkin(GUISkinManager::getSkin(isOpen ? "tab2" : "tab1"));
        if (!isOpen) _tabs[page.name]->hideTab();
    }
    _activeTab = name;
    _tabs[name]->showTab();
}

// What time it is

void EventScreen::update_protected(double delta) {
    checkEventStatus();
    _tabs[_activeTab]->update(delta);
}

/// It runs, or waits for the quest that begins it; only its shop is open; it can be had, perhaps again; or it is over.
void EventScreen::checkEventStatus() {
    StoriesManager& stories = *_core->getStoriesManager();
    bool canBuy = isForSale(), isActive = isEventActive() || (canBuy && stories.isBought(getEventId()));
    bool isShopOnly = !isActive && isAfterEventShopAvailable();
    GUIElement* panel = getGUIElement("event_info");
    panel->setState("default");
    panel->setState(isActive                               ? "eventActive"
                    : isShopOnly && _activeTab == SHOP_TAB ? "shopOnlyMode"
                    : isEventFree()                        ? "freeEvent"
                    : canBuy                               ? "buyEvent"
                                                           : "eventHasEnded");
    if (isActive) {
        int end =
            _activeTab == SHOP_TAB ? stories.getStoryFinished(getEventId()) : stories.getMinesFinished(getEventId());
        GameHelper::setTextModel(getGUIElement("event_timer"),
                                 LocalizationManager::trans("GUI3638") + " " +
                                     LocalizationManager::formatTime(end - ServerTime::now()));
    }
    if (isShopOnly)
        GameHelper::setTextModel(
            getGUIElement("event_timer"),
            LocalizationManager::trans(
                "GUI3640", {LocalizationManager::formatTime(stories.getStorySaleRemainingTime(getEventId()), 24)}));
}

void EventScreen::storyStarted(int eventId) {
    if (eventId != getEventId()) return;
    for (const auto& [name, tab] : _tabs) tab->refresh();
}

void EventScreen::offerFreeEvent() { StoryStart1Popup::show(*_core, getEventId()); }

void EventScreen::buyEvent() {
    StoriesManager* stories = _core->getStoriesManager();
    askForGems(
        *_core, [stories, id = getEventId()] { return stories->getPremiumPrice(id); }, bind(this, [this] {
            if (isEventActive() || !_core->getStoriesManager()->buyPremiumEvent(getEventId())) return;
            for (const auto& [name, tab] : _tabs) tab->refresh();
        }));
}

// Leaving

bool EventScreen::handleSystemBackButton() {
    std::string before = _core->getScreenManager()->getPreviousScreenId();
    if (before == ScreenType::CAMP_UPPER || before == ScreenType::BUILDER_EVENT_SCREEN || _data.has("hide_other_tabs"))
        _core->back();
    else
        _core->showScreen(ScreenType::MAP_SHELVES, Dynamic::object({{"scrollToEventId", getEventId()}}),
                          {.addCurrentScreenToScreenStack = false});
    return true;
}

void EventScreen::hideStart() {
    _core->getStoriesManager()->onStoryStart.remove(bind(this, &EventScreen::storyStarted));
    for (const auto& [name, tab] : std::exchange(_tabs, {})) tab->dispose();
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    if (_data.has("hide_hud")) _core->getTopMenu()->show();
    _assetWrapper->dispose();
    AbstractScreen::hideStart();
}
