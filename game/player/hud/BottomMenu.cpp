/*
 * Builds the bar from its prototype with one button for each row of the table in `entries`, and
 * turns taps on them into changes of screen. `_isHide`, `_state` and the ways that features add
 * decide what is seen: `show` and `hide` set the first two, then `refreshVisibility` switches the
 * whole bar and `refreshButtons` each button. `setup` has to come first, since it makes the
 * elements the rest works on. A tap goes through `click`, where a custom storage handler, a
 * running loading curtain and the features' ways each come before the plain opening of a screen.
 */
#include "game/player/hud/BottomMenu.h"
#include "base/Register.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/CameraType.h"
#include "game/backend/records/INpcQuests.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/BottomMenuNotif.h"
#include "game/player/hud/CityListMenu.h"
#include "game/player/inventory/TreasureManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/player/production/ProductionSlot.h"
#include "game/player/production/ProductionState.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/screens/CalendarChanged.h"
#include "game/screens/Curtain.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/effects/GUIJumpBounceAnimator.h"
#include <algorithm>

static const Register<BottomMenu, GUI> registered("BottomMenu");

// The list is a static inside the function, so it is made on the first call. Guests are statics of
// other sources and may be constructed in any order; with a plain static member, one of them could
// push into a list that doesn't exist yet.
std::vector<BottomMenu::Guest::Join>& BottomMenu::Guest::all() {
    static std::vector<Join> guests;
    return guests;
}

/// A button, its caption's key, the screen that it opens, and the state in which the player is there already.
struct BottomMenu::Entry {
    const char *id, *caption;
    // Only a reference is kept, so a row must name a string that outlives the table, not a
    // temporary.
    const std::string& screen;
    const char* state;
};

// The order of the rows matters: `_buttons` is filled in the same order, and `refreshButtons`
// pairs the two by index.
const std::vector<BottomMenu::Entry>& BottomMenu::entries() {
    static const std::vector<Entry> all = {
        {SHOP, "GUI0022", ScreenType::SHOP, ""},          {STORAGE, "GUI0021", ScreenType::STORAGE, ""},
        {QUEST, "SHME50", ScreenType::QUEST, ""},         {MAP, "GUI0017", ScreenType::MAP_SHELVES, MAP},
        {CITY, "GUI0024", ScreenType::CITY, CITY},        {CAMP, "GUI0049", ScreenType::CAMP_UPPER, CAMP},
        {MINE, "GUI0050", ScreenType::MINE, MINE},        {EVENT, "", ScreenType::BUILDER_EVENT_SCREEN, ""},
        {TOWER, "GUI3717", ScreenType::TOWER_SCREEN, ""}, {TOWERPASS, "", ScreenType::TOWER_SCREEN, ""},
    };
    return all;
}

// Guests join after the element, the buttons and the notes are made, so they can use all of them,
// and before the first `refreshVisibility`, so the ways they add count already there. As `_isHide`
// starts true, the bar stays hidden until the first `show`.
void BottomMenu::setup(Core* core) {
    _core = core;
    getNode()->setCameraGroup(CameraType::UI_CAMERA_NEW);
    getNode()->setMouseEnabled(true);
    const GViewport& view = core->getUiCameraNew()->getViewport();
    setBounds(view.getVisibleBounds());
    _element =
        GPrototypeFactory::create<GUIElement>(*core->getPrototypesCache()->get("assets/hud/bottom_menu_prototype.xml"));
    getRoot()->addChild(_element);
    // The handler captures the row by reference, which holds because the table is a static that is
    // not changed after it is made.
    for (const Entry& entry : entries())
        _buttons.push_back(Button::create(get(entry.id), bind(this, [this, &entry] { click(entry); }), core));
    _assetWrapper = make<ScreenAssetWrapper>(core, "BottomMenuAssetWrapper");
    _cityList = make<CityListMenu>(core, _assetWrapper, _element);
    _rewardNotif = make<BottomMenuNotif>(get("rewardNote"), NOTES_ROLL_UP);
    _productionNotif = make<BottomMenuNotif>(get("prodNote"), NOTES_ROLL_UP);
    listen();
    for (Guest::Join join : Guest::all()) _guests.push_back(join(*this, core));
    refreshNotch();
    refreshLocalizations();
    refreshVisibility();
}

