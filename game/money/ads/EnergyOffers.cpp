/*
 * Gathers what can give energy back: the best food owned, the best food sold for gems, and a film
 * through EnergyFilm. chooseFood must run before the food fields mean anything; eating chooses the
 * own food again, while the buyable one stays as chosen. Each success raises a counter for bought,
 * eaten or watched. On closing, sendClosed reads these counters to decide whether the visit is
 * reported as used or as left empty-handed.
 */
#include "game/money/ads/EnergyOffers.h"
#include "base/Numbers.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/PushNotificationText.h"
#include "game/managers/GameManagers.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/CrossPromoManager.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/shop/Shopkeeper.h"
#include "game/screens/utils/TutorialUtils.h"

EnergyOffers::EnergyOffers(Core* core, const Dynamic& popupData)
    : _core(core), _film(make<EnergyFilm>(core, VIDEO_PLACEMENT)), _lastMineId(popupData["lastMineId"].toInt()),
      _calledFromHud(popupData["calledFromHud"].toBool()) {}

// The choice

void EnergyOffers::chooseFood() {
    chooseOwn();
    chooseBuyable();
}

// Keeps the usable with the highest energy value. The comparison starts from 0 and skips equal
// values, so food worth 0 is not chosen and the first of two equals wins: values 20, 50, 50 give
// the first 50.
void EnergyOffers::chooseOwn() {
    ownFood = ownValue = 0;
    UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
    for (const ShopItemStruct& usable : _core->getInventoryManager()->getUsables()) {
        if (table->getAction(usable.id) != InventoryManager::ADD_STAMINA || table->getValue(usable.id) <= ownValue)
            continue;
        ownFood = usable.id;
        ownValue = table->getValue(usable.id);
    }
}

// Looks for the strongest food among the sales without a shop id that are offered in the shop.
// Price and availability are asked last, for a sale that already beats the best so far. The
// winner's sale is kept in _sale, since getPrice and buy need it, not just the food's id.
void EnergyOffers::chooseBuyable() {
    buyableFood = buyableValue = 0;
    const SaleRules rules(_core);
    SalesLoaderCSV* sales = _core->getLoadersManager()->getSalesLoader();
    UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
    for (int id : sales->getKeys()) {
        int object = sales->getObjectId(id);
        if (sales->getType(id) != ItemType::USABLE || sales->getShopId(id) || !rules.isOffered(id, SalesPlace::SHOP) ||
            table->getAction(object) != InventoryManager::ADD_STAMINA || table->getValue(object) <= buyableValue)
            continue;
        SaleItemStruct sale = sales->getSale(id);
        // A stronger food that costs something other than gems, or can't be bought now, must not
        // replace a weaker one that can.
        if (!rules.getPrice(sale).isGems || !rules.isForSale(sale)) continue;
        buyableFood = object;
        buyableValue = table->getValue(object);
        _sale = sale;
    }
    // The fields stay 0 in this case, which getPrice and buy take as "there is none".
    if (!buyableFood)
        MurroError::warning(
            "NoenergyPopup.handleShopUsablePart",
            "Can't find buyable usable! _buyableObjectId: 0 _buyableObjectValue: 0 _buyableSaleId: 0 level: " +
                formatNumber(_core->getInventoryManager()->getLevel()));
}

// Food

int EnergyOffers::eat() {
    // Copied first, because chooseOwn below replaces both fields before the value is returned.
    int food = ownFood, value = ownValue;
    // The stock is asked again, as the choice was made earlier and the item may have been used up
    // elsewhere. Even if it is gone, chooseOwn then finds what is left.
    bool isThere = food && _core->getInventoryManager()->hasItem(ItemType::USABLE, food, 1);
    if (isThere) {
        _core->getInventoryManager()->eatUsable(food);
        _core->getSoundManager()->playSound(SoundManager::SND_CONSUME_USABLE);
        ++_eaten;
    }
    chooseOwn();
    return isThere ? value : 0;
}

