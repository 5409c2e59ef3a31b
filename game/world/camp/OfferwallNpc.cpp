#include "game/world/camp/OfferwallNpc.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/OfferWallManager.h"

static const Register<OfferwallNpc, Npc> registered("OfferwallNpc");

int OfferwallNpc::getTalkType() const {
    OfferWallManager* manager =
        _core && _core->getGameManagers() ? _core->getGameManagers()->getOfferWallManager() : nullptr;
    return manager && manager->isPromotion() ? TALK_OFFERWALL_DOUBLE_PROMOTION : TALK_OFFERWALL;
}

std::string OfferwallNpc::getMarkText() const {
    if (getTalkType() != TALK_OFFERWALL_DOUBLE_PROMOTION) return "";
    return _core->getGameManagers()->getOfferWallManager()->getCurrentPromotion()->displayed_coefficient;
}