void BottomMenu::listen() {
    _core->getScreenShape()->onNotchChanged.add(bind(this, &BottomMenu::refreshNotch));
    _core->getGameManagers()->getProductionManager()->onSlotArrived.add(
        bind(this, &BottomMenu::productionArrivedStart_handler));
    _core->getTreasureManager()->onTreasureCollected.add(
        bind(this, [this] { showNotif("ico_museum", LocalizationManager::trans("HUD001")); }));
    // Without the check for `_isHide` the list of cities could come back over a hidden bar,
    // because `CityListMenu::refresh` looks only at the active screen.
    auto refreshTowns = bind(this, [this] { // he may be in one when a quest opens another
        if (!_isHide) _cityList->refresh();
    });
    INpcQuests::instance->onStepStart.add(refreshTowns);
    INpcQuests::instance->onQuestFinished.add(refreshTowns);
    // the mine where he was last may be closed now
    _core->getEventAggregator()->Register<CalendarChanged>(
        bind(this, [this](const CalendarChanged&) { refreshButtons(); }));
}

// The prototype must have an element for every id in `entries`, and an icon and a text for both
// notes.
GUIElement* BottomMenu::get(const std::string& name) const { return _element->getChildByName(name, true); }

// The label's name is made from the id, so "shop" gives "shopButton_label". Rows with an empty
// caption are skipped and need no such label.
void BottomMenu::refreshLocalizations() {
    for (const Entry& entry : entries())
        if (*entry.caption)
            GameHelper::setTextModel(get(std::string(entry.id) + "Button_label"),
                                     LocalizationManager::trans(entry.caption));
}

// Both corners move inward, hence the opposite signs: with a notch of 44 on each side the anchors
// are 76 and -76. The bar is raised by a negative Y.
void BottomMenu::refreshNotch() {
    constexpr int EDGE = 32, HOME_BAR = 24;
    get("bottom_left")->setAnchorX(EDGE + _core->getScreenShape()->getLeftNotch());
    get("bottom_right")->setAnchorX(-EDGE - _core->getScreenShape()->getRightNotch());
    _element->setAnchorY(_core->getScreenShape()->hasIosHomeButton() ? -HOME_BAR : 0);
}

// Where it shows, and what

void BottomMenu::refreshAfterScreenChange() {
    // The lower camp has a state of its own that no row in `entries` has. So the camp button stays
    // enabled there and leads to the upper camp.
    static const std::vector<std::pair<std::string, const char*>> places = {{ScreenType::CAMP_UPPER, CAMP},
                                                                            {ScreenType::CAMP_LOWER, CAMP_LOWER},
                                                                            {ScreenType::CITY, CITY},
                                                                            {ScreenType::MAP_SHELVES, MAP},
                                                                            {ScreenType::MINE, MINE}};
    std::string screen = _core->getActiveScreen();
    auto place = std::find_if(places.begin(), places.end(), [&](const auto& entry) { return entry.first == screen; });
    // On any screen not in the table the bar hides.
    if (place == places.end()) return hide();
    animateButton(place->second, false); // he came
    show(place->second);
}

// The flag and the state are set first because `refreshVisibility` and `refreshButtons` read them.
// The city list decides by itself whether the screen is a city.
void BottomMenu::show(const std::string& id) {
    _state = id;
    _isHide = false;
    refreshVisibility();
    _cityList->refresh();
}

// The list is hidden by its own call, since the bar itself stays active when a custom storage
// handler is set. `_state` keeps its value.
void BottomMenu::hide() {
    _isHide = true;
    refreshVisibility();
    _cityList->hide();
}

void BottomMenu::refreshVisibility() {
    bool isShown = !_isHide || _customStorageClickHandler;
    getNode()->setActive(isShown);
    if (_element) _element->setVisible(isShown); // nothing flies to a hidden one
    refreshButtons();
}

