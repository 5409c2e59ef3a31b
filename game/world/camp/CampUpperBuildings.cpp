// What is produced, and the ways to other screens.
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/screens/PopupManager.h"
#include "game/screens/templates/HostPopup.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/camp/CampUpperScreen.h"
#include <algorithm>

namespace {

// Ties a building to its names: `kind` is its GUI element and the start of others such as
// "cookingImage" or "cooking_bar", and also the key under which production is asked. `itemId` is
// the addon building that the player must own.
struct Building {
    const char* kind;
    int itemId;
    const std::string& screen;
};
const Building BUILDINGS[] = {{"caravan", 3, ScreenType::PRODUCTION_CARAVAN},
                              {"cooking", 11, ScreenType::PRODUCTION_KITCHEN},
                              {"metalurg", 4, ScreenType::PRODUCTION_METALURG}};
// The skins rest at scale 2, and a pulse has to end there. The bar's fill runs from 42 to 290.
constexpr double BASE_PRODUCTION_SCALE = 2, BAR_WIDTH = 290, BAR_CAP = 42;

} // namespace

ProductionManager* CampUpperScreen::production() const { return _core->getGameManagers()->getProductionManager(); }

// Hides the buildings that the player doesn't own and forces a check of the others. It doesn't
// make an owned one visible; showAddonBuildings() does that.
void CampUpperScreen::refreshProdBuilding() {
    for (const Building& building : BUILDINGS)
        if (_core->getInventoryManager()->hasItem(ItemType::ADDON_BUILDING, building.itemId, 1))
            checkProduction(building.kind, true);
        else if (GUIElement* element = getGUIElement(building.kind)) element->setVisible(false);
}

void CampUpperScreen::showAddonBuildings() {
    for (const Building& building : BUILDINGS) {
        if (!_core->getInventoryManager()->hasItem(ItemType::ADDON_BUILDING, building.itemId, 1)) continue;
        if (GUIElement* element = getGUIElement(building.kind)) element->setVisible(true);
        if (std::string(building.kind) == "caravan") loadCaravanNpc();
    }
    // Buildings that have just been spawned begin to pulse here, as they do in
    // addonBuilding_handler() when the news comes while the camp is open.
    for (const AddonBuildingInstance& building : production()->getAddonBuildingInstances())
        if (building.state == AddonBuildingInstance::STATE_SPAWNED) addonSpawnTween(building.getItemName());
}

/// A building tells of its busiest place: nothing, on its way, or here.
void CampUpperScreen::checkProduction(const std::string& kind, bool force) {
    GUIElement* building = getGUIElement(kind);
    if (isHidden() || !building || (!force && !production()->isStateChange(kind))) return;
    ProductionSlot* slot = production()->getSlotHighestState(kind);
    // The change counts as seen even if no slot is found. Otherwise the warning below would come
    // back at each unforced check.
    production()->setStateChange(kind, false);
    if (!slot) return MurroError::warning("CampUpperScreen.checkProduction()", "Uknown slot for type: " + kind);
    // Pulse and state are cleared first and then set again from the slot, so nothing of the former
    // state remains. "delivered" comes with a pulse, "delivering" without one.
    stopPulse(_productionTween, kind);
    building->setState("default");
    if (slot->getState() == ProductionState::STATE_DELIVERING) building->setState("delivering");
    if (!slot->isDelivered()) return;
    if (getGUIElement(kind + "Image")) createPulse(_productionTween, kind);
    else MurroError::warning("CampUpperScreen.checkProduction()", "Uknown Image for type: " + kind);
    building->setState("delivered");
}

void CampUpperScreen::updateProduction(const std::string& kind) {
    GUIElement *bar = getGUIElement(kind + "_bar"), *time = getGUIElement(kind + "_time"),
               *fill = getGUIElement(kind + "_bar_fill");
    ProductionSlot* slot = production()->getSlotHighestState(kind);
    if (!bar || !time || !fill || !slot) return;
    bool isDelivering = slot->getState() == ProductionState::STATE_DELIVERING;
    bar->setVisible(isDelivering);
    // When nothing is on its way the bar is hidden and the check is left to checkProduction(). It
    // isn't forced, so it does something only after a change of state.
    if (!isDelivering) return checkProduction(kind);
    double left = slot->getArrival() - ServerTime::getTimestamp(), duration = slot->getDuration();
    GameHelper::setTextModel(time, LocalizationManager::formatTime(int(left)));
    // With a duration of 600 and 150 left, 0.75 is done and the fill is 42 + 0.75 * 248 = 228
    // wide. The clamp holds the bar at full when the arrival is already past, and a duration of 0
    // counts as done.
    double done = duration > 0 ? std::clamp((duration - left) / duration, 0.0, 1.0) : 1;
    fill->setPreferredWidth(BAR_CAP + done * (BAR_WIDTH - BAR_CAP));
}

