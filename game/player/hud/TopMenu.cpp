#include "game/player/hud/TopMenu.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/Screen.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/CameraType.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/FreeGems.h"
#include "game/player/hud/HudButton.h"
#include "game/player/inventory/CampSwitch.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/decals/PulsingLight.h"
#include "game/screens/popups/SettingsPopup.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/GUIElementCameraSwapper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "host/services/INativeStage.h"
#include <algorithm>
#include <cmath>
#include <set>

static const Register<TopMenu, GUI> registered("TopMenu");

namespace {

constexpr double TICK = 500; // milliseconds
constexpr double NOTICE = 4; // seconds
constexpr double TIRED = 0.1; // of his energy: he is offered more
constexpr int LONGEST_TITLE = 30;
constexpr int EDGE = 40; // the usual room
constexpr double DAY_DOT = 62, NIGHT_DOT = 6;

} // namespace

void TopMenu::setup(Core* core) {
    _core = core;
    getNode()->setActive(false);
    getNode()->setCameraGroup(CameraType::UI_CAMERA_NEW);
    getNode()->setMouseEnabled(true);
    const GViewport& view = core->getUiCameraNew()->getViewport();
    setBounds(view.getVisibleBounds());
    _element =
        GPrototypeFactory::create<GUIElement>(*core->getPrototypesCache()->get("assets/hud/top_menu_prototype.xml"));
    _element->setController(this);
    getRoot()->addChild(_element);

    _gems = get("top_gems_wrapper");
    _resourceBars = make<ResourceBars>(core);
    _resourceBars->setup(_element);
    _leftSideHUD = make<SideHUD>(core, get("leftHud"), SideHUD::Side::LEFT);
    _rightSideHUD = make<SideHUD>(core, get("rightHud"), SideHUD::Side::RIGHT);
    createButtons();
    core->getScreenShape()->onNotchChanged.add(bind(this, &TopMenu::refreshNotch));
    core->getEnergyManager()->onEnergyChanged.add(bind(this, [this](int energy, bool) {
        if (energy == EnergyManagers::STAMINA || energy == EnergyManagers::TOWER_ENERGY) refreshPanels();
    }));
    core->getInventoryManager()->onXpChanged.add(bind(this, &TopMenu::refreshPanels));
    core->getInventoryManager()->onNewLevelFinish.add(bind(this, [this](const std::vector<int>&) { refreshPanels(); }));
    _noteLight = make<PulsingLight>(get("questNoteLight"));
    refreshNotch();
    refresh();
}

GUIElement* TopMenu::get(const std::string& name) const {
    GUIElement* found = _element->getChildByName(name, true);
    return found || !_gems ? found : name == _gems->getName() ? _gems.get() : _gems->getChildByName(name, true);
}
void TopMenu::setText(const std::string& name, const std::string& text) { GameHelper::setTextModel(get(name), text); }

void TopMenu::createButtons() {
    auto add = [this](const char* element, const Callback<>& click) {
        _buttons.push_back(Button::create(get(element), click, _core));
    };
    add("top_mid_bg_01", bind(this, [this] { _core->getPopupManager()->showDialog<SettingsPopup>(); }));
    add("top_daynight_switch_wrapper", bind(this, &TopMenu::switchDayNightCamp));
    add("top_gems_wrapper", bind(this, &TopMenu::openGemsScreen));
    _gemsButton = _buttons.back();
    add("energyButton", bind(this, [this] {
            _core->getPopupManager()->showNoEnergyPopup(_core->getDataManager()->getLastMine(), true);
        }));
    add("progressPopupButton", bind(this, &TopMenu::openMineProgressPopup));
    add("storypass_wrapper", bind(this, [this] { onStoryPassBarClicked.dispatch(); }));
    for (const auto& [counter, panel] : {std::pair("top_energy_wrapper", "energyPopup"),
                                         {"top_exp_wrapper", "expPopup"},
                                         {"top_tower_energy_wrapper", "towerEnergyPopup"},
                                         {"top_coins_wrapper", "coinPopup"}})
        get(counter)->onMouseDown().add(bind(this, [this, panel = std::string(panel)](const GMouseInput& input) {
            if (input.dispatcher != get("energyButton")) openPanel(panel);
        }));
}

