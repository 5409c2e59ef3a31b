#include "game/money/payments/PackManagerServerApi.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/PacksLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include <algorithm>

int PackDef::getRemainingTime() const { return truncToInt(_expireTime - ServerTime::getTimestamp()); }
void PackDef::setDuration(double seconds) { _expireTime = truncToInt(ServerTime::getTimestamp() + seconds); }

Dynamic PackDef::toDynamic(const std::vector<PackDef>& packs) {
    Dynamic list = Dynamic::array();
    for (const PackDef& pack : packs) list.push(Dynamic::ofRecord(pack));
    return list;
}

std::vector<PackDef> PackDef::fromDynamic(const Dynamic& packs) {
    std::vector<PackDef> list;
    for (const Dynamic& pack : packs.items())
        if (const PackDef* record = pack.record<PackDef>()) list.push_back(*record);
    return list;
}

PackManagerServerApi::PackManagerServerApi(LoadersManager* loadersManager, DataManager* dataManager,
                                           ServerApi* serverApi)
    : _dataManager(dataManager), _loadersManager(loadersManager), _serverApi(serverApi) {}

void PackManagerServerApi::init(const Dynamic& xml) {
    _packsBought.clear();
    _packsViewed.clear();
    for (int id : readIntList(xml["packs_b"])) addPackBought(id);
    for (const Dynamic& viewed : readList(xml["packs_v"]))
        if (int id = readInt(viewed["def_id"]); id > 0) addPackViewed(id);
}

void PackManagerServerApi::evaluatePacks(bool) {
    if (!isDisposed() && _serverApi)
        _serverApi->activePack(bind(this, &PackManagerServerApi::serverApiActivePack_completed));
}

/// A pack runs from the moment when the player first saw it: the server learns of that here.
void PackManagerServerApi::serverApiActivePack_completed(const Dynamic& reply) {
    if (isDisposed() || !_loadersManager) return;
    PacksLoaderCSV* table = _loadersManager->getPacksLoader();
    _activePacks.clear();
    std::vector<int> seenFirst;
    for (const Dynamic& record : readList(reply["records"])) {
        int id = readInt(record["def_id"]);
        if (!id) continue;
        double viewed = record["viewed"].toDouble();
        if (viewed == 0 && !contains(_packsViewed, id)) seenFirst.push_back(id);
        int duration = table->getDuration(id),
            left = viewed == 0 ? duration : truncToInt(viewed + duration - ServerTime::getTimestamp());
        if (left <= 0) continue;
        _activePacks.emplace_back(id);
        _activePacks.back().setDuration(left);
    }
    refreshMap();
    for (int id : seenFirst) {
        _dataManager->viewPack(id);
        addPackViewed(id);
    }
    if (haveActivePacks()) _onEvaluatePack.dispatch(_activePacks, table);
}

void PackManagerServerApi::addPackViewed(int id) { addUnique(_packsViewed, id); }

void PackManagerServerApi::addPackBought(int id) {
    ++_packsBought[id];
    refreshMap();
}

void PackManagerServerApi::buyPack(int id) {
    addPackBought(id);
    if (!canShowPack()) _activePacks.clear();
}

/// One with a costume that he has counts as bought.
static bool hasOwnedSkin(const std::vector<ItemDef>& items) {
    GameManagers* managers = Core::instance ? Core::instance->getGameManagers() : nullptr;
    MurroSkinManager* skins = managers ? managers->getMurroSkinManager() : nullptr;
    return skins && std::ranges::any_of(items, [skins](const ItemDef& item) {
               return item.type == ItemType::MURRO_SKIN && skins->isSkinOwned(item.object_id);
           });
}

bool PackManagerServerApi::isMaxBought(int id) const {
    auto bought = _packsBought.find(id);
    return !_loadersManager || hasOwnedSkin(_loadersManager->getPacksLoader()->getPackItems(id)) ||
           (bought != _packsBought.end() ? bought->second : 0) >= _loadersManager->getPacksLoader()->getMaxBuyCount(id);
}

bool PackManagerServerApi::canShowPack() const {
    return std::any_of(_activePacks.begin(), _activePacks.end(),
                       [this](const PackDef& pack) { return !isMaxBought(pack.id); });
}

const PackDef* PackManagerServerApi::getPackWithHighestDefId() const {
    auto highest = std::max_element(_activePacks.begin(), _activePacks.end(),
                                    [](const PackDef& a, const PackDef& b) { return a.id < b.id; });
    return highest != _activePacks.end() ? &*highest : nullptr;
}

IPackManager::Packs PackManagerServerApi::getPacksWithDefId(int defId) const {
    for (const auto& [icon, packs] : _packsMap)
        if (std::any_of(packs.begin(), packs.end(), [defId](const PackDef& pack) { return pack.id == defId; }))
            return packs;
    return {};
}

bool PackManagerServerApi::removeInactivePacks() {
    return std::erase_if(_activePacks, [this](const PackDef& pack) {
               return isMaxBought(pack.id) || pack.getRemainingTime() < 1;
           }) > 0;
}

/// Groups the packs by their buttons, now and whenever the next one is over.
void PackManagerServerApi::refreshMap() {
    if (!_loadersManager || !_loadersManager->getPacksLoader()) return;
    _packsMap.clear();
    bool isShorter = removeInactivePacks();
    int next = 0;
    for (const PackDef& pack : _activePacks) {
        _packsMap[_loadersManager->getPacksLoader()->getGIcon(pack.id)].push_back(pack);
        next = next ? std::min(next, pack.getExpireAt()) : pack.getExpireAt();
    }
    if (next) _nextEnd.set(next, bind(this, &PackManagerServerApi::refreshMap));
    else _nextEnd.stop();
    if (isShorter) _packsMapChangedSignal.dispatch();
}
