// What is produced, and the ways to other screens.
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/camp/CampSurroundings.h"
#include "game/camp/CampUpperScreen.h"
#include "game/inventory/InventoryManager.h"
#include "game/inventory/ItemType.h"
#include "game/localization/LocalizationManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenType.h"
#include "game/sound/SoundManager.h"
#include "game/utils/ButtonBase.h"
#include "game/utils/GameHelper.h"
#include <algorithm>

namespace {

// `kind` is the key for the production manager and also the id of the GUI element. With `Image`,
// `_bar`, `_time` or `_bar_fill` added it names the parts, so the layout must use the same words.
// `screen` refers to the constant and holds no copy.
struct Building {
    const char* kind;
    int itemId;
    const std::string& screen;
};
const Building BUILDINGS[] = {{"caravan", 3, ScreenType::PRODUCTION_CARAVAN}, {"cooking", 11, ScreenType::PRODUCTION_KITCHEN}, {"metalurg", 4, ScreenType::PRODUCTION_METALURG}};
constexpr double BASE_PRODUCTION_SCALE = 2, BAR_WIDTH = 290;

} // namespace

// Forces the check, so owned buildings are drawn even when no change is pending. It does not make
// them visible; `showAddonBuildings` does that.
void CampUpperScreen::refreshProdBuilding() {
    for (const Building& building : BUILDINGS)
        if (_core->getInventoryManager()->hasItem(ItemType::ADDON_BUILDING, building.itemId, 1)) checkProduction(building.kind, true);
        else if (GUIElement* element = getGUIElement(building.kind)) element->setVisible(false);
}

void CampUpperScreen::showAddonBuildings() {
    for (const Building& building : BUILDINGS) {
        if (!_core->getInventoryManager()->hasItem(ItemType::ADDON_BUILDING, building.itemId, 1)) continue;
        if (GUIElement* element = getGUIElement(building.kind)) element->setVisible(true);
        if (std::string(building.kind) == "caravan") loadCaravanNpc();
        // A building not yet looked at goes on pulsing when the camp is shown again.
        if (ICampProduction::instance && ICampProduction::instance->getBuildingState(building.kind) == ICampProduction::SPAWNED) addonSpawnTween(building.kind);
    }
}

/// A building tells of its busiest place: nothing, on its way, or here.
void CampUpperScreen::checkProduction(const std::string& kind, bool force) {
    ICampProduction* production = ICampProduction::instance;
    GUIElement* building = getGUIElement(kind);
    // A hidden camp returns before the change is cleared, so the change stays pending until a
    // check can draw it.
    if (isHidden() || !building || !production || (!force && !production->hasStateChanged(kind))) return;
    std::optional<ICampProduction::Slot> slot = production->getBusiestSlot(kind);
    production->clearStateChange(kind);
    if (!slot) return MurroError::warning("CampUpperScreen.checkProduction()", "Uknown slot for type: " + kind);
    // Ends the pulse of an earlier delivery. Without this `createPulse` would find its entry and
    // start no new one.
    stopPulse(_productionTween, kind);
    building->setState("default");
    if (slot->state == ICampProduction::DELIVERING) building->setState("delivering");
    // Locked, empty and idle places leave the building at `default`.
    if (slot->state != ICampProduction::DELIVERED) return;
    // A missing picture costs only the pulse; the state below is set all the same.
    if (getGUIElement(kind + "Image")) createPulse(_productionTween, kind);
    else MurroError::warning("CampUpperScreen.checkProduction()", "Uknown Image for type: " + kind);
    building->setState("delivered");
}

void CampUpperScreen::updateProduction(const std::string& kind) {
    GUIElement *bar = getGUIElement(kind + "_bar"), *time = getGUIElement(kind + "_time"), *fill = getGUIElement(kind + "_bar_fill");
    std::optional<ICampProduction::Slot> slot = ICampProduction::instance ? ICampProduction::instance->getBusiestSlot(kind) : std::nullopt;
    if (!bar || !time || !fill) return;
    // Relies on the order of `SlotState`: the bar shows while something is on its way and once it
    // is here.
    bar->setVisible(slot && slot->state >= ICampProduction::DELIVERING);
    if (!slot) return;
    if (slot->state == ICampProduction::DELIVERING) {
        double left = slot->arrival - ServerTime::getTimestamp();
        GameHelper::setTextModel(time, LocalizationManager::formatTime(int(left)));
        // With a duration of 40 seconds and 10 left, (40 - 10) / 40 = 0.75 gives a width of 217.5.
        // Past the arrival `left` is negative and the clamp holds the bar at full width; a
        // duration of 0 fills it without dividing.
        fill->setPreferredWidth(slot->duration > 0 ? std::clamp((slot->duration - left) / slot->duration, 0.0, 1.0) * BAR_WIDTH : BAR_WIDTH);
    } else if (slot->state == ICampProduction::DELIVERED || slot->state == ICampProduction::IDLE) {
        // Not forced, so repeated updates redraw the building only when its state has changed.
        checkProduction(kind);
    }
}

