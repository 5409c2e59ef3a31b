#include "engine/textures/GTextureManager.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/managers/GameManagers.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/tasks/TaskManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/templates/HostPopup.h"
#include "game/world/hero/Character.h"
#include "game/world/hero/HeroEvents.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/PassiveEffectsManager.h"
#include "host/services/IDevConsole.h"

int Character::energyKind() const {
    return floor().isTowerFloor() ? EnergyManagers::TOWER_ENERGY : EnergyManagers::STAMINA;
}

double Character::getDigTime() const {
    if (DevConsoleFactory::getDevConsole()->getTESTER_speed()) return DIG_TIME_TESTER;
    return _core->getInventoryManager()->getSpeedupCtrlRemainingTime() > 0 ? DIG_TIME_SPEEDUP : DIG_TIME;
}

void Character::digAnimation(MineTile* tile, CharacterState state) {
    int animation = !tile->tileSubtype
                        ? 1
                        : _core->getLoadersManager()->getTilesLoader()->subtypes().getAnimation(tile->tileSubtype);
    setState(state, getDirection(mineX, mineY, tile->mineX, tile->mineY), DragType::NONE, animation);
}

bool Character::breakTile(MineTile* tile, double digTime) {
    if (tile->hasActiveTileMiniGame()) return startMiniGame(tile, &Character::breakTileAfterMiniGame);
    EnergyManagers& energy = *_core->getEnergyManager();
    int kind = energyKind(), cost = tile->getStaminaCost();
    if (energy.getCurrentEnergy(kind) < cost) {
        diggingQueue->clear();
        _core->getDataManager()->flush(true);
        showLackOfEnergy(tile);
        return false;
    }
    tell(HeroActed::digStarted, tile);
    digAnimation(tile, cost > 0 ? CharacterState::DIGGING : CharacterState::USING);
    _wasFullBeforeBreak = energy.hasFullEnergy(kind);
    energy.removeEnergy(kind, cost, "breakTile");
    _inAction = true;
    if (!_core->isTutorialFinished()) showCost(cost, -30); // later he knows
    tile->onBreakTile();
    _mineRenderer->showBreak(tile, bind(this, &Character::afterBreak), digTime, cost);
    return true;
}

/// "-5" with the energy's picture, rising from him.
void Character::showCost(int cost, double height) const {
    if (cost < 1) return;
    GTexture* energy = GTextureManager::getTexture(_core->getEnergyManager()->getLootTextureId(energyKind()));
    _mineRenderer->getDecalManager()->createTokenDecal(mineX * MineTile::SIZE + 30, mineY * MineTile::SIZE + height,
                                                       "-" + std::to_string(cost), energy, 1.1);
}

void Character::showLackOfEnergy(MineTile* tile) {
    tell(HeroActed::lacksEnergy, tile);
    if (floor().isTowerFloor()) _core->getPopupManager()->showDialogByPopupId(Popups::TowerEnergyPopup);
    else _core->getPopupManager()->showNoEnergyPopup(floor().getMineId(), false);
}

/// What the server expects of the usables that it watches.
std::map<int, int> Character::getAfterClaimUsables(const MineTile& tile) const {
    const InventoryManager& inventory = *_core->getInventoryManager();
    std::vector<ItemDef> found;
    for (const Ref<Loot>& loot : tile.loot)
        found.push_back({loot->id, loot->type, loot->getAmount(inventory.getLevel())});
    return inventory.getAfterClaimUsables(found);
}

/// What upgrades add to the dig. The server is told of the energy with the dig itself, so it comes first.
void Character::takePassiveBonuses(MineTile& tile) {
    PassiveEffectsManager* effects =
        _core->getGameManagers() ? _core->getGameManagers()->getPassiveEffectManager() : nullptr;
    if (!effects || floor().isTowerFloor()) return;
    MapLocation* location = _core->getMapManager() ? _core->getMapManager()->getLocation(floor().getMineId()) : nullptr;
    int cost = tile.getStaminaCost();
    for (const ItemDef& bonus : effects->checkEffects(cost, cost, floor().getMineId(), floor().getFloorId(), tile.mineX,
                                                      tile.mineY, location ? location->getFloorResetCount() : 0)) {
        _mineRenderer->spawnBonusEffect(&tile, bonus, bonus.object_id);
        _core->getInventoryManager()->addReward("passive_effect_stamina", bonus.type, bonus.object_id, bonus.amount);
    }
}

void Character::afterBreak(MineTile* tile) {
    if (!getNode() || !tile) return;
    _inAction = false;
    EnergyManagers& energy = *_core->getEnergyManager();
    int kind = energyKind();
    bool lastTile = floor().isMissingLastTileAtLastFloor();
    MapLocation* location =
        lastTile && _core->getMapManager() ? _core->getMapManager()->getLocation(floor().getMineId()) : nullptr;
    bool isRefreshable = location && location->isRefreshable(),
         startedRegeneration = _wasFullBeforeBreak && !energy.hasFullEnergy(kind);
    takePassiveBonuses(*tile);
    _core->getDataManager()->digTile(mineX, mineY, tile->mineX, tile->mineY, energy.getCurrentEnergy(kind, true),
                                     lastTile, isRefreshable, true, startedRegeneration, getAfterClaimUsables(*tile));
    _core->getGlobalTaskManager()->doTaskAction("dig_tiles", 1);
    if (lastTile)
        _core->getGlobalTaskManager()->doTaskAction(isRefreshable ? "complete_refresh_mine" : "complete_mine", 1);
    tell(HeroActed::dug, tile);

    tile->tileStatus = MineTile::DUG;
    tile->updateWalkability();
    floor().giveLoot(*tile);
    tile->updateRenderers();
    setState(CharacterState::IDLE);
    if (tile->beacon) tile->beacon->checkDigBeacon();
    _mineRenderer->breakTile_handler(lastTile);
    _mineRenderer->updateShadows(tile->mineIndex);
    startNext(tile);
}
