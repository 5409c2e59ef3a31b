#include "game/world/mine/MineTile.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "client/log/MurroError.h"
#include "client/utils/CustomRandom.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/AddonsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/DraggablesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/backend/records/MiniGameStruct.h"
#include "game/world/hero/Npc.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/TileView.h"
#include <cmath>

MineTile::MineTile(MineLoader* loader, int x, int y)
    : mineX(x), mineY(y), mineIndex(x + y * loader->getMineWidth()), _mineLoader(loader) {}
MineTile::~MineTile() = default;

LoadersManager& MineTile::tables() const { return *_mineLoader->getCore()->getLoadersManager(); }

// What covers it

void MineTile::setTileID(int tileId, int subtypeId, int regionId) {
    TilesLoaderCSV& tiles = *tables().getTilesLoader();
    _originalTileId = _tileId = tileId;
    tileSubtype = subtypeId;
    if (tileId > 0 && regionId) _tileId = tiles.getOverridenTileIdForRegion(tileId, regionId);
    if (_tileId > 0 && _tileId != tileId) {
        std::vector<int> looks; // not those that only show it breaking
        for (int look : tiles.getSubtypeIds(_tileId))
            if (!tiles.subtypes().getFrames(look) || !tiles.subtypes().getBreakup(look)) looks.push_back(look);
        double chance = CustomRandom::RND(double(mineX) * CustomRandom::M1 + double(mineY) * CustomRandom::TILE_ROW);
        if (!looks.empty())
            tileSubtype = looks[size_t(std::fmod(std::abs(std::floor(chance + 0.5)), double(looks.size())))];
    }
    _stamina = _tileId > 0 ? tiles.getStamina(_tileId) : 0;
    _shadow = _tileId > 0 ? tiles.getShadow(_tileId) : 0;
}

bool MineTile::isVisible() const { return _visible || revealed; }

void MineTile::onBreakTile() {
    tileStatus = BREAKING;
    updateRenderers();
    if (TileView* view = getView()) view->uncover();
}

void MineTile::removeStaminaExpLoot() {
    for (size_t i = 0; i < loot.size(); ++i)
        if (loot[i]->isStaminaExp) return void(loot.erase(loot.begin() + long(i)));
}

void MineTile::removeEventPassExpLoot() {
    for (size_t i = 0; i < loot.size(); ++i)
        if (loot[i]->isEventPassXP()) return void(loot.erase(loot.begin() + long(i)));
}

// A thing that can be moved

bool MineTile::canMove() const {
    return draggableId && tables().getDraggablesLoader()->getMoveable(draggableId) == "1";
}
bool MineTile::canManipulate() const {
    return draggableId && tables().getDraggablesLoader()->getManipulate(draggableId) == "1";
}
bool MineTile::canRotate() const {
    return draggableId && tables().getDraggablesLoader()->getRotate(draggableId) == "1";
}

int MineTile::getDraggableStaminaCost() const {
    return draggableId
               ? tables().getDraggablesLoader()->getStamina(draggableSegmentedId ? draggableSegmentedId : draggableId)
               : 0;
}