// What is new or ready pulses

void CampUpperScreen::createPulse(Pulses& pulses, const std::string& kind) {
    GUIElement* image = getGUIElement(kind + "Image");
    GUISkin* skin = image ? image->getSkin() : nullptr;
    // The skin is tested first because `pulses[kind]` adds an entry, and an empty one would make
    // `addonSpawnTween` believe that a pulse exists.
    if (!skin || pulses[kind]) return;
    // Half a second to 1.6 by 2.2, narrower and taller than the base scale of 2, then half a
    // second back, over and over.
    pulses[kind] = GTween::create(skin, 0.5)->name("start")->to("scaleX", 1.6)->to("scaleY", 2.2)->ease(GQuad::easeInOut)
                       ->next(0.5)->to("scaleX", BASE_PRODUCTION_SCALE)->to("scaleY", BASE_PRODUCTION_SCALE)->ease(GQuad::easeInOut)->repeat("start");
}

void CampUpperScreen::stopPulse(Pulses& pulses, const std::string& kind) {
    // Harmless for a kind that has no pulse. The entry goes too, as its presence is what blocks a
    // new pulse.
    if (auto found = pulses.find(kind); found != pulses.end()) {
        GameHelper::disposeTween(found->second);
        pulses.erase(found);
    }
}

void CampUpperScreen::addonSpawnTween(const std::string& kind) {
    GUIElement* building = getGUIElement(kind);
    // Both `showAddonBuildings` and the handler come here, so a pulse that is already running is
    // left alone. It has its own map, which `checkProduction` does not touch.
    if (!building || _addonSpawnTween.contains(kind)) return;
    building->setVisible(true);
    createPulse(_addonSpawnTween, kind);
    building->setState("default");
}

void CampUpperScreen::addonBuilding_handler(const std::string& kind, ICampProduction::BuildingState state) {
    // Once the building was visited, or has no state, the pulse has done its work.
    if (state != ICampProduction::SPAWNED) return stopPulse(_addonSpawnTween, kind);
    addonSpawnTween(kind);
    if (kind == "caravan") loadCaravanNpc();
}

// Ways to other screens

void CampUpperScreen::open(const std::string& screenId) {
    _core->showScreen(screenId, Dynamic::object());
    _core->getSoundManager()->playSound(SoundManager::SND_BTN);
}

void CampUpperScreen::addonCaravanMouseDown_handler(const GMouseInput&) { open(ScreenType::PRODUCTION_CARAVAN); }
void CampUpperScreen::addonKitchenMouseDown_handler(const GMouseInput&) { open(ScreenType::PRODUCTION_KITCHEN); }
void CampUpperScreen::addonMetlaurgMouseDown_handler(const GMouseInput&) { open(ScreenType::PRODUCTION_METALURG); }
void CampUpperScreen::addonMuseumMouseDown_handler(const GMouseInput&) { open(ScreenType::MUSEUM); }

void CampUpperScreen::addonStoryPassMouseDown_handler(const GMouseInput&) {
    // `storyPass` may be unset, so it is tested before it is called. A finished pass shows a popup
    // instead of the screen, and returns before `open` plays the click.
    if (CampSurroundings::storyPass && CampSurroundings::storyPass().finished) return _core->getPopupManager()->showDialogByPopupId("StoryPassEndedPopup", Dynamic::object(), {.multiInstance = false});
    open(ScreenType::STORYPASS_SCREEN);
}

void CampUpperScreen::addonWofMouseDown_handler(const GMouseInput&) {
    _core->getPopupManager()->showDialog("LuckyCardsPopup", Dynamic::object());
    // A popup does not go through `open`, so the click is played here.
    _core->getSoundManager()->playSound(SoundManager::SND_BTN);
}

void CampUpperScreen::elevatorMouseDown_handler() {
    if (_elevatorDisabled) return;
    open(ScreenType::CAMP_LOWER);
}

void CampUpperScreen::setElevatorButtonVisibility(bool visible) {
    // Noted even when the element does not exist, so presses are ignored either way. The elevator
    // is not hidden, only switched to another state.
    _elevatorDisabled = !visible;
    if (GUIElement* elevator = getElevator()) elevator->setState(visible ? "enabled" : "disabled");
}

GUIElement* CampUpperScreen::getProuctionElement(const std::string& screenId) const {
    // This id stands for no screen, so it must be caught before the table is searched; a screen
    // without a building here gives null.
    if (screenId == "cookingHand") return getGUIElement("cookingImageTutorialOnly");
    for (const Building& building : BUILDINGS)
        if (building.screen == screenId) return getGUIElement(building.kind);
    return nullptr;
}