// What is new or ready pulses

void CampUpperScreen::createPulse(Pulses& pulses, const std::string& kind) {
    GUIElement* image = getGUIElement(kind + "Image");
    GUISkin* skin = image ? image->getSkin() : nullptr;
    // A kind has one pulse at a time in each map. The skin is tested first, so an image without
    // one leaves no empty entry behind.
    if (!skin || pulses[kind]) return;
    // The skin is scaled, not the element. It grows narrower and taller, to 1.6 by 2.2, and
    // returns to 2 by 2, one second for a round.
    pulses[kind] = GTween::create(skin, 0.5)
                       ->name("start")
                       ->to("scaleX", 1.6)
                       ->to("scaleY", 2.2)
                       ->ease(GQuad::easeInOut)
                       ->next(0.5)
                       ->to("scaleX", BASE_PRODUCTION_SCALE)
                       ->to("scaleY", BASE_PRODUCTION_SCALE)
                       ->ease(GQuad::easeInOut)
                       ->repeat("start");
}

void CampUpperScreen::stopPulse(Pulses& pulses, const std::string& kind) {
    if (auto found = pulses.find(kind); found != pulses.end()) {
        GameHelper::disposeTween(found->second);
        GUIElement* image = getGUIElement(kind + "Image");
        if (auto* skin = image ? dynamic_cast<GUITextureSkin*>(image->getSkin()) : nullptr) {
            // A pulse can be stopped at any point of its round, so the scale is set back by hand.
            skin->setScaleX(BASE_PRODUCTION_SCALE);
            skin->setScaleY(BASE_PRODUCTION_SCALE);
        }
        pulses.erase(found); // `kind` may be its own name
    }
}

void CampUpperScreen::addonSpawnTween(const std::string& kind) {
    GUIElement* building = getGUIElement(kind);
    // A building that pulses already is left alone, so repeated calls don't set its state back to
    // "default".
    if (!building || _addonSpawnTween.contains(kind)) return;
    building->setVisible(true);
    createPulse(_addonSpawnTween, kind);
    building->setState("default");
}

void CampUpperScreen::addonBuilding_handler(const AddonBuildingInstance& building) {
    std::string kind = building.getItemName();
    // Any state other than spawned ends the pulse; if there is none, stopPulse() does nothing.
    if (building.state != AddonBuildingInstance::STATE_SPAWNED) return stopPulse(_addonSpawnTween, kind);
    addonSpawnTween(kind);
    if (kind == ProductionType::TYPE_CARAVAN) loadCaravanNpc();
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
    // A finished pass has no screen to open, only its closing popup, and further taps don't stack
    // a second one.
    if (CampGuest::ask(&CampGuest::getStoryPass).finished)
        return _core->getPopupManager()->showDialogByPopupId(Popups::StoryPassEndedPopup, Dynamic::object(),
                                                             {.multiInstance = false});
    open(ScreenType::STORYPASS_SCREEN);
}

void CampUpperScreen::addonWofMouseDown_handler(const GMouseInput&) {
    _core->getPopupManager()->showDialog("LuckyCardsPopup", Dynamic::object());
    _core->getSoundManager()->playSound(SoundManager::SND_BTN);
}

void CampUpperScreen::elevatorMouseDown_handler() {
    if (_elevatorDisabled) return;
    open(ScreenType::CAMP_LOWER);
}

void CampUpperScreen::setElevatorButtonVisibility(bool visible) {
    // The elevator isn't hidden, in spite of the name: it changes its look, and the flag makes
    // elevatorMouseDown_handler() ignore the tap. The flag is set even if the element isn't there.
    _elevatorDisabled = !visible;
    if (GUIElement* elevator = getElevator()) elevator->setState(visible ? "enabled" : "disabled");
}

// Finds the element that leads to a screen: the kitchen's screen id gives "cooking". "cookingHand"
// isn't a screen but asks for a separate image. Other ids give null, so the caller must check.
GUIElement* CampUpperScreen::getProuctionElement(const std::string& screenId) const {
    if (screenId == "cookingHand") return getGUIElement("cookingImageTutorialOnly");
    for (const Building& building : BUILDINGS)
        if (building.screen == screenId) return getGUIElement(building.kind);
    return nullptr;
}