/// The hero pulls it toward himself while he steps back, or pushes it away. Without the skill for more it moves one cell.
DraggablePositions MineTile::getDraggablePositions(Heading playerPos, bool move, bool rotate, bool unlimited) const {
    DraggablePositions result;
    result.positions.push_back({mineX, mineY});
    if (rotate) {
        int beside = isUpright(playerPos), above = !beside;
        result.positions.push_back({mineX - beside, mineY - above});
        result.positions.push_back({mineX + beside, mineY + above});
    }
    if (!move || playerPos == Heading::NONE) return result;
    auto arrow = [&](Heading way) -> bool& {
        return way == Heading::UP     ? result.arrow_top
               : way == Heading::DOWN ? result.arrow_bottom
               : way == Heading::LEFT ? result.arrow_left
                                      : result.arrow_right;
    };
    int toHeroX = dx(playerPos), toHeroY = dy(playerPos);
    bool pulls = true, pushes = _mineLoader->getAStar(mineX, mineY) <= WALKABLE_DRAGGABLE;
    auto add = [&](int x, int y, Heading way) {
        result.positions.push_back({x, y});
        arrow(way) = true;
        result.can_drag = true;
    };
    auto pull = [&](int k) {
        MineTile* heros =
            pulls ? _mineLoader->getTileAt(mineX + toHeroX * (k + 1), mineY + toHeroY * (k + 1)) : nullptr;
        if ((pulls = heros && heros->isWalkable())) add(mineX + toHeroX * k, mineY + toHeroY * k, playerPos);
    };
    auto push = [&](int k) {
        MineTile* target = pushes ? _mineLoader->getTileAt(mineX - toHeroX * k, mineY - toHeroY * k) : nullptr;
        bool free = target && target->isWalkable(), pit = target && !free && target->isPitEnabledByDrag(draggableId);
        if (free || pit) add(target->mineX, target->mineY, turnRight(playerPos, 2));
        pushes = free;
    };
    for (int k = 1; (pulls || pushes) && (k == 1 || unlimited); ++k) {
        if (playerPos == Heading::DOWN) push(k), pull(k);
        else pull(k), push(k);
    }
    return result;
}

void MineTile::doBeforeManipulate(bool left) {
    draggableStatus = left ? turnLeft(draggableStatus) : turnRight(draggableStatus);
    if (TileView* view = getView()) view->turnThing(left);
}

// Switches

bool MineTile::isUsable() const { return beacon && beacon->isUsable(); }
bool MineTile::isPitEnabledByDrag(int dragId) const { return beacon && beacon->isPitEnabledByDrag(dragId); }

// Light

bool MineTile::isBeamEmitter() const {
    return _mineLoader && draggableId && tables().getDraggablesLoader()->getType(draggableId) == DraggableType::LIGHT;
}
bool MineTile::isBeamSensor() const { return beacon && beacon->isSensor(); }

Heading MineTile::getMirror() const {
    bool isMirror = draggableId && tables().getDraggablesLoader()->getType(draggableId) == DraggableType::MIRROR;
    return isMirror ? draggableStatus : Heading::NONE;
}

int MineTile::getFilter() const {
    DraggablesLoaderCSV& things = *tables().getDraggablesLoader();
    return draggableId && things.getType(draggableId) == DraggableType::FILTER ? things.getColorFilter(draggableId) : 0;
}

bool MineTile::isBeamPass() const {
    int mask = _mineLoader->getAStar(mineX, mineY);
    if (mask & (WALKABLE_DRAGGABLE | WALKABLE_BEACON)) return false;
    return !(mask & WALKABLE_TILE) || !_tileId || tables().getTilesLoader()->getTranslucent(_tileId) == 1;
}

// Somebody who stands there

void MineTile::removeNpc(bool checkId) {
    npcLoot.clear();
    if (npc && (!checkId || npc->getId() == npcId) && _mineLoader->getRenderer())
        _mineLoader->getRenderer()->removeNpc(npc);
    updateWalkability();
}

void MineTile::showNpcText() {
    if (!npc || !_mineLoader->getRenderer()) return;
    npc->moveOnTop();
    npc->showText(_mineLoader->getRenderer()->getNpcDialogContainer());
    _mineLoader->getRenderer()->keepWordsFree();
}

// A puzzle that waits there

void MineTile::addMinigame(MiniGameStruct* minigame) {
    auto warn = [this](const std::string& what) {
        MurroError::warning("MineTile.addMinigame",
                            what + " Mine " + formatNumber(_mineLoader ? _mineLoader->getMineId() : -1) + " X,Y: [" +
                                formatNumber(mineX) + "," + formatNumber(mineY) + "]");
    };
    if (_tileId && tileStatus == UNDUG)
        warn("tileid is not 0! _tileId " + formatNumber(_tileId) + " tileStatus " + formatNumber(tileStatus));
    if (npcId > 0) warn("npcid is not 0! npcId " + formatNumber(npcId));
    _minigame = minigame;
    if (!minigame) return;
    if (minigame->isNpcTrigger()) npcId = minigame->getTriggerId();
    if (!minigame->isTileTrigger()) return;
    const std::vector<int>& looks = tables().getTilesLoader()->getSubtypeIds(minigame->getTriggerId());
    setTileID(minigame->getTriggerId(),
              looks.empty() ? minigame->getTriggerId() : looks[size_t(Random::below(int(looks.size())))], 0);
    _stamina = 0; // it takes wit, not energy
    tileStatus = UNDUG;
}

