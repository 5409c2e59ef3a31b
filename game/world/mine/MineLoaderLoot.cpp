// What is found on a floor, and that he gets it; MineRendererLoot.cpp lets it fly. The server doesn't say what it is:
// both sides work it out from the floor's key.
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/utils/CustomRandom.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ArtifactsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ChildsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/NpcLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TreasuresLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/SpecialWeeks.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/rewards/EventPassXp.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include <algorithm>
#include <cmath>

namespace {

// The server has the same figures.
constexpr int AREA_AMOUNT = 131, AREA_PICK = 977, AREA_TREASURE = 389;
constexpr int CHILD_CAMP = 53, CHILD_ENERGY = 11, CHILD_DROP = 29;
constexpr int CHILD_UNIT = 15; // children bring things by the fifteen

int number(const Dynamic& record, const char* key) { return GameHelper::getIntFromJSON(record, key); }

/// From `min` to `max`, both included.
int within(double random, int min, int max) { return truncToInt(std::fmod(random, max - min + 1) + min); }

} // namespace

void MineLoader::addLootToTile() {
    InventoryManager* inventory = _core->getInventoryManager();
    for (const Dynamic& area : _plan.getList("loot_areas", "loot_area")) {
        int region = number(area, "region_id");
        if (!area.isObject() || (region && region != _segmented_region_id)) continue;
        int areaId = number(area, "area_id"), objectId = number(area, "object_id"), random = number(area, "random"),
            min = number(area, "min"), max = number(area, "max");
        std::string type = GameHelper::getStringFromJSON(area, "type");
        double coef = max < min ? 0 : std::max(0.0, area["coef"].toDouble());
        std::vector<std::string> places = split(GameHelper::getStringFromJSON(area, "tiles"), ";");
        std::vector<int> chosen = lootIndex(areaId, int(places.size()), random >= 1 ? random : int(places.size()));
        std::sort(chosen.begin(), chosen.end());
        for (int index : chosen) {
            size_t comma = places[size_t(index)].find(',');
            if (comma == std::string::npos) continue;
            int row = ReflectUtil::stringToInt(places[size_t(index)].substr(0, comma)),
                column = ReflectUtil::stringToInt(places[size_t(index)].substr(comma + 1));
            MineTile* tile = getTileAt(column, row);
            if (!tile) continue;
            int amount = max < min ? 1 : min;
            if (max > min) {
                double random = CustomRandom::tileRND(_mineData.key, column, row, wrapMultiply(areaId, AREA_AMOUNT));
                amount = std::max(0, within(random, min, max));
            }
            if (type == ItemType::CHEST_LOOT) {
                int piece =
                    pickTreasure(column, row, areaId, split(GameHelper::getStringFromJSON(area, "pieces"), ","));
                if (piece < 1) continue;
                tile->loot.push_back(make<Loot>(_core, this, piece, ItemType::ARTIFACT, amount, false, coef));
                addEventPassXPToRewards(*tile, piece);
            } else if (type == ItemType::ARTIFACT) {
                if (inventory && inventory->getItemAmount(type, objectId) > 0) continue;
                addEventPassXPToRewards(*tile, objectId);
                tile->loot.push_back(make<Loot>(_core, this, objectId, type, amount, false, coef));
            } else {
                tile->loot.push_back(make<Loot>(_core, this, objectId, type, amount, false, coef));
            }
        }
    }
}

std::vector<int> MineLoader::lootIndex(int areaId, int length, int count) const {
    std::vector<int> pool, chosen;
    for (int i = 0; i < length; ++i) pool.push_back(i);
    if (count >= length) return pool;
    for (int i = 0; i < count; ++i) {
        double random = CustomRandom::RND(double(wrapMultiply(areaId, AREA_PICK)) + i + _mineData.key);
        auto at = pool.begin() + truncToInt(std::fmod(random, double(pool.size())));
        chosen.push_back(*at);
        pool.erase(at);
    }
    return chosen;
}

/// The first piece that the player lacks, from a random one on.
int MineLoader::pickTreasure(int column, int row, int areaId, const std::vector<std::string>& pieces) const {
    if (pieces.empty()) return 0;
    InventoryManager* inventory = _core->getInventoryManager();
    size_t start = size_t(std::fmod(
        CustomRandom::tileRND(_mineData.key, column, row, wrapMultiply(areaId, AREA_TREASURE)), double(pieces.size())));
    for (size_t i = 0; i < pieces.size(); ++i) {
        int piece = ReflectUtil::stringToInt(pieces[(start + i) % pieces.size()]);
        if (!inventory || inventory->getItemAmount(ItemType::ARTIFACT, piece) <= 0) return piece;
    }
    return -1;
}

void MineLoader::addEventPassXPToRewards(MineTile& tile, int artifactId) {
    LoadersManager& tables = *_core->getLoadersManager();
    if (!tables.getArtifactLoader() || !tables.getCollectionsLoader()) return;
    ArtifactsLoaderCSV& artifacts = *tables.getArtifactLoader();
    if (EventPassXp::isCounted(tables.getCollectionsLoader()->getEventId(artifacts.getColId(artifactId))))
        tile.loot.push_back(
            make<Loot>(_core, this, artifactId, ItemType::EVENTPASS_XP, artifacts.getEventPassXP(artifactId)));
}

