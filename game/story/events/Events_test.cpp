#include "base/Clock.h"
#include "base/Text.h"
#include "client/testing/FakeHttpClient.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/csv_loaders/SpecialWeeksLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/testing/QuietCore.h"
#include "game/player/unlocks/SpecialWeeks.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include <gtest/gtest.h>
#include <limits>

namespace {

constexpr int DAY = 86400, NOW = 100 * DAY, FOR_EVER = std::numeric_limits<int>::max();

struct Events : testing::Test {
    Ref<FakeHttpClient> http = make<FakeHttpClient>();
    Ref<QuietCore> core = make<QuietCore>();
    Ref<DataManager> data;
    Ref<StoriesLoaderCSV> table = make<StoriesLoaderCSV>();
    Ref<StoriesManager> stories;
    std::string heard;

    Events() {
        Clock::useSteps(1766000000000);
        ServerTime::reset();
        ServerTime::setTimestamp(NOW);
        IHttpClient::init(http);
        Session::path_server = "http://server/";
    }
    ~Events() override {
        for (AbstractGameObject* object : std::initializer_list<AbstractGameObject*>{stories, table, data})
            if (object) object->dispose();
        GTween::disposeAll();
        IHttpClient::init(nullptr);
        ServerTime::reset();
        Clock::useSystem();
        Object::sweep();
    }
    void start(const std::string& profile, const std::string& rows) {
        data = make<DataManager>(core.get());
        data->initGenerator();
        http->answer(http->sent.size() - 1, R"({"result":"OK","level":10,)" + profile + "}");
        std::string columns = table->describeFiles().front().second;
        std::string header = "id|premium|prepare|start|end|sleep|start_quest|level|sale_end|";
        for (const std::string& column : split(columns.substr(0, columns.size() - 1), "|"))
            if (("|" + header).find("|" + column + "|") == std::string::npos) header += column + "|";
        table->read(header + "\n" + rows);
        stories = make<StoriesManager>(nullptr, table, data);
        stories->onDeadlineStory.add(bind(stories, [this](int id) { heard += "over" + std::to_string(id) + " "; }));
        stories->onStorySaleEnd.add(bind(stories, [this](int id) { heard += "gone" + std::to_string(id) + " "; }));
    }
    static std::string row(int id, int premium, int prepare, int start, int end, int sleep, int quest, int level,
                           int sale) {
        std::string text;
        for (int cell : {id, premium, prepare, start, end, sleep, quest, level, sale})
            text += std::to_string(cell) + "|";
        return text + "\n";
    }
    std::string ids() const {
        std::string list;
        for (StoryDef* story : stories->getStoryInstances())
            list += std::to_string(story->getId()) + (story->waiting_for_start_quest ? "w "
                                                      : story->check_start           ? "a "
                                                                                     : " ");
        return list;
    }
};

} // namespace

TEST_F(Events, ComeWithTheirDateAndLevel) {
    int later = NOW + 3 * DAY, ended = NOW - DAY;
    start(R"("quests_a":[{"def_id":12,"step":1}],"quests_f":"13")",
          // begins this second; he hasn't taken its quest
          row(1, 0, 0, NOW, later, later, 11, 10, 1) + row(2, 0, 0, NOW, later, later, 11, 11, 1) + // for higher levels
              row(3, 0, NOW + DAY, later, later + DAY, later, 12, 1, 1) + // announced since today
              row(4, 0, NOW + DAY + 1, later, later + DAY, later, 12, 1, 1) +
              row(5, 0, 0, ended - DAY, later, ended, 11, 1, 1) + // he slept too long
              row(6, 1, 0, ended - DAY, ended, 0, 13, 1, 1) + // bought once
              row(7, 1, 0, NOW, later, 0, 11, 1, 1) + // for sale
              row(8, 1, 0, NOW, FOR_EVER, 0, 13, 1, 1));
    EXPECT_EQ(ids(), "1w 3a 6 8 ");
    EXPECT_EQ(stories->getStoryDef(8)->getSaleEnd(), FOR_EVER);
    EXPECT_FALSE(stories->isStoryActive(1)) << "waits for its quest";
    EXPECT_TRUE(stories->canStartQuest(11, 1));
    EXPECT_FALSE(stories->canStartQuest(99, 1));
    EXPECT_TRUE(stories->isStoryActive(0));
    EXPECT_FALSE(stories->isStoryActive(77));
}

