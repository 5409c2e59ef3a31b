/*
 * Decides whether a visitor stands in the camp for the offer wall and when he leaves.
 * evaluateOfferWallNpc() is the way in for each trigger: the start, a promotion, a price level, a
 * finished quest, a ready placement or the end of a visit. It goes through the conditions from the
 * beginning each time, so triggers may come in any order and repeat. The times of the last visit
 * are kept in storage, where both the next session and the rest between visits find them.
 */
#include "game/money/ads/OfferWallNpcManager.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/OfferWallNpcLoaderCSV.h"
#include "game/backend/records/INpcQuests.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/OfferWallManager.h"
#include "game/money/payments/PriceLevelManager.h"
#include "host/services/IOfferWallExtension.h"
#include "host/services/StaticNativeExtension.h"

static constexpr const char *SHOWN = "last_offer_wall_npc_shown_timestamp",
                            *HIDDEN = "last_offer_wall_npc_hide_timestamp";
static PersistentStorageService& settings() { return PersistentStorageService::instance(); }
static OfferWallNpcLoaderCSV& table(const Core& core) { return *core.getLoadersManager()->getOfferWallNpcLoader(); }

void OfferWallNpcManager::init(Core* core, OfferWallManager* offerWallManager) {
    _core = core;
    _offerWallManager = offerWallManager;
}

void OfferWallNpcManager::evaluateOfferWallNpc() {
    PriceLevelManager* level =
        _core && _core->getGameManagers() ? _core->getGameManagers()->getPriceLevelManager() : nullptr;
    if (!level) return;
    // This runs many times but must listen once, or each change of level would be answered several
    // times over.
    if (!std::exchange(_listensToPriceLevel, true))
        level->onPriceLevelChangeSignal.add(bind(this, &OfferWallNpcManager::evaluateOfferWallNpcIntParameter));
    // Until the level is known the present visitor is left as he is; the signal above brings
    // another look.
    if (!level->areDataReceived()) return;
    int until = evaluateShowOfferWallNpc(level->getPriceLevel());
    // No alarm is set without a visit, so the next look comes from one of the other triggers.
    if (until < 1) return setNpc(0);
    // One second after the end, when the visit no longer counts as going on: a stay until 1600 is
    // checked at 1601.
    _end.set(until + 1, bind(this, &OfferWallNpcManager::evaluateOfferWallNpc));
}

// Gives the id of a row, not the category in it: level 5 finds the first row of category 1, level
// 6 the first of category 2. Zero means that there is no such row.
int OfferWallNpcManager::getMyOfferWallNpcCategory(int priceLevel) const {
    for (int id : table(*_core).getKeys())
        if (table(*_core).getCategory(id) == (priceLevel <= OW_NPC_CATEGORY_1_MAX_PRICE_LEVEL ? 1 : 2)) return id;
    return 0;
}