// While the bar counts as hidden, only the storage button is visible, and it isn't asked whether
// it is unlocked. The ids are C strings, so the `string_view` is there to compare their text and
// not their addresses.
void BottomMenu::refreshButtons() {
    if (!_core) return;
    for (size_t i = 0; i < entries().size(); ++i) {
        const Entry& entry = entries()[i];
        bool isHere = _state == entry.state;
        _buttons[i]->setVisible(_isHide ? entry.id == std::string_view(STORAGE) : isButtonUnlocked(entry.id));
        _buttons[i]->setEnabled(!isHere);
        get(entry.id)->setState(isHere ? "here" : "default");
    }
}

// All ways added for a button have to agree: with two of them, one that says no closes it. A
// button without ways is open, except the event's, which exists only through a way.
bool BottomMenu::isWayOpen(const std::string& id) const {
    auto [first, last] = _ways.equal_range(id);
    if (id == EVENT && first == last) return false; // no event has a button of its own
    return std::all_of(first, last, [this](const auto& way) { return !way.second.isOpen || way.second.isOpen(_core); });
}

// The location last entered isn't enough, the mine must also be the active screen. A tower id
// above 0 marks a floor.
bool BottomMenu::isOnTowerFloor(Core& core) {
    return core.getActiveScreen() == ScreenType::MINE &&
           core.getLoadersManager()->getLocationLoader()->getTowerId(core.getDataManager()->getLastMine()) > 0;
}

// The first comparison works both ways: on a floor "map" gives true != false and is refused, and
// elsewhere "tower" gives false != true and is refused too. Those that pass go on to the checks
// below.
bool BottomMenu::isButtonUnlocked(const std::string& id) const {
    if (!_core || _core->isDisposed()) return false;
    // From a floor of the tower one goes to the tower only, and from an event with a button of its own to the event.
    if (isOnTowerFloor(*_core) != (id == TOWER || id == TOWERPASS)) return false;
    if (id == EVENT) return isWayOpen(EVENT);
    // An open event takes the place of these three; shop, storage, quests and map are not touched
    // by it.
    if ((id == CAMP || id == CITY || id == MINE) && isWayOpen(EVENT)) return false;
    // The city is decided here alone: `isOpen` of a way added for it is not asked, though `go`
    // still is when it is tapped.
    if (id == CITY)
        return _core->isTutorialFinished() && _core->getGameManagers() &&
               _core->getGameManagers()->getRegionsManager()->canEnterAnyCity();
    // Quests need no unlocking, but a way can still close them. Storage and camp are unlocked
    // under other names than their ids.
    bool isUnlocked = id == QUEST || _core->isUnlockedUI(id == STORAGE ? "inv" : id == CAMP ? "camp_upper" : id);
    return isUnlocked && isWayOpen(id);
}

// The lower camp and `MAP` are no screens of the table, so they are matched by hand. Two rows lead
// to the tower screen; the first one, `TOWER`, is found.
GUIElement* BottomMenu::getButtonElement(const std::string& screenId) const {
    if (screenId == ScreenType::CAMP_LOWER) return get(CAMP);
    if (screenId == ScreenType::MAP) return get(MAP);
    for (const Entry& entry : entries())
        if (entry.screen == screenId) return get(entry.id);
    return nullptr;
}

// The others disappear only if the bar is hidden at the time. On a shown bar they stay, and just
// the storage's tap changes its meaning.
void BottomMenu::forceShowStorageButtonWithCustomClickHandler(const Callback<>& handler) {
    _customStorageClickHandler = handler;
    refreshVisibility();
}

void BottomMenu::removeForceShowStorageButton() {
    _customStorageClickHandler = {};
    refreshVisibility();
}

// News

void BottomMenu::showNotif(const std::string& icon, const std::string& text, bool isProduction) {
    std::string note = isProduction ? "prodNote" : "rewardNote";
    get(note + "Icon")->setSkin(GUISkinManager::getSkin(icon));
    GameHelper::setTextModel(get(note + "Text"), text);
    (isProduction ? _productionNotif : _rewardNotif)->render();
}