TEST_F(Events, ShopStaysOpenForADay) {
    start(
        R"("events":{"event":{"def_id":1,"started":0,"finished":0}},"events_region":{"item":[{"event_id":1,"region_id":3},)"
        R"({"event_id":2,"region_id":4}]})",
        row(1, 0, 0, NOW - DAY, NOW, NOW, 11, 1, 1));
    EXPECT_EQ(stories->getSegmentedRegionId(1), 3);
    EXPECT_EQ(stories->getSegmentedRegionId(2), 4) << "over, but its trophies may wait in the museum";
    stories->update();
    EXPECT_TRUE(stories->isStoryActive(1)) << "its last second";
    EXPECT_EQ(heard, "");
    ServerTime::setTimestamp(NOW + 1);
    for (int i = 0; i < 2; ++i) stories->update();
    EXPECT_EQ(heard, "over1 ");
    EXPECT_FALSE(stories->isStoryActive(1));
    EXPECT_TRUE(stories->isStoryActive(1, true));
    ServerTime::setTimestamp(NOW + DAY + 1);
    stories->update();
    EXPECT_EQ(heard, "over1 gone1 ");
    EXPECT_EQ(stories->getStoryDef(1), nullptr);
    EXPECT_EQ(stories->getSegmentedRegionId(1), 3) << "as above";
}

TEST_F(Events, SpecialWeeks) {
    Ref<SpecialWeeksLoaderCSV> weeksTable = make<SpecialWeeksLoaderCSV>();
    auto week = [](int id, const char* type, int start, int finish, const char* info, const char* platform,
                   double coefficient) {
        return std::to_string(id) + "|" + type + "|" + std::to_string(start) + "|" + std::to_string(finish) + "|" +
               info + "|0|" + platform + "|" + std::to_string(coefficient) + "\n";
    };
    weeksTable->read(
        "id|type|start|finish|info|priority|platform|coeficient\n" +
        week(1, "gem_sale", 0, NOW, "11,12,13,14,x", "apple,google", 0) +
        week(2, "production", 0, NOW - 1, "", "all", 2) + week(3, "postcards", NOW + 1, NOW + 9, "7", "all", 0) +
        week(4, "refresh_drop", 0, NOW + 9, "", "ios", 2) + week(5, "prod_time", NOW - 60, NOW + 9, "", "all", 0.5));
    Ref<SpecialWeeksManager> weeks = make<SpecialWeeksManager>();
    weeks->init(*weeksTable);
    EXPECT_TRUE(weeks->isActive(1));
    EXPECT_FALSE(weeks->isSpecialWeekProduction()) << "just over";
    EXPECT_TRUE(weeks->isSpecialWeekProductionAtTime(NOW - 1));
    EXPECT_EQ(weeks->getPostcardId(), 0) << "not yet";
    EXPECT_FALSE(weeks->isSpecialWeekDoubleDrop()) << "on another platform";
    EXPECT_EQ(weeks->getSpecialWeekGemSale()->getInfoByPriceCategory(20), (std::vector<int>{11, 12, 13}));
    EXPECT_EQ(weeks->getSpecialWeekGemSale()->getInfoByPriceCategory(100), (std::vector<int>{13, 14, -1}));
    EXPECT_TRUE(weeks->getSpecialWeekGemSale()->HasSaleOnGemPack(14, 21));
    EXPECT_EQ(SpecialWeeks::getProductionStart(NOW, 100), NOW - 50) << "production asks the same weeks";
    int changes = 0;
    weeks->onWeeksChanged.add(bind(weeks, [&] { ++changes; }));
    weeks->update();
    EXPECT_EQ(changes, 0);
    ServerTime::setTimestamp(NOW + 1);
    weeks->update();
    EXPECT_EQ(weeks->getSpecialWeekGemSale(), nullptr);
    EXPECT_EQ(weeks->getPostcardId(), 7) << "it has begun while he plays";
    EXPECT_EQ(changes, 1);
    weeks->dispose();
    EXPECT_EQ(SpecialWeeks::getProductionStart(NOW, 100), NOW - 100);
}
