#pragma once
#include "base/Dynamic.h"
#include "engine/GCallback.h"

class DataManager;

/// The cooking event's share of the actions, and the server's answers: it decides what comes out of the sack. The data
/// manager makes this by its name.
class CookingEventDataManager : public Object {
public:
    explicit CookingEventDataManager(DataManager* dataManager);

    void cookingStartFree(int eventId) { cookingStart("StartFree", eventId); }
    void cookingStartUsingGems(int eventId) { cookingStart("StartUsingGems", eventId); }
    void cookingStartUsingTicket(int eventId) { cookingStart("StartUsingTicket", eventId); }
    void addGameItem(int eventId);
    void endCookingGame(int eventId);
    void removeDeathToken(int eventId);
    void claimReward(int eventId, int levelId);

    GCallback0 onStart;
    GCallback2<int, int> onMineFinished; // what it yielded, and the finds since the last death token
    GCallback2<int, int> onItemAdded; // the item, and its points
    GCallback2<int, int> onGameEnded; // the game's points, and all of the player's

private:
    void cookingStart(const char* how, int eventId);
    WeakRef<DataManager> _dataManager;
};
