#pragma once
#include "engine/GCallback.h"
#include "game/backend/FeatureData.h"

class DataManager;
class DataStackTask;

/// The cooking event's share of the actions, and the server's answers: it decides what comes out of the sack.
class CookingEventDataManager : public FeatureData {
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
    GCallback0 onNoAnswer; // the server has done what it was asked for, and sent nothing of what has to follow

private:
    void cookingStart(const char* how, int eventId);
    void ask(const DataStackTask& task);
    void synchronized();
    int _asked = 0, _replies = 0; // the question that is open, 0: none; packets that came back since
    int _questions = 0;
    WeakRef<DataManager> _dataManager;
};
