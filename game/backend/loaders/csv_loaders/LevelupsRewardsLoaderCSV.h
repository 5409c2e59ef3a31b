#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/csv_loaders/LevelupsRewardsABTestLoaderCSV.h"

/// What a level-up pays, one reward a row.
class LevelupsRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    LevelupsRewardsLoaderCSV();
    std::string getType(int id);
    int getObjectId(int id);
    int getAmount(int id);

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_ab_tests{this, "ab_tests"};

    int variant(int id) {
        return getEarlyRebalanceAbTestGroupId(_levelupRewardABTestLoaderCSV, id,
                                              getValueVectorInt(id, _index_ab_tests));
    }
    Ref<LevelupsRewardsABTestLoaderCSV> _levelupRewardABTestLoaderCSV;
};
