#pragma once
#include "engine/GCallback.h"
#include "game/backend/records/ItemDef.h"
#include "game/managers/GameManagerInstance.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/seasons/tower/TowerEventDataManager.h"
#include "host/wrapper/ScrollPoolHelper.h"

class Core;
class MineTile;
class StoryDef;
struct HeroActed;

struct TowerLeaderBoardPlayerData {
    std::string TeamName, Name;
    int Position = 0, Progress = 0;
    bool RewardClaimed = false, IsMe = false;
};

/// One place on the list of the best; several players may share it.
struct TowerLeaderBoardData : ScrollData {
    int Order = 0;
    std::vector<TowerLeaderBoardPlayerData> Players;
    std::vector<ItemDef> Rewards;
};

/// An event may have a tower: floors that are dug with an energy of their own, by a character that the player chooses.
/// Each floor has three crowns, which fill the tower's pass. At the end the best are rewarded.
class TowerEventManager : public GameManagerInstance, public MineGuest {
public:
    static TowerEventManager& current(); // of the session that runs
    void init(Core* core);

    // Its time
    bool isPrepared() const { return getPrepared(); } // it is announced, and no other one is open
    bool isActive() const; // from its beginning until its shop closes
    bool isFinished() const;
    bool isSale() const; // over, but the shop is open
    int getRemainingTime() const; // seconds
    int getTimeToStart() const;

    int getTowerId() const; // 0: none
    int getEventId() const { return _eventId; }
    int getEventPassId() const { return _eventPassID; }
    int getLeaderBoardId() const { return _leaderBoardId; }
    int getCharacterId() const;
    int getTowerCharacter() const override;
    bool closes(int locationId) const override; // all floors but those that he has reached and not completed
    void selectCharacter(int characterId);

    // Floors and crowns
    int getMaxUnlockedFloor() const;
    bool hasCrownOnFloor(int floor, int crown) const override;
    bool isFloorCompleted(int floor) const;
    void setCrownToFloor(int floor, int crown, int locationId = 0) override;
    int getDroppedCrown() override; // the newest that has not flown to its place yet, once; 0: none
    bool getAndResetScrollToUnlocked() { return std::exchange(_scrollToUnlocked, false); }

    // The best
    GCallback1<int> LeaderbordLoaded; // also when nothing came
    GCallback0 LeaderbordRewardClaimed;
    void loadLeaderBoard(int id, bool force = false);
    bool isLeaderBoardMissing(int id) const; // it will be asked for again
    // by place; null: it isn't here
    const std::map<int, Ref<TowerLeaderBoardData>>* getLeaderBoardData(int id) const;
    bool isFinalRewardReady();
    bool isFinalRewardclaimed() const { return _rewardClaimed == CLAIMED; }
    void setFinalRewardClaimed();

private:
    enum Request { NONE, REQUESTING, DONE, NOT_PARTICIPATE };
    enum Reward { UNDECIDED, READY, CLAIMED };
    TowerEventDataManager& data() const;
    const StoryDef* getPrepared() const;
    void checkEvents();
    void checkEvent(int storyId);
    bool checkStory(StoryDef* story);
    void initializeTowerEvent(const StoryDef& story);
    void towerCrownsChanged_handler(int change);
    void eventFinished(int storyId);
    void heroActed(const HeroActed& event);
    void onLoadFailed(int id, int code);
    void parseLeaderBoard(int id, const Dynamic& reply);

    WeakRef<Core> _core;
    Ref<StoryDef> _activeEventDef; // also when its shop has closed: it stays over
    int _eventId = 0, _eventPassID = 0, _leaderBoardId = 0;
    bool _scrollToUnlocked = false;
    std::vector<int> _droppedCrowns; // the newest last
    Reward _rewardClaimed = UNDECIDED;
    std::map<int, Request> _loadRequests;
    struct Failures {
        int count = 0;
        double until = 0; // nobody asks again
    };
    std::map<int, Failures> _failures;
    std::map<int, std::map<int, Ref<TowerLeaderBoardData>>> _leaderboards;
};
