/*
 * Decides when the offer wall pays more and whether its visitor stands in the camp, opens the wall
 * and hands out its gems. update() finds the promotion and then the visitor, and tells the camp
 * once if either changed. The camp fetches both through a static callback set in init(). The times
 * of the visit are kept in storage, so it survives a restart. Rewards arrive as a server command
 * that opens a popup, and claiming is a separate step. The classes for that command and for the
 * visitor are registered at the end.
 */
#include "game/ads/OfferWallManager.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/clientCommands/IClientCommand.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/OfferWallNpcLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/OfferWallPromotionLoaderCSV.h"
#include "game/camp/CampSurroundings.h"
#include "game/hero/Npc.h"
#include "game/inventory/InventoryManager.h"
#include "game/inventory/ItemType.h"
#include "game/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/payments/PriceLevelManager.h"
#include "game/popups/InfoPopup.h"
#include "game/quests/QuestManager.h"
#include "game/screens/PopupManager.h"
#include "host/services/IOfferWallExtension.h"
#include "host/services/StaticNativeExtension.h"
#include <algorithm>

namespace {

constexpr const char *VISIT_START = "last_offer_wall_npc_shown_timestamp", *VISIT_END = "last_offer_wall_npc_hide_timestamp", *SKIP_ONCE = "dont_init_ow";
// Inclusive: price level 5 belongs to category 1, level 6 to category 2.
constexpr int HIGHEST_PRICE_LEVEL_OF_FIRST_CATEGORY = 5;

PersistentStorageService& settings() { return PersistentStorageService::instance(); }
IOfferWallExtension& wall() { return *StaticNativeExtension::instance().offerWallExtension(); }
int now() { return roundHalfUp(ServerTime::getTimestamp()); }

void rememberVisit(int start, int end) {
    // During a promotion findVisitor() comes here at every update, so unchanged times are not
    // written again.
    if (settings().getInt(VISIT_START) == start && settings().getInt(VISIT_END) == end) return;
    settings().setInt(VISIT_START, start);
    settings().setInt(VISIT_END, end);
}

} // namespace

void OfferWallManager::init(Core* core) {
    _core = core;
    // Works for one start only: the mark is cleared as it is used. The service and the camp
    // callback are not set up this time, and the next init runs in full.
    if (settings().getBool(SKIP_ONCE)) return settings().setBool(SKIP_ONCE, false);        // testers ask for that
    wall().initService(Session::getUid(), "murro", "live");
    // Asked after initService(), and both the configuration and the service must agree.
    _enabled = core->getLoadersManager()->getConfigMobileLoader()->isOfferWallEnabled() && wall().isEnabled();
    // The callback is static and may be called when the manager is gone. The weak reference then
    // yields an empty OfferWall.
    CampSurroundings::offerWall = [self = WeakRef<OfferWallManager>(this)] {
        return self ? CampSurroundings::OfferWall{self->_npc, self->isPromotion()} : CampSurroundings::OfferWall{};
    };
}

bool OfferWallManager::isAvailable() const { return _enabled && _core && _core->isTutorialFinished(); }

void OfferWallManager::update() {
    if (!isAvailable()) return;
    int time = now(), promotion = findPromotion(time);
    bool changed = promotion != _promotion;
    // Must be stored before findVisitor() runs, which reads _promotion. The event waits until both
    // values are set, so the camp never sees a new promotion with an old visitor.
    _promotion = promotion;
    int npc = findVisitor(time);
    changed |= npc != _npc;
    _npc = npc;
    if (changed) CampSurroundings::onChanged.dispatch();
}

// When it pays more

int OfferWallManager::findPromotion(int time) const {
    OfferWallPromotionLoaderCSV& table = *_core->getLoadersManager()->getOfferWallPromotionLoader();
    // Both ends count as inside, and the first match in key order wins. 0 means none, so no
    // promotion may use it as its id.
    for (int id : table.getKeys())
        if (table.getStart(id) <= time && time <= table.getFinish(id)) return id;
    return 0;
}

std::string OfferWallManager::getPromotionCoefficient() const { return isPromotion() ? _core->getLoadersManager()->getOfferWallPromotionLoader()->getDisplayedCoefficient(_promotion) : ""; }
// The promotion may have run out since the last update, so the difference is kept from going below
// 0.
int OfferWallManager::getPromotionRemainingTime() const { return isPromotion() ? std::max(0, _core->getLoadersManager()->getOfferWallPromotionLoader()->getFinish(_promotion) - now()) : 0; }

// Who comes for it

