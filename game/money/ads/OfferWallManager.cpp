/*
 * Runs the offer wall: picks its provider, follows its promotions, keeps its badge and passes on
 * the gems that the server reports. init() starts the service and reads the promotions, but the
 * wall counts as available from the first update() after the tutorial. From then on
 * evaluatePromotion() sets its own alarm for the next start or end and tells the visitor's manager
 * of a change. Rewards take another path: a server command calls onRewardReceived(), a popup shows
 * them, and its claim comes back through claimOfferWallReward().
 */
#include "game/money/ads/OfferWallManager.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/Config.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/clientCommands/IClientCommand.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/OfferWallPromotionLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/OfferWallClaimPopup.h"
#include "game/money/ads/OfferWallNpcManager.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/money/payments/GemsPopupFactory.h"
#include "game/money/payments/PriceLevelManager.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/screens/PopupManager.h"
#include "game/screens/popups/InfoPopup.h"
#include "host/services/IOfferWallExtension.h"
#include "host/services/StaticNativeExtension.h"
#include <algorithm>

// All but the last are keys in the device's storage, so a renamed one forgets what was stored
// under it. ALL is a provider's name in the promotion table.
static constexpr const char *SEEN = "offerwall_seen_notification", *SEEN_PROMOTION = "offerwall_seen_promotion",
                            *DONT_INIT = "dont_init_ow", *ALL = "all";
static PersistentStorageService& settings() { return PersistentStorageService::instance(); }
static IOfferWallExtension& wall() { return *StaticNativeExtension::instance().offerWallExtension(); }

bool OfferWallPromotion::isDisplayingNpcForCategory(int categoryId) const {
    return contains(offer_wall_npc_categories, categoryId);
}

OfferWallManager::OfferWallManager() : _offerWallNpcManager(make<OfferWallNpcManager>()) {}

void OfferWallManager::init(Core* core) {
    _core = core;
    // The wall is started before it is asked whether it is enabled and who its provider is.
    // initService() itself needs _core, set just above.
    initService();
    _enabled = core->getLoadersManager()->getConfigMobileLoader()->isOfferWallEnabled() && wall().isEnabled();
    loadInstances(wall().getProvider());
    _offerWallNpcManager->init(core, this);
    _offerWallNpcManager->onOfferwallNpcChanged.add(bind(this, [] { CampGuest::onChanged.dispatch(); }));
}

/// Which company's wall the player gets. Testers can leave it out for one run.
void OfferWallManager::initService() {
    if (settings().getBool(DONT_INIT)) {
        // Cleared as soon as it is read, so the next start brings the wall back.
        settings().setBool(DONT_INIT, false);
        _core->getPopupManager()->showDialog<InfoPopup>(
            Dynamic::ofRecord(InfoPopupData{"Offerwall init", "Offerwall NOT initilized"}));
        return;
    }
    bool tapjoy = ConfigMobilesLoaderCSV::OFERWALL_TAPJOY_ENABLED, isIos = Config::isOperationSystem(Config::OS_IOS);
    // The first match wins. On iOS an enabled RevU goes before Tapjoy, and with neither the name
    // stays empty and no service is started. Elsewhere it is Tapjoy when its flag is set,
    // otherwise IronSource.
    std::string provider = isIos && _core->getLoadersManager()->getConfigMobileLoader()->isRevuOfferWallEnabled()
                               ? RU_PROVIDER
                           : tapjoy ? TJ_PROVIDER
                           : isIos  ? ""
                                    : IS_PROVIDER;
    if (!provider.empty()) wall().initService(Session::getUid(), provider, Config::isLive() ? "live" : "dev");
}

/// Those for this provider; those for all when it has none of its own.
void OfferWallManager::loadInstances(const std::string& provider) {
    if (!wall().isPromotionSupported()) return;
    OfferWallPromotionLoaderCSV& table = *_core->getLoadersManager()->getOfferWallPromotionLoader();
    for (int id : table.getKeys()) {
        const std::vector<std::string>& providers = table.getProviders(id);
        // Promotions that are over are left out, those still to come are kept for the alarm.
        if (table.getFinish(id) < ServerTime::now() || !contains(providers, provider)) continue;
        _instances.push_back({id, table.getStart(id), table.getFinish(id), table.getOfferWallNpcArray(id),
                              table.getDisplayedCoefficient(id)});
    }
    // The second call looks for ALL itself, and the check on the name keeps it from calling again
    // when that finds nothing either.
    if (_instances.empty() && provider != ALL) loadInstances(ALL);
}