int OfferWallNpcManager::evaluateShowOfferWallNpc(int priceLevel) {
    if (!_offerWallManager || !_offerWallManager->isAvailable()) return 0;
    _offerWallNpcCategory = getMyOfferWallNpcCategory(priceLevel);
    if (!_offerWallNpcCategory) {
        MurroError::info("OfferWallNpcManager.evaluateOfferWallNpc category 0");
        return 0;
    }
    IOfferWallExtension& wall = *StaticNativeExtension::instance().offerWallExtension();
    if (wall.getProvider().empty()) {
        const char* text = "Provider null, OW Npc init skip!";
        if (Session::isTester()) MurroError::info(text);
        else MurroError::warning("OfferWallNpcManager.evaluateOfferWallNpc", text);
        return 0;
    }
    constexpr const char* PLACE = OfferWallManager::PLACEMENT_CAMP_OFFERWALL_NPC;
    auto ready = bind(this, &OfferWallNpcManager::onPlacementReady);
    // Removed first, so that repeated looks don't pile up listeners. It is added again after
    // initPlacement(), since a placement that is ready at once could otherwise call back into this
    // look before it is done.
    wall.onIsPlacementReady.remove(ready);
    if (!wall.isPlacementReady(PLACE)) wall.initPlacement(PLACE); // it may be ready at once
    if (!wall.isPlacementReady(PLACE)) {
        wall.onIsPlacementReady.add(ready);
        return 0;
    }
    // Any finished quest brings another look, which tests the right one again and, if need be,
    // waits once more.
    if (!INpcQuests::instance->isQuestFinished(table(*_core).getStartQuest(_offerWallNpcCategory))) {
        INpcQuests::instance->onQuestFinished.addOnce(
            bind(this, &OfferWallNpcManager::evaluateOfferWallNpcIntParameter));
        MurroError::info("OfferWallNpcManager.evaluateOfferWallNpc quest not yet finished");
        return 0;
    }
    if (!table(*_core).getNpcId(_offerWallNpcCategory)) {
        MurroError::info("OfferWallNpcManager.evaluateOfferWallNpc npcId 0");
        return 0;
    }
    // The order matters. A promotion's dates replace those of an ordinary visit, and a visit under
    // way must be found before the cooldown is asked, which would count it as too recent and send
    // him away.
    if (int end = showNpcByRunningPromotion()) return end;
    if (int end = continueShowingNpcFromLastTime()) return end;
    return showNpcByCooldown();
}

void OfferWallNpcManager::onPlacementReady(const std::string& placement) {
    if (placement == OfferWallManager::PLACEMENT_CAMP_OFFERWALL_NPC) evaluateOfferWallNpc();
}

int OfferWallNpcManager::showNpcByRunningPromotion() {
    const OfferWallPromotion* promotion = _offerWallManager->getCurrentPromotion();
    if (!promotion || !promotion->isDisplayingNpcForCategory(_offerWallNpcCategory)) return 0;
    showOfferWallNpc(promotion->time_start, promotion->time_finish);
    return promotion->time_finish;
}

int OfferWallNpcManager::continueShowingNpcFromLastTime() {
    int start = settings().getInt(SHOWN), end = settings().getInt(HIDDEN);
    // Zeros mean that no visit was stored. The end is excluded: a visit from 1000 to 1600 goes on
    // at 1599 and is over at 1600.
    if (start < 1 || end < 1 || start > ServerTime::now() || ServerTime::now() >= end) return 0;
    showOfferWallNpc(start, end);
    return end;
}

int OfferWallNpcManager::showNpcByCooldown() {
    OfferWallNpcLoaderCSV& people = table(*_core);
    int time = ServerTime::now(), duration = people.getDuration(_offerWallNpcCategory), end = settings().getInt(HIDDEN);
    if (!duration) return 0;
    // The rest counts from the end of the last visit, promotions included. After an end at 1600
    // and a cooldown of 300 he is refused at 1900 and may come at 1901. A first visit needs no
    // rest.
    if (settings().getInt(SHOWN) && (end <= 0 || end + people.getCooldown(_offerWallNpcCategory) >= time)) return 0;
    // With a lockout of 600 at 5000, a promotion that begins at 5500 and names him holds him back,
    // one at 5700 doesn't.
    const OfferWallPromotion* soon = _offerWallManager->getFuturePromotionFromNowTillTimestamp(
        time + people.getLockoutDurationPromotion(_offerWallNpcCategory));
    if (soon && soon->isDisplayingNpcForCategory(_offerWallNpcCategory)) return 0; // he waits for it
    showOfferWallNpc(time, time + duration);
    return time + duration;
}

void OfferWallNpcManager::showOfferWallNpc(int start, int end) {
    // Stored before setNpc() tells the listeners, so they find the new times.
    settings().setInt(SHOWN, start);
    settings().setInt(HIDDEN, end);
    setNpc(table(*_core).getNpcId(_offerWallNpcCategory));
}

void OfferWallNpcManager::setNpc(int npc) {
    // The new visitor is in place before the signal goes out, and the same one again sends none.
    if (std::exchange(_offerwallNpc, npc) != npc) onOfferwallNpcChanged.dispatch();
}
