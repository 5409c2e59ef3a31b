#include "game/player/shop/TieredOffersManager.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TieredOffersLoaderCSV.h"
#include "game/player/inventory/InventoryManager.h"
#include <algorithm>

void TieredOffersManager::readProfile(const Dynamic& profile) {
    _boughtTiers = readIntList(profile["bought_tiers"]);
    _viewedOffers = readIntList(profile["viewed_tiers"]);
}

void TieredOffersManager::revalidateOffers(Core& core) {
    _dataManager = core.getDataManager();
    TieredOffersLoaderCSV& table = *core.getLoadersManager()->getTieredOffersLoader();
    int region = _dataManager->getLastRegion(), level = core.getInventoryManager()->getLevel(), ofRegion = 0;
    double now = ServerTime::getTimestamp();
    _activeOfferId = 0;
    for (int id : table.getKeys()) {
        bool isRunning = now >= table.getStart(id) && now <= table.getEnd(id);
        if (!isRunning || region < table.getRegionId(id) || level < table.getReqLevel(id)) continue;
        const std::vector<TieredOfferTierStruct>& tiers = table.getTiers(id);
        bool isBegun = std::any_of(tiers.begin(), tiers.end(),
                                   [this](const TieredOfferTierStruct& tier) { return isBought(tier.id); });
        if (isBegun || contains(_viewedOffers, id)) _activeOfferId = id;
        if (!ofRegion && table.getRegionId(id) == region) ofRegion = id;
    }
    if (!_activeOfferId) _activeOfferId = ofRegion;
    if (!_activeOfferId) MurroError::info("TieredOffersManager.revalidateOffers no active offer found");
    _tieredOfferFinishTime = _activeOfferId ? truncToInt(table.getEnd(_activeOfferId)) : 0;
}

/// Another one may fit him as well.
void TieredOffersManager::update() {
    if (_activeOfferId && !getActiveOfferId() && Core::instance) revalidateOffers(*Core::instance);
}

int TieredOffersManager::getActiveOfferId() const {
    return ServerTime::getTimestamp() <= _tieredOfferFinishTime ? _activeOfferId : 0;
}

bool TieredOffersManager::isBought(int tierId) const { return contains(_boughtTiers, tierId); }

bool TieredOffersManager::isEveryTierBoughtForOffer(int offerId, TieredOffersLoaderCSV& table) const {
    const std::vector<TieredOfferTierStruct>& tiers = table.getTiers(offerId);
    return !tiers.empty() && std::all_of(tiers.begin(), tiers.end(),
                                         [this](const TieredOfferTierStruct& tier) { return isBought(tier.id); });
}

const TieredOfferTierStruct* TieredOffersManager::getEligibleTier(TieredOffersLoaderCSV& table) const {
    int offer = getActiveOfferId();
    if (!offer) return nullptr;
    const std::vector<TieredOfferTierStruct>& tiers = table.getTiers(offer);
    auto next = std::find_if(tiers.begin(), tiers.end(),
                             [this](const TieredOfferTierStruct& tier) { return !isBought(tier.id); });
    return next != tiers.end() ? &*next : nullptr;
}

void TieredOffersManager::buyOffer(const TieredOfferTierStruct& tier) {
    _boughtTiers.push_back(tier.id);
    _dataManager->buyTieredOffer(tier.tierID, tier.id);
}

void TieredOffersManager::viewOffer(int offerId) {
    if (contains(_viewedOffers, offerId)) return;
    _viewedOffers.push_back(offerId);
    _dataManager->viewTieredOffer(offerId);
}