void OfferWallManager::update() {
    // The rest runs once, on the first update after the tutorial with an enabled wall.
    if (!_enabled || _isTutorialFinished || !_core->isTutorialFinished()) return;
    // Set before the calls below, because isAvailable() depends on it: a promotion would get no
    // badge and the visitor would be refused.
    _isTutorialFinished = true;
    if (!settings().getBool(SEEN)) setNotification(true);
    evaluatePromotion();
    // evaluatePromotion() returns early when no promotion runs, so the visitor is asked for here
    // as well.
    _offerWallNpcManager->evaluateOfferWallNpc();
}

bool OfferWallManager::shouldFocus() const {
    PriceLevelManager* level = _core->getGameManagers()->getPriceLevelManager();
    return isAvailable() && level && level->getPriceLevel() == 0;
}

// Promotions

void OfferWallManager::evaluatePromotion() {
    const OfferWallPromotion* found = getPromotionAtTime(ServerTime::getTimestamp());
    const OfferWallPromotion* first = getFirstStartingPromotion();
    // A running promotion is looked at again one second after its end, as the end itself still
    // belongs to it: one that lasts until 2000 is found at 2000 and gone at 2001. Without one the
    // alarm waits for the next start, and with nothing ahead none is set.
    if (found || first)
        _nextChange.set(found ? found->time_finish + PROMOTION_EVALUATE_TIME_SHIFT : first->time_start,
                        bind(this, &OfferWallManager::evaluatePromotion));
    // Both point into _instances or are null, so equal pointers mean that nothing has changed.
    if (found == getCurrentPromotion()) return;
    _currentPromotion = found ? int(found - _instances.data()) : -1;
    // The badge comes for an id above the last one seen, so newer promotions need higher ids:
    // after 7, promotion 8 lights it and 7 doesn't.
    if (found && settings().getInt(SEEN_PROMOTION) < found->id && isAvailable()) setNotification(true);
    // A player who has never looked at the wall keeps his first badge when a promotion ends.
    if (!found && settings().getBool(SEEN)) setNotification(false);
    _offerWallNpcManager->evaluateOfferWallNpc();
}

const OfferWallPromotion* OfferWallManager::getCurrentPromotion() const {
    return _currentPromotion >= 0 ? &_instances[size_t(_currentPromotion)] : nullptr;
}
bool OfferWallManager::isRunningPromotion() const {
    // _currentPromotion changes when the alarm rings, a little after the end, so the clock is
    // asked here too.
    return isPromotion() && ServerTime::getTimestamp() < getCurrentPromotion()->time_finish;
}
int OfferWallManager::getPromotionRemainingTime() const {
    // With an end at 2000, a clock at 1990.4 gives 10. Past the end, until the alarm rings, it
    // stays at 0.
    return isPromotion() ? std::max(0, roundHalfUp(getCurrentPromotion()->time_finish - ServerTime::getTimestamp()))
                         : 0;
}

std::string OfferWallManager::getPromotionText() const {
    if (!isRunningPromotion()) return "";
    return LocalizationManager::transToUpperCase("GP06", {getCurrentPromotion()->displayed_coefficient}, true, "",
                                                 false);
}

const OfferWallPromotion* OfferWallManager::getPromotionAtTime(double time) const {
    // When two overlap, the one that was loaded first wins.
    for (const OfferWallPromotion& each : _instances)
        if (each.time_start <= time && time <= each.time_finish) return &each;
    return nullptr;
}

const OfferWallPromotion* OfferWallManager::getFirstStartingPromotion() const {
    const OfferWallPromotion* first = nullptr;
    for (const OfferWallPromotion& each : _instances)
        if (each.time_start > ServerTime::now() && (!first || each.time_start < first->time_start)) first = &each;
    return first;
}

