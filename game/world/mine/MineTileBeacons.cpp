// The switches of a mine. A beacon may have several parts; its script runs when all are on, and when they no longer are.
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/world/hero/Character.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineTile.h"

// Keeps the on/off state of a beacon's part and tells the floor when a change of it switches the
// whole beacon. Light, digging, pushing and contracts each have their own entry method. These note
// whether the beacon was active, change this part, and run the script only if the beacon's state
// is now different. All but digging change the part through `switchBeacon`, which also marks it as
// changing and redraws it; `finishBeaconChange` ends that phase.
bool MineTile::isUsable() const {
    if (!isBeaconPart() || tileStatus != DUG) return false;
    if (beaconActivation == "door") return !beaconActive && !beaconType.empty();
    return beaconActivation == "use" && (beaconType == "two-way" || (beaconType == "one-way" && !beaconActive));
}

bool MineTile::isBeaconSolid() const {
    // An active door is solid while `beaconChanging` is set and an inactive one while it isn't, so
    // equal flags mean closed or still opening.
    if (!isBeaconPart()) return false;
    // closed, or still opening
    if (beaconActivation == "door" || beaconActivation == "door_r") return beaconActive == beaconChanging;
    return beaconActivation == "use" || beaconActivation == "sensor";
}

void MineTile::switchBeacon(bool active, bool updateAssets) {
    beaconActive = active;
    beaconChanging = true;
    updateRenderers(updateAssets);
}

// `wasActive` must be read before the part changes. It concerns the whole beacon, so a part that
// leaves the beacon's state as it was runs nothing.
void MineTile::runScriptIfChanged(bool wasActive) {
    if (_mineLoader->isBeaconActive(miscId) != wasActive) _mineLoader->processActions(miscId);
}

void MineTile::checkSensorBeacon(bool light) {
    if (!isBeamSensor()) return;
    bool wasActive = _mineLoader->isBeaconActive(miscId);
    bool lit =
        light && beaconReqLight >= 0 && beaconReqLight < 5 && beamFlag & MineRenderer::BEAM_COLOR_FLAGS[beaconReqLight];
    // Only a two-way sensor goes off again when the light leaves; any other stays on once lit.
    if (lit != beaconActive && (lit || beaconType == "two-way")) {
        switchBeacon(lit, true);
        Character* hero = _mineLoader->getRenderer() ? _mineLoader->getRenderer()->getCharacter() : nullptr;
        if (hero) _mineLoader->getCore()->getDataManager()->useBeacon(hero->mineX, hero->mineY, mineX, mineY);
    }
    runScriptIfChanged(wasActive);
}

void MineTile::checkDigBeacon() {
    if (!isBeaconPart() || beaconActivation != "dig") return;
    bool wasActive = _mineLoader->isBeaconActive(miscId);
    beaconActive = beaconType == "two-way" ? !beaconActive : true;
    runScriptIfChanged(wasActive);
}

// This takes the tokens as it checks, so call it after every other reason to refuse. No required
// material counts as paid.
bool MineTile::checkBeaconForRequiredMaterial() {
    return !beaconReqMat ||
           _mineLoader->getCore()->getInventoryManager()->removeItem("token", beaconReqMat, beaconReqAmount);
}

bool MineTile::isBeaconReqDragOrientationMatched() const {
    return !requireBeaconDragOrientation() || getDraggableOrientation() == beaconReqDragRotation;
}

bool MineTile::requireBeaconDragOrientation() const {
    return beaconReqDragRotation == "up" || beaconReqDragRotation == "right" || beaconReqDragRotation == "down" ||
           beaconReqDragRotation == "left";
}

bool MineTile::checkPushBeacon(int dragId, const std::string& draggingType, int murroX, int murroY) {
    if (!isBeaconPart()) return false;
    Core& core = *_mineLoader->getCore();
    bool wasActive = _mineLoader->isBeaconActive(miscId);
    if (core.getUseNewDrags()) {
        if (beaconActivation != "push" && beaconActivation != "pit") return false;
        int before = beaconPartActivatedBy;
        if (beaconType == "one-way" && (before >= 0 || beaconActive)) return false;
        // `beaconPartActivatedBy` is -1 for nobody, 0 for the hero, otherwise the id of the thing
        // that presses.
        bool pressed = checkBeaconConditions(dragId, murroX, murroY);
        int after = beaconPartActivatedBy;
        // Only the hero's part in it is reported. From -1 to 0 or back is a change by him; from 7
        // to 0 he takes over from thing 7, which is reported although the part stays pressed; from
        // -1 to 7 is not reported.
        bool changed = pressed != (before >= 0);
        if (changed ? !before || !after : after != before && !after)
            core.getDataManager()->useBeacon(murroX, murroY, mineX, mineY);
        if (!changed) return false;
        if (beaconReqMat > 0) core.getInventoryManager()->removeItem("token", beaconReqMat, beaconReqAmount);
        switchBeacon(pressed, false);
    } else {
        if (beaconActivation != "push") return false;
        if (draggingType == "pull" && !beaconReqDrag) {
            if (draggableId) return false;
        } else if (beaconReqDrag && dragId != beaconReqDrag) {
            return false;
        }
        if (beaconType != "two-way" && (beaconType != "one-way" || beaconActive)) return false;
        if (!checkBeaconForRequiredMaterial()) return false;
        switchBeacon(!beaconActive, true);
        if (!dragId) core.getDataManager()->useBeacon(murroX, murroY, mineX, mineY);
    }
    bool changed = _mineLoader->isBeaconActive(miscId) != wasActive;
    if (changed) _mineLoader->processActions(miscId);
    return changed;
}

bool MineTile::checkBeaconConditions(int dragId, int avatarX, int avatarY) {
    // Without the tokens the part keeps its state and whoever pressed it. They are only looked for
    // here; `checkPushBeacon` takes them once the state changes.
    if (beaconReqMat > 0 &&
        !_mineLoader->getCore()->getInventoryManager()->hasItem("token", beaconReqMat, beaconReqAmount))
        return beaconActive;
    if (!beaconReqDrag) {
        if (avatarX == mineX && avatarY == mineY) {
            beaconPartActivatedBy = 0;
            return true;
        }
        if (beaconPartActivatedBy == 0) beaconPartActivatedBy = -1;
    }
    // A thing holds the part only while it lies here, turned as required. If thing 7 pressed it
    // and is now elsewhere, the value returns to -1; news of thing 8 elsewhere leaves 7 in place.
    if (dragId && (!beaconReqDrag || beaconReqDrag == dragId)) {
        bool standsHere = draggableId == dragId && isBeaconReqDragOrientationMatched();
        if (standsHere) beaconPartActivatedBy = dragId;
        else if (beaconPartActivatedBy == dragId) beaconPartActivatedBy = -1;
    }
    return beaconPartActivatedBy >= 0;
}

void MineTile::runContractBeacon(int contractId) {
    bool wasActive = _mineLoader->isBeaconActive(miscId);
    switchBeacon(!beaconActive, true);
    _mineLoader->getCore()->getDataManager()->useContractBeacon(contractId, mineX, mineY);
    runScriptIfChanged(wasActive);
}

void MineTile::finishBeaconChange() {
    // `updateMisc` may call this after a delay, when the tile or its floor can be gone.
    if (isDisposed() || !_mineLoader) return;
    beaconChanging = false;
    updateWalkability();
    if (_mineLoader->getRenderer()) _mineLoader->getRenderer()->refreshBeamEmitters();
}
