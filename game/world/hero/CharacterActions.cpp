#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/records/ItemType.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/ClipExtended.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/GreenRingPopup.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/TutorialUtils.h"
#include "game/world/hero/Character.h"
#include "game/world/hero/HeroEvents.h"
#include "game/world/hero/Npc.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/BeaconScripts.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "host/services/IDevConsole.h"

static constexpr double TURN_TIME = 0.5, ONE_FRAME = 0.05;

// Switches

void Character::useTile(MineTile* tile) {
    BeaconPart& part = *tile->beacon;
    if (!part.checkBeaconForRequiredMaterial()) {
        // Rings are sold for single mines. Who is offered them depends on his test group.
        int version = _core->getDataManager()->getGreenringVersion(), mine = floor().getMineId();
        bool ring = part.beaconReqMat == GreenRingPopup::GREEN_RINGS_ID;
        if (ring && (version == 0 || version == 2))
            _core->getPopupManager()->showDialog<GreenRingPopup>(Dynamic::object({{"location_id", mine}}));
        else {
            if (ring && version != 3) GreenRingPopup::sendEvent(_core, "open", mine);
            _mineRenderer->showNeedToken(tile);
        }
        _handlingTile = nullptr;
        return setState(CharacterState::IDLE);
    }
    bool wasActive = floor().getScripts().isBeaconActive(tile->miscId);
    _handlingTile = nullptr;
    setState(CharacterState::USING, getDirection(mineX, mineY, tile->mineX, tile->mineY));
    part.beaconChanging = true;
    part.beaconActive = !part.beaconActive;
    tile->updateRenderers();
    _inAction = true;
    _core->getDataManager()->useBeacon(mineX, mineY, tile->mineX, tile->mineY);
    double seconds = tile->getView()->getSwitchTime();
    _useTween =
        GTween::delay(seconds > 0 ? seconds : ONE_FRAME,
                      bind(this, [this, held = WeakRef<MineTile>(tile), wasActive] { afterUse(held, wasActive); }));
    if (!part.sound_beacon.empty() && tile->isVisible()) _core->getSoundManager()->playSound(part.sound_beacon);
    if (part.beaconReqMat) _mineRenderer->showFlyoutToken(tile);
}

void Character::afterUse(MineTile* tile, bool wasActive) {
    _inAction = false;
    if (!tile) return;
    if ((tile->beacon->beaconType == BeaconType::TWOWAY || !wasActive) &&
        floor().getScripts().isBeaconActive(tile->miscId) != wasActive)
        floor().getScripts().processActions(tile->miscId);
    setState(CharacterState::IDLE);
    tell(HeroActed::used, tile);
    startNext(tile);
}

// Things that can be moved and turned

/// Offers the places where it can go. False: there are none, and it is not asked for (`clearWithBadges`).
bool Character::selectDraggable(MineTile* tile, bool clearWithBadges) {
    // as far as it goes
    bool hasGloves = _core->getInventoryManager()->hasItem(ItemType::EXTENSION, ItemId::EXTENSION_GOLEM, 1) ||
                     DevConsoleFactory::getDevConsole()->getTESTER_golem();
    DraggablePositions positions =
        tile->getDraggablePositions(getPositionVsTile(*tile), tile->canMove(), tile->canManipulate(), hasGloves);
    if (!positions.can_drag && !clearWithBadges) return false;
    if (hasGloves && isState(CharacterState::DRAGGING)) {
        setState(CharacterState::IDLE);
        return true;
    }
    _draggingPositions = positions;
    setState(CharacterState::START_DRAG);
    _mineRenderer->showDraggingUI(positions, tile->canManipulate(), tile);
    diggingQueue->clear(clearWithBadges);
    tell(HeroActed::selected, tile);
    return true;
}

