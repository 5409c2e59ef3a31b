#include "game/world/mine/MineTile.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "client/log/MurroError.h"
#include "client/utils/CustomRandom.h"
#include "engine/tilemap/GTile.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/AddonsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/DraggablesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/backend/records/MiniGameStruct.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/hero/Npc.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include <cmath>
#include <numbers>

static const char* const ORIENTATIONS[] = {"right", "down", "left", "up"};

MineTile::MineTile(MineLoader* loader, int x, int y)
    : mineX(x), mineY(y), mineIndex(x + y * loader->getMineWidth()), _mineLoader(loader) {}

LoadersManager& MineTile::tables() const { return *_mineLoader->getCore()->getLoadersManager(); }

// What covers it

void MineTile::setTileID(int tileId, int subtypeId, int regionId) {
    TilesLoaderCSV& tiles = *tables().getTilesLoader();
    _originalTileId = _tileId = tileId;
    tileSubtype = subtypeId;
    if (tileId > 0 && regionId) _tileId = tiles.getOverridenTileIdForRegion(tileId, regionId);
    if (_tileId > 0 && _tileId != tileId) {
        std::vector<int> looks;                            // not those that only show it breaking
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
    for (GTile* cell : {miscRenderer.get(), backgroundRenderer.get()})
        if (cell) cell->visible = true;
    bool delayed = backgroundAddonId && tables().getAddonsLoader()->getDelay(backgroundAddonId);
    if (backgroundAddonRenderer) backgroundAddonRenderer->visible = !delayed;
    if (backgroundAddonOverrideRenderer) backgroundAddonOverrideRenderer->visible = delayed;   // until it is dug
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

std::string MineTile::getDraggableOrientation() const {
    return draggableId > 0 && draggableStatus >= 1 && draggableStatus <= 4 ? ORIENTATIONS[draggableStatus - 1] : "";
}

/// The hero pulls it toward himself while he steps back, or pushes it away. Without the skill for more it moves one cell.
DraggablePositions MineTile::getDraggablePositions(int playerPos, bool move, bool rotate, bool unlimited) const {
    DraggablePositions result;
    result.positions.push_back({mineX, mineY});
    bool upright = playerPos == 0 || playerPos == 2;
    if (rotate) {
        result.positions.push_back(upright ? DraggablePositions::Cell{mineX - 1, mineY}
                                           : DraggablePositions::Cell{mineX, mineY - 1});
        result.positions.push_back(upright ? DraggablePositions::Cell{mineX + 1, mineY}
                                           : DraggablePositions::Cell{mineX, mineY + 1});
    }
    if (!move || playerPos < 0 || playerPos > 3) return result;
    static constexpr int DX[] = {0, 1, 0, -1}, DY[] = {-1, 0, 1, 0}; // toward the hero
    bool DraggablePositions::*const arrows[] = {&DraggablePositions::arrow_top, &DraggablePositions::arrow_right,
                                                &DraggablePositions::arrow_bottom, &DraggablePositions::arrow_left};
    int dx = DX[playerPos], dy = DY[playerPos];
    bool pulls = true, pushes = _mineLoader->getAStar(mineX, mineY) <= WALKABLE_DRAGGABLE;
    auto add = [&](int x, int y, int direction) {
        result.positions.push_back({x, y});
        result.*arrows[direction] = true;
        result.can_drag = true;
    };
    auto pull = [&](int k) {
        MineTile* heros = pulls ? _mineLoader->getTileAt(mineX + dx * (k + 1), mineY + dy * (k + 1)) : nullptr;
        if ((pulls = heros && heros->isWalkable())) add(mineX + dx * k, mineY + dy * k, playerPos);
    };
    auto push = [&](int k) {
        MineTile* target = pushes ? _mineLoader->getTileAt(mineX - dx * k, mineY - dy * k) : nullptr;
        bool free = target && target->isWalkable(), pit = target && !free && target->isPitEnabledByDrag(draggableId);
        if (free || pit) add(target->mineX, target->mineY, (playerPos + 2) % 4);
        pushes = free;
    };
    for (int k = 1; (pulls || pushes) && (k == 1 || unlimited); ++k) {
        if (playerPos == 2) push(k), pull(k);
        else pull(k), push(k);
    }
    return result;
}

void MineTile::doBeforeManipulate(bool left) {
    draggableStatus = (draggableStatus - 1 + (left ? 3 : 1)) % 4 + 1;
    if (draggableRenderer)
        GTween::create(draggableRenderer, 0.5)->by("rotation", left ? -std::numbers::pi / 2 : std::numbers::pi / 2);
}

// Light

bool MineTile::isBeamEmitter() const {
    return _mineLoader && draggableId && tables().getDraggablesLoader()->getType(draggableId) == DraggableType::LIGHT;
}
int MineTile::getMirror() const {
    return draggableId && tables().getDraggablesLoader()->getType(draggableId) == DraggableType::MIRROR
               ? draggableStatus
               : 0;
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
    castShadow = _shadow != 0;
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
    set(WALKABLE_DRAGGABLE, draggableId || (beaconActivation == "pit" && !beaconActive));
    set(WALKABLE_BEACON, isBeaconSolid());
    set(WALKABLE_TILE, tileStatus != DUG);
    set(WALKABLE_HINT, miscId && miscType == "H");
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

void MineTile::onDispose() {
    GameHelper::disposeTween(_diggingQueueTween);
    GameHelper::disposeTween(_uiAutoFadeTween);
    updateRenderersCallback = nullptr;
    loot.clear();
    npcLoot.clear();
    for (Ref<AnimatedAsset>* asset : {&tileAsset, &tileBreakAsset, &backgroundAddonAsset, &foregroundAddonAsset,
                                      &staticAddonAsset, &miscAsset, &draggableAsset})
        *asset = nullptr;
    backgroundAsset = nullptr;
    for (Ref<GTile>* cell : {&tileRenderer, &backgroundRenderer, &backgroundAddonRenderer,
                             &backgroundAddonOverrideRenderer, &foregroundAddonRenderer, &staticAddonRenderer,
                             &fogRenderer, &miscRenderer, &draggableRenderer, &uiRenderer, &diggingQueueRenderer})
        *cell = nullptr;
    _mineLoader = nullptr;
    Object::onDispose();
}
