#include "game/seasons/builder/GlobalContract.h"
#include <gtest/gtest.h>

static GlobalContractRegions makeRegions(int count) {
    auto regions = std::make_shared<std::vector<GlobalContractRegionDef>>();
    for (int id = 1; id <= count; ++id) {
        GlobalContractRegionDef region;
        region.region_id = id;
        region.levels = {{1, 100, {}, {}}, {2, 300, {}, {}}};
        regions->push_back(region);
    }
    return regions;
}

TEST(GlobalContract, everyMilestoneCountsTheSame) {
    const GlobalContractRegionDef region = makeRegions(1)->front();
    EXPECT_EQ(region.getGlobalProgress(0), 0);
    EXPECT_EQ(region.getGlobalProgress(50), 0.25);
    EXPECT_EQ(region.getGlobalProgress(250), 0.75);
    EXPECT_EQ(region.getGlobalProgress(400), 1);
    EXPECT_EQ(GlobalContractRegionDef().getGlobalProgress(7), 0);
}

TEST(GlobalContract, regionsCompeteForThreePlaces) {
    Ref<GlobalContract> contract = make<GlobalContract>(1, 2, 3, 0, makeRegions(5));
    contract->setRegionProgress(1, 400, 2000);
    contract->setRegionProgress(2, 400, 1000);
    contract->setRegionProgress(3, 100, 0);
    contract->setRegionProgress(4, 100, 0);
    std::vector<std::pair<int, int>> places;
    for (const GlobalContractRegionStats& region : contract->getAllRegionContractStats())
        places.emplace_back(region.definition->region_id, region.rank);
    EXPECT_EQ(places, (std::vector<std::pair<int, int>>{{2, 1}, {1, 2}, {3, 3}, {4, 3}, {5, 0}}))
        << "who was finished first, then who is further; equal ones share a place";
    EXPECT_EQ(contract->getPlayersRegionContractStats().level, 2);
}