// Each frame and each screen

void TopMenu::update(double delta) {
    _delta += delta;
    if (_delta < TICK) return;
    _delta -= TICK;
    if (_shownPopup == "energyPopup" || _shownPopup == "towerEnergyPopup") refreshPanels();
    _leftSideHUD->refresh();
    _rightSideHUD->refresh();
    refreshGemOffers();
}

void TopMenu::refresh() {
    if (!_core) return;
    _element->setState("default");
    _element->setState(_core->getShowingScreen());
    auto bars = _bars.find(_core->getShowingScreen());
    _resourceBars->setup(_element, bars == _bars.end() ? HudBars{} : bars->second);
    refreshCampSwitch();
    refreshPanels();
    refreshLocalizations();
    _leftSideHUD->refresh();
    _rightSideHUD->refresh();
    refreshGemOffers();
    updateLocationLabel();
}

void TopMenu::setupBars(const HudBars& bars) {
    _resourceBars->setup(_element, bars);
    _bars[_core->getShowingScreen()] = bars;
    updateLocationLabel();
}

void TopMenu::refreshLocalizations() {
    for (const auto& [element, key] : {std::pair("expLabel", "MOB129"),
                                       {"energyStatusLabel", "MOB130"},
                                       {"energyHourLabel", "MOB131"},
                                       {"energyTimeLabel", "MOB132"},
                                       {"towerEnergyStatusLabel", "MOB130"},
                                       {"towerEnergyHourLabel", "MOB131"},
                                       {"towerEnergyTimeLabel", "MOB132"},
                                       {"speedupCtrlTimeLabel", "MOB134"},
                                       {"coinLabel", "GUI3595"},
                                       {"progressLabel", "MOB133"},
                                       {"rewardLabel", "MOB110"}})
        setText(element, LocalizationManager::trans(key));
}

/// A notch is at one side only; there everything makes room for it.
void TopMenu::refreshNotch() {
    double left = EDGE + _core->getScreenShape()->getLeftNotch(),
           right = EDGE + _core->getScreenShape()->getRightNotch();
    for (const char* part : {"leftHud", "top_left_part", "storypass_wrapper"}) get(part)->setAnchorX(left);
    for (const char* part : {"rightHud", "top_right_part"}) get(part)->setAnchorX(-right);
    if (_gemHolderSwapper) _gemHolderSwapper->refreshPosition();
    updateLocationLabel();
}

void TopMenu::setTitle(const std::string& title) {
    std::string text = replaceAll(title, "\n", " ");
    if (!Session::isTester()) text = trim(GameHelper::reduceText(text, LONGEST_TITLE));
    setText("locationLabel", toUpperCase(text));
    get("top_loc_name_wrapper")->setVisible(!text.empty());
    updateLocationLabel();
}

/// The title has the room between the counters, and stands in its middle.
void TopMenu::updateLocationLabel() {
    invalidate();
    double from = get("top_left_part")->getWorldRight(), to = get("top_right_part")->getWorldLeft();
    if (auto bars = _bars.find(_core->getShowingScreen()); bars != _bars.end()) {
        from += bars->second.ownLeft;
        to -= bars->second.ownRight;
    }
    if (!(to > from)) return;
    GUIElement* title = get("top_loc_name_wrapper");
    title->setAnchorX((from + to) / 2 - getBoundsRectangle().width / 2);
    title->setPreferredWidth(std::max(0.0, to - from - 2 * EDGE));
}

void TopMenu::show() {
    if (getNode()) getNode()->setActive(true); // screens that end with the game ask too
}
void TopMenu::hide() { getNode()->setActive(false); }
bool TopMenu::isVisible() const { return getNode() && getNode()->isActive(); }

