#include "game/world/hero/Character.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/hero/CharacterSpineAnimation.h"
#include "game/world/hero/HeroEvents.h"
#include "game/world/hero/Npc.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "host/services/IDevConsole.h"
#include <cmath>

static const Register<Character, GComponent> registered("Character");

static constexpr double FRAMES_A_SECOND = 35; // of the speeds
static constexpr int MARK_SHOWN = 4000; // milliseconds

// Set-up

void Character::setup(Core* core, MineRenderer* mineRenderer) {
    _core = core;
    _mineRenderer = mineRenderer;
    _draggingTo = nullptr;
    if (!_characterSpine) _characterSpine = make<CharacterSpineAnimation>();
    _characterSpine->setup(core, getNode(), 0, -10);
    diggingQueue = make<DiggingQueue>(core->getLoadersManager()->getConfigsLoader()->getDiggingQueueSize(), core);
}

void Character::setPosition(int x, int y) {
    mineX = x;
    mineY = y;
    getNode()->setPosition(x * MineTile::SIZE + MineTile::SIZE / 2, (y + 1) * MineTile::SIZE);
}

double Character::getSpeed(Core* core, bool dragging) {
    bool fast = core && core->getInventoryManager() && core->getInventoryManager()->getSpeedupCtrlRemainingTime() > 0;
    double rate = dragging ? (fast ? DRAG_PER_FRAME_SPEEDUP : DRAG_PER_FRAME)
                  : fast   ? WALK_PER_FRAME_SPEEDUP
                           : WALK_PER_FRAME;
    if (DevConsoleFactory::getDevConsole()->getTESTER_speed())
        rate = dragging ? DRAG_PER_FRAME_TESTER : WALK_PER_FRAME_TESTER;
    return MineTile::SIZE / (rate * FRAMES_A_SECOND);
}

MineLoader& Character::floor() const { return *_mineRenderer->getMineLoader(); }
MineTile* Character::tileAt(int x, int y) const { return floor().getTileAt(x, y); }

Heading Character::getDirection(int x, int y, int fromX, int fromY) {
    return x < fromX ? Heading::LEFT : y == fromY ? Heading::RIGHT : y < fromY ? Heading::UP : Heading::DOWN;
}

Heading Character::getPositionVsTile(const MineTile& tile) const {
    for (Heading side : {Heading::RIGHT, Heading::DOWN, Heading::LEFT, Heading::UP})
        if (mineX == tile.mineX + dx(side) && mineY == tile.mineY + dy(side)) return side;
    return Heading::NONE;
}

void Character::tell(int kind, MineTile* tile) const {
    if (_core && _core->getEventAggregator())
        _core->getEventAggregator()->Trigger(HeroActed{HeroActed::Kind(kind), tile});
}

// How he looks

bool Character::isState(CharacterState state) const { return _characterSpine && _characterSpine->isState(state); }

void Character::setState(CharacterState state, Heading direction, DragType type, int digAnimation) {
    if (!_characterSpine) return;
    _characterSpine->setState(state, direction, type, digAnimation);
    onStateChange.dispatch();
}

void Character::refreshState() {
    if (_characterSpine) _characterSpine->refreshState();
}
void Character::setForcedSkinId(int id) { _characterSpine->setForcedSkinId(id); }
int Character::getActiveSkinId() const { return _characterSpine ? _characterSpine->getActiveSkinId() : 0; }
void Character::setUnderWater(bool value) { _characterSpine->setUnderWater(value); }
void Character::setInSpace(bool value) { _characterSpine->setInSpace(value); }
void Character::setupInTowerFloor(bool value) { _characterSpine->isInTowerFloor = value; }

// A tap

void Character::go(MineTile* tile) {
    if (!tile) return MurroError::warning("Character.go", "p_tileDef == null");
    if (diggingQueue->processTile(*tile) == DiggingQueueResult::Default) goInternal(tile);
}

void Character::goInternal(MineTile* tile) {
    if (_inAction) return;
    bool isOnItsWay = _draggingTo && (tile == _draggingTo || tile == _draggingFinal);
    if (isOnItsWay) return; // he moves something there: a second tap changes nothing
    _targetTile = tile;
    if (isState(CharacterState::START_DRAG)) {
        if (tapWhileSelected(tile)) return;
        setState(CharacterState::IDLE);
        // or he takes hold of it again when there is no way to the tile
        _handlingTile = nullptr;
        _mineRenderer->hideDraggingUI();
    }
    _draggingFinal = nullptr;
    findPath(tile);
}

bool Character::findPath(MineTile* tile) {
    if (planPath(tile)) return true;
    if (tile->isVisible() && diggingQueue->clear(true)) _mineRenderer->showCantGetThere(tile);
    return false;
}

bool Character::cantGetThere(MineTile* tile) {
    if (tile->isVisible()) {
        _mineRenderer->showCantGetThere(tile);
        diggingQueue->clear(true);
    }
    return false;
}

