// Buildings in the player's hand: where they may stand, and what happens when he lets go.
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/CampRope.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/shop/SaleRules.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/camp/CampLowerScreen.h"
#include "game/world/camp/CampLowerScreenUIManager.h"
#include "game/world/camp/CampPlacement.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>

namespace {

constexpr int LEFT_EDGE = 430, RIGHT_EDGE = 300; // buttons keep so far from the screen's edges
constexpr int GAP = 20; // between them and what is said beside them

void setColor(GUIElement* element, double red, double green, double blue) {
    GUISkin* skin = element ? element->getSkin() : nullptr;
    if (!skin) return;
    skin->setRed(red);
    skin->setGreen(green);
    skin->setBlue(blue);
}

void setSkin(GUIElement* element, const std::string& id) {
    GUISkin* skin = GUISkinManager::getSkin(id);
    if (element && (!element->getSkin() || element->getSkin()->getOrigin() != skin)) element->setSkin(skin);
}

} // namespace

// Taps on the lines

int CampLowerScreen::getTappedSlot(const GMouseInput& input) const {
    auto* cells = dynamic_cast<GUIElement*>(input.target.get());
    auto* cell = dynamic_cast<GUIElement*>(input.dispatcher.get());
    return cells && cell && cells->getParent() == getBuildline(_activeBuildline) ? cells->getChildIndex(cell) : -1;
}

void CampLowerScreen::buildlineMouseUp_handler(const GMouseInput& input) {
    int slot = getTappedSlot(input);
    if (slot < 0) return;
    bool debris = lines().isDebris(_activeBuildline, slot);
    if (isSelectedCampBuilding()) {
        playSound(SoundManager::SND_BTN_2);
        moveSelectedBuilding(_activeBuildline, slot);
    } else if (debris ? _core->isUnlockedUI("debris") : _core->isUnlockedUI("building")) {
        playSound(SoundManager::SND_BTN_2);
        if (debris) highlightDebrisUnlock();
        else selectBuilding(_activeBuildline, slot, nullptr);
    }
}

/// A tap on the selection itself moves nothing: the line blinks where it could go.
void CampLowerScreen::buildlineMouseDown_handler(const GMouseInput& input) {
    if (!isSelectedCampBuilding() || _selectedHint || getTappedSlot(input) != _selectedBuildingIndex) return;
    _selectedHint = true;
    GTweenStep* step = nullptr;
    for (double light : {0.5, 1.0, 0.5, 1.0}) {
        step = step ? step->next(0.2) : GTween::create(getPart(_activeBuildline, "background"), 0.2);
        step->to("red", light)->to("green", light)->to("blue", light);
    }
    step->onComplete(bind(this, [this] { _selectedHint = false; }));
}

// In the hand

bool CampLowerScreen::isSelectedCampBuilding() const { return _selectedCampBuilding != nullptr; }

/// What isn't paid yet can't be stored.
void CampLowerScreen::offerStorage() {
    if (readText(_data["actionType"]) == "shop") _core->getBottomMenu()->removeForceShowStorageButton();
    else
        _core->getBottomMenu()->forceShowStorageButtonWithCustomClickHandler(
            bind(this, &CampLowerScreen::storageMouseDown_handler));
}

void CampLowerScreen::selectBuilding(int p_buildline, int p_index, CampBuilding* p_campBuilding) {
    int slot = p_index;
    if (!p_campBuilding) {
        for (const Ref<CampBuilding>& building : inventory().getCampBuildings()) {
            int from = building->getSlot(campState());
            bool isOnLine = building->hasCampState(campState()) && building->getLineId(campState()) == p_buildline;
            bool isTapped = isOnLine && from <= p_index && p_index < from + building->columns;
            if (!isTapped) continue;
            p_campBuilding = building;
            slot = from;
        }
        if (!p_campBuilding) return;
        getBuildingElement(p_buildline, slot)->setVisible(false);
    }
    if (_debrisUnlockHighlighted) unhighlightDebrisUnlock();
    _selectedCampBuilding = p_campBuilding;
    _selectedBuildingIndex = slot;
    GUIElement* picture = _selectedBuildingUI->getChildAt(0);
    attachBuilding(picture, *p_campBuilding);
    _selectedBuildingUI->setVisible(true);

    _core->getBottomMenu()->hide();
    _core->getTopMenu()->hideCampSwitch();
    offerStorage();
    setColor(getGUIElement("campButton"), 0.2, 0.2, 0.2);
    showSwitchPackSO(false);
    moveSelectedBuilding(p_buildline, slot);
}