MiniGameStruct* MineTile::getActiveMiniGame() const {
    return _minigame && _minigame->isActive() ? _minigame.get() : nullptr;
}
bool MineTile::hasActiveTileMiniGame() const { return getActiveMiniGame() && _minigame->isTileTrigger(); }
bool MineTile::hasActiveStepMiniGame() const { return getActiveMiniGame() && _minigame->isStepTrigger(); }
bool MineTile::hasActiveNpcMiniGame() const { return getActiveMiniGame() && _minigame->isNpcTrigger(); }

void MineTile::runActiveMiniGame(const Callback<>& successCallback, const Callback<>& cancelCallback) {
    if (MiniGameStruct* minigame = getActiveMiniGame()) minigame->startGame(successCallback, cancelCallback);
}

// Walking

bool MineTile::isWalkable() const { return _mineLoader && _mineLoader->getAStar(mineX, mineY) == 0; }

void MineTile::updateWalkability() {
    if (!_mineLoader || _mineLoader->isAstarNull())
        return MurroError::warning("MineTile.updateWalkability", "astar is NULL!");
    if (!_solidAddonMarked) markSolidAddon();
    int mask = _mineLoader->getAStar(mineX, mineY);
    auto set = [&](int bit, bool value) { mask = value ? mask | bit : mask & ~bit; };
    // an empty pit is as good as a stone
    bool isEmptyPit = beacon && beacon->beaconActivation == BeaconActivationType::PIT && !beacon->beaconActive;
    set(WALKABLE_DRAGGABLE, draggableId || isEmptyPit);
    set(WALKABLE_BEACON, beacon && beacon->isSolid());
    set(WALKABLE_TILE, tileStatus != DUG);
    set(WALKABLE_HINT, miscId && miscType == MiscType::HINT);
    set(WALKABLE_NPC, npcStanding);
    set(WALKABLE_FOG, !isVisible());
    _mineLoader->setAStar(mineX, mineY, mask);
}

/// A solid addon blocks all the cells that it covers, for as long as the floor lasts.
void MineTile::markSolidAddon() {
    _solidAddonMarked = true;
    AddonsLoaderCSV& addons = *tables().getAddonsLoader();
    if (!backgroundAddonId || addons.getSolid(backgroundAddonId) == "0") return;
    for (int x = mineX; x < mineX + addons.getColumns(backgroundAddonId); ++x)
        for (int y = mineY; y < mineY + addons.getRows(backgroundAddonId); ++y) {
            if (_mineLoader->getTileAt(x, y)) _mineLoader->setAStar(x, y, _mineLoader->getAStar(x, y) | WALKABLE_ADDON);
            else
                MurroError::warning("MineTile.updateWalkability2 mine: " + formatNumber(_mineLoader->getMineId()),
                                    "Addon " + formatNumber(backgroundAddonId) +
                                        " is overlapping over mine edge. Addon at position " + formatNumber(mineX) +
                                        " " + formatNumber(mineY) + " overlaps to position " + formatNumber(x) + "," +
                                        formatNumber(y));
        }
}

// How it looks

void MineTile::updateRenderers(bool updateAssets) {
    if (!_mineLoader) return MurroError::warning("MineTile.updateRenderers", "already disposed!");
    MineRenderer* renderer = _mineLoader->getRenderer();
    if (!renderer || !renderer->isRendering()) return;
    renderer->redraw(*this, updateAssets);
    updateWalkability();
}

TileView* MineTile::getView() const {
    return _mineLoader && _mineLoader->getRenderer() ? _mineLoader->getRenderer()->getView(*this) : nullptr;
}

void MineTile::onDispose() {
    loot.clear();
    npcLoot.clear();
    if (beacon) beacon->dispose();
    _mineLoader = nullptr;
    Object::onDispose();
}