const OfferWallPromotion* OfferWallManager::getFuturePromotionFromNowTillTimestamp(int endTime) const {
    // Gives the first match in loading order, which needn't be the earliest. The end time is
    // included, the present second is not.
    for (const OfferWallPromotion& each : _instances)
        if (each.time_start > ServerTime::now() && each.time_start <= endTime) return &each;
    return nullptr;
}

// The badge

void OfferWallManager::setNotification(bool value) {
    _showNotification = value;
    onNotificationChanged.dispatch(value);
}

void OfferWallManager::seenNotification() {
    // Without a badge nothing is stored, so a look at the wall counts as seen when there was
    // something to see.
    if (!_showNotification) return;
    setNotification(false);
    settings().setBool(SEEN, true);
    if (isPromotion()) settings().setInt(SEEN_PROMOTION, getCurrentPromotion()->id);
}

int OfferWallManager::getOfferWallNpc() const { return _offerWallNpcManager->getOfferWallNpc(); }

// The wall

void OfferWallManager::prepare(const std::string& placement) {
    if (isAvailable()) StaticNativeExtension::instance().offerWallExtension()->initPlacement(placement);
}

void OfferWallManager::showOfferWall(const std::string& placement) {
    if (!_core || _core->isDisposed()) return;
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    // IronSource is set up by the videos' manager, so this wall has to wait for it; a missing
    // manager counts as not ready. The badge stays, since seenNotification() comes after this
    // return.
    if (wall().getProvider() == IS_PROVIDER && !(videos && videos->isIronSourceInitialized())) {
        MurroError::warning("OfferWallManager.showOfferWall", "Ironsource is not initialized yet! Weak device?");
        return onShowFailed("not available"); // in a moment it is
    }
    seenNotification();
    wall().showOfferWall(placement, bind(this, &OfferWallManager::onShowFailed));
}

void OfferWallManager::onShowFailed(const std::string& message) {
    // The wall may report this later, when the core is already gone.
    if (!_core || _core->isDisposed()) return;
    _core->getPopupManager()->showDialog(GemsPopupFactory::NEW_GEMS_POPUP ? "OfferWallUnAvailablePopupNew"
                                                                          : "OfferWallUnAvailablePopup",
                                         Dynamic::object({{"error", message}}), {.alwaysOnTop = true});
}

void OfferWallManager::onRewardReceived(const std::string& rewardId, int amount) {
    // The set lives in memory, so after a restart the same reward can be shown again when the
    // server repeats it.
    if (!_received.insert(rewardId).second) return; // told again: it waits here already, or is his
    _core->getPopupManager()->showDialog<OfferWallClaimPopup>(
        Dynamic::object({{"reward_id", rewardId}, {"gem_amount", amount}}));
}

void OfferWallManager::claimOfferWallReward(const std::string& rewardId) {
    if (!isDisposed() && _core) _core->getDataManager()->claimOfferWallReward(rewardId);
}

FreeGems::Offer OfferWallManager::getFreeGems() const {
    return isAvailable() ? FreeGems::Offer{isNotification(), getPromotionText()} : FreeGems::Offer{};
}

void OfferWallManager::dispose_protected() {
    // The visitor's manager goes first, while this one is still whole.
    _offerWallNpcManager->dispose();
    GameManagerInstance::dispose_protected();
}

/// The server has gems for a job that is done.
class OfferWallRewardPrepared : public IClientCommand {
public:
    explicit OfferWallRewardPrepared(Core* core) : _core(core) {}
    void process(const Dynamic& data) override {
        OfferWallManager* manager =
            _core && _core->getGameManagers() ? _core->getGameManagers()->getOfferWallManager() : nullptr;
        // A message without an id or an amount is logged and dropped before anything is shown.
        for (const char* field : {"id", "amount"})
            if (!data.has(field))
                return MurroError::info(std::string("OfferWallRewardPrepared.process: missing ") + field);
        if (manager) manager->onRewardReceived(data["id"].toText(), data["amount"].toInt());
    }

private:
    WeakRef<Core> _core;
};
// The constructor is spelled out because this command takes a Core*, unlike the popups, which are
// registered by name alone.
static const Register<OfferWallRewardPrepared, IClientCommand>
    registeredCommand("OfferWallRewardPrepared", [](auto& c) { c.template constructor<Core*>(); });
