#include "base/Clock.h"
#include "client/testing/FakeHttpClient.h"
#include "engine/tween/GTween.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/IVideoRewardsManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/http/HttpConnectionService.h"
#include "game/backend/http/PHP.h"
#include "game/backend/http/ServerApi.h"
#include <gtest/gtest.h>

namespace {

class SilentCore : public Object, public IBackendCore {
public:
    std::vector<std::string> errors;
    void showNoConnectionIndicator() override {}
    void hideNoConnectionIndicator() override {}
    void serverError(const std::string& player, const std::string& console, const Dynamic&, const std::string&,
                     const std::string& log) override {
        errors.push_back(player + "|" + console + "|" + log);
    }
    void errorNewServerVersion() override { errors.push_back("version"); }
    void errorTeamsServerWarning() override {}
    void restart() override {}
    void loginAccepted(const Dynamic&) override {}
};

class Videos : public BackendManagerInstance, public IVideoRewardsManager {
public:
    bool available = true;
    void init(IBackendCore*) override {}
    std::optional<VideoRewardGeneratedId> generateVideoRewardID(const std::string& placement, const std::string& seed,
                                                                bool force) override {
        if (!available && !force) return std::nullopt;
        return VideoRewardGeneratedId{9, placement + seed};
    }
    void addDebugLog(const std::string&, bool) override {}
    void parseVideoAdLimit(const Dynamic&) override {}
    bool showVideo(const std::string&, const Dynamic&) override { return true; }
    event::Signal0& getVideoStateChangeSignal() override { return _changed; }

private:
    event::Signal0 _changed;
};

class Backend : public ::testing::Test {
protected:
    static constexpr int64_t START = 1766000000000;
    Ref<FakeHttpClient> http = make<FakeHttpClient>();
    Ref<SilentCore> core = make<SilentCore>();
    Ref<DataManager> data;

    void SetUp() override {
        Clock::useSteps(START);
        ServerTime::reset();
        ServerTime::setTimestamp(1000);
        PHP::lowest_ping = 999999;
        IHttpClient::init(http);
        Session::path_server = "http://server/";
        Session::verification_key = "key";
        Session::setUid("1234567890");
        data = make<DataManager>(core.get());
    }
    void TearDown() override {
        data->dispose();
        for (size_t i = 0; i < http->sent.size(); ++i) http->answer(i, "{}");
        data = nullptr;
        GTween::disposeAll();
        IHttpClient::init(nullptr);
        Session::verification_key = "";
        Session::setUid("");
        ServerTime::reset();
        Clock::useSystem();
    }
    void pass(double seconds) {
        Clock::step(seconds * 1000);
        ServerTime::update();
        GTween::update(seconds * 1000);
    }
    std::string field(size_t request, const std::string& name) const {
        for (const auto& [key, value] : http->sent[request].exchange.parameters)
            if (key == name) return value;
        return "(none)";
    }
    /// Sends what is queued and gives the packet without its frame.
    std::string packet() {
        data->initSendingTime(0);
        data->flush();
        std::string xml = field(http->sent.size() - 1, "xml"), id = field(http->sent.size() - 1, "tasks_id");
        http->answer(http->sent.size() - 1, R"({"result":"OK","tasks_id":)" + id + R"(,"tasks_count":0})");
        return xml.substr(5, xml.find("<tasks_id>") - 5);
    }
    void profile(const std::string& json) {
        data->initGenerator();
        http->answer(http->sent.size() - 1, json);
    }
};

} // namespace