void CampLowerScreen::moveSelectedBuilding(int p_buildline, int p_index) {
    if (!_selectedCampBuilding || !_scroll) return;
    const CampBuilding& building = *_selectedCampBuilding;
    p_index = lines().stopAtDebris(p_buildline, p_index, building.columns);
    GUIElement* picture = _selectedBuildingUI->getChildAt(0);
    bool hasRoom = p_index >= 0, fits = building.rows <= CampLines::getSize(p_buildline);
    _placementValid = hasRoom && fits;
    _selectedBuildingIndex = std::max(0, p_index);
    setColor(picture, hasRoom, _placementValid, _placementValid); // black: no room; red: too high
    _selectedBuildingUI->setAnchorX(_selectedBuildingIndex * SLOT_WIDTH);
    _selectedBuildingUI->setAnchorY(getBuildline(p_buildline)->getAnchorY() + 5 +
                                    CampLines::getSize(p_buildline) * SLOT_WIDTH);
    invalidateSelectedButtons();
    highlightBuildlines();
    refreshSilhouette();
    refreshParameters();
}

void CampLowerScreen::highlightBuildlines() {
    for (int line = 1; line <= BUILDLINES; ++line) {
        std::string skin = "camp_lower_buildline_size" + std::to_string(CampLines::getSize(line));
        GUIElement* cells = getPart(line, "background");
        for (int slot = 0; cells && slot < cells->getChildCount(); ++slot) {
            bool isFree =
                _selectedCampBuilding && line == _activeBuildline && !lines().isDebris(line, slot) &&
                (slot < _selectedBuildingIndex || slot >= _selectedBuildingIndex + _selectedCampBuilding->columns);
            setSkin(cells->getChildAt(slot), isFree ? skin + "_highlight" : skin);
        }
    }
}

/// Other lines' buildings are only shadows, and so are those that would have to give way.
void CampLowerScreen::refreshSilhouette() {
    for (int line = 1; line <= BUILDLINES; ++line) {
        if (GUIElement* night = getPart(line, "night")) night->setVisible(line != _activeBuildline);
        GUIElement* buildings = getPart(line, "buildings");
        for (int slot = 0; buildings && slot < buildings->getChildCount(); ++slot) {
            GUIElement* element = buildings->getChildAt(slot);
            bool isShadow = line != _activeBuildline ||
                            (_selectedCampBuilding &&
                             CampLines::isIntersect(slot, element->userData.toInt(), _selectedBuildingIndex,
                                                    _selectedCampBuilding->columns));
            element->setFlushBatch(!isShadow);
            if (GUIElement* badge = element->getChildByName("region_badge", true)) badge->setVisible(!isShadow);
            setColor(element, !isShadow, !isShadow, !isShadow);
        }
    }
}

void CampLowerScreen::refreshParameters() {
    if (_parameterManager)
        _parameterManager->refreshParameters(_activeBuildline, _selectedBuildingIndex, _selectedCampBuilding);
}

/// Beside the arrows, which a notch moves in.
double CampLowerScreen::getLeftEdge() const { return LEFT_EDGE + GameHelper::getNotchOffset(*_core); }

void CampLowerScreen::invalidateSelectedButtons() {
    GUIElement* buttons = _scroll ? _scroll->getChildByName("selectedButtons") : nullptr;
    if (!buttons) return;
    buttons->setVisible(isSelectedCampBuilding());
    if (!_selectedCampBuilding) return;
    double strip = _scroll->getAnchorX(), right = roundHalfUp(getCamera()->getViewport().screenRight);
    double middle = _selectedBuildingIndex * SLOT_WIDTH + _selectedCampBuilding->columns * SLOT_WIDTH / 2;
    buttons->setAnchorX(std::max(getLeftEdge() - strip, std::min(middle, right - RIGHT_EDGE - strip)));
    buttons->setAnchorY(getBuildline(_activeBuildline)->getAnchorY() - 20);
    GUIElement* confirm = buttons->getChildByName("confirmPlacementButton", true);
    confirm->setMouseEnabled(_placementValid);
    setSkin(confirm->getChildAt(0), _placementValid ? "camp_lower_confirm_icon" : "camp_lower_confirm_icon_inactive");

    // Why it can't stay here, in words beside the buttons, towards the middle of the screen.
    GUIElement* refusal = buttons->getChildByName("placementRefusal", true);
    refusal->setVisible(!_placementValid);
    if (_placementValid) return;
    bool isOnTheRight = buttons->getAnchorX() + strip > (getCamera()->getViewport().screenLeft + right) / 2;
    refusal->setAnchorX(isOnTheRight ? -refusal->getPreferredWidth() - GAP : buttons->getPreferredWidth() + GAP);
    int level = CampRope::getLevelFor(*_core, _selectedCampBuilding->rows);
    GameHelper::setTextModel(refusal->getChildByName("placementRefusalText"),
                             level ? LocalizationManager::trans("MOB049B", {level})
                                   : LocalizationManager::trans("MOB049C"));
}

// Letting go

void CampLowerScreen::confirmMouseDown_handler() {
    if (!_selectedCampBuilding || !_placementValid) return;
    if (confirmPlacement()) playSound(SoundManager::SND_BUILDING_PLACED);
}

