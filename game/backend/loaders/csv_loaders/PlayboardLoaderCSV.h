#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"
#include <map>
#include <optional>

class BuildingsLoaderCSV;
class UsablesLoaderCSV;

/// What one card of a board hides in one region.
struct FindThePairCardReward : ItemDef {
    int defId = 0;                                         // of the reward's row
    int cardId = 0;
};

class PlayboardCardRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getAmount(int id) { return getValueInt(id, _index_amount); }
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_region_id{this, "region_id"};
};

/// The cards. Each has a partner.
class PlayboardCardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    PlayboardCardsLoaderCSV();
    int getPairWith(int cardId) { return getValueInt(cardId, _index_pair_with); }
    /// Once found it is kept: a board is played in one region.
    std::optional<FindThePairCardReward> getCardReward(int cardId, int regionId);
    PlayboardCardRewardsLoaderCSV& rewards() const { return *_rewards; }

private:
    Column _index_pair_with{this, "pair_with"};
    Column _index_rewards{this, "rewards"};
    Ref<PlayboardCardRewardsLoaderCSV> _rewards;
    std::map<int, FindThePairCardReward> _cardRewards;
};

/// What turning a card costs.
class PlayboardPricesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getFlipOrder(int id) { return getValueInt(id, _index_flip_order); }
    int getGemsPrice(int id) { return getValueInt(id, _index_gems); }      // 0: free

private:
    Column _index_flip_order{this, "flip_order"};
    Column _index_gems{this, "gems"};
};

/// Boards of hidden cards, on which pairs are looked for.
class PlayboardLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    explicit PlayboardLoaderCSV(BuildingsLoaderCSV* buildings = nullptr, UsablesLoaderCSV* usables = nullptr);
    std::string getName(int id) { return getValueString(id, _index_name); }
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    int getRows(int id) { return getValueInt(id, _index_rows); }
    int getColumns(int id) { return getValueInt(id, _index_columns); }
    const std::vector<int>& getCards(int id) { return getValueVectorInt(id, _index_cards); }
    // in the order of the turns
    const std::vector<int>& getPrices(int id) { return getValueVectorInt(id, _index_prices); }
    PlayboardCardsLoaderCSV* getCardsLoader() const { return _cards; }
    PlayboardPricesLoaderCSV* getPricesLoader() const { return _prices; }
    /// What can be won: cards by their kind of reward, the best first. `ignorePairedCards`: one of each pair.
    std::vector<int> getPossibleCards(int id, int region, bool ignorePairedCards);

private:
    int getValueFromReward(const ItemDef& reward);

    Column _index_name{this, "name"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_rows{this, "rows"};
    Column _index_columns{this, "columns"};
    Column _index_cards{this, "cards"};
    Column _index_prices{this, "prices"};
    Ref<PlayboardCardsLoaderCSV> _cards;
    Ref<PlayboardPricesLoaderCSV> _prices;
    WeakRef<BuildingsLoaderCSV> _buildings;
    WeakRef<UsablesLoaderCSV> _usables;
};