/// What the device's clock says, what the server's next reply says, and how much time has really passed.
TEST_F(Backend, ACorrectedClockIsNoTime) {
    struct Case {
        const char* what;
        double device, server, passed, missing;
    };
    for (const Case& one : std::initializer_list<Case>{{"some frames", 4, 4, 4, 0},
                                                       {"a reply that was slow", 4, 6, 6, 0},
                                                       {"the lid was closed for half an hour", 1800, 1800, 1800, 1794},
                                                       {"the device's clock jumps ahead", 10800, 1, 1, 10794},
                                                       {"and back", -10800, 1, 1, 0},
                                                       {"and back while the lid was closed", -9000, 1800, 1800, 0},
                                                       {"the server's clock jumps ahead", 1, 900, 1, 0},
                                                       {"and back", 1, -900, 1, 0},
                                                       {"hours that only the server knows of", 1, 7200, 1, 7199}}) {
        double time = ServerTime::getTimestamp(), elapsed = ServerTime::getElapsed();
        Clock::correct(one.device * 1000);
        ServerTime::update();
        ServerTime::setTimestamp(time + one.server);
        EXPECT_EQ(ServerTime::getTimestamp(), time + one.server) << one.what;
        EXPECT_EQ(ServerTime::getElapsed() - elapsed, one.passed) << one.what;
        EXPECT_EQ(ServerTime::takeMissing(), one.missing) << one.what;
    }
}

/// There are programs that let a phone's clock run.
TEST_F(Backend, AClockThatRunsFastBringsNoTime) {
    double elapsed = ServerTime::getElapsed(), time = ServerTime::getTimestamp();
    for (int frame = 0; frame < 1000; ++frame) pass(5);
    EXPECT_EQ(ServerTime::getElapsed() - elapsed, 5000) << "nobody can know yet";
    ServerTime::setTimestamp(time + 100);
    EXPECT_EQ(ServerTime::getElapsed() - elapsed, 100);
    // where it runs, all replies seem slow
    PHP::lowest_ping = 100;
    for (int reply = 0; reply < 10; ++reply) {
        for (int frame = 0; frame < 100; ++frame) pass(5);
        make<PHP>(data, "x.php", PHP::ReplyHandler())->callPHP();
        for (int frame = 0; frame < 6; ++frame) pass(5);
        http->answer(http->sent.size() - 1, Dynamic::object({{"result", "OK"}, {"time", time + 100}}).toJson());
        EXPECT_LE(ServerTime::getElapsed() - elapsed, 130);
    }
}

TEST_F(Backend, ServersWhoseClocksDifferTakeNoTime) {
    double elapsed = ServerTime::getElapsed(), time = ServerTime::getTimestamp();
    for (int reply = 1; reply <= 10; ++reply) {
        for (int frame = 0; frame < 30; ++frame) pass(1);
        ServerTime::setTimestamp(time + reply * 30 - reply % 2 * 10);
    }
    EXPECT_EQ(ServerTime::getElapsed() - elapsed, 300);
}

TEST_F(Backend, WhatLeavesAtOnceDoesNotWaitForAClockThatWasPutBack) {
    profile("{}");
    pass(3);
    size_t before = http->sent.size();
    data->addTask(DataStackTask("test"), SendTime::AT_ONCE);
    ServerTime::setTimestamp(ServerTime::getTimestamp() - 1);
    data->flush();
    EXPECT_EQ(http->sent.size(), before + 1);
}

