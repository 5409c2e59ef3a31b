#include "game/player/inventory/TreasureManager.h"
#include "base/Lists.h"
#include "client/log/MurroError.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TreasuresLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include <algorithm>

void TreasureDef::setPieces(int value) {
    bool wasCompleted = isCompleted();
    _pieces = value;
    if (!wasCompleted && isCompleted()) _confirmed = false;
}

TreasureManager::TreasureManager(DataManager* dataManager, LoadersManager* loadersManager, StoriesManager* stories)
    : _dataManager(dataManager), _loadersManager(loadersManager), _storiesManager(stories) {}

TreasuresLoaderCSV* TreasureManager::table() const {
    return _loadersManager ? _loadersManager->getCollectionsLoader() : nullptr;
}

void TreasureManager::setInventoryManager(InventoryManager* inventory) {
    _inventoryManager = inventory;
    inventory->onItemsChanged.add(bind(this, &TreasureManager::itemChanged_handler));
    if (table()) init();
}

int TreasureManager::countPieces(int id) const {
    const std::vector<int>& pieces = table()->getPieces(id);
    return int(std::count_if(pieces.begin(), pieces.end(),
                             [&](int piece) { return _inventoryManager->hasItem(ItemType::ARTIFACT, piece, 1); }));
}

void TreasureManager::init() {
    for (int id : table()->getKeys()) {
        if (id < 1) continue;
        int owned = countPieces(id), event = table()->getEventId(id);
        if (event < 1 || owned > 0 || (_storiesManager && _storiesManager->isStoryActive(event)))
            _treasures[id] = TreasureDef(id, owned, int(table()->getPieces(id).size()));
    }
    for (const Dynamic& treasure : readList(_dataManager->getMainXml()["unconfirmed_treasures"])) {
        int id = readInt(treasure["def_id"]);
        auto found = _treasures.find(id);
        if (found == _treasures.end())
            MurroError::warning("TreasureManager.init", std::to_string(id) + " - not in list of treasures");
        else {
            found->second.setConfirmed(false);
            _waitingConfirmation = true;
        }
    }
}

void TreasureManager::itemChanged_handler(const std::string& type, int id, int) {
    if (type != ItemType::ARTIFACT || !table()) return;
    for (int treasure : table()->getKeys()) {
        const std::vector<int>& pieces = table()->getPieces(treasure);
        if (!contains(pieces, id)) continue;
        auto found = _treasures.find(treasure);
        if (found == _treasures.end()) return; // its event doesn't run
        bool wasCompleted = found->second.isCompleted();
        found->second.setPieces(countPieces(treasure));
        onPieceFound.dispatch();
        if (wasCompleted || !found->second.isCompleted()) return;
        _waitingConfirmation = true;
        onTreasureCollected.dispatch();
        return;
    }
}

void TreasureManager::eventTreasureStart(int eventId) {
    if (!table() || !_inventoryManager) return;
    for (int id : table()->getKeys()) {
        if (id < 1 || table()->getEventId(id) != eventId) continue;
        // One that he knows from before may be paid already.
        if (!_treasures.contains(id)) {
            TreasureDef& treasure = _treasures[id] = TreasureDef(id, 0, int(table()->getPieces(id).size()));
            treasure.setPieces(countPieces(id));
            if (!treasure.isConfirmed()) _waitingConfirmation = true;
        }
        onPieceFound.dispatch();
    }
}

const TreasureDef* TreasureManager::getTreasure(int id) const {
    auto found = _treasures.find(id);
    return found == _treasures.end() ? nullptr : &found->second;
}

bool TreasureManager::haveTreasures() const {
    return std::any_of(_treasures.begin(), _treasures.end(),
                       [](const auto& entry) { return entry.second.getPieces() > 0; });
}

void TreasureManager::beginAnew(int id) {
    auto found = _treasures.find(id);
    if (found != _treasures.end() && !found->second.isConfirmed()) {
        found->second.setConfirmed(true); // the server forgets it by itself
        checkWaiting();
        _inventoryManager->collectReward("TreasureManager.beginAnew",
                                         table()->getRewardsForSegmentedRegion(id, _dataManager->getLastRegion()));
    }
    for (int piece : std::vector<int>(table()->getPieces(id)))
        _inventoryManager->removeItem(ItemType::ARTIFACT, piece,
                                      _inventoryManager->getItemAmount(ItemType::ARTIFACT, piece));
}

void TreasureManager::confirm(int id) {
    auto found = _treasures.find(id);
    if (found == _treasures.end() || found->second.isConfirmed()) return;
    found->second.setConfirmed(true);
    _dataManager->confirmTreasure(id);
    checkWaiting();
}

void TreasureManager::checkWaiting() {
    _waitingConfirmation = std::any_of(_treasures.begin(), _treasures.end(),
                                       [](const auto& entry) { return !entry.second.isConfirmed(); });
}
