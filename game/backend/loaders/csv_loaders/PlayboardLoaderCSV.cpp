/*
 * Reads boards, their cards and the prices of turns, and lists what a board can give in a region,
 * best first. Each card's reward is looked up by region, then ranked by kind and value. Buildings
 * and usables are valued with the help of their own loaders.
 */
#include "game/backend/loaders/csv_loaders/PlayboardLoaderCSV.h"
#include "base/Register.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include <algorithm>
#include <set>

// The constructor takes two other loaders, so their types are named here.
static const Register<PlayboardLoaderCSV, DefinitionLoaderCSVBaseClass> registered("PlayboardLoaderCSV", [](auto& c) {
    c.template constructor<BuildingsLoaderCSV*, UsablesLoaderCSV*>();
});

PlayboardCardsLoaderCSV::PlayboardCardsLoaderCSV() : _rewards(make<PlayboardCardRewardsLoaderCSV>()) {
    addSubmodule(_rewards.get(), "playboards_cards_rewards");
}

std::optional<FindThePairCardReward> PlayboardCardsLoaderCSV::getCardReward(int cardId, int regionId) {
    // The key is the card alone, so the region of the first hit decides for later calls too. A
    // miss isn't kept and is searched for again.
    if (auto known = _cardRewards.find(cardId); known != _cardRewards.end()) return known->second;
    for (int row : getValueVectorInt(cardId, _index_rewards))
        if (_rewards->getRegionId(row) == regionId) return _cardRewards[cardId] = {_rewards->getItem(row), row, cardId};
    return std::nullopt;
}

PlayboardLoaderCSV::PlayboardLoaderCSV(BuildingsLoaderCSV* buildings, UsablesLoaderCSV* usables)
    : _cards(make<PlayboardCardsLoaderCSV>()), _prices(make<PlayboardPricesLoaderCSV>()), _buildings(buildings),
      _usables(usables) {
    addSubmodule(_cards.get(), "playboards_cards");
    addSubmodule(_prices.get(), "playboards_prices");
}

std::vector<int> PlayboardLoaderCSV::getPossibleCards(int id, int region, bool ignorePairedCards) {
    std::vector<FindThePairCardReward> rewards;
    std::set<int> partners;
    for (int card : getCards(id)) {
        // If 1 and 2 are partners, 1 is taken and notes 2, which is then skipped. The note is made
        // even when 1 has no reward in this region.
        if (ignorePairedCards && partners.contains(card)) continue;
        partners.insert(_cards->getPairWith(card));
        if (std::optional<FindThePairCardReward> reward = _cards->getCardReward(card, region))
            rewards.push_back(*reward);
    }
    auto kind = [](const ItemDef& reward) {
        return reward.type == ItemType::BUILDING ? 0
               : reward.type == ItemType::USABLE ? 1
               : reward.type == ItemType::TOKEN  ? 2
                                                 : 3;
    };
    // Rewards that compare as equal keep the order of the board's cards. Different types of the
    // last kind count as equal.
    std::stable_sort(rewards.begin(), rewards.end(), [&](const auto& a, const auto& b) {
        return kind(a) != kind(b) ? kind(a) < kind(b)
                                  : a.type == b.type && getValueFromReward(a) > getValueFromReward(b);
    });
    std::vector<int> cards;
    for (const FindThePairCardReward& reward : rewards) cards.push_back(reward.cardId);
    return cards;
}

/// One that gives energy back is worth more than any that only holds it.
int PlayboardLoaderCSV::getValueFromReward(const ItemDef& reward) {
    // A building with 100 stamina that regains 1 scores 1100, ahead of one with 500 that regains
    // none.
    if (reward.type == ItemType::BUILDING)
        return _buildings->getMaxStamina(reward.object_id) + _buildings->getStaminaReg(reward.object_id) * 1000;
    if (reward.type == ItemType::TOKEN) return reward.amount;
    // Three usables of value 20 score 60 and so come before a single one of 50.
    return reward.type == ItemType::USABLE ? _usables->getValue(reward.object_id) * reward.amount : 0;
}