void TopMenu::showTopMenu() {
    hidePanel({});
    for (const char* part : {"top_left_part", "top_middle_part", "top_right_part"}) get(part)->setVisible(true);
}

void TopMenu::hideTopMenu(const std::string& part) {
    for (const char* name : {"top_left_part", "top_middle_part", "top_right_part"})
        if (part.empty() || part == name) get(name)->setVisible(false);
}

void TopMenu::showTowerCrownsPanel(int floor) {
    get("top_tower_crowns_mine_wrapper")->setVisible(true);
    for (int crown = 1; crown <= 3; ++crown)
        get("tower_crown" + std::to_string(crown))
            ->setSkin(GUISkinManager::getSkin(MineGuest::ask(&MineGuest::hasCrownOnFloor, floor, crown)
                                                  ? "tower_shieldFull"
                                                  : "tower_header_badge_bg"));
    setText("floorName", LocalizationManager::trans("GUI3734", {std::to_string(floor)}));
}

void TopMenu::hideTowerCrownsPanel() { get("top_tower_crowns_mine_wrapper")->setVisible(false); }

void TopMenu::showTowerFloorUnlocked(int floor) {
    setText("tower_crown_label", LocalizationManager::trans("TWR115", {std::to_string(floor)}));
    openPanel("tower_crown_popup");
    GTween::delay(NOTICE, bind(this, [this] {
                      if (_shownPopup == "tower_crown_popup") hidePanel({});
                  }));
}

// The story's pass, in mines

void TopMenu::invalidateStoryPassProgress(double progress, const std::string& count, int unclaimedRewards) {
    constexpr double SHORTEST = 0.16; // less would be hidden behind the star
    get("progressBar")->setVisible(progress > 0);
    get("progressBar")->setAnchorRight(SHORTEST + (1 - SHORTEST) * std::clamp(progress, 0.0, 1.0));
    setText("storyPassCount", count);
    get("storypass_notification")->setVisible(unclaimedRewards > 0);
    setText("storypass_notification_txt", std::to_string(unclaimedRewards));
}

void TopMenu::setStoryPassBarVisibility(bool visible) { get("storypass_wrapper")->setVisible(visible); }
bool TopMenu::isStoryPassBarVisible() const { return get("storypass_wrapper")->isVisible(); }

// Day and night

void TopMenu::showCampSwitch() {
    _campSwitchHidden = false;
    refreshCampSwitch();
    updateLocationLabel();
}

void TopMenu::hideCampSwitch() {
    _campSwitchHidden = true;
    refreshCampSwitch();
    updateLocationLabel();
}

void TopMenu::refreshCampSwitch() {
    std::string screen = _core->getShowingScreen();
    bool isCamp = screen == ScreenType::CAMP_UPPER || screen == ScreenType::CAMP_LOWER,
         isDay = _core->getDataManager()->getCampState() == 1;
    get("top_daynight_switch_wrapper")
        ->setVisible(!_campSwitchHidden && isCamp &&
                     _core->getInventoryManager()->hasItem(ItemType::EXTENSION, ItemId::EXTENSION_SWITCH, 1));
    get("campSwitchIcon")->setSkin(GUISkinManager::getSkin(isDay ? "icon_day" : "icon_night"));
    get("campSwitchDot")->setAnchorX(isDay ? DAY_DOT : NIGHT_DOT);
}

void TopMenu::switchDayNightCamp() {
    switchCamp(*_core);
    _core->getSoundManager()->playSound(SoundManager::SND_BTN_2);
    bool isDay = _core->getDataManager()->getCampState() == 1;
    get("campSwitchIcon")->setSkin(GUISkinManager::getSkin(isDay ? "icon_day" : "icon_night"));
    GTween::create(get("campSwitchDot"), 0.1)->to("anchorX", isDay ? DAY_DOT : NIGHT_DOT);
}

// Rewards that fly to its counters