/// Digging gives as much experience as it costs energy, except in towers; in an event also some for its pass.
void MineLoader::renewDigLoot(MineTile& tile) {
    tile.removeStaminaExpLoot();
    if (tile.getStaminaCost() >= 1 && !isTowerFloor())
        tile.loot.push_back(make<Loot>(_core, this, ItemId::SYSTEM_XP, ItemType::SYSTEM, tile.getStaminaCost(), true));
    tile.removeEventPassExpLoot();
    if (tile.getOriginalTileId() < 1 || !EventPassXp::isCounted(getEventId())) return;
    TilesLoaderCSV& kinds = *_core->getLoadersManager()->getTilesLoader();
    tile.eventPassXP = kinds.getStamina(kinds.getOverridenTileIdForRegion(tile.getOriginalTileId(), 1));
    if (tile.eventPassXP > 0) tile.loot.push_back(make<Loot>(_core, this, 0, ItemType::EVENTPASS_XP, tile.eventPassXP));
}

// He gets it

/// In a week of double loot, mines that renew give more.
static double getDropFactor(const Core& core) {
    double factor = SpecialWeeks::getCoefficient(SpecialWeeksManager::SPECIAL_WEEK_REFRESH_DROP);
    if (factor == 1) return 1;
    return core.getMapManager()->getLocation(core.getDataManager()->getLastMine())->reset_cd > 0 ? factor : 1;
}

void MineLoader::giveLoot(const MineTile& tile, bool byScript) {
    LoadersManager& tables = *_core->getLoadersManager();
    InventoryManager& inventory = *_core->getInventoryManager();
    const std::vector<Ref<Loot>> all = tile.loot; // what he gets may change what lies here
    bool left = true;
    for (size_t i = 0; i < all.size(); ++i) {
        const Loot& loot = *all[i];
        if (loot.isStaminaExp && byScript) continue;
        ItemDef item{loot.id, loot.type, loot.getAmount(inventory.getLevel())};
        if (item.type == ItemType::MATERIAL && !loot.dontDouble)
            item.amount = roundHalfUp(getDropFactor(*_core) * item.amount);
        // What the tile itself brings for a pass counts with the dig; a piece of a treasure, for the event of that.
        if (!loot.isEventPassXP()) inventory.addReward("loot_handler", item.type, item.object_id, item.amount);
        else if (item.object_id)
            inventory.collectReward(
                "loot_handler", {item},
                tables.getCollectionsLoader()->getEventId(tables.getArtifactLoader()->getColId(item.object_id)));
        if (!loot.isVisible()) continue;
        bool isExperience = item.type == ItemType::SYSTEM && item.object_id == ItemId::SYSTEM_XP,
             isCoins = item.type == ItemType::MATERIAL && item.object_id == ItemId::ITEM_COIN;
        _renderer->loot_handler(tile, all, i, item, isExperience || (left && !isCoins)); // each keeps to its side
        left = !left;
    }
}

void MineLoader::giveNpcLoot(const MineTile& tile) {
    InventoryManager& inventory = *_core->getInventoryManager();
    const std::vector<Ref<Loot>> all = tile.npcLoot;
    bool left = false;
    for (size_t i = 0; i < all.size(); ++i) {
        ItemDef item{all[i]->id, all[i]->type, all[i]->getAmount(inventory.getLevel())};
        inventory.addReward("npcLoot_handler", item.type, item.object_id, item.amount);
        if (!all[i]->isVisible()) continue;
        _renderer->loot_handler(tile, all, i, item, left);
        left = !left;
    }
}

// People

void MineLoader::createNpcLoot(int npcId, int x, int y) {
    NpcLoaderCSV* people = _core->getLoadersManager()->getNpcLoader();
    if (!people || npcId < 1) return;
    int child = people->getPickChild(npcId);
    const std::vector<int>&tokens = people->getPickToken(npcId), &amounts = people->getPickAmount(npcId);
    for (int i = 0; i < people->getColumns(npcId); ++i)
        for (int j = 0; j < people->getRows(npcId); ++j) {
            MineTile* tile = getTileAt(x + i, y - j);
            if (!tile) continue;
            tile->npcLoot.clear();
            if (child > 0) generatePickChildLoot(*tile, child);
            else
                for (size_t k = 0; k < tokens.size(); ++k)
                    if (tokens[k])
                        tile->npcLoot.push_back(
                            make<Loot>(_core, this, tokens[k], ItemType::TOKEN, k < amounts.size() ? amounts[k] : 1));
        }
}

void MineLoader::generatePickChildLoot(MineTile& tile, int childId) {
    LoadersManager& tables = *_core->getLoadersManager();
    ChildsLoaderCSV& childs = *tables.getChildsLoader();
    int base = tables.getConfigsLoader()->getChildCharges() +
               wrapMultiply(number(_core->getDataManager()->getMainXml()["camp"], "max_child"), CHILD_CAMP);
    auto amount = [&](int offset, int min, int max) {
        return within(CustomRandom::RND(double(Session::getUniqueRnd()) + base + offset), min, max) * CHILD_UNIT;
    };
    tile.npcLoot = {make<Loot>(_core, this, ItemId::SYSTEM_STAMINA, ItemType::SYSTEM,
                               amount(CHILD_ENERGY, childs.getMinStamina(childId), childs.getMaxStamina(childId)))};
    int region = _core->getStoriesManager()->getSegmentedRegionId(childs.getEventId(childId));
    for (const ChildDropStruct& drop : childs.getLootsForSegmentedRegion(childId, region))
        tile.npcLoot.push_back(
            make<Loot>(_core, this, drop.object_id, drop.type, amount(CHILD_DROP, drop.min, drop.max)));
}
