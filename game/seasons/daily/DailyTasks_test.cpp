#include "base/Clock.h"
#include "client/testing/FakeHttpClient.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/DailyTasksLoaderCSV.h"
#include "game/backend/testing/QuietCore.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/tasks/TaskManager.h"
#include "game/seasons/daily/DailyTasksTaskManager.h"
#include <gtest/gtest.h>

namespace {

/// A campaign of five tasks; each takes an hour to be followed by the next.
struct DailyTasks : testing::Test {
    static constexpr int START = 100000;
    Ref<FakeHttpClient> http = make<FakeHttpClient>();
    Ref<QuietCore> core = make<QuietCore>();
    Ref<DataManager> data;
    Ref<LoadersManager> tables = make<LoadersManager>();
    Ref<GlobalTaskManager> global = make<GlobalTaskManager>();
    Ref<EnergyManagers> energy = make<EnergyManagers>();
    Ref<DailyTasksTaskManager> tasks;
    int rubble = 5;

    DailyTasks() {
        Clock::useSteps(1766000000000);
        ServerTime::reset();
        ServerTime::setTimestamp(START);
        IHttpClient::init(http);
        Session::path_server = "http://server/";
        data = make<DataManager>(core.get());
        tables->init(0);
        DailyTasksLoaderCSV& table = *tables->getDailyTasksLoader();
        table.read("id|rewards|tasks|start_quest|new_task_cooldown\n1||5,4,3,2,1|3|3600\n");
        table.tasks().read("id|name_loc|order_id|type|amount|token_reward|rewards\n1|a|1|dig_tiles|10|1|\n2|a|2|dig_"
                           "tiles|5|1|\n3|a|3|earn_xp|5|1|\n4|a|4|remove_debris|5|1|\n5|a|5|earn_xp|5|1|\n");
        tasks = make<DailyTasksTaskManager>(
            1, std::vector<TaskDef>(), std::vector<TaskDef>(), &table, data, global, energy,
            [this](const std::string& type) { return type == TaskDef::TASK_REMOVE_DEBRIS ? rubble : 1000; });
    }
    ~DailyTasks() override {
        for (Object* object : std::initializer_list<Object*>{tasks, energy, tables, data}) object->dispose();
        GTween::disposeAll();
        IHttpClient::init(nullptr);
        ServerTime::reset();
        Clock::useSystem();
    }
    void at(int seconds) {
        ServerTime::setTimestamp(START + seconds);
        ServerTime::update();
    }
    /// "1 2c 3": the second is claimed.
    std::string places() {
        std::string text;
        for (const TaskDef& task : tasks->getTasks())
            text += (text.empty() ? "" : " ") + std::to_string(task.def_id) + (task.isClaimed() ? "c" : "");
        return text;
    }
};

} // namespace

TEST_F(DailyTasks, ClaimedOnesKeepTheirPlaceUntilTheNextComes) {
    EXPECT_EQ(places(), "1 2 3");
    at(1000);
    tasks->claimTask(2);
    EXPECT_EQ(places(), "1 2c 3");
    at(4599);
    EXPECT_EQ(places(), "1 2c 3");
    at(4601);
    EXPECT_EQ(places(), "1 4 3");
    at(7000);
    tasks->claimTask(1);
    EXPECT_EQ(places(), "1c 4 3");
    at(7010);
    tasks->claimTask(3);
    EXPECT_EQ(places(), "4 1c") << "one task is left, so one place waits";
    at(10601);
    EXPECT_EQ(places(), "4 5");
    tasks->claimTask(4);
    EXPECT_EQ(places(), "5") << "nothing follows";
    EXPECT_FALSE(tasks->isCompleted());
    tasks->claimTask(5);
    EXPECT_TRUE(tasks->isCompleted());
}

TEST_F(DailyTasks, CountWhatThePlayerDoes) {
    int fulfilled = 0;
    tasks->onTaskFulfilled.add(bind(tasks, [&] { ++fulfilled; }));
    global->doTaskAction("dig_tiles", 4);
    EXPECT_EQ(fulfilled, 0);
    global->doTaskAction("dig_tiles", 6);
    EXPECT_EQ(fulfilled, 1) << "two at once";
    EXPECT_EQ(tasks->getTaskByDefId(2)->progress, 5);
    EXPECT_EQ(tasks->getTaskByDefId(3)->progress, 0);
}

TEST_F(DailyTasks, AskForNoMoreRubbleThanThereIs) {
    rubble = 4;
    tasks->claimTask(2);
    at(3601);
    EXPECT_EQ(places(), "1 5 3");
    tasks->claimTask(5);
    EXPECT_EQ(places(), "1 3") << "nothing follows";
    rubble = 20; // the rope got longer
    tasks->claimTask(1);
    EXPECT_EQ(places(), "5c 3") << "one more comes";
}