bool CampLowerScreen::confirmPlacement() {
    if (!_selectedCampBuilding) return false;
    bool isFromStorage = !getDataSale() && readInt(_data["objectId"]) > 0 && !_data["other_camp_set"].toBool();
    if (isFromStorage && !inventory().hasItem(ItemType::BUILDING, _selectedCampBuilding->def_id, 1)) {
        cancelPlacement(); // it stands somewhere already
        return false;
    }
    if (const SaleItemStruct* sale = getDataSale()) { // he may have spent gems while it was in his hand
        const SaleRules rules(_core);
        if (!rules.isForSale(*sale)) {
            _core->showWarning(LocalizationManager::trans("MOB256"));
            cancelPlacement();
            return false;
        }
        std::vector<ItemDef> price = rules.getCosts(*sale);
        if (!rules.canPay(*sale, false) || !inventory().pay(sale->sale_type, sale->sale_id, price)) {
            if (inventory().hasGems(price)) cancelPlacement();
            else _core->showGemScreen();
            return false;
        }
        displayBuildingPrice();
    }
    storeDisplaced();
    CampPlacement placement(_core, _selectedCampBuilding, _activeBuildline, _selectedBuildingIndex);
    if (const SaleItemStruct* sale = getDataSale()) placement.buy(SaleItemStruct(*sale), _data["offer"].toBool());
    else if (readInt(_data["objectId"]) > 0)
        placement.takeOut(!_data["other_camp_set"].toBool(), readText(_data["actionType"]) == "storage");
    else placement.move();
    unselect();
    return true;
}

void CampLowerScreen::storeDisplaced() {
    for (const Ref<CampBuilding>& building :
         lines().getDisplaced(_activeBuildline, _selectedBuildingIndex, *_selectedCampBuilding)) {
        showMoveToStorage(getBuildingElement(_activeBuildline, building->getSlot(campState())));
        inventory().moveFromCampToStorage(building);
    }
}

void CampLowerScreen::cancelMouseDown_handler() {
    playSound(SoundManager::SND_BTN_2);
    cancelPlacement();
}

/// Until it is confirmed its record says where it was.
void CampLowerScreen::cancelPlacement() {
    if (_selectedCampBuilding) unselect();
}

void CampLowerScreen::storageMouseDown_handler() {
    if (!_selectedCampBuilding) return;
    inventory().moveFromCampToStorage(_selectedCampBuilding);
    showMoveToStorage(_selectedBuildingUI->getChildAt(0));
    unselect();
}

void CampLowerScreen::showMoveToStorage(GUIElement* p_element) {
    auto* skin = p_element ? dynamic_cast<GUITextureSkin*>(p_element->getSkin()) : nullptr;
    if (!skin || !skin->getTexture()) return;
    double x = (p_element->getWorldLeft() + p_element->getWorldRight()) / 2,
           y = (p_element->getWorldTop() + p_element->getWorldBottom()) / 2;
    _core->getDecalManagerUI()->storeBuilding(skin->getTexture(), x, y, 432 - x, 1536 - y); // the storage's button
}

void CampLowerScreen::unselect() {
    _selectedCampBuilding = nullptr;
    clearData();
    if (!_scroll) return;
    _selectedBuildingUI->setVisible(false);
    _core->getBottomMenu()->removeForceShowStorageButton();
    _core->getBottomMenu()->show(BottomMenu::CAMP_LOWER);
    _core->getTopMenu()->showCampSwitch();
    setColor(getGUIElement("campButton"), 1, 1, 1);
    invalidateSelectedButtons();
    highlightBuildlines();
    refreshBuildings();
    refreshParameters();
    refreshInfoText();
    showSwitchPackSO(true);
    refreshBuildlineButtons();
}

/// The same data must not begin another placement.
void CampLowerScreen::clearData() {
    if (!_data.isObject()) return;
    for (const char* field : {"saleItem", "actionType", "offer", "item"})
        if (_data.has(field)) _data.set(field, {});
    _data.set("objectId", 0).set("other_camp_set", false);
}

// What it costs

const SaleItemStruct* CampLowerScreen::getDataSale() const { return _data["saleItem"].record<SaleItemStruct>(); }

int CampLowerScreen::getBuildingIdToBuy() const {
    const SaleItemStruct* sale = getDataSale();
    return sale ? sale->sale_id : 0;
}

/// The price rises from the building and fades.
void CampLowerScreen::displayBuildingPrice() {
    const SaleItemStruct* sale = getDataSale();
    GUIElement* popup = getGUIElement("pricePopup");
    if (!sale || !popup) return;
    double strip = _scroll->getAnchorX(),
           middle = _selectedBuildingIndex * SLOT_WIDTH + _selectedCampBuilding->columns * SLOT_WIDTH / 2;
    popup->setAnchorX(std::clamp(middle, getLeftEdge() - strip, 1810 - strip) + 150);
    popup->setAnchorY(getBuildline(_activeBuildline)->getAnchorY() + 80);
    popup->setAlpha(1);
    popup->setVisible(true);
    GameHelper::setTextModel(popup->getChildByName("priceText"),
                             describeCosts(SaleRules(_core).getPrice(*sale).rows, *_core->getLoadersManager()));
    GTween::create(popup, 2)->to("anchorY", popup->getAnchorY() - 200)->to("alpha", 0)->onComplete(bind(popup, [popup] {
        popup->setVisible(false);
    }));
}