bool Character::tapWhileSelected(MineTile* tile) {
    if (_handlingTile && !_handlingTile->draggableId) return false; // a script has taken it
    const auto& cells = _draggingPositions.positions;
    for (size_t i = 0; i < cells.size(); ++i) {
        if (cells[i].x != tile->mineX || cells[i].y != tile->mineY) continue;
        if (!_handlingTile) {
            MurroError::warning("Character.go handlingTile == null",
                                "X: " + std::to_string(tile->mineX) + " Y:" + std::to_string(tile->mineY));
            return false;
        }
        bool turns = _handlingTile->canManipulate();
        if (i == 0) setState(CharacterState::IDLE); // let go of it
        else if (turns && i <= 2) manipulateTile(i == 1);
        else dragTile(tile);
        return true;
    }
    return false;
}

void Character::manipulateTile(bool left) {
    MineTile* thing = _handlingTile;
    diggingQueue->removeFromQueue(_targetTile);
    _inAction = true;
    setState(CharacterState::MANIPULATING);
    _core->getDataManager()->manipulateObject(thing->mineX, thing->mineY, nameOf(left ? Heading::LEFT : Heading::RIGHT),
                                              mineX, mineY);
    thing->doBeforeManipulate(left);
    if (thing->getMirror() != Heading::NONE) _core->getSoundManager()->playSound(SoundManager::SND_MIRROR);
    BeaconPart* part = thing->beacon;
    if (part && part->requireBeaconDragOrientation() && thing->draggableId > 0) {
        if (part->beaconActive) part->checkPushBeacon(thing->draggableId, DragType::NONE, mineX, mineY);
        else _turnedTile = thing;
    }
    _handlingTile = nullptr;
    _useTween = GTween::delay(TURN_TIME, bind(this, &Character::afterManipulate));
}

void Character::afterManipulate() {
    _inAction = false;
    setState(CharacterState::IDLE);
    _mineRenderer->refreshBeamEmitters();
    MineTile* turned = _turnedTile;
    _turnedTile = nullptr;
    tell(HeroActed::turned, turned);
    if (turned) press(turned->mineX, turned->mineY, turned->draggableId, DragType::NONE, mineX, mineY);
    startNext(nullptr);
}

/// One cell towards `to`; the next one follows when he has taken the step.
void Character::dragTile(MineTile* to) {
    MineTile* thing = _handlingTile;
    EnergyManagers& energy = *_core->getEnergyManager();
    int kind = energyKind(), cost = thing->getDraggableStaminaCost();
    if (energy.getCurrentEnergy(kind) < cost) return dragFailed(thing, true);
    auto sign = [](int value) { return value > 0 ? 1 : value < 0 ? -1 : 0; };
    int dx = sign(to->mineX - thing->mineX), dy = sign(to->mineY - thing->mineY);
    MineTile* target = tileAt(thing->mineX + dx, thing->mineY + dy);
    _draggingType = mineX + dx == thing->mineX && mineY + dy == thing->mineY ? DragType::PUSH : DragType::PULL;
    bool push = _draggingType == DragType::PUSH;
    MineTile* needed = push ? target : tileAt(mineX + dx, mineY + dy);
    bool free = needed && (needed->isWalkable() || AStarLib::ghostwalk ||
                           (push && needed->isPitEnabledByDrag(thing->draggableId)));
    if (!target || !free) return dragFailed(thing, false);

    energy.removeEnergy(kind, cost, "dragTile");
    showCost(cost, 30);
    _draggingFinal = target == to ? nullptr : to;
    _draggingTo = target;
    _draggingDirection = getDirection(target->mineX, target->mineY, thing->mineX, thing->mineY);
    _core->getDataManager()->dragObject(thing->mineX, thing->mineY, nameOf(_draggingDirection), push ? "push" : "pull");
    _mineRenderer->showDraggingTile(thing, target, getSpeed(_core, true));

    // it rolls
    target->draggableStatus = thing->canRotate() ? turnRight(thing->draggableStatus, dx + 4) : thing->draggableStatus;
    target->draggableId = std::exchange(thing->draggableId, 0);
    target->draggableSegmentedId = std::exchange(thing->draggableSegmentedId, 0);
    target->sound_draggable = std::exchange(thing->sound_draggable, "");
    _core->getSoundManager()->playDragSound(target->sound_draggable);
    target->lightColor = thing->lightColor;
    if (target->isBeamEmitter()) _mineRenderer->addBeamEmitter(target);
    thing->updateWalkability();
    target->updateWalkability();
    thing->updateRenderers(true);

    clearPath();
    _path = {{mineX + dx, mineY + dy, target->draggableId}};
    _handlingTile = target;
    if (_mineRenderer->isDraggingUI()) _mineRenderer->hideDraggingUI();
    step();
}