TEST_F(Backend, actionsHaveTheFormThatTheServerKnows) {
    using M = DataManager;
    auto task = [](const std::string& action, const std::string& rest) {
        return "\n<task>\n<action>" + action + "</action>\n" + rest + "<time>1000</time>\n</task>\n";
    };
    Ref<Videos> videos = make<Videos>();
    data->setVideoRewardsManager(videos.get());
    struct Case {
        std::function<void(M&)> act;
        std::string xml;
    };
    VideoRewardGeneratedId video{9, "v"};
    const Case cases[] = {
        {[](M& m) { m.digTile(4, 6, 4, 7, 25, false, false, true, false); },
         task("mine", "<row>7</row>\n<column>4</column>\n<stamina>25</stamina>\n<cur_row>6</cur_row>\n<cur_column>4</"
                      "cur_column>\n<new_chance_algorithm>1</new_chance_algorithm>")},
        {[](M& m) {
             m.digTile(1, 2, 3, 4, 0.5, true, true, false, false, {{7, 1}, {3, 12}});
         },
         task(
             "mine",
             "<row>4</row>\n<column>3</column>\n<stamina>0.5</stamina>\n<cur_row>2</cur_row>\n<cur_column>1</"
             "cur_column>\n<usables_after_claim>3,12;7,1</usables_after_claim>\n"
             "<video_ad_reward_id>complete_refresh_mine</video_ad_reward_id>\n<video_ad_def_id>9</video_ad_def_id>\n")},
        {[](M& m) { m.finishStep(5, 2, true); },
         task("complete_quest_step",
              "<quest_id>5</quest_id>\n<step_id>2</step_id>\n<video_ad_reward_id>finish_questQ5</"
              "video_ad_reward_id>\n<video_ad_def_id>9</video_ad_def_id>\n")},
        {[](M& m) { m.teamCreate("Tom & <Jerry>", "", 0, 5, 2); },
         task("team_create", "<name>Tom &amp; "
                             "&lt;Jerry&gt;</name>\n<description></description>\n<is_open>0</is_open>\n<min_level>5</"
                             "min_level>\n<logo_id>2</logo_id>\n")},
        {[](M& m) { m.changeTeamChestTask(3, 0); },
         task("cancel_team_chest_reward", "<task_def_id>3</task_def_id>\n<gems>1</gems>\n")},
        {[&](M& m) { m.changeTeamChestTask(3, 4, &video); },
         task("cancel_team_chest_reward",
              "<task_def_id>3</task_def_id>\n<video_ad_reward_id>v</video_ad_reward_id>\n<video_ad_def_id>9</"
              "video_ad_def_id>\n<generated_task_def_id>4</generated_task_def_id>\n")},
        {[](M& m) { m.confirmEventpassReward(1, 2, true); },
         task("confirm_eventpass_reward",
              "<event_pass_id>1</event_pass_id>\n<level_id>2</level_id >\n<premium>1</premium>\n")},
        {[](M& m) { m.buyTieredOffer(1, 2); },
         task("buy_tiered_offer",
              "<tiered_offer_id>1</tiered_offer_id>\n<tiered_offer_tier_id >2</tiered_offer_tier_id >\n")},
        {[](M& m) { m.confirmMysteryBox(8); }, task("confirm_mystery_box", "<mystery_box_id>8</mystery_box_id>")},
        {[](M& m) { m.placeBuilding(1, 2, 3, 0); },
         task("place_building", "<building_id>1</building_id>\n<line_id>2</line_id>\n<slot>3</slot>\n")},
        {[](M& m) { m.useContractBeacon(1, 2, 3); },
         task("use_contract_beacon", "<global_contract_id>1</global_contract_id>\n<row>3</row>\n<column>2</column>\n")},
        {[](M& m) { m.scheduleLuckyCardsVideoReward(77, 2, 3, 4, 5); },
         task("schedule_lucky_cards_video_reward",
              "<video_ad_client_seed>77</video_ad_client_seed>\n<video_ad_client_amount>2</"
              "video_ad_client_amount>\n<video_ad_client_login_count>3</video_ad_client_login_count>\n"
              "<video_ad_client_stack_counter>5</video_ad_client_stack_counter>\n<video_ad_client_counter>4</"
              "video_ad_client_counter>\n"
              "<video_ad_reward_id>lucky_cards</video_ad_reward_id>\n<video_ad_def_id>9</video_ad_def_id>\n")},
    };
    for (const Case& c : cases) {
        c.act(*data);
        EXPECT_EQ(packet(), c.xml);
    }
    // announcements of a video that can't follow are not worth sending
    videos->available = false;
    data->scheduleNoEnergyVideoReward(1, 2, 3, 4, "no_energy");
    EXPECT_FALSE(data->hasUnsent());
    // but what was claimed is claimed
    data->confirmEventpassReward(1, 2, true, 0, true, "event_pass");
    EXPECT_EQ(packet(), task("confirm_eventpass_reward",
                             "<event_pass_id>1</event_pass_id>\n<level_id>2</level_id >\n<premium>1</premium>\n"));
    DataStackTask::massDig = true;
    data->leaveMine(1, 2, 3, 4);
    DataStackTask::massDig = false;
    EXPECT_EQ(packet(), task("leave_mine", "<cur_row>4</cur_row>\n<cur_column>3</cur_column>\n<loc_id>1</"
                                           "loc_id>\n<level>2</level>\n<ghost_action>1</ghost_action>\n"));
}

