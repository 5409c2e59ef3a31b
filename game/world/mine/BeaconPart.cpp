#include "game/world/mine/BeaconPart.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/records/ItemType.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/hero/Character.h"
#include "game/world/mine/BeaconScripts.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineTile.h"
#include <algorithm>

// Words of the plans, in the order of the enumerators
static constexpr const char *TYPES[] = {"", "one-way", "two-way"},
                            *ACTIVATIONS[] = {"", "dig", "door_r", "door", "pit", "push", "use", "sensor"};

const char* nameOf(BeaconType type) { return TYPES[size_t(type)]; }
const char* nameOf(BeaconActivationType activation) { return ACTIVATIONS[size_t(activation)]; }

template<class E, size_t N> static E find(const char* const (&words)[N], const std::string& word) {
    auto found = std::find(std::begin(words), std::end(words), word);
    return found == std::end(words) ? E::NONE : E(found - std::begin(words));
}

BeaconPart::BeaconPart(MineTile& tile, int part, bool active, const Dynamic& plan)
    : beaconPart(part), beaconActive(active), _tile(tile) {
    if (!plan.isObject()) return;
    auto number = [&](const char* key) { return GameHelper::getIntFromJSON(plan, key); };
    auto text = [&](const char* key) { return GameHelper::getStringFromJSON(plan, key); };
    beaconActivation = find<BeaconActivationType>(ACTIVATIONS, text("activation"));
    beaconType = find<BeaconType>(TYPES, text("type"));
    beaconReqMat = number("req_material");
    beaconReqAmount = number("req_amount");
    beaconReqDrag = number("req_drag");
    beaconReqDragRotation = headingOf(text("req_drag_rotation"));
    beaconReqLight = number("req_light");
    beaconPartColumns = number("columns");
    beaconPartRows = number("rows");
    beaconPartFrames = number("frames");
    beaconPartRotation = number("rotation");
    beaconPartFrameRate = number("frame_rate");
    beaconPartMobileAsset = text("mobile_asset");
}

MineLoader& BeaconPart::floor() const { return *_tile.getFloor(); }

bool BeaconPart::isUsable() const {
    if (!_tile.isBeaconPart() || _tile.tileStatus != MineTile::DUG || beaconType == BeaconType::NONE) return false;
    if (beaconActivation == BeaconActivationType::DOOR) return !beaconActive;
    return beaconActivation == BeaconActivationType::USE && (beaconType == BeaconType::TWOWAY || !beaconActive);
}

bool BeaconPart::isSolid() const {
    if (!_tile.isBeaconPart()) return false;
    bool isDoor = beaconActivation == BeaconActivationType::DOOR || beaconActivation == BeaconActivationType::DOOR_R;
    if (isDoor) return beaconActive == beaconChanging; // closed, or still opening
    return beaconActivation == BeaconActivationType::USE || beaconActivation == BeaconActivationType::SENSOR;
}

bool BeaconPart::isSensor() const { return _tile.isBeaconPart() && beaconActivation == BeaconActivationType::SENSOR; }

void BeaconPart::switchTo(bool active, bool updateAssets) {
    beaconActive = active;
    beaconChanging = true;
    _tile.updateRenderers(updateAssets);
}

void BeaconPart::runScriptIfChanged(bool wasActive) {
    if (floor().getScripts().isBeaconActive(_tile.miscId) != wasActive)
        floor().getScripts().processActions(_tile.miscId);
}

void BeaconPart::checkSensorBeacon(bool light) {
    if (!isSensor()) return;
    bool wasActive = floor().getScripts().isBeaconActive(_tile.miscId);
    bool lit =
        light && beaconReqLight >= 0 && beaconReqLight < 5 && beamFlag & MineRenderer::BEAM_COLOR_FLAGS[beaconReqLight];
    if (lit != beaconActive && (lit || beaconType == BeaconType::TWOWAY)) {
        switchTo(lit, true);
        if (Character* hero = floor().getRenderer() ? floor().getRenderer()->getCharacter() : nullptr)
            floor().getCore()->getDataManager()->useBeacon(hero->mineX, hero->mineY, _tile.mineX, _tile.mineY);
    }
    runScriptIfChanged(wasActive);
}

void BeaconPart::checkDigBeacon() {
    if (!_tile.isBeaconPart() || beaconActivation != BeaconActivationType::DIG) return;
    if (beaconType == BeaconType::NONE) return;
    bool wasActive = floor().getScripts().isBeaconActive(_tile.miscId);
    beaconActive = beaconType != BeaconType::TWOWAY || !beaconActive;
    runScriptIfChanged(wasActive);
}

