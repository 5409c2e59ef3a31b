#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/money/ads/VideoLimits.h"
#include <gtest/gtest.h>

static ItemDef thing(const char* type, int id) {
    ItemDef item;
    item.type = type;
    item.object_id = id;
    item.amount = 1;
    return item;
}

TEST(VideoAds, MultiplyOnlyWhatTheirRulesAllow) {
    VideoAdsDef film;
    EXPECT_FALSE(film.isAllowedReward(thing("material", 1))); // no rule speaks of it
    film.rewards = {{"material", VideoAdsRewardsDef::ALL, "2"}, {"usable", "4,7", VideoAdsRewardsDef::NONE}};
    EXPECT_TRUE(film.isAllowedReward(thing("material", 1)));
    EXPECT_FALSE(film.isAllowedReward(thing("material", 2))); // denied
    EXPECT_TRUE(film.isAllowedReward(thing("usable", 7)));
    EXPECT_FALSE(film.isAllowedReward(thing("usable", 1))); // not in the list
    EXPECT_FALSE(film.isAllowedReward(thing("building", 1)));
    EXPECT_EQ(film.getAllowedRewards({thing("material", 1), thing("material", 2), thing("usable", 4)}).size(), 2u);
    film.rewards.push_back({"material", VideoAdsRewardsDef::NONE, VideoAdsRewardsDef::NONE});
    EXPECT_FALSE(film.isAllowedReward(thing("material", 1))); // all rules for a kind have to agree
}

/// Half as much again is a factor like any other, and an empty cell takes nothing away.
TEST(VideoAds, MultiplyByWhatTheirTableSays) {
    VideoAdsLoaderCSV table;
    table.read("id|type|reward_coefficient\n1|a|1.5\n2|b|\n3|c|2\n");
    for (auto [id, amount] : {std::pair(1, 151), {2, 101}, {3, 202}}) {
        VideoAdsDef film = table.getVideoAdDef(id);
        film.rewards = {{"material", VideoAdsRewardsDef::ALL, VideoAdsRewardsDef::NONE}};
        EXPECT_EQ(film.multiply({1, "material", 101}).amount, amount) << id;
        EXPECT_EQ(film.multiply({1, "usable", 101}).amount, 101) << "no rule speaks of it";
    }
}

TEST(VideoAds, NameThePoolsOfTheirChest) {
    VideoAdsDef film;
    film.rewardAfterXId = "13,14,15";
    EXPECT_EQ(film.getRewardAfterXIdAsArray(), (std::vector<int>{13, 14, 15}));
}

TEST(VideoAds, ALateAnswerNeitherFillsTheChestAgainNorTakesAFilmFromIt) {
    VideoLimits films;
    auto answer = [](int stack) {
        return Dynamic::object({{"type", "lucky_cards"}, {"counter", 1}, {"stack_counter", stack}});
    };
    films.read(answer(4)); // the profile
    films.add("lucky_cards");
    films.addToStackCounter("lucky_cards", -5);
    films.read(answer(5)); // of the fifth film: its first one got lost
    EXPECT_EQ(films.getStackCounter("lucky_cards"), 0);
    for (int film = 1; film <= 2; ++film) films.add("lucky_cards");
    for (int film = 1; film <= 2; ++film) films.read(answer(film));
    EXPECT_EQ(films.getStackCounter("lucky_cards"), 2) << "the second was seen before the first one's answer came";
}
