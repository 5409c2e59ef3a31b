#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include <map>

class DataManager;
class InventoryManager;
class LoadersManager;
class StoriesManager;
class TreasuresLoaderCSV;

/// How far the player is with one treasure.
class TreasureDef {
public:
    TreasureDef(int id = 0, int pieces = 0, int maxPieces = 0, bool confirmed = true)
        : _id(id), _pieces(pieces), _maxPieces(maxPieces), _confirmed(confirmed) {}
    int getId() const { return _id; }
    bool isCompleted() const { return _pieces == _maxPieces; }
    bool isConfirmed() const { return _confirmed; } // false: complete, and its reward waits
    void setConfirmed(bool value) { _confirmed = value; }
    int getPieces() const { return _pieces; }
    void setPieces(int value);
    int getMaxPieces() const { return _maxPieces; }

private:
    int _id, _pieces, _maxPieces;
    bool _confirmed;
};

/// Treasures are made of artifacts that lie in the mines. A complete one waits for the player in the museum.
class TreasureManager : public AbstractGameObject {
public:
    /// Treasures of events whose story doesn't run stay hidden.
    TreasureManager(DataManager* dataManager, LoadersManager* loadersManager, StoriesManager* stories);
    void setInventoryManager(InventoryManager* inventory); // and reads what is owned
    void eventTreasureStart(int eventId); // a story has begun

    const TreasureDef* getTreasure(int id) const;
    const std::map<int, TreasureDef>& getItems() const { return _treasures; }
    bool haveTreasures() const; // at least one piece
    bool isWaitingConfirmation() const { return _waitingConfirmation; }
    void confirm(int id); // the popup pays the reward
    void beginAnew(int id); // its pieces lie in the mines again; a reward that still waited is his

    GCallback0 onTreasureCollected; // one is complete
    GCallback1<int> onTreasureConfirmed; // the popup tells, when it has paid
    GCallback0 onPieceFound; // the museum opens with the first

private:
    void init();
    int countPieces(int id) const;
    void checkWaiting();
    void itemChanged_handler(const std::string& type, int id, int change);
    TreasuresLoaderCSV* table() const;
    WeakRef<DataManager> _dataManager;
    WeakRef<LoadersManager> _loadersManager;
    WeakRef<InventoryManager> _inventoryManager;
    WeakRef<StoriesManager> _storiesManager;
    std::map<int, TreasureDef> _treasures;
    bool _waitingConfirmation = false;
};