/// Who gets to the end of a tower's floor has one of its crowns.
void Character::handleExit(MineTile* tile) {
    constexpr double TO_SEE_IT = 2;
    auto leave = [this, exit = tile->miscId] { _mineRenderer->doExit(exit, "down"); };
    constexpr int CROWN_EXIT = 1;
    if (!floor().isTowerFloor() || MineGuest::ask(&MineGuest::hasCrownOnFloor, floor().getTowerFloor(), CROWN_EXIT))
        return leave();
    // what lay there he has had when he dug it
    tile->loot = {make<Loot>(_core.get(), &floor(), ItemId::TOWER_MATERIAL_CROWN, ItemType::MATERIAL, 1)};
    MineGuest::tell(&MineGuest::setCrownToFloor, floor().getTowerFloor(), CROWN_EXIT, floor().getMineId());
    floor().giveLoot(*tile);
    _mineRenderer->setInteractable(false);
    _exitTween = GTween::delay(TO_SEE_IT, bind(this, [this, leave] {
                                   _mineRenderer->setInteractable(true);
                                   leave();
                               }));
}

/// The way up, down, or to another place of this floor.
bool Character::leaveThrough(MineTile* tile) {
    if (!tile) return false;
    if (tile->isExit()) handleExit(tile);
    else if (tile->isEntrance()) _mineRenderer->doExit(tile->miscId, "up");
    else if (tile->isTeleport()) teleport(tile->teleportTarget);
    else return false;
    return true;
}

/// Decides how to get there, and sets off. False: he stays.
bool Character::planPath(MineTile* tile) {
    if (tile->mineX == mineX && tile->mineY == mineY) {
        if (_moving) { // he is on his way there: a second tap on a tunnel must not lead back
            clearPath();
            return true;
        }
        leaveThrough(tile);
        return false;
    }
    if (tile->isWalkable()) {
        if (tile->isVisible() && (tile->isExit() || tile->isEntrance() || tile->isTeleport()))
            tile->getView()->setUi(true, 1, MARK_SHOWN);
        std::optional<PathArray> path = floor().findPath(mineX, mineY, *tile, false);
        if (!path || path->empty()) return cantGetThere(tile);
        _mineRenderer->showArrow(tile);
        goPath(*path, nullptr);
        return true;
    }
    if (!tile->isNpc() && !tile->isBreakable() && !tile->canMove() && !tile->canManipulate() && !tile->isUsable() &&
        !tile->isHint())
        return false;
    if (tile->isVisible()) tile->getView()->setUi(true, 1, MARK_SHOWN);
    if (tile->isNpc() && tile->npc->isRemote()) {
        talkToNpc(tile);
        return false;
    }
    std::optional<PathArray> path = floor().findPath(mineX, mineY, *tile, true);
    if (tile->isNpc() && (!path || path->empty()) && planPathToPerson(tile)) return true;
    if (!path) return cantGetThere(tile);
    _mineRenderer->showArrow(tile);
    goPath(*path, tile);
    return true;
}

/// Somebody large can be reached at any of the cells that he takes.
bool Character::planPathToPerson(MineTile* tile) {
    Npc* npc = tile->npc;
    if (npc->getRows() < 2 && npc->getColumns() < 2) return false;
    for (int column = 0; column < npc->getColumns(); ++column)
        for (int row = 0; row < npc->getRows(); ++row) {
            MineTile* cell = tileAt(tile->mineX + column, tile->mineY - row);
            std::optional<PathArray> path = cell ? floor().findPath(mineX, mineY, *cell, true) : std::nullopt;
            if (!path) continue;
            _mineRenderer->showArrow(tile);
            goPath(*path, tile, true);
            return true;
        }
    return false;
}

// Walking

void Character::goPath(const std::vector<int>& cells, MineTile* target, bool onlyForNpc) {
    _path.clear();
    for (size_t i = cells.size(); i >= 2; i -= 2) _path.push_back({cells[i - 2], cells[i - 1], 0});
    _handlingTile = target;
    _pathIsOnlyForNpc = onlyForNpc;
    if (_moving) return; // once this step is over
    if (_path.empty()) return walkFinished();
    if (_mineRenderer->isDraggingUI()) _mineRenderer->hideDraggingUI();
    step();
}

void Character::step() {
    _moving = true;
    if (MineTile* next = tileAt(_path.back().x, _path.back().y); next && next->hasActiveStepMiniGame())
        return void(startMiniGame(next, &Character::goAfterMiniGame));
    _mineRenderer->updateUi(mineX, mineY);
    auto [x, y, draggableId] = _path.back();
    _path.pop_back();
    int dx = x - mineX, dy = y - mineY;
    bool dragging = _draggingTo;
    DragType type = dragging ? _draggingType : DragType::NONE;
    MineTile* next = tileAt(x, y);
    if (dragging) setState(CharacterState::DRAGGING, _draggingDirection, type);
    else {
        setState(CharacterState::MOVING, getDirection(x, y, mineX, mineY));
        _core->getSoundManager()->stopDragSound();
        if (next) _core->getSoundManager()->playWalkSound(next->sound_background);
    }

    // Plates feel who leaves them
    bool newRules = _core->getUseNewDrags();
    int side = _draggingType == DragType::PUSH ? 1 : -1; // of him the thing is on
    if (!newRules) press(mineX, mineY, 0, type, x, y);
    if (dragging) press(mineX + dx * side, mineY + dy * side, draggableId, type, x, y);
    if (newRules) press(mineX, mineY, draggableId, type, x, y);

    double seconds = getSpeed(_core, dragging) * (std::abs(dx) + std::abs(dy));
    mineX = x;
    mineY = y;
    _moveTween = GTween::create(getNode(), seconds)
                     ->to("x", x * MineTile::SIZE + MineTile::SIZE / 2)
                     ->to("y", (y + 1) * MineTile::SIZE)
                     ->onComplete(bind(this, [this, dx, dy, draggableId] { stepFinished(dx, dy, draggableId); }));
}