// askForGems gets the price as a function, so it is worked out when asked for and is NOT_FOR_SALE
// without a buyable food. Bought food is eaten at once and counts in _bought, not in _eaten.
void EnergyOffers::buy(const Callback<>& onBought, const Callback<>& onNoGems) {
    auto sell = [this, onBought] {
        // A refused purchase stops here: nothing is eaten or counted, and onBought isn't called.
        if (!make<Shopkeeper>(_core)->purchase(_sale)) return;
        _core->getInventoryManager()->eatUsable(buyableFood);
        ++_bought;
        onBought();
    };
    askForGems(*_core, [this] { return buyableFood ? getPrice() : NOT_FOR_SALE; }, bind(this, sell),
               {.leaving = onNoGems});
}

int EnergyOffers::getPrice() const { return buyableFood ? SaleRules(_core).getPrice(_sale).getGems() : 0; }

// The film

void EnergyOffers::watchFilm(const Callback<int>& seen, const Callback<>& ended) {
    // A second call during a film is dropped without calling either callback.
    if (isFilmRunning()) return;
    _film->watch(Dynamic::object({{"type", VIDEO_PLACEMENT}, {"location_id", _lastMineId}}),
                 bind(this,
                      [this, seen](const ItemDef& energy) {
                          // Counted when the reward arrives, not when the film starts, so a film
                          // broken off doesn't count as a success in sendClosed.
                          ++_watched;
                          seen(energy.amount);
                      }),
                 ended);
}

// Reports

void EnergyOffers::sendEvent(const std::string& action, int count) const {
    const EnergyManagers& energy = *_core->getEnergyManager();
    constexpr int KIND = EnergyManagers::STAMINA;
    Dynamic event = Dynamic::object(
        {{"action", action},
         {"camp_set", _core->getDataManager()->getCampState()},
         {"gems_status", _core->getInventoryManager()->getItemAmount(ItemType::MATERIAL, ItemId::ITEM_GEM)},
         {"inventory", _core->getInventoryManager()->getStoredEnergy()},
         {"location_id", _core->getDataManager()->getLastMine()},
         {"max_stamina", energy.getMaxEnergy(KIND)},
         {"stamina", energy.getCurrentEnergy(KIND)},
         {"stamina_reg", energy.getEnergyRegen(KIND)},
         {"version", "ad_without"},
         {"hud", _calledFromHud ? 1 : 0}});
    // Only the opening event tells whether a film could be watched at that moment.
    if (action == "open") event.set("ad_clickable", canWatchFilm());
    // A count of 0, the default, leaves the field out of the event.
    if (count) event.set("use_usable_count", count);
    DWHEvents::sendNewEvent("out_of_energy", event);
}

void EnergyOffers::pointToFood(GUIElement* button) const {
    constexpr int LEFT = 4;
    if (_core->isTutorialFinished()) return;
    // Old hints go before the check for food. Otherwise the arrow would still point at the button
    // after the last food was eaten.
    TutorialUtils::stopHints(button);
    if (!ownFood) return;
    TutorialUtils::startHint(button, LEFT);
}

// True only if no film can be watched because the limit is reached. The count must also be above
// 0, so a film that is missing for another reason isn't presented as used up.
bool EnergyOffers::areFilmsUsedUp() const {
    VideoRewardsManager* films = VideoRewardsManager::of(_core);
    return !canWatchFilm() && films && films->getCurrentVideoLimitForPlacement(VIDEO_PLACEMENT) > 0 &&
           films->isLimitReachedForPlacement(VIDEO_PLACEMENT);
}

int EnergyOffers::getSecondsToNewFilms() const {
    return VideoRewardsManager::of(_core)->getRemainingTimeToDailyReset(VIDEO_PLACEMENT);
}

// Sends the totals of the visit. With two foods bought and one eaten, it sends "usable_buy" with 2
// and "use_usable" with 1, and `state` isn't sent. A visit with just a film sends nothing here.
// Only a visit without any success reports `state`, informs the cross promotion and brings up the
// push dialog.
void EnergyOffers::sendClosed(const std::string& state) const {
    if (_bought) sendEvent("usable_buy", _bought);
    if (_eaten) sendEvent("use_usable", _eaten);
    if (_bought || _eaten || _watched) return;
    sendEvent(state);
    _core->getGameManagers()->getCrossPromoManager()->handleClosedEnergyPopup();
    _core->displayPushDialog(false, PushNotificationText::TYPE_NO_ENERGY);
}

void EnergyOffers::onDispose() { Object::onDispose(); }
