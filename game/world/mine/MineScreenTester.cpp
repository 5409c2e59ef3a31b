// Tools that the testers' console reaches.
#include "base/Numbers.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataStackTask.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/world/hero/Character.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"

static constexpr double TEXT_TIME = 5, DIG_DELAY = 0.01, DIG_DELAY_MANY = 0.02;
static constexpr size_t MANY_TILES = 120;

/// Digs whatever the hero can get to, without walking.
void MineScreen::_TESTER_digAllFullTiles() {
    if (_mineLoader->getProgress() >= _mineLoader->getProgressMax()) return;
    _TESTER_massDigVector.clear();
    int cost = 0;
    for (int x = 0; x < _mineLoader->getMineWidth(); ++x)
        for (int y = 0; y < _mineLoader->getMineHeight(); ++y) {
            MineTile* tile = _mineLoader->getTileAt(x, y);
            if (!tile || !tile->isBreakable()) continue;
            _TESTER_massDigVector.push_back(tile);
            cost += tile->getStaminaCost();
        }
    Character& hero = *_mineRenderer->getCharacter();
    int energy = _mineLoader->isTowerFloor() ? EnergyManagers::TOWER_ENERGY : EnergyManagers::STAMINA;
    if (_TESTER_massDigVector.empty()) {
        _mineRenderer->showText(hero.mineX, hero.mineY, "No full tiles found!", TEXT_TIME);
        _TESTER_dismissMassDig();
    } else if (_core->getEnergyManager()->getCurrentEnergy(energy, true) > cost) _TESTER_startMassDig();
    else _mineRenderer->showText(hero.mineX, hero.mineY, "Need stamina: " + formatNumber(cost), TEXT_TIME);
}

void MineScreen::_TESTER_startMassDig() {
    _TESTER_setMassDigActive(true);
    double delay = _TESTER_massDigVector.size() > MANY_TILES ? DIG_DELAY_MANY : DIG_DELAY;
    GTween::delay(delay, bind(this, [this, delay] { _TESTER_onDelayedDigAll(delay); }));
}

void MineScreen::_TESTER_onDelayedDigAll(double delay) {
    if (!_TESTER_isMassDigActive()) return; // he has left
    Character& hero = *_mineRenderer->getCharacter();
    if (!hero.isBusy()) {
        MineTile* tile = _TESTER_smartFindTile();
        if (!tile) return _TESTER_dismissMassDig();
        hero.breakTile(tile, 0);
    }
    GTween::delay(delay, bind(this, [this, delay] { _TESTER_onDelayedDigAll(delay); }));
}

MineTile* MineScreen::_TESTER_smartFindTile() {
    const Character& hero = *_mineRenderer->getCharacter();
    for (size_t i = 0; i < _TESTER_massDigVector.size(); ++i) {
        MineTile* tile = _TESTER_massDigVector[i];
        if (!tile || !tile->isBreakable() || !_mineLoader->findPath(hero.mineX, hero.mineY, *tile, true)) continue;
        _TESTER_massDigVector.erase(_TESTER_massDigVector.begin() + long(i));
        return tile;
    }
    return nullptr;
}

void MineScreen::_TESTER_dismissMassDig() {
    _TESTER_setMassDigActive(false);
    _TESTER_massDigVector.clear();
}

bool MineScreen::_TESTER_isMassDigActive() { return DataStackTask::massDig; }
void MineScreen::_TESTER_setMassDigActive(bool value) { DataStackTask::massDig = DecalContainer::massDigging = value; }
