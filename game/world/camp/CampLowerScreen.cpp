#include "game/world/camp/CampLowerScreen.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/HudButton.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/CampSwitch.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/camp/CampDebris.h"
#include "game/world/camp/CampLowerAssetWrapper.h"
#include "game/world/camp/CampLowerScreenUIManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <cmath>
#include <utility>

static const Register<CampLowerScreen, AbstractScreen> registered("CampLowerScreen", [](auto& c) {
    c.template members<&CampLowerScreen::scrollMouseDown_handler, &CampLowerScreen::buildlineMouseDown_handler,
                       &CampLowerScreen::buildlineMouseUp_handler, &CampLowerScreen::debrisPopupUp_handler>();
});

namespace {

constexpr const char* PROTOTYPE = "assets/camp_lower/camp_lower_prototype.xml";
constexpr int STRIP_START = 300; // the lines begin this far from the screen's edge
constexpr int STRIP_LENGTH = 3140;
constexpr int OFFERS = 190; // below the counters

} // namespace

// Life

Ref<ScreenAssetWrapper> CampLowerScreen::getAssetWrapperInstance() { return make<CampLowerAssetWrapper>(_core); }

void CampLowerScreen::initBeforeFirstShow_custom() {
    setupUI();
    _debris = make<CampDebris>(_core);
    _core->getEventAggregator()->Register<CampSwitched>(bind(this, [this](const CampSwitched&) {
        if (_core->getScreenManager()->getActiveScreenComponent() == this) onCampSwitched();
    }));
    inventory().onRegenChanged.add(
        bind(this, [this] { animateRow("regenRow", _regenRowAnchorY, "particla_mobily_g"); }));
    inventory().onStorageChanged.add(
        bind(this, [this] { animateRow("storageRow", _storageRowAnchorY, "particla_mobily_b"); }));
    inventory().onRopeChanged.add(bind(this, [this] { // rubble gives experience, and some levels a longer rope
        if (!isShown()) return;
        refreshBuildlineButtons();
        handleLockText();
    }));
}

void CampLowerScreen::showStart() {
    _selectedCampBuilding = nullptr;
    setupPrototype();
    storeCrowdedOut();
    _core->getTopMenu()->showCampSwitch();
    _scroll->setAnchorX(_stripStart = getStripStart());
    setActiveBuildline(1, false);
    refreshInfoText();
    refreshBuildings();
    setData(_data);
    showEnd();
}

void CampLowerScreen::fitScreen() {
    if (!_scroll) return;
    const GViewport& view = getCamera()->getViewport();
    double start = getStripStart(), place = _scroll->getAnchorX() + start - std::exchange(_stripStart, start);
    _scroll->setAnchorX(DragController::keepInside(place, start, STRIP_LENGTH, view.screenRight));
    int left = roundHalfUp(view.screenLeft), notch = _core->getScreenShape()->getLeftNotch();
    getGUIElement("campButton")->setAnchorX(left + 34 + notch);
    for (const char* button : {"buildlineUp", "buildlineDown"}) getGUIElement(button)->setAnchorX(left + 50 + notch);
    GUIElement* offers = getGUIElement("additionalButtons");
    offers->setAnchorX(roundHalfUp(view.screenRight) - 50 - _core->getScreenShape()->getRightNotch());
    offers->setAnchorY(OFFERS);
    GUIElement* popup = getGUIElement("debrisPopup");
    popup->setAnchorX(left);
    popup->setPreferredWidth(roundHalfUp(view.getVisibleWidth()));
    GameHelper::extendElements(view, *_prototypeInstance, {"camp_lower_bg", "topGradient"});
    invalidateButtons0();
}

/// The view is built for each show: its pictures go when the screen closes.
void CampLowerScreen::setupPrototype() {
    disposeControls();
    setContent(PROTOTYPE);
    _scroll = getGUIElement("scroll");
    _selectedBuildingUI = _scroll->getChildByName("selected");
    GameHelper::setTextModel(getGUIElement("debrisPopupLabel"), LocalizationManager::trans("MOB081"));
    GameHelper::setTextModel(getGUIElement("debrisPopupOr"), LocalizationManager::trans("MOB082"));
    _parameterManager = make<CampLowerScreenUIManager>(_scroll, _core);
    for (int line = 1; line <= BUILDLINES; ++line)
        for (int slot = 0; slot < lines().getFirstDebris(line); ++slot)
            getPart(line, "debris")->getChildAt(slot)->setVisible(false);
    auto add = [this](const char* element, void (CampLowerScreen::*handler)()) {
        _buttons.push_back(Button::create(getGUIElement(element), bind(this, handler), _core));
    };
    _offers = make<SideHUD>(_core.get(), getGUIElement("additionalButtons"), SideHUD::Side::LOWER_CAMP);
    add("confirmPlacementButton", &CampLowerScreen::confirmMouseDown_handler);
    add("cancelPlacementButton", &CampLowerScreen::cancelMouseDown_handler);
    add("buildlineUp", &CampLowerScreen::buildlineUpMouseDown_handler);
    add("buildlineDown", &CampLowerScreen::buildlineDownMouseDown_handler);
    add("confirmUnlockDebrisButton", &CampLowerScreen::showDebrisPopup);
    add("cancelUnlockDebrisButton", &CampLowerScreen::unhighlightDebrisUnlock);
    add("campButton", &CampLowerScreen::campMouseDown_handler);
    add("debrisPopupConfirmButton", &CampLowerScreen::debrisPopupConfirmUp_handler);
    add("debrisPopupGemButton", &CampLowerScreen::debrisPopupGemUp_handler);
}