void Character::dragFailed(MineTile* tile, bool lacksEnergy) {
    _draggingFinal = nullptr;
    if (!lacksEnergy) return walkFinished();
    _handlingTile = nullptr; // he stays where he is, also on stairs
    setState(CharacterState::IDLE);
    _core->getSoundManager()->stopDragSound();
    _mineRenderer->updateUi(mineX, mineY);
    showLackOfEnergy(tile);
}

// Other places, other people

void Character::teleport(int teleportId) {
    diggingQueue->clear();
    _core->getSoundManager()->playSound(SoundManager::SND_TELEPORT_IN);
    MineTile* target = floor().getTeleportTile(teleportId);
    if (!target) return;
    _core->getDataManager()->useTeleport(mineX, mineY, mineX, mineY, target->mineX, target->mineY);
    setPosition(target->mineX, target->mineY);
    _mineRenderer->focus(target->mineX, target->mineY, {.force = true}, bind(this, [this] {
                             if (_core && _core->getSoundManager())
                                 _core->getSoundManager()->playSound(SoundManager::SND_TELEPORT_OUT);
                         }));
    if (int beacon = readInt(floor().getPlan().getTeleport(teleportId)["beacon_id"]))
        floor().getScripts().processActions(beacon);
    _mineRenderer->updateCamera();
    _mineRenderer->updateUi(mineX, mineY);
    tell(HeroActed::teleported, target);
}

void Character::hear(MineTile* tile) {
    if (!tile || !tile->npc || tile->npc->beingRemoved) return;
    tile->npc->talkTo(bind(this, [this, held = WeakRef<MineTile>(tile)](int) {
        _mineRenderer->parsePossibleNpcsForQuest();
        tell(HeroActed::talked, held);
    }));
    tile->showNpcText();
    TutorialUtils::stopHints(_mineRenderer->getTutorialNodeByPosition(tile->npc->getX(), tile->npc->getY()));
    TutorialUtils::stopHints(tile->npc->getSpine()->getNode());
}

void Character::talkToNpc(MineTile* tile) {
    if (tile->hasActiveNpcMiniGame()) {
        setState(CharacterState::IDLE);
        return void(startMiniGame(tile, &Character::talkToMiniGameFinished));
    }
    Ref<Npc> npc = tile->npc.get();
    if (npc && !npc->beingRemoved) {
        diggingQueue->clear();
        if (npc->getTalkType() == Npc::TALK_TOKEN) {
            npc->talkTo();
            int width = floor().getMineWidth(), row = npc->getMineIndex() / width, column = npc->getMineIndex() % width;
            if (npc->getPickChild()) _core->getDataManager()->pickChild(row, column, mineY, mineX);
            else _core->getDataManager()->pickNpc(row, column, mineY, mineX);
            floor().giveNpcLoot(*tile);
            tile->removeNpc(false);
            _mineRenderer->parsePossibleNpcsForQuest();
        } else {
            _mineRenderer->turnToWords(*tile, bind(this, [this, held = WeakRef<MineTile>(tile)] { hear(held); }));
        }
    }
    setState(CharacterState::IDLE);
}