TEST_F(Backend, actionsWaitForEachOtherAndLeaveTogether) {
    ServerTime::addTimerTicker(bind([this](bool) { data->flush(); }));
    data->talkToNpc(1);
    pass(2);
    data->talkToNpc(2);
    data->addTask(DataStackTask("slow"), 20);
    pass(3);
    EXPECT_TRUE(http->sent.empty());
    pass(1); // six seconds after the first
    ASSERT_EQ(http->sent.size(), 1u);
    EXPECT_NE(field(0, "xml").find("slow"), std::string::npos);
    data->ping(); // at once, but a packet is under way
    data->newsReadMail("m");
    pass(1);
    EXPECT_EQ(http->sent.size(), 1u);
    http->answer(
        0,
        R"({"result":"OK","tasks_id":"1","tasks_count":3,"task_0":{"action":"talk_to_npc","result":"OK"},"task_1":{"action":"talk_to_npc","result":"OK"},"task_2":{"action":"slow","result":"OK"}})");
    pass(1);
    ASSERT_EQ(http->sent.size(), 2u);
    EXPECT_EQ(field(1, "tasks_id"), "2");
    EXPECT_NE(field(1, "xml").find("Mail:ReadMail"), std::string::npos);
}

/// Two may ask the same at the same time: to each his own answer, once.
TEST_F(Backend, answersFindThoseWhoWait) {
    std::vector<std::string> heard;
    Object* me = core.get();
    auto note = [&](const std::string& text) { return bind(me, [&heard, text] { heard.push_back(text); }); };
    auto mine = [&](const std::string& who) {
        return bind(me, [&heard, who](const Dynamic& result) { heard.push_back(who + result["floor"].toText()); });
    };
    auto team = [&](const std::string& who) {
        return bind(me, [&heard, who](bool joined) { heard.push_back(who + (joined ? " joined" : " refused")); });
    };
    data->enterMine(3, mine("first "));
    data->enterMine(4, mine("second "));
    data->changeLevel(1, "down", mine("third "));
    data->ping(note("ping"));
    data->teamJoin(5, team("a"));
    data->teamJoin(6, team("b"));
    data->flush();
    data->enterMine(9, mine("not sent yet "));
    const char* reply = R"({"result":"OK","tasks_id":1,"tasks_count":8,
        "task_0":{"action":"enter_mine","result":"OK","floor":4},"task_1":{"action":"enter_mine","result":"OK","floor":7},
        "task_2":{"action":"change_level","result":"OK","floor":8},"task_3":{"action":"ping","result":"OK"},
        "task_4":{"action":"team_join","result":"OK","c_code":11},"task_5":{"action":"team_join","result":"OK","c_code":"3"},
        "task_6":{"action":"enter_city","result":"OK"},"task_7":{"action":"enter_mine","result":"OK"}})"; // nobody asked for the last two
    http->answer(0, reply);
    EXPECT_EQ(heard, (std::vector<std::string>{"first 4", "second 7", "third 8", "a refused", "b joined"}));
    pass(0.1);
    EXPECT_EQ(heard.back(), "ping");
    EXPECT_TRUE(data->hasUnsent());
}

/// The player leaves: what he asked for goes nowhere any more, what he has earned is still his.
TEST_F(Backend, goodsComeThoughHeLeaves) {
    std::vector<std::string> heard;
    Object* me = core.get();
    data->enterMine(3, bind(me, [&](const Dynamic&) { heard.push_back("mine"); }));
    data->addTessalyPromoReward(bind(me, [&] { heard.push_back("gems"); }));
    data->flush();
    data->endFollowUps();
    http->answer(0, R"({"result":"OK","tasks_id":1,"tasks_count":2,"task_0":{"action":"enter_mine","result":"OK"},
        "task_1":{"action":"add_tessaly_promo_reward","result":"OK"}})");
    EXPECT_EQ(heard, std::vector<std::string>{"gems"});
    EXPECT_FALSE(data->hasUnsent());
}

