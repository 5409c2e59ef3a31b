#include "game/backend/Session.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/world/map/MapManager.h"
#include <gtest/gtest.h>

namespace {

TEST(Map, ProgressCountsWhatIsDugBeyondAFloor) {
    Ref<LocationsLoaderCSV> table = make<LocationsLoaderCSV>();
    const_cast<std::map<int, int>&>(table->getAllFloorProgressesForLocation(7)) = {{1, 10}, {2, 5}};
    Ref<LocationProgressData> progress =
        make<LocationProgressData>(7, Dynamic::fromJson(R"({"floors":{"level":"1","progress":"8"}})"), table);
    EXPECT_EQ(progress->getDiggedTiles(), 8);
    EXPECT_EQ(progress->getTotalTiles(), 15);
    progress->addProgress(1, 5);
    EXPECT_EQ(progress->getTotalTiles(), 18);
    progress->addProgress(1, 1);
    EXPECT_EQ(progress->getTotalTiles(), 19);
    progress->addProgress(2, 0);
    progress->addProgress(2, 4);
    EXPECT_TRUE(progress->isMissingLastTileAtLastFloor(2));
    EXPECT_FALSE(progress->isMissingLastTileAtLastFloor(1));
    progress->addProgress(2, 1);
    EXPECT_TRUE(progress->mapIsDone());
    progress->parseProgressFromEnterMine(Dynamic::fromJson(R"([{"floor":2,"progress":3}])"), 0);
    EXPECT_EQ(progress->getDiggableTiles(), 12);
}

TEST(Map, ReplacedMinesLeadWhereThePlayerHasBegun) {
    Ref<LocationReplacesLoaderCSV> table = make<LocationReplacesLoaderCSV>();
    table->read("id|location_id|replace_id|active|preferred_location|ab_test\n1|10|20|1|20|0\n2|11|21|0|21|0\n3|12|22|"
                "1|22|1\n");
    Ref<LocationReplacesManager> replaces = make<LocationReplacesManager>();
    Session::setUid("4");
    replaces->init(table, {});
    EXPECT_EQ(replaces->getReplaceID(10), 20);
    EXPECT_EQ(replaces->getReplaceID(21), 21);
    EXPECT_EQ(replaces->getReplaceID(22), 12);
    EXPECT_TRUE(replaces->isMeant(10, 20));
    EXPECT_FALSE(replaces->isMeant(10, 21));
    replaces->init(table, Dynamic::fromJson(R"([{"id":10},{"id":"11"},{"id":21}])"));
    EXPECT_EQ(replaces->getReplaceID(20), 10);
    EXPECT_EQ(replaces->getReplaceID(11), 21);
    Session::setUid("");
}

} // namespace