std::optional<GUIElement*> TopMenu::getDecalTarget(const std::string& type, int id) const {
    if (!_element || _element->isDisposed()) return std::nullopt;
    auto isInSight = [this](const char* name) { return get(name) && get(name)->isVisible(); };
    if (type == ItemType::EVENTPASS_XP)
        return isInSight("eventPassButton") ? get("eventPassButton")->getChildByName("packIcon", true) : nullptr;
    if (type == ItemType::MATERIAL && id == ItemId::TOWER_MATERIAL_CROWN)
        return get("tower_crown" + std::to_string(std::max(1, MineGuest::ask(&MineGuest::getDroppedCrown))));
    if (type == ItemType::MATERIAL && id == ItemId::STORYPASS_MATERIAL)
        return isInSight("storypass_wrapper") ? get("storyPassMaterialIcon") : nullptr;
    return _resourceBars->getDecalTarget(type, id);
}

void TopMenu::decalLanded(GUIElement& target) {
    if (target.getName().starts_with("tower_crown")) target.setSkin(GUISkinManager::getSkin("tower_shieldFull"));
}

// Panels

void TopMenu::openPanel(const std::string& name) {
    bool wasOpen = _shownPopup == name;
    hidePanel({});
    if (wasOpen) return;
    _staminaFinishTime = _core->getEnergyManager()->getEnergyFinishTime(EnergyManagers::STAMINA);
    refreshPanels();
    _shownPopup = name;
    get(name)->setVisible(true);
    for (const auto& [panel, bar] : {std::pair("expPopup", "top_exp_wrapper"),
                                     {"energyPopup", "top_energy_wrapper"},
                                     {"towerEnergyPopup", "top_tower_energy_wrapper"}})
        if (name == panel) get(name)->setAnchorX(get(bar)->getWorldLeft()); // a notch moves the bars
    constexpr double DUG_TILES = 300; // a floor's count of them stands below that bar
    if (name == "towerEnergyPopup" && _core->getActiveScreen() == ScreenType::MINE)
        get(name)->setAnchorX(get(name)->getAnchorX() + DUG_TILES);
    if (name != "tower_crown_popup") _core->getSoundManager()->playSound(SoundManager::SND_TAB);
    // The press that opened it is still on its way to the stage.
    GTween::delay(0, bind(this, [this] {
                      INativeStage* stage = NativeStageWrapper::instance();
                      if (stage && !_shownPopup.empty()) stage->onMouseDown.addOnce(bind(this, &TopMenu::hidePanel));
                  }));
}

void TopMenu::openMineProgressPopup() {
    if (_core->getActiveScreen() == ScreenType::MINE) openPanel("progressPopup");
}

void TopMenu::setMineProgress(int dug, int all, int reward) {
    setText("progressValue", GameHelper::formatNumber(dug) + " / " + GameHelper::formatNumber(all));
    setText("rewardValue", GameHelper::formatNumber(reward));
    get("progressPopup")->setState(reward ? "default" : "no_reward");
}

/// A press on a counter comes here before the stage hears of it: then it isn't for the stage to close what that opened.
void TopMenu::hidePanel(const GMouseInput&) {
    if (INativeStage* stage = NativeStageWrapper::instance())
        stage->onMouseDown.remove(bind(this, &TopMenu::hidePanel));
    if (!_shownPopup.empty()) get(std::exchange(_shownPopup, ""))->setVisible(false);
}

bool TopMenu::closePanel() {
    bool isNotice = _shownPopup == "tower_crown_popup"; // he didn't open that, and it goes by itself
    bool isOpen = !_shownPopup.empty() && !isNotice && isVisible();
    if (isOpen) hidePanel({});
    return isOpen;
}