void CampLowerScreen::setData(const Dynamic& p_screenData) {
    _data = p_screenData;
    int id = readInt(_data["objectId"]);
    if (!_scroll || id < 1 || !_data["back"].isNull()) return;
    BuildingsLoaderCSV* table = _core->getLoadersManager()->getBuildingsLoader();
    _selectedCampBuilding = nullptr;
    auto [line, slot] = lines().getBestPositionForBuilding(table->getRows(id), table->getColumns(id));
    setActiveBuildline(line, false);
    Ref<CampBuilding> building;
    if (_data["other_camp_set"].toBool()) {
        int other = _core->getDataManager()->getCampStateInactive();
        for (const Ref<CampBuilding>& known : inventory().getCampBuildings())
            if (!building && known->def_id == id && known->hasCampState(other) && !known->hasCampState(campState()))
                building = known;
        if (!building)
            return MurroError::warning("CampLowerScreen.show_start()", "nepodarilo sa vytvorit/najst budovu");
    } else {
        building = make<CampBuilding>(table, 0, id);
    }
    scrollToColumn(slot, building->columns);
    selectBuilding(line, 0, building);
    moveSelectedBuilding(line, slot);
    refreshBuildlineButtons();
}

void CampLowerScreen::update_protected(double delta) {
    AbstractScreen::update_protected(delta);
    if ((_sinceOffers += delta) < 500 || !_offers) return;
    _sinceOffers = 0;
    _offers->refresh();
}

void CampLowerScreen::pauseScreen() {
    disposeBuildings();
    _core->getBottomMenu()->removeForceShowStorageButton(); // another screen lies over it
    AbstractScreen::pauseScreen();
}

void CampLowerScreen::unpauseScreen() {
    AbstractScreen::unpauseScreen();
    if (!_refreshBuildingsStep.isRunning())
        _refreshBuildingsStep = GTween::delay(0.1, bind(this, &CampLowerScreen::refreshBuildings));
    if (!isSelectedCampBuilding()) return;
    _core->getBottomMenu()->hide();
    _core->getTopMenu()->hideCampSwitch();
    offerStorage();
}

bool CampLowerScreen::handleSystemBackButton() {
    if (GUIElement* popup = getGUIElement("debrisPopup"); popup && popup->isVisible()) {
        hideDebrisPopup();
        return true;
    }
    if (isSelectedCampBuilding()) {
        cancelPlacement();
        return true;
    }
    return _core->back();
}

void CampLowerScreen::hideStart() {
    // A building in the hand is nobody's yet, and must not seem to stand here.
    if (isSelectedCampBuilding()) cancelPlacement();
    _core->getBottomMenu()->removeForceShowStorageButton();
    disposeView();
    AbstractScreen::hideStart();
}

void CampLowerScreen::disposeControls() {
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    if (_offers) _offers->dispose();
    _offers = nullptr;
    if (_parameterManager) _parameterManager->dispose();
    _parameterManager = nullptr;
    _debrisUnlockHighlighted = _selectedHint = false;
}

void CampLowerScreen::disposeView() {
    for (RunningTween* tween : {&_scrollTween, &_infoTween, &_refreshBuildingsStep}) tween->stop();
    disposeControls();
    if (_assetWrapper) _assetWrapper->dispose();
}

void CampLowerScreen::onDispose() {
    disposeView();
    AbstractScreen::onDispose();
}

void CampLowerScreen::onCampSwitched() {
    if (!_scroll) return;
    storeCrowdedOut();
    refreshBuildings();
    refreshParameters();
    refreshInfoText();
}

void CampLowerScreen::storeCrowdedOut() {
    for (const Ref<CampBuilding>& building : lines().getCrowdedOut()) inventory().moveFromCampToStorage(building);
}

std::string CampLowerScreen::getTopTitle() const { return LocalizationManager::trans("MOB015", {_activeBuildline}); }

GUIElement* CampLowerScreen::getBuildline(int p_buildline) const {
    return _scroll ? _scroll->getChildByName("buildline" + std::to_string(p_buildline)) : nullptr;
}

GUIElement* CampLowerScreen::getPart(int p_buildline, const char* part) const {
    GUIElement* line = getBuildline(p_buildline);
    return line ? line->getChildByName(part) : nullptr;
}

int CampLowerScreen::campState() const { return _core->getDataManager()->getCampState(); }
InventoryManager& CampLowerScreen::inventory() const { return *_core->getInventoryManager(); }
void CampLowerScreen::playSound(const char* id) const { _core->getSoundManager()->playSound(id); }

