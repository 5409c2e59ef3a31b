#pragma once
#include "game/managers/GameManagerInstance.h"
#include <string>

class Core;

/// The offer wall: small jobs for sponsors that pay gems. Somebody comes to the camp for it now and then, and longer while
/// it pays more. The sponsor tells the server, the server tells the game, and the player claims what he has earned.
class OfferWallManager : public GameManagerInstance {
public:
    static constexpr const char *PLACEMENT_GEMS_POPUP = "gems_popup", *PLACEMENT_CAMP_OFFERWALL_NPC = "camp_offerwall_npc";

    void init(Core* core);
    void update() override;                                // promotions and visits begin and end here
    bool isAvailable() const;
    bool isPromotion() const { return _promotion > 0; }
    std::string getPromotionCoefficient() const;           // "2x"; "" while there is none
    int getPromotionRemainingTime() const;                 // seconds
    int getOfferWallNpc() const { return _npc; }           // 0: nobody is here

    void showOfferWall(const std::string& placement);
    void onRewardReceived(const std::string& rewardId, int amount);
    void claimOfferWallReward(const std::string& rewardId, int amount);

protected:
    void dispose_protected() override;

private:
    void onShowFailed(const std::string& message);
    int findPromotion(int now) const;
    int findVisitor(int now) const;
    WeakRef<Core> _core;
    bool _enabled = false;
    int _promotion = 0, _npc = 0;                          // rows of their tables; the second is a person
};