TEST_F(Backend, incompleteAnswersShowAnErrorOnce) {
    struct Case {
        const char *reply, *error;
    };
    for (
        const Case& c :
        {Case{R"("tasks_count":3,"task_0":{"action":"a","result":"OK"},"task_2":{"action":"c","result":"OK"}})",
              "CLMA07|2 != 3 Invalid tasks:\nnull|invalid server resposne"},
         Case{
             R"("tasks_count":2,"task_0":{"action":"a","result":"ERROR","desc":"no"},"task_1":{"action":"mine","result":"?"}})",
             "CLMA07|no|"},
         Case{R"("tasks_count":1,"task_0":{"action":"mine","result":""}})",
              "CLMA07|0 != 1 Invalid tasks:\nmine|invalid server resposne"}}) {
        data->dispose();
        data = make<DataManager>(core.get());
        core->errors.clear();
        data->ping();
        data->flush();
        http->answer(http->sent.size() - 1, std::string(R"({"result":"OK","tasks_id":1,)") + c.reply);
        EXPECT_EQ(core->errors, std::vector<std::string>{c.error});
        data->ping();
        size_t count = http->sent.size();
        pass(1);
        data->flush();
        EXPECT_EQ(http->sent.size(), count);
    }
}

TEST_F(Backend, repliesAreReadHoweverTheyAreWrapped) {
    struct Case {
        const char *reply, *outcome;
    };
    Object* me = core.get();
    for (const Case& c :
         {Case{R"({"result":"OK","a":1})", "finished 1"}, Case{R"(<script>x</script>{"a":2})", "finished 2"},
          Case{R"({"a":"<script"})", "finished <script"}, Case{"<script>x", "no connection"}, Case{"", "no connection"},
          Case{"<html>", "server error"}, Case{"[1]", "server error"},
          Case{R"({"result":"ERROR","error_code":7})", "server error"}}) {
        std::string outcome;
        auto php = make<PHP>(
            data, "generator.php", bind(me, [&](const Dynamic& r) { outcome = "finished " + r["a"].toText(); }),
            bind(me, [&](const Dynamic&) { outcome = "server error"; }), bind(me, [&] { outcome = "no connection"; }));
        php->callPHP();
        http->answer(http->sent.size() - 1, c.reply);
        EXPECT_EQ(outcome, c.outcome) << c.reply;
    }
    EXPECT_EQ(PHP::getLimitedStringForTracking(std::string(5005, 'x')).size(), 5005u);
    EXPECT_EQ(PHP::getLimitedStringForTracking(std::string(5006, 'x')).size(), 5005u);
}

TEST_F(Backend, theClockFollowsTheQuickestReplies) {
    struct Case {
        double lag, time; // milliseconds; seconds ahead of the clock
        bool set;
    };
    for (const Case& c : {Case{300, -50, true}, Case{400, 5, false}, Case{400, 8, true}, Case{120, -9, true},
                          Case{140, 3, true}, Case{200, 5, false}, Case{200, -5, false}}) {
        make<PHP>(data, "x.php", PHP::ReplyHandler())->callPHP();
        Clock::step(c.lag);
        double before = ServerTime::getTimestamp(), sent = before + c.time;
        http->answer(http->sent.size() - 1, Dynamic::object({{"result", "OK"}, {"time", sent}}).toJson());
        EXPECT_EQ(ServerTime::getTimestamp(), c.set ? sent : before) << c.lag << " " << c.time;
    }
    EXPECT_EQ(PHP::lowest_ping, 140);
    double before = ServerTime::getTimestamp();
    pass(600); // ten minutes away
    EXPECT_EQ(ServerTime::getTimestamp(), before + 6);
    Clock::useSteps(START - 3600000); // the device's clock was set back
    ServerTime::update();
    EXPECT_EQ(ServerTime::getTimestamp(), before + 6);
    pass(2);
    EXPECT_EQ(ServerTime::getTimestamp(), before + 8);
}