void Character::press(int x, int y, int draggableId, DragType type, int heroX, int heroY) {
    MineTile* tile = tileAt(x, y);
    if (tile && tile->beacon) tile->beacon->checkPushBeacon(draggableId, type, heroX, heroY);
}

void Character::stepFinished(int dx, int dy, int draggableId) {
    bool dragging = _draggingTo;
    DragType type = dragging ? _draggingType : DragType::NONE;
    press(mineX, mineY, 0, type, mineX, mineY);
    if (dragging) {
        int side = _draggingType == DragType::PUSH ? 1 : -1;
        press(mineX + dx * side, mineY + dy * side, draggableId, type, mineX, mineY);
        MineTile* moved = _draggingTo;
        _draggingTo = nullptr;
        moved->updateRenderers(true);
        tell(HeroActed::moved, moved);
    }
    _mineRenderer->refreshMurroIndicator();
    if (!_path.empty()) {
        MineTile* next = tileAt(_path.back().x, _path.back().y);
        if (next && (next->isWalkable() || AStarLib::ghostwalk)) return step();
        _path.clear();
        _handlingTile = nullptr; // something stands in the way now
    }
    walkFinished();
}

void Character::walkFinished() {
    if (_handlingTile) diggingQueue->removeFromQueue(_handlingTile);
    _moving = false;
    if (_draggingFinal && _handlingTile) {
        if (_handlingTile->draggableId) return dragTile(_draggingFinal);
        _draggingFinal = nullptr; // a plate on the way has taken it
    }
    _core->getSoundManager()->stopDragSound();
    _core->getSoundManager()->stopWalkSound();
    bool stillHolds = isState(CharacterState::DRAGGING) && _handlingTile &&
                      (_handlingTile->canMove() || _handlingTile->canManipulate());
    if (!stillHolds) {
        setState(CharacterState::IDLE);
        _mineRenderer->updateUi(mineX, mineY);
    }
    if (_handlingTile) handleTarget();
    else leaveThrough(tileAt(mineX, mineY));
    if (isState(CharacterState::IDLE) && !isBusy()) startNext(tileAt(mineX, mineY));
}

void Character::startNext(MineTile* finished) {
    diggingQueue->removeFromQueue(finished);
    if (MineTile* next = diggingQueue->getFirst()) goInternal(next);
}

void Character::clearPath() {
    _path.clear();
    _pathIsOnlyForNpc = false;
    _handlingTile = nullptr;
}

/// The server knows already that the lever is pulled, and where the thing lies that he moves: plates and pits feel it.
/// Nothing else begins: he is about to go.
void Character::finishUse() {
    if (!_useTween.isRunning() && !_draggingTo) return;
    diggingQueue->clear(true);
    clearPath();
    _handlingTile = _draggingTo.get();
    _draggingFinal = nullptr; // no further than to the next cell
    _useTween.finish();
    if (_draggingTo) _moveTween.finish();
}

void Character::stopWalk() {
    finishUse();
    diggingQueue->clear(true);
    _moveTween.stop();
    _exitTween.stop(); // he has left another way
    clearPath();
    _targetTile = _draggingTo = _draggingFinal = nullptr;
    _inAction = _moving = false;
    setState(CharacterState::IDLE);
}

/// He has arrived, and acts on what he came for.
void Character::handleTarget() {
    MineTile* tile = _handlingTile;
    if (!_pathIsOnlyForNpc) {
        if (tile->isBreakable()) {
            _handlingTile = nullptr;
            breakTile(tile, getDigTime());
            return;
        }
        if ((tile->canMove() || tile->canManipulate()) && selectDraggable(tile, false)) return;
    }
    if (tile->isNpc()) {
        _handlingTile = nullptr;
        return talkToNpc(tile);
    }
    if (_pathIsOnlyForNpc) return;
    if (tile->isUsable()) return useTile(tile);
    if (tile->canMove() || tile->canManipulate()) {
        selectDraggable(tile, true);
    } else if (tile->isHint()) {
        diggingQueue->clear();
        _mineRenderer->showHint(tile);
        _handlingTile = nullptr;
    }
}

void Character::onDispose() {
    for (RunningTween* tween : {&_moveTween, &_useTween, &_exitTween}) tween->stop();
    if (_characterSpine) _characterSpine->dispose();
    GComponent::onDispose();
}
