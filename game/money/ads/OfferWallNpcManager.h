#pragma once
#include "engine/GCallback.h"
#include "game/backend/ServerAlarm.h"

class Core;
class OfferWallManager;

/// Who comes to the camp for the offer wall, and until when. During a promotion that names him he stays for all of it;
/// otherwise he comes for a while, and again after a rest. A visit goes on when the game was closed in between.
class OfferWallNpcManager : public Object {
public:
    static constexpr int OW_NPC_CATEGORY_1_MAX_PRICE_LEVEL = 5;
    void init(Core* core, OfferWallManager* offerWallManager);
    void evaluateOfferWallNpc();
    int getOfferWallNpc() const { return _offerwallNpc; } // 0: nobody
    GCallback0 onOfferwallNpcChanged;

private:
    int evaluateShowOfferWallNpc(int priceLevel); // the end of the visit; 0: there is none
    int getMyOfferWallNpcCategory(int priceLevel) const;
    int showNpcByRunningPromotion();
    int continueShowingNpcFromLastTime();
    int showNpcByCooldown();
    void showOfferWallNpc(int start, int end);
    void setNpc(int npc);
    void onPlacementReady(const std::string& placement);
    void evaluateOfferWallNpcIntParameter(int) { evaluateOfferWallNpc(); }
    WeakRef<Core> _core;
    ServerAlarm _end; // of his visit
    WeakRef<OfferWallManager> _offerWallManager;
    bool _listensToPriceLevel = false; // its manager is made after this one
    int _offerwallNpc = 0, _offerWallNpcCategory = -1; // a person; a row of their table
};
