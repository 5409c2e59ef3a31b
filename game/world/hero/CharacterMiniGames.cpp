// Puzzles that stand before a step, a dig or a talk. They are played elsewhere; the hero waits, and goes on as soon as one
// is solved.
#include "game/Core.h"
#include "game/world/hero/Character.h"
#include "game/world/mine/MineRenderer.h"

bool Character::startMiniGame(MineTile* tile, void (Character::*success)()) {
    _miniGameTile = tile;
    if (tile->hasActiveTileMiniGame()) diggingQueue->clear();
    // A second tap on its cross, or on "Continue", isn't meant for the ground behind.
    auto end = [this](void (Character::*next)()) {
        return bind(this, [this, next] {
            _core->rest();
            (this->*next)();
        });
    };
    tile->runActiveMiniGame(end(success), end(&Character::miniGameCanceled));
    return true;
}

void Character::miniGameCanceled() {
    _miniGameTile = nullptr;
    stopWalk();
}

void Character::goAfterMiniGame() {
    MineTile* tile = _miniGameTile;
    _miniGameTile = nullptr;
    if (!tile) return setState(CharacterState::IDLE);
    tile->updateRenderers();
    if (_path.empty()) walkFinished(); // a script has stopped him meanwhile
    else step();
}

/// Costs nothing, and isn't dug for the server: it hears that the puzzle is solved.
void Character::breakTileAfterMiniGame() {
    MineTile* tile = _miniGameTile;
    _miniGameTile = nullptr;
    if (!tile) return setState(CharacterState::IDLE);
    digAnimation(tile, CharacterState::DIGGING);
    _inAction = true;
    tile->onBreakTile();
    _mineRenderer->showBreak(tile, bind(this, &Character::afterMiniGameBreak), 0, 0);
}

void Character::afterMiniGameBreak(MineTile* tile) {
    if (!getNode() || !tile || !_core || _core->isDisposed()) return;
    _inAction = false;
    tile->tileStatus = MineTile::DUG;
    tile->updateWalkability();
    tile->updateRenderers();
    setState(CharacterState::IDLE);
    _mineRenderer->updateShadows(tile->mineIndex);
    startNext(tile);
}

void Character::talkToMiniGameFinished() {
    MineTile* tile = _miniGameTile;
    _miniGameTile = nullptr;
    if (!tile) return;
    diggingQueue->clear();
    tile->removeNpc(true);
    tile->updateRenderers();
}