void TopMenu::refreshPanels() {
    if (!_core) return;
    const EnergyManagers& energy = *_core->getEnergyManager();
    const InventoryManager& inventory = *_core->getInventoryManager();
    constexpr int STAMINA = EnergyManagers::STAMINA;
    setText("energyStatusValue", GameHelper::formatNumber(truncToInt(energy.getCurrentEnergy(STAMINA))) + " / " +
                                     GameHelper::formatNumber(energy.getMaxEnergy(STAMINA)));
    setText("energyHourValue", GameHelper::formatNumber(energy.getEnergyRegen(STAMINA)));
    _staminaFinishTime = energy.getEnergyFinishTime(STAMINA);
    int remaining = energy.isPaused(STAMINA) ? 0 : _staminaFinishTime - ServerTime::now();
    get("energyCountdown")->setVisible(remaining > 0);
    if (remaining > 0) setText("energyTimeValue", LocalizationManager::formatTime(remaining));
    bool isTired = energy.getCurrentEnergy(STAMINA) <= TIRED * energy.getMaxEnergy(STAMINA);
    get("energyButton")->setVisible(isTired && PopupManager::IS_NEW_ENERGY_POPUP && _core->isUnlockedUI("gems"));
    int speedup = inventory.getSpeedupCtrlRemainingTime();
    get("speedupCtrl")->setVisible(speedup > 0);
    if (speedup > 0) setText("speedupCtrlValue", LocalizationManager::formatTime(speedup));
    double limit = inventory.getMaxXp() > 0 ? inventory.getMaxXp() : inventory.getCurrentXp();
    setText("expValue", GameHelper::formatNumber(inventory.getCurrentXp()) + "/" + GameHelper::formatNumber(limit));
    constexpr double BESIDE = 100; // the panel's edges, and what keeps the numbers off their name
    auto widthOf = [this](const char* name) {
        auto* font = dynamic_cast<GUIFontSkin*>(get(name)->getSkin());
        return font ? font->getTextRenderer().getTextWidth() : 0;
    };
    double needed = std::ceil(BESIDE + widthOf("expLabel") + widthOf("expValue"));
    if (get("expPopup")->getPreferredWidth() < needed) get("expPopup")->setPreferredWidth(needed);
    refreshTowerEnergy();
}

void TopMenu::refreshTowerEnergy() {
    constexpr int KIND = EnergyManagers::TOWER_ENERGY;
    const EnergyManagers& energy = *_core->getEnergyManager();
    setText("towerEnergyStatusValue", GameHelper::formatNumber(truncToInt(energy.getCurrentEnergy(KIND))) + " / " +
                                          GameHelper::formatNumber(energy.getMaxEnergy(KIND)));
    setText("towerEnergyHourValue", GameHelper::formatNumber(energy.getEnergyRegen(KIND)));
    int remaining = energy.getEnergyFinishTime(KIND) - ServerTime::now();
    get("towerEnergyCountdown")->setVisible(remaining > 0);
    if (remaining > 0) setText("towerEnergyTimeValue", LocalizationManager::formatTime(remaining));
}

// Gems

void TopMenu::openRemoveInterstitials() {
    _core->getSoundManager()->playSound(SoundManager::SND_BTN);
    _core->getPopupManager()->showDialog("RemoveInterstitialsAnnouncementPopup", Dynamic::object());
}

void TopMenu::openGemsScreen() { _core->showGemScreen(); }

void TopMenu::refreshGemOffers() {
    bool isUnlocked = _core->isUnlockedUI("gems"); // a finished quest opens them in the middle of a mine
    if (_gemsButton->getEnabled() != isUnlocked) _gemsButton->setEnabledWithGrayscale(isUnlocked);
    if (_gemHolderSwapper && _gemHolderSwapper->isSwapped()) return; // the popup below has words of its own
    GUIElement *timer = get("gemSaleEventTimer"), *badge = get("badgeFreeGems");
    static const std::set<std::string> FREE{ScreenType::CAMP_UPPER, ScreenType::CAMP_LOWER, ScreenType::MINE,
                                            ScreenType::CITY}; // elsewhere something stands below the counter
    std::string screen = _core->getActiveScreen();
    bool isMine = screen == ScreenType::MINE;
    const SpecialWeeksManager* weeks = _core->getGameManagers()->getSpecialWeeksManager();
    const SpecialWeeksInstance* sale =
        weeks && isUnlocked && FREE.contains(screen) ? weeks->getSpecialWeekGemSale() : nullptr;
    int left = sale ? roundHalfUp(sale->time_finish - ServerTime::getTimestamp()) : 0;
    timer->setVisible(left > 0);
    if (left > 0) setText("gemSaleEventCountdown", LocalizationManager::formatTime(left));
    FreeGems::Offer free = isUnlocked ? FreeGems::ask(&FreeGems::getFreeGems) : FreeGems::Offer{};
    _noteLight->setOn(free.isNew);
    badge->setVisible(isMine && !free.promotion.empty());
    badge->setAnchorY(timer->getAnchorY() + (left > 0 ? timer->getPreferredHeight() : 0));
    if (!free.promotion.empty()) setText("lblFreeGems", toUpperCase(free.promotion));
}