// The buildings on their lines

void CampLowerScreen::refreshBuildings() {
    _refreshBuildingsStep.stop();
    if (!_scroll) return;
    for (int line = 1; line <= BUILDLINES; ++line) {
        GUIElement* buildings = getPart(line, "buildings");
        for (int slot = 0; slot < SLOTS; ++slot) {
            GUIElement* element = buildings->getChildAt(slot);
            if (!element) {
                Ref<GUIElement> made = _assetWrapper->createGUIElement("assets/camp_lower/building_prototype.xml");
                buildings->addChild(made);
                element = made;
                element->setAnchorX(slot * SLOT_WIDTH);
            }
            element->setVisible(false);
            element->userData = 0;
        }
    }
    // One that comes from the other camp is only in the player's hand so far.
    for (const Ref<CampBuilding>& building : inventory().getCampBuildings())
        if (building != _selectedCampBuilding && building->hasCampState(campState()))
            placeBuilding(building->getLineId(campState()), building->getSlot(campState()), *building);
    if (_selectedCampBuilding) attachBuilding(_selectedBuildingUI->getChildAt(0), *_selectedCampBuilding);
    refreshSilhouette();
}

void CampLowerScreen::placeBuilding(int p_buildline, int p_index, const CampBuilding& p_campBuilding) {
    GUIElement* element = getBuildingElement(p_buildline, p_index);
    if (!element) return;
    element->userData = p_campBuilding.columns;
    attachBuilding(element, p_campBuilding);
}

GUIElement* CampLowerScreen::getBuildingElement(int p_buildline, int p_index) const {
    GUIElement* buildings = getPart(p_buildline, "buildings");
    return buildings ? buildings->getChildAt(p_index) : nullptr;
}

/// Shows its picture, as wide as its slots, as soon as that is there.
AssetSkin* CampLowerScreen::attachBuilding(GUIElement* element, const CampBuilding& building) {
    auto* skin = dynamic_cast<AssetSkin*>(element->getSkin());
    ImageAsset* asset =
        _assetWrapper->createAsset(_core->getLoadersManager()->getBuildingsLoader()->getMobileAsset(building.def_id));
    if (!skin || !asset) return skin;
    skin->attachAsset(asset, building.columns * SLOT_WIDTH);
    showRegionBadge(element, building);
    _assetWrapper->loadAssets();
    return skin;
}

void CampLowerScreen::showRegionBadge(GUIElement* element, const CampBuilding& building) {
    GUIElement* holder = element->getChildByName("region_badge_holder", true);
    if (!holder) return;
    holder->setVisible(building.badge_mark > 0);
    if (building.badge_mark < 1) return;
    holder->setAnchorX(building.columns == 3 ? 140 : building.columns == 2 ? 70 : 20);
    holder->setState("region" + std::to_string(building.badge_mark));
    holder->setPreferredWidth(70);
    holder->setPreferredHeight(70);
}

/// Their pictures are large; they go while another screen lies over this one.
void CampLowerScreen::disposeBuildings() {
    if (!isAssetWrapperInitialized() || !_scroll) return;
    for (const Ref<CampBuilding>& building : inventory().getCampBuildings())
        if (building->hasCampState(campState()))
            if (GUIElement* element =
                    getBuildingElement(building->getLineId(campState()), building->getSlot(campState())))
                element->setVisible(false);
    static_cast<CampLowerAssetWrapper*>(_assetWrapper.get())->disposeBuildings();
}

// Scrolling

double CampLowerScreen::getStripStart() const {
    return getCamera()->getViewport().screenLeft + STRIP_START + GameHelper::getNotchOffset(*_core);
}

void CampLowerScreen::scrollMouseDown_handler(const GMouseInput& input) {
    const GViewport& view = getCamera()->getViewport();
    Ref<DragController> drag =
        DragController::initializeDrag(_scroll, -roundHalfUp(getStripStart()), STRIP_LENGTH, 0,
                                       roundHalfUp(view.screenRight), view.zoom, roundHalfUp(input.contextX));
    for (GCallback0* moved : {&drag->onDragging, &drag->onDragFinished, &drag->onUpdating, &drag->onUpdateFinished})
        moved->add(bind(this, &CampLowerScreen::invalidateButtons0));
    drag->setSoundEnabled(true);
    addDragController(drag);
}

/// The buttons beside the selection stay on the screen when it moves to the edge.
void CampLowerScreen::invalidateButtons0() {
    invalidateSelectedButtons();
    invalidateDebrisButtons();
}

void CampLowerScreen::scrollToColumn(int p_column, int p_size) {
    const GViewport& view = getCamera()->getViewport();
    double end = _scroll->getAnchorX() + (p_column + p_size) * SLOT_WIDTH + 20,
           width = std::floor(view.getVisibleWidth());
    if (end > width) _scroll->setAnchorX(_scroll->getAnchorX() - (end - width));
}
