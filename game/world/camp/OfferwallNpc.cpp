#include "base/Register.h"
#include "game/Core.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/OfferWallManager.h"
#include "game/world/hero/Npc.h"

/// Whoever comes to the camp for the offer wall. A tap opens it.
class OfferwallNpc : public Npc {
public:
    int getTalkType() const override {
        OfferWallManager* manager =
            _core && _core->getGameManagers() ? _core->getGameManagers()->getOfferWallManager() : nullptr;
        return manager && manager->isPromotion() ? TALK_OFFERWALL_DOUBLE_PROMOTION : TALK_OFFERWALL;
    }
    /// How much more one gets for it now.
    std::string getMarkText() const override {
        if (getTalkType() != TALK_OFFERWALL_DOUBLE_PROMOTION) return "";
        return _core->getGameManagers()->getOfferWallManager()->getCurrentPromotion()->displayed_coefficient;
    }
};
static const Register<OfferwallNpc, Npc> registeredNpc("OfferwallNpc");