void TopMenu::setGemsOnTop(bool onTop, int offsetX, int offsetY, bool hideOtherElements) {
    if (!_gemHolderSwapper)
        _gemHolderSwapper = make<GUIElementCameraSwapper>(_gems, _core->getPopupCameraNew(),
                                                          CameraType::POPUP_CAMERA_NEW, _core->getCointainer());
    for (const char* below : {"gemSaleEventTimer", "badgeFreeGems"}) // the popup's close button stands there
        if (onTop) get(below)->setVisible(false);
    if (onTop) _gemHolderSwapper->changeElementAnchorOffset(offsetX, offsetY);
    if (onTop) _gemHolderSwapper->swapToNewCamera();
    else _gemHolderSwapper->swapBackToOldCamera();
    _element->setVisible(!hideOtherElements || !onTop);
}

/// They move to whichever side of the button has room.
void TopMenu::keepGemsOff(const GUIElement& button, const IMurroCameraController& camera) {
    constexpr double GAP = 14, ICON = 26; // the gem stands out of its counter
    if (!_gemHolderSwapper || !_gemHolderSwapper->isSwapped()) return;
    const IMurroCameraController& own = *_core->getPopupCameraNew();
    double scale = camera.getZoom() / own.getZoom();
    GPoint from{camera.getNode()->getWorldX(), camera.getNode()->getWorldY()},
        to{own.getNode()->getWorldX(), own.getNode()->getWorldY()};
    double left = (button.getWorldLeft() - from.x) * scale + to.x - GAP,
           right = (button.getWorldRight() - from.x) * scale + to.x + GAP,
           top = (button.getWorldTop() - from.y) * scale + to.y;
    _gemHolderSwapper->changeElementAnchorOffset(0, 0);
    double start = _gems->getWorldLeft() - ICON, end = _gems->getWorldRight(),
           edge = to.x + Screen::screenWidth / own.getZoom() / 2 + get("top_right_part")->getAnchorX();
    if (top > _gems->getWorldBottom() || start > right || end < left) return;
    double shift = end + right - start <= edge ? right - start : left - end;
    _gemHolderSwapper->changeElementAnchorOffset(roundHalfUp(shift), 0);
}

void TopMenu::changeCameraOfSwappedElement(bool top) {
    if (!_gemHolderSwapper) return;
    if (top) _gemHolderSwapper->changeCameraOfSwappedElement(_core->getPopupCameraNew(), CameraType::POPUP_CAMERA_NEW);
    else _gemHolderSwapper->changeCameraOfSwappedElement(_core->getUiCameraNew(), CameraType::UI_CAMERA_NEW);
}

void TopMenu::setMouseEnabledOfSwappedElement(bool enabled) {
    if (_gemHolderSwapper) _gemHolderSwapper->setMouseEnabled(enabled);
}

void TopMenu::onDispose() {
    if (_gemHolderSwapper) _gemHolderSwapper->disposeSwapper(true);
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    for (Ref<SideHUD>* side : {&_leftSideHUD, &_rightSideHUD})
        if (*side) (*side)->dispose();
    if (_resourceBars) _resourceBars->dispose();
    GUI::onDispose();
}
