#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"
#include <map>
#include <optional>

class BuildingsLoaderCSV;
class UsablesLoaderCSV;

/// What one card of a board hides in one region.
struct FindThePairCardReward : ItemDef {
    int defId = 0; // of the reward's row
    int cardId = 0;
};

class PlayboardCardRewardsLoaderCSV : public RegionItemsLoaderCSV {};

/// The cards. Each has a partner.
class PlayboardCardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    PlayboardCardsLoaderCSV();
    IntColumn getPairWith{this, "pair_with"};
    /// Once found it is kept: a board is played in one region.
    std::optional<FindThePairCardReward> getCardReward(int cardId, int regionId);
    PlayboardCardRewardsLoaderCSV& rewards() const { return *_rewards; }

private:
    Column _index_rewards{this, "rewards"};
    Ref<PlayboardCardRewardsLoaderCSV> _rewards;
    std::map<int, FindThePairCardReward> _cardRewards;
};

/// What turning a card costs.
class PlayboardPricesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getFlipOrder{this, "flip_order"};
    IntColumn getGemsPrice{this, "gems"}; // 0: free
};

/// Boards of hidden cards, on which pairs are looked for.
class PlayboardLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    explicit PlayboardLoaderCSV(BuildingsLoaderCSV* buildings = nullptr, UsablesLoaderCSV* usables = nullptr);
    TextColumn getName{this, "name"};
    TextColumn getNameLoc{this, "name_loc"};
    IntColumn getRows{this, "rows"};
    IntColumn getColumns{this, "columns"};
    IntsColumn getCards{this, "cards"};
    // in the order of the turns
    IntsColumn getPrices{this, "prices"};
    PlayboardCardsLoaderCSV* getCardsLoader() const { return _cards; }
    PlayboardPricesLoaderCSV* getPricesLoader() const { return _prices; }
    /// What can be won: cards by their kind of reward, the best first. `ignorePairedCards`: one of each pair.
    std::vector<int> getPossibleCards(int id, int region, bool ignorePairedCards);

private:
    int getValueFromReward(const ItemDef& reward);

    Ref<PlayboardCardsLoaderCSV> _cards;
    Ref<PlayboardPricesLoaderCSV> _prices;
    WeakRef<BuildingsLoaderCSV> _buildings;
    WeakRef<UsablesLoaderCSV> _usables;
};
