#pragma once
#include "engine/GCallback.h"
#include "game/backend/ServerAlarm.h"
#include "game/backend/records/CookingEventDefs.h"
#include "game/managers/GameManagerInstance.h"
#include "game/player/unlocks/MineGuest.h"
#include <optional>
#include <set>
#include <vector>

class Core;
class CookingEventDataManager;
class MapLocation;
class StoryDef;

/// An event in which the player gathers ingredients in a mine, cooks them along a road of tiles, and is rewarded for his
/// points.
class CookingEventManager : public GameManagerInstance, public MineGuest {
public:
    static CookingEventManager& current(); // of the session that runs
    void init(Core* core);
    // null: none runs
    const CookingEventDef* getActiveCookingEvent() const {
        return _activeCookingEvent ? &*_activeCookingEvent : nullptr;
    }
    CookingEventDataManager& getCookingEventDataManager() const;
    const std::vector<CookingEventItemDef>& getCookingEventItems(); // with what he owns now
    const CookingEventItemDef* getItem(CookingEventItemType kind); // the first of that kind

    // Its time, in seconds
    int getStoryRemainingTime() const;
    bool isCookingEventProgressUnlocked() const; // near the end nobody cooks any more
    int getRemainingTimeToShow() const; // until then, or until the end
    bool closes(int locationId) const override;
    bool closesMinesOf(int eventId) const override;
    int getTimeToDig(int eventId) const override {
        return _activeCookingEvent && _activeCookingEvent->eventId == eventId ? getRemainingTimeToShow() : 0;
    }
    int getCookingCooldown() const; // until the next free game

    // A game: asked for, started by the server, and played, perhaps only when he comes back to the kitchen
    void startGame(const ItemDef& price); // it is taken now, and comes back when there is no game
    bool isWaitingForGame() const { return _game == Game::ASKED; }
    bool takeGame(); // to play it; false: none has been started
    void leaveGame(); // its points count all the same
    GCallback0 onGameReady;

    MapLocation* getEventRefreshableMine() const; // where ingredients are; null: there is none

    // Points and what they pay
    int getScore() const { return _currentScore; }
    int scoreSeen = 0; // the rewards' page counts on from there
    const std::vector<CookingEventLevelRewardDef>& getCookingEventLevelRewards() const { return _levelRewards; }
    bool isClaimed(int levelId) const { return _claimedRewards.contains(levelId); }
    bool canClaim(const CookingEventLevelRewardDef& reward) const {
        return !isClaimed(reward.levelId) && reward.totalRequiredScore <= _currentScore;
    }
    int getNumberOfUnclaimedRewards() const;
    void claimReward(int levelId); // all of that level

    // Finds
    int getClaimedTickets() const { return _claimedTickets; }
    void collectIngredient(const CookingEventItemDef& item);

private:
    void checkStory(const StoryDef& story);
    void storyStarted(int eventId);
    void storyEnded(int eventId);
    void gameStarted();
    void gameEnded(int gameScore, int totalScore);
    void gameFailed();
    void ingredientMineFinished(int itemId, int deathTokenProgress);

    enum class Game { NONE, ASKED, READY, PLAYED };
    Game _game = Game::NONE;
    ItemDef _price; // of the game that was asked for
    bool _endsUnfinishedGame = false; // of the last session
    WeakRef<Core> _core;
    std::optional<CookingEventDef> _activeCookingEvent;
    std::vector<CookingEventItemDef> _cookingEventItems;
    std::vector<CookingEventLevelRewardDef> _levelRewards;
    std::set<int> _claimedRewards; // levels
    int _currentScore = 0, _eventEndTime = 0, _lastCookingTime = 0, _claimedTickets = 0;
    ServerAlarm _minesClose;
};
