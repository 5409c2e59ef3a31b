#pragma once
#include "engine/GCallback.h"
#include "game/backend/ServerAlarm.h"
#include "game/managers/GameManagerInstance.h"
#include "game/player/hud/FreeGems.h"
#include "game/player/unlocks/CampGuest.h"
#include <set>
#include <string>
#include <vector>

class Core;
class OfferWallNpcManager;

/// A time in which the offer wall pays more.
struct OfferWallPromotion {
    int id = 0, time_start = 0, time_finish = 0; // the server's seconds, both included
    std::vector<int> offer_wall_npc_categories; // whose visitor stays for all of it
    std::string displayed_coefficient; // "2x"
    bool isDisplayingNpcForCategory(int categoryId) const;
};

/// The offer wall: the player does something for a sponsor and gets gems. The sponsor tells the server, the server tells
/// the game, and the player claims them. Whoever has an entry to it asks `isAvailable()` first.
class OfferWallManager : public GameManagerInstance, public CampGuest, public FreeGems {
public:
    static constexpr const char *IS_PROVIDER = "IronSource", *TJ_PROVIDER = "Tapjoy", *RU_PROVIDER = "RevU";
    static constexpr const char *PLACEMENT_GEMS_POPUP = "gems_popup",
                                *PLACEMENT_WHEEL_OF_FORTUNE_POPUP = "wheel_of_fortune_popup",
                                *PLACEMENT_CAMP_OFFERWALL_NPC = "camp_offerwall_npc";
    static constexpr int PROMOTION_EVALUATE_TIME_SHIFT = 1; // seconds

    OfferWallManager();
    void init(Core* core);
    void update() override; // waits for the end of the tutorial
    bool isAvailable() const { return _enabled && _isTutorialFinished; }
    bool shouldFocus() const; // the gem shop begins with it

    // Promotions
    const OfferWallPromotion* getCurrentPromotion() const; // null: none
    bool isPromotion() const { return getCurrentPromotion(); }
    bool isRunningPromotion() const;
    int getPromotionRemainingTime() const; // seconds
    std::string getPromotionText() const; // "2x free gems"; "" without one
    const OfferWallPromotion* getPromotionAtTime(double time) const;
    const OfferWallPromotion* getFirstStartingPromotion() const;
    const OfferWallPromotion* getFuturePromotionFromNowTillTimestamp(int endTime) const;

    // The badge: there is something that the player hasn't seen
    bool isNotification() const { return _showNotification; }
    GCallback1<bool> onNotificationChanged;
    void seenNotification();

    // Its visitor in the camp
    int getOfferWallNpc() const; // 0: nobody is here

    void prepare(const std::string& placement); // when an entry to it comes into sight: it loads
    void showOfferWall(const std::string& placement);
    void onRewardReceived(const std::string& rewardId, int amount);
    void claimOfferWallReward(const std::string& rewardId);

    // What the camp and the gem counter ask
    Offer getFreeGems() const override;
    OfferWall getOfferWall() override { return {getOfferWallNpc(), isPromotion()}; }

protected:
    void dispose_protected() override;

private:
    void initService();
    void loadInstances(const std::string& provider);
    void evaluatePromotion();
    void setNotification(bool value);
    void onShowFailed(const std::string& message);
    WeakRef<Core> _core;
    Ref<OfferWallNpcManager> _offerWallNpcManager;
    std::vector<OfferWallPromotion> _instances;
    std::set<std::string> _received; // rewards that this session has shown
    ServerAlarm _nextChange; // of the promotion
    int _currentPromotion = -1; // its place among them
    bool _enabled = false, _isTutorialFinished = false, _showNotification = false;
};
