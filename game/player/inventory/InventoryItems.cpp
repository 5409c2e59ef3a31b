#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TokenMechanicsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include <algorithm>
#include <utility>

namespace {

constexpr int64_t MAX_AMOUNT = 2'000'000'000;
constexpr double SPEND_DELAY = 0.5; // quests count what is spent when it has been seen to go

int limit(int64_t amount) { return int(std::clamp(amount, -MAX_AMOUNT, MAX_AMOUNT)); }

int countOf(const std::map<int, int>& amounts, int id) {
    auto found = amounts.find(id);
    return found == amounts.end() ? 0 : found->second;
}

} // namespace

// One item

void InventoryManager::addItem(const std::string& type, int id, int amount) {
    if (addUncounted(type, id, amount)) onCollected.dispatch(type, id, amount);
}

bool InventoryManager::addUncounted(const std::string& type, int id, int amount) {
    if (type == ItemType::PASSIVE_EFFECT_EXTENSION) {
        MurroError::warning("InventoryManager.addItem", "adding passive effect thru addItem method is prohibited");
        return false;
    }
    store(type, id, amount);
    if (type == ItemType::MATERIAL && id == ItemId::ITEM_COIN && amount)
        task(amount > 0 ? "earn_coins" : "spend_coins", std::abs(amount));
    if (type == ItemType::MATERIAL && id != ItemId::ITEM_COIN && id != ItemId::ITEM_GEM)
        task("gather_material", amount);
    return true;
}

void InventoryManager::giveBack(int material, int amount) {
    store(ItemType::MATERIAL, material, amount);
    if (material == ItemId::ITEM_COIN) task("spend_coins", -amount);
}

void InventoryManager::store(const std::string& type, int id, int amount, bool initial) {
    int& owned = _items[type][id];
    owned = limit(int64_t(owned) + amount);
    onQuestAction.dispatch(QuestAction::create("get", id, type, amount, initial ? "initial" : ""));
    onItemsChanged.dispatch(type, id, amount);
    if (type == ItemType::TABLET) onTabletAdded.dispatch(id, initial);
    if (type != ItemType::MATERIAL) return;
    if (id == ItemId::ITEM_GEM) onGemsChanged.dispatch(amount);
    if (id == ItemId::TOWER_MATERIAL_CROWN) onTowerCrownsChanged.dispatch(amount);
}

bool InventoryManager::removeItem(const std::string& type, int id, int amount) {
    auto items = _items.find(type);
    if (amount < 0 || items == _items.end() || !items->second.contains(id) || items->second[id] < amount) return false;
    items->second[id] -= amount;
    _spent.push_back(QuestAction::create("spend", id, type, amount));
    GTween::delay(SPEND_DELAY, bind(this, &InventoryManager::tellSpent));
    onQuestAction.dispatch(QuestAction::create("get", id, type, -amount));
    onItemsChanged.dispatch(type, id, -amount);
    if (type != ItemType::MATERIAL) return true;
    if (id == ItemId::ITEM_COIN) task("spend_coins", amount);
    if (id == ItemId::ITEM_GEM) onGemsChanged.dispatch(-amount);
    if (id == ItemId::TOWER_MATERIAL_CROWN) onTowerCrownsChanged.dispatch(-amount);
    return true;
}

void InventoryManager::tellSpent() {
    for (const QuestAction& action : std::exchange(_spent, {})) onQuestAction.dispatch(action);
}

void InventoryManager::addMechanicToken(const std::string& action) {
    TokenMechanicsLoaderCSV* table = _loadersManager->getTokenMechanisLoader();
    if (!table) return;
    for (int id : table->getKeys())
        if (table->getType(id) == action) addItem(ItemType::TOKEN, table->getTokenId(id), 1);
}

// What there is

int InventoryManager::getItemAmount(const std::string& type, int id) const {
    auto items = _items.find(type);
    return items == _items.end() ? 0 : countOf(items->second, id);
}

int InventoryManager::getItemAmountOfType(const std::string& type) const {
    double sum = 0;
    if (auto items = _items.find(type); items != _items.end())
        for (const auto& [id, amount] : items->second) sum += id > 0 ? amount : 0;
    return truncToInt(sum);
}

std::vector<ShopItemStruct> InventoryManager::getItems(const std::string& type, int leaveOut) const {
    std::vector<ShopItemStruct> list;
    if (auto items = _items.find(type); items != _items.end())
        for (const auto& [id, amount] : items->second)
            if (amount > 0 && (id != leaveOut || !leaveOut)) list.push_back({.id = id, .item_type = type});
    return list;
}

std::vector<ShopItemStruct> InventoryManager::getUsables() const { return getItems(ItemType::USABLE); }
std::vector<ShopItemStruct> InventoryManager::getTokens() const { return getItems(ItemType::TOKEN); }
std::vector<ShopItemStruct> InventoryManager::getMaterials(int leaveOut) const {
    return getItems(ItemType::MATERIAL, leaveOut);
}

// Rewards