/// For a whole promotion that names him; else for a while, and again after a rest. A visit goes on when the game was closed.
int OfferWallManager::findVisitor(int time) const {
    OfferWallNpcLoaderCSV& people = *_core->getLoadersManager()->getOfferWallNpcLoader();
    OfferWallPromotionLoaderCSV& promotions = *_core->getLoadersManager()->getOfferWallPromotionLoader();
    PriceLevelManager* level = _core->getGameManagers()->getPriceLevelManager();
    // Nobody comes until the price level is known and the placement is ready. The stored times are
    // not touched, so a visit can go on afterwards if its end has not passed.
    if (!level || !level->areDataReceived() || !wall().isPlacementReady(PLACEMENT_CAMP_OFFERWALL_NPC)) return 0;
    int category = level->getPriceLevel() <= HIGHEST_PRICE_LEVEL_OF_FIRST_CATEGORY ? 1 : 2;
    std::vector<int> ids = people.getKeys();
    // Only the first row of the category counts; its start quest must be finished.
    auto row = std::find_if(ids.begin(), ids.end(), [&](int id) { return people.getCategory(id) == category; });
    if (row == ids.end() || !_core->getQuestManager()->isQuestFinished(people.getStartQuest(*row))) return 0;
    auto names = [&](int promotion) {
        const std::vector<int>& named = promotions.getOfferWallNpcArray(promotion);
        return std::find(named.begin(), named.end(), *row) != named.end();
    };
    if (isPromotion() && names(_promotion)) {
        // The promotion's times replace those of the last visit, so the rest afterwards is counted
        // from the end of the promotion.
        rememberVisit(promotions.getStart(_promotion), promotions.getFinish(_promotion));
        return people.getNpcId(*row);
    }
    int start = settings().getInt(VISIT_START), end = settings().getInt(VISIT_END), duration = people.getDuration(*row);
    // The start belongs to the visit, the end does not. A start of 0 means that he has never come.
    if (start > 0 && start <= time && time < end) return people.getNpcId(*row);
    // With a visit from 1000 to 1600 and a cooldown of 3000 he stays away through 4600 and may
    // return at 4601. A first visit has no rest to wait for, and a duration below 1 allows no
    // timed visits.
    if (duration < 1 || (start > 0 && end + people.getCooldown(*row) >= time)) return 0;
    // With a lockout of 500, a promotion that starts at 5000 and names him holds him back at 4601,
    // since 5000 is not later than 5101. Promotions that do not name him are ignored.
    for (int id : promotions.getKeys())                    // he'd rather wait for one that begins soon
        if (promotions.getStart(id) > time && promotions.getStart(id) <= time + people.getLockoutDurationPromotion(*row) && names(id)) return 0;
    // A new visit begins here, so this const method writes to storage; later updates find the
    // visit running.
    rememberVisit(time, time + duration);
    return people.getNpcId(*row);
}

// The wall

void OfferWallManager::showOfferWall(const std::string& placement) {
    if (isAvailable()) wall().showOfferWall(placement, bind(this, &OfferWallManager::onShowFailed));
}

void OfferWallManager::onShowFailed(const std::string& message) {
    MurroError::info("OfferWallManager.onShowFailed " + message);
    _core->getPopupManager()->showDialog<InfoPopup>(Dynamic::ofRecord(InfoPopupData{LocalizationManager::trans("OFW001"), LocalizationManager::trans("OFW002"), true}), {.alwaysOnTop = true});
}

// Gives nothing yet: the popup gets the id and the amount, and the gems are added in
// claimOfferWallReward().
void OfferWallManager::onRewardReceived(const std::string& rewardId, int amount) {
    _core->getPopupManager()->showDialog("OfferWallClaimPopup", Dynamic::object({{"reward_id", rewardId}, {"gem_amount", amount}}));
}

void OfferWallManager::claimOfferWallReward(const std::string& rewardId, int amount) {
    // The server is told by id only; the amount is added to the local inventory here.
    _core->getDataManager()->claimOfferWallReward(rewardId);
    _core->getInventoryManager()->addReward("offer_wall", ItemType::MATERIAL, ItemId::ITEM_GEM, amount);
}

void OfferWallManager::dispose_protected() {
    // Removed before the base class cleans up, so that the camp stops asking this manager.
    CampSurroundings::offerWall = nullptr;
    GameManagerInstance::dispose_protected();
}

/// The server has gems for a job that is done.
class OfferWallRewardPrepared : public IClientCommand {
public:
    explicit OfferWallRewardPrepared(Core* core) : _core(core) {}
    void process(const Dynamic& data) override {
        OfferWallManager* manager = _core && _core->getGameManagers() ? _core->getGameManagers()->getOfferWallManager() : nullptr;
        // A message without an id or with an amount below 1 is logged and dropped, so no popup
        // opens for it.
        if (!data.has("id") || data["amount"].toInt() < 1) return MurroError::info("OfferWallRewardPrepared.process: incomplete " + data.toJson());
        if (manager) manager->onRewardReceived(data["id"].toText(), data["amount"].toInt());
    }

private:
    WeakRef<Core> _core;
};
static const Register<OfferWallRewardPrepared, IClientCommand> registeredCommand("OfferWallRewardPrepared", [](auto& c) { c.template constructor<Core*>(); });

/// Whoever comes to the camp for the offer wall. A tap opens it.
class OfferwallNpc : public Npc {
public:
    int getTalkType() const override {
        // Looked up at each call, so the talk follows the promotion as it starts and ends. Without
        // a manager the plain talk is used.
        OfferWallManager* manager = _core && _core->getGameManagers() ? _core->getGameManagers()->getOfferWallManager() : nullptr;
        return manager && manager->isPromotion() ? TALK_OFFERWALL_DOUBLE_PROMOTION : TALK_OFFERWALL;
    }
};
static const Register<OfferwallNpc, Npc> registeredNpc("OfferwallNpc");