// A slot whose type isn't in the table passes without sound or note. A null sound gives the note
// alone.
void BottomMenu::productionArrivedStart_handler(ProductionSlot* slot) {
    using S = SoundManager;
    struct Kind {
        const std::string& type;
        const char *sound, *icon;
    };
    static const Kind KINDS[] = {{ProductionType::TYPE_KITCHEN, S::SND_KITCHEN_DONE, "ico_kitchen"},
                                 {ProductionType::TYPE_METALURG, S::SND_METALLURG_DONE, "ico_foundry"},
                                 {ProductionType::TYPE_CARAVAN, S::SND_CARAVAN_DONE, "ico_caravan"},
                                 {ProductionType::TYPE_CRAFTING_EVENT, nullptr, "ico_crafting"}};
    for (const Kind& kind : KINDS) {
        if (kind.type != slot->getType()) continue;
        if (kind.sound) _core->getSoundManager()->playSound(kind.sound);
        return showNotif(kind.icon, LocalizationManager::trans("HUD004"), true);
    }
}

void BottomMenu::animateButton(const std::string& id, bool jumps) {
    auto running =
        std::find_if(_animators.begin(), _animators.end(), [&](const auto& entry) { return entry.first == id; });
    // Nothing to do if it already is as asked, so repeated calls make one animator. It also
    // guarantees that `running` points to an entry when the jumping is to stop.
    if (jumps == (running != _animators.end())) return;
    GUIElement* button = _element->getChildByName(id, true);
    if (!button) return;
    if (!jumps) {
        running->second->dispose();
        _animators.erase(running);
    } else if (auto* skin = dynamic_cast<GUITextureSkin*>(button->getChildByName(id + "_icon", true)->getSkin())) {
        _animators.emplace_back(id, make<GUIJumpBounceAnimator>(std::vector<GUITextureSkin*>{skin}));
        _animators.back().second->start();
    }
}

// Taps

/// Shop and storage open at what is of use where the player is; who is tired finds his food.
static Dynamic tabFor(Core& core, bool isStorage) {
    constexpr double TIRED = 0.25; // of his energy
    const EnergyManagers& energy = *core.getEnergyManager();
    std::string screen = core.getActiveScreen();
    // Tiredness comes before the place, and for the storage only: with a maximum of 100 it opens
    // at "usable" from 25 down, even in the camp, while at 26 the screen decides.
    if (isStorage &&
        energy.getCurrentEnergy(EnergyManagers::STAMINA) <= TIRED * energy.getMaxEnergy(EnergyManagers::STAMINA))
        return Dynamic::object({{"activeTab", "usable"}});
    if (screen == ScreenType::CAMP_LOWER || screen == ScreenType::CAMP_UPPER)
        return Dynamic::object({{"activeTab", "building"}});
    if (screen == ScreenType::CITY || screen == ScreenType::MINE) return Dynamic::object({{"activeTab", "usable"}});
    return Dynamic::object();
}

// The custom handler comes before the curtain's check, so it works during loading too. Ways are
// asked in the order they were added, and the first whose `go` returns true ends the tap.
void BottomMenu::click(const Entry& entry) {
    std::string id = entry.id;
    if (id == STORAGE && _customStorageClickHandler) return _customStorageClickHandler();
    if (_core->getCurtain()->isShowingLoading()) return;
    auto [first, last] = _ways.equal_range(id);
    if (std::any_of(first, last, [this](const auto& way) { return way.second.go && way.second.go(_core); })) return;
    // The city screen needs to know which city, so it doesn't go through the general call.
    if (id == CITY)
        _core->showCityScreen(
            Dynamic::object({{"city_id", _core->getGameManagers()->getRegionsManager()->getLastUnlockedCity()}}));
    else
        _core->showScreen(entry.screen,
                          id == SHOP || id == STORAGE ? tabFor(*_core, id == STORAGE) : Dynamic::object());
}

// Each list is emptied before its members are disposed, so a second call finds nothing left in it.
// A guest may have returned null, and the notes, the list and the wrapper are null if `setup`
// never ran.
void BottomMenu::onDispose() {
    for (const auto& [id, animator] : std::exchange(_animators, {})) animator->dispose();
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    for (const Ref<Object>& guest : std::exchange(_guests, {}))
        if (guest) guest->dispose();
    for (BottomMenuNotif* notif : {_rewardNotif.get(), _productionNotif.get()})
        if (notif) notif->dispose();
    if (_cityList) _cityList->dispose();
    if (_assetWrapper) _assetWrapper->dispose();
    GUI::onDispose();
}