void InventoryManager::addReward(const std::string& message, const std::string& type, int id, int amount,
                                 bool notifyAchievement) {
    if (type == ItemType::ROPE) addRope(amount);
    else if (type == ItemType::SYSTEM && id == ItemId::SYSTEM_XP) addXp(amount);
    else if (type == ItemType::SYSTEM && id == ItemId::SYSTEM_STAMINA)
        _energyManager->addEnergy(EnergyManagers::STAMINA, amount, message);
    else if (type == ItemType::ENERGY) _energyManager->addEnergy(id, amount, message);
    else if (type == ItemType::EVENTPASS_XP) return; // the pass counts it
    else if (type == ItemType::MURRO_SKIN) {
        if (_skins && _skins->isSkinOwned(id))
            addItem(ItemType::MATERIAL, ItemId::ITEM_GEM, MurroSkinManager::GEMS_FOR_SECOND);
        if (_skins) _skins->addOwnedSkin(id, true);
        else
            MurroError::warning("InventoryManager.addReward skin",
                                "Nobody keeps the hero's skins. Skin: " + std::to_string(id));
    } else if (type == ItemType::ENERGY_REGEN_INCREASE)
        _energyManager->setEnergyRegen(id, limit(int64_t(_energyManager->getEnergyRegen(id)) + amount));
    else if (type == ItemType::ENERGY_CAPACITY_INCREASE)
        _energyManager->setEnergyMax(id, limit(int64_t(_energyManager->getEnergyMax(id)) + amount));
    else {
        if (notifyAchievement) addItem(type, id, amount);
        else addUncounted(type, id, amount);
        onAddItem.dispatch({id, type, amount});
    }
}

void InventoryManager::collectReward(const std::string& message, const std::vector<ItemDef>& rewards) {
    collectReward(message, rewards, 0);
}

void InventoryManager::collectReward(const std::string& message, const std::vector<ItemDef>& rewards, int eventId) {
    for (const ItemDef& reward : rewards)
        if (reward.type != ItemType::EVENTPASS_XP) addReward(message, reward.type, reward.object_id, reward.amount);
        else if (eventId > 0) onEventPassXp.dispatch(eventId, reward.amount);
        else MurroError::warning(message, "experience for a pass, but of no event: " + std::to_string(reward.amount));
}

// Payments

static std::string describe(const std::string& saleType, int saleId, const ItemDef& requirement) {
    return "p_type=" + saleType + ",p_sale_id=" + std::to_string(saleId) +
           ",requirement.object_id=" + std::to_string(requirement.object_id) + ",requirement.amount" +
           std::to_string(requirement.amount);
}

static void warnOfPrice(const std::string& saleType, int saleId, const std::vector<ItemDef>& requirements) {
    if (saleType == ItemType::USABLE && requirements.size() > 1)
        MurroError::warning("InventoryManager Too many materials in the sale", std::to_string(saleId));
}

bool InventoryManager::canBuy(int objectId, const std::string& saleType, int saleId,
                              const std::vector<ItemDef>& requirements, bool withWarning) {
    if (saleType == ItemType::MURRO_SKIN) {
        if (!_skins)
            MurroError::warning("InventoryManager.canBuy skin",
                                "Nobody keeps the hero's skins. Skin: " + std::to_string(objectId));
        if (!_skins || _skins->isSkinOwned(objectId)) return false;
    }
    warnOfPrice(saleType, saleId, requirements);
    bool payable = true;
    for (const ItemDef& requirement : requirements) {
        if (hasItem(ItemType::MATERIAL, requirement.object_id, requirement.amount)) continue;
        payable = false;
        if (withWarning) MurroError::warning("InventoryManager.canBuy", describe(saleType, saleId, requirement));
    }
    return payable;
}

bool InventoryManager::pay(const std::string& saleType, int saleId, const std::vector<ItemDef>& requirements) {
    warnOfPrice(saleType, saleId, requirements);
    std::map<int, int64_t> sums; // a material may stand there twice
    for (const ItemDef& requirement : requirements) {
        int64_t sum = sums[requirement.object_id] += requirement.amount;
        if (requirement.amount >= 0 && sum <= getItemAmount(ItemType::MATERIAL, requirement.object_id)) continue;
        MurroError::warning("InventoryManager.buy", describe(saleType, saleId, requirement));
        return false;
    }
    for (const auto& [id, sum] : sums)
        if (sum > 0) removeItem(ItemType::MATERIAL, id, int(sum));
    return true;
}

bool InventoryManager::hasGems(const std::vector<ItemDef>& requirements) const {
    double gems = 0;
    for (const ItemDef& requirement : requirements)
        gems += requirement.object_id == ItemId::ITEM_GEM ? requirement.amount : 0;
    return hasItem(ItemType::MATERIAL, ItemId::ITEM_GEM, truncToInt(gems));
}

int InventoryManager::getSaleBought(int id, bool offer) const {
    return countOf(offer ? _specialOffersBought : _salesBought, id);
}
void InventoryManager::addSaleBought(int id, bool offer) { ++(offer ? _specialOffersBought : _salesBought)[id]; }

// Lasting effects

int InventoryManager::getPassiveEffectLevel(int id) const {
    return getItemAmount(ItemType::PASSIVE_EFFECT_EXTENSION, id);
}

void InventoryManager::setPassiveEffectLevel(int id, int level) {
    _items[ItemType::PASSIVE_EFFECT_EXTENSION][id] = level;
    onPassiveEffectsChanged.dispatch();
}

const std::map<int, int>& InventoryManager::getPassiveEffects() const {
    static const std::map<int, int> none;
    auto items = _items.find(ItemType::PASSIVE_EFFECT_EXTENSION);
    return items == _items.end() ? none : items->second;
}

std::map<int, int> InventoryManager::getAfterClaimUsables(const std::vector<ItemDef>& rewards) const {
    std::map<int, int> amounts;
    for (const ItemDef& reward : rewards)
        if (reward.type == ItemType::USABLE && std::find(std::begin(TRACKED_USABLES), std::end(TRACKED_USABLES),
                                                         reward.object_id) != std::end(TRACKED_USABLES)) {
            int& amount =
                amounts.try_emplace(reward.object_id, getItemAmount(ItemType::USABLE, reward.object_id)).first->second;
            amount = limit(int64_t(amount) + reward.amount);
        }
    return amounts;
}