TEST_F(Backend, theProfileAnswersTheFeatures) {
    profile(
        R"({"result":"OK","camp_set":"2","server_midnight":1000,"quests_f":"3,,x,9","quests_a":[{"def_id":"5","step":2},{"def_id":5,"step":9}],
        "skins":"1,7","segmentation":{"collection":5,"segment":"gold"},"camp":{"npcs":{"id":1},"max_child":"4"},"override":"{\"config\":{\"speed\":3}}"})");
    ASSERT_TRUE(data->wasGenerator());
    EXPECT_EQ(data->getCampStateInactive(), 1);
    EXPECT_EQ(data->getProfile().finishedQuests, (std::vector<int>{3, 9}));
    EXPECT_TRUE(data->isQuestActive(5));
    data->getProfile().removeQuestFromActive(5);
    EXPECT_TRUE(data->isQuestActive(5, 9)); // only the first of the two went
    EXPECT_FALSE(data->isQuestActive(5, 10));
    EXPECT_TRUE(data->isSkinAvailable("7"));
    EXPECT_EQ(data->getSegmentationBySegmentCollectionName("5"), "gold");
    EXPECT_EQ(data->getConfigCustomValue("config", "speed"), "3");
    EXPECT_EQ(data->getMainXmlValue("camp_set", "").toText(), "2");
    EXPECT_EQ(data->getMainXmlValue("camp", 5).toInt(), 5);
    for (auto [now, midnight] : {std::pair(90000, 173800), {87400, 87400}, {500, 1000}}) {
        ServerTime::setTimestamp(now);
        EXPECT_EQ(data->getServerNextMidnight(), midnight);
    }
}

TEST_F(Backend, aLoginWithoutKeyOrPlayerDoesNotGoOn) {
    bool accepted = false;
    data->onSuccessLoginRequest.add(bind(core, [&] { accepted = true; }));
    for (const char* reply :
         {R"({"result":"OK","player_id":"1","xml_hash":"s"})", R"({"result":"OK","verification_key":"k"})"}) {
        core->errors.clear();
        data->guestLogin({});
        http->answer(http->sent.size() - 1, reply);
        EXPECT_EQ(core->errors.size(), 1u);
    }
    EXPECT_FALSE(accepted);
    for (int tries = 1; tries <= 4; ++tries) { // the profile is asked for four times, without waiting
        core->errors.clear();
        if (tries == 1) data->initGenerator();
        http->answer(http->sent.size() - 1, "", 500);
        EXPECT_EQ(core->errors.empty(), tries < 4);
    }
}

TEST_F(Backend, messagesAndApiCallsCarryTheirFields) {
    Ref<HttpResponder> responder =
        HttpConnectionService::instance().sendMessage({"payment_ping_tablet", {{"action", "other"}}});
    std::vector<std::string> heard;
    responder->onStatus.add(bind(core, [&](int status) { heard.push_back(std::to_string(status)); }));
    responder->onData.add(bind(core, [&](const std::string& text) { heard.push_back(text); }));
    EXPECT_EQ(field(0, "action"), "other");
    EXPECT_EQ(field(0, "ver_key"), "key");
    http->answer(0, "fine");
    EXPECT_EQ(heard, (std::vector<std::string>{"200", "fine"}));

    Ref<BackendManagers> managers = make<BackendManagers>();
    EXPECT_EQ(managers->getServerApi(), nullptr);
    managers->init(core.get(), data);
    std::string failure;
    managers->getServerApi()->searchForTeam("a b&c", {}, {});
    managers->getServerApi()->getLeaderBoard(
        4, {}, bind(core, [&](const std::string& text, int code) { failure = text + std::to_string(code); }));
    EXPECT_EQ(http->sent[1].exchange.url,
              "http://server/server-api/teams/search?search=a%20b%26c&client_version=1.6.2");
    http->answer(2, R"({"status":"error","error_code":17,"message":"gone"})");
    EXPECT_EQ(failure, "gone17");
    managers->dispose();
}
