#include "game/seasons/tower/TowerEventDataManager.h"
#include <gtest/gtest.h>

static std::string describe(const Dynamic& profile) {
    Ref<TowerEventDataManager> data = make<TowerEventDataManager>(nullptr);
    data->readProfile(profile);
    if (!data->getTowerInstance()) return "none";
    std::string text = "up to " + std::to_string(data->getTowerInstance()->MaxUnlockedFloor) + ":";
    for (const auto& [floor, crowns] : data->getTowerInstance()->Crowns) {
        text += " " + std::to_string(floor) + "=";
        for (int crown : {1, 2, 3}) text += data->hasCrownOnFloor(floor, crown) ? '*' : '-';
    }
    return text;
}

TEST(Tower, ReadsTheFloorsAndCrownsOfTheProfile) {
    struct Case {
        const char *tower, *read;
    };
    for (
        const Case& c :
        {Case{"null", "none"},
         {"[]", "none"},
         {R"({"tower_id":1})", "up to 1:"},
         {R"([{"tower_id":1,"unlocked_tower_floors":[{"floor_level":1,"exit_point_flag_acquired_at":null,"full_clear_flag_acquired_at":7},{"floor_level":4}]},{"tower_id":2}])",
          "up to 4: 1=*-* 4=---"},
         {R"({"unlocked_tower_floors":{"floor_level":2,"hidden_flag_acquired_at":1}})", "up to 2: 2=-*-"}})
        EXPECT_EQ(describe(Dynamic::object({{"tower", Dynamic::fromJson(c.tower)}})), c.read) << c.tower;
}

TEST(Tower, ANewOneBeginsAtTheBottom) {
    Ref<TowerEventDataManager> data = make<TowerEventDataManager>(nullptr);
    EXPECT_FALSE(data->hasCrownOnFloor(1, 1)); // there is no tower at all
    data->setCrownToFloor(1, 1);
    data->initInstance(1, 100, 0);
    for (int crown : {0, 2, 3, 4}) data->setCrownToFloor(1, crown);
    data->unlockNextFloor();
    EXPECT_EQ(data->getNumberOfCrowns(1), 2);
    data->initInstance(2, 200, 100);
    EXPECT_EQ(data->getNumberOfCrowns(1), 0);
    EXPECT_EQ(data->getTowerInstance()->MaxUnlockedFloor, 1);
}