bool BeaconPart::checkBeaconForRequiredMaterial() {
    return !beaconReqMat ||
           floor().getCore()->getInventoryManager()->removeItem(ItemType::TOKEN, beaconReqMat, beaconReqAmount);
}

bool BeaconPart::isBeaconReqDragOrientationMatched() const {
    return !requireBeaconDragOrientation() || (_tile.draggableId > 0 && _tile.draggableStatus == beaconReqDragRotation);
}

bool BeaconPart::checkPushBeacon(int dragId, DragType draggingType, int murroX, int murroY) {
    if (!_tile.isBeaconPart()) return false;
    Core& core = *floor().getCore();
    bool wasActive = floor().getScripts().isBeaconActive(_tile.miscId),
         isPlate = beaconActivation == BeaconActivationType::PUSH;
    if (core.getUseNewDrags()) {
        if (!isPlate && beaconActivation != BeaconActivationType::PIT) return false;
        int before = beaconPartActivatedBy;
        if (beaconType == BeaconType::ONEWAY && (before >= 0 || beaconActive)) return false;
        bool pressed = checkBeaconConditions(dragId, murroX, murroY);
        int after = beaconPartActivatedBy;
        bool changed = pressed != (before >= 0);
        if (changed ? !before || !after : after != before && !after)
            core.getDataManager()->useBeacon(murroX, murroY, _tile.mineX, _tile.mineY);
        if (!changed) return false;
        if (beaconReqMat > 0) core.getInventoryManager()->removeItem(ItemType::TOKEN, beaconReqMat, beaconReqAmount);
        switchTo(pressed, false);
    } else {
        if (!isPlate) return false;
        if (draggingType == DragType::PULL && !beaconReqDrag) {
            if (_tile.draggableId) return false;
        } else if (beaconReqDrag && dragId != beaconReqDrag) {
            return false;
        }
        if (beaconType != BeaconType::TWOWAY && (beaconType != BeaconType::ONEWAY || beaconActive)) return false;
        if (!checkBeaconForRequiredMaterial()) return false;
        switchTo(!beaconActive, true);
        if (!dragId) core.getDataManager()->useBeacon(murroX, murroY, _tile.mineX, _tile.mineY);
    }
    bool changed = floor().getScripts().isBeaconActive(_tile.miscId) != wasActive;
    if (changed) floor().getScripts().processActions(_tile.miscId);
    return changed;
}

/// Whoever was called away within a step has left it unfelt: the hero or a thing is there, and nothing has happened.
void BeaconPart::feelWeight(int murroX, int murroY) {
    if (beaconActive || beaconPartActivatedBy < 0) return;
    beaconPartActivatedBy = -1;
    checkPushBeacon(_tile.draggableId, DragType::NONE, murroX, murroY);
}

bool BeaconPart::checkBeaconConditions(int dragId, int avatarX, int avatarY) {
    if (beaconReqMat > 0 &&
        !floor().getCore()->getInventoryManager()->hasItem(ItemType::TOKEN, beaconReqMat, beaconReqAmount))
        return beaconActive;
    if (!beaconReqDrag) {
        if (avatarX == _tile.mineX && avatarY == _tile.mineY) {
            beaconPartActivatedBy = 0;
            return true;
        }
        if (beaconPartActivatedBy == 0) beaconPartActivatedBy = -1;
    }
    if (dragId && (!beaconReqDrag || beaconReqDrag == dragId)) {
        bool standsHere = _tile.draggableId == dragId && isBeaconReqDragOrientationMatched();
        if (standsHere) beaconPartActivatedBy = dragId;
        else if (beaconPartActivatedBy == dragId) beaconPartActivatedBy = -1;
    }
    return beaconPartActivatedBy >= 0;
}

void BeaconPart::runContractBeacon(int contractId) {
    bool wasActive = floor().getScripts().isBeaconActive(_tile.miscId);
    switchTo(!beaconActive, true);
    floor().getCore()->getDataManager()->useContractBeacon(contractId, _tile.mineX, _tile.mineY);
    runScriptIfChanged(wasActive);
}

void BeaconPart::finishBeaconChange() {
    if (isDisposed() || !_tile.getFloor()) return;
    beaconChanging = false;
    _tile.updateWalkability();
    if (floor().getRenderer()) floor().getRenderer()->refreshBeamEmitters();
}
