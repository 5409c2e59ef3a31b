#include "base/Clock.h"
#include "client/Config.h"
#include "client/testing/MemoryStorage.h"
#include "desk/server/GameServer.h"
#include "desk/server/HttpListener.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/clientCommands/ClientCommandsManager.h"
#include "game/backend/http/PHP.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/http/UnsentPackets.h"
#include "host/http/HostHttpClient.h"
#include <filesystem>
#include <functional>
#include <gtest/gtest.h>
#include <random>
#include <thread>

// The game's side of the connection against the desk's server, over the network, with whatever can go wrong. The clock
// is stepped: minutes of waiting pass in a moment.

namespace {

/// Remembers what the player would see.
class Views : public Object, public IBackendCore {
public:
    std::vector<std::string> seen;
    bool indicator = false;
    void showNoConnectionIndicator() override { indicator = true; }
    void hideNoConnectionIndicator() override { indicator = false; }
    void serverError(const std::string& player, const std::string& console, const Dynamic& error, const std::string&,
                     const std::string&) override {
        seen.push_back("error " + error.toText("-") + " " + player);
        lastConsoleText = console;
    }
    void errorNewServerVersion() override { seen.push_back("new version"); }
    void errorTeamsServerWarning() override { seen.push_back("teams warning"); }
    void restart() override { seen.push_back("restart"); }
    void loginAccepted(const Dynamic&) override {}
    std::string lastConsoleText;
};

class RoadToTheServer : public ::testing::Test {
protected:
    static constexpr double FRAME = 500; // milliseconds
    GameServer server{GameServer::Options{.checksumKey = "Dk20letters0and1digi", .devPass = "abcdefgh12345678"}};
    HttpListener listener{server};
    Ref<HostHttpClient> http = make<HostHttpClient>();
    Ref<Views> views = make<Views>();
    Ref<DataManager> data;

    void SetUp() override {
        Clock::useSteps(1766000000000);
        ServerTime::reset();
        PHP::lowest_ping = 999999;
        Config::PLATFORM = Config::PLATFORM_EDITOR;
        IHttpClient::init(http);
        PersistentStorage::init([](const std::string&) -> Ref<IPersistentStorage> { return make<MemoryStorage>(); });
        Session::CHECKSUM_KEY = "Dk20letters0and1digi";
        listener.start();
        Session::path_server = listener.getAddress();
        enter();
    }
    void TearDown() override {
        data->dispose();
        data = nullptr;
        GTween::disposeAll();
        IHttpClient::init(nullptr);
        http->dispose();
        PersistentStorage::reset();
        ServerTime::reset();
        Session::verification_key = "";
        Session::setUid("");
        Config::PLATFORM = Config::PLATFORM_GOOGLE;
        Clock::useSystem();
        Object::sweep();
    }

    /// A session begins: login, then the profile.
    void enter() {
        data = make<DataManager>(views.get());
        data->onSuccessLogin.add(bind(data, [manager = data.get()](int) { manager->initGenerator(); }));
        data->guestLogin({});
        passUntil([this] { return data->wasGenerator(); });
        ASSERT_TRUE(data->wasGenerator());
    }

    void frame() {
        http->settle(250);
        http->poll();
        Clock::step(FRAME);
        ServerTime::update();
        GTween::update(FRAME);
    }
    void pass(double seconds) {
        for (double t = 0; t < seconds * 1000; t += FRAME) frame();
    }
    /// An answer that `settle` has given up may need a moment of the machine's own time.
    void passUntil(const std::function<bool()>& done) {
        for (int frames = 0; frames < 200 && !done(); ++frames) {
            frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(frames < 10 ? 0 : 5));
        }
    }
    std::string actions() const {
        std::string text;
        for (const ServerTask& task : server.getActions())
            text += (text.empty() ? "" : " ") + task.action + task.text("building_id");
        return text;
    }
    void moveBuildings(int from, int to) {
        for (int i = from; i <= to; ++i) data->moveBuilding(i, 1, 1);
    }
};

} // namespace

TEST_F(RoadToTheServer, everyActionArrivesOnceAndInOrderWhateverHappens) {
    struct Case {
        const char* name;
        Fault fault;
        int times, value;
    };
    for (const Case& c : {Case{"all is well", Fault::NONE, 0, 0}, Case{"lost reply", Fault::LOST_REPLY, 1, 0},
                          Case{"three lost replies", Fault::LOST_REPLY, 3, 0},
                          Case{"reply after the packet was sent again", Fault::LATE_REPLY, 1, 26},
                          Case{"reply cut in the middle", Fault::CUT_REPLY, 1, 0},
                          Case{"empty reply", Fault::EMPTY_REPLY, 2, 0}, Case{"server down", Fault::SERVER_ERROR, 3, 0},
                          Case{"teams server away", Fault::ERROR_CODE, 1, PHP::CLIENT_TEAMS_SERVER_WARNING}}) {
        SCOPED_TRACE(c.name);
        server.clearJournal();
        views->seen.clear();
        server.fail("synchronize.php", c.fault, c.times, c.value);
        moveBuildings(1, 3);
        pass(8);
        moveBuildings(4, 5); // while the first packet may still be on its way
        pass(100);
        EXPECT_EQ(actions(), "move_building1 move_building2 move_building3 move_building4 move_building5");
        EXPECT_FALSE(views->indicator);
        EXPECT_FALSE(data->hasUnsent());
        for (const std::string& view : views->seen) EXPECT_EQ(view, "teams warning");
    }
}

TEST_F(RoadToTheServer, aServerThatComesBackGetsAll) {
    listener.stop();
    moveBuildings(1, 2);
    pass(8);
    EXPECT_TRUE(views->indicator);
    listener.start();
    passUntil([this] { return !data->hasUnsent(); });
    EXPECT_EQ(actions(), "move_building1 move_building2");
    EXPECT_FALSE(views->indicator);
    EXPECT_TRUE(views->seen.empty());
}

TEST_F(RoadToTheServer, aDeadConnectionEndsInTheErrorViewAfter114Seconds) {
    server.fail("synchronize.php", Fault::LOST_REPLY, 10);
    data->talkToNpc(1);
    pass(5 + 111); // the first post leaves after 6 seconds at the latest
    EXPECT_TRUE(views->seen.empty());
    EXPECT_EQ(server.getRequestCount("synchronize.php"), 4);
    pass(5);
    EXPECT_EQ(views->seen, std::vector<std::string>{"error 404 MOB188"});
}

/// A phone leaves its Wi-Fi: the first answer never comes, its repeat is heard, and the dead connection breaks later.
TEST_F(RoadToTheServer, theEndOfAnOldConnectionIsNoNews) {
    for (int later : {0, 1}) {
        server.clearJournal();
        server.fail("synchronize.php", Fault::LOST_REPLY);
        moveBuildings(1, 1);
        pass(6 + 25 + 3);
        passUntil([this] { return !data->hasUnsent(); });
        ASSERT_FALSE(data->hasUnsent());
        EXPECT_NEAR(ServerTime::getTimestamp(), Clock::utcSeconds(), 5) << "what is said again says today's time";
        if (later) moveBuildings(2, 2), pass(8);
        int asked = server.getRequestCount("synchronize.php");
        listener.stop(); // all that is open breaks
        listener.start();
        pass(120);
        EXPECT_EQ(server.getRequestCount("synchronize.php"), asked);
        EXPECT_FALSE(views->indicator);
        EXPECT_TRUE(views->seen.empty());
    }
}

TEST_F(RoadToTheServer, commandsOfAPacketRunOnceHoweverOftenItIsAnswered) {
    server.sendCommand("A:B", Dynamic::object({{"amount", 7}}));
    server.fail("synchronize.php", Fault::LATE_REPLY, 1, 40);
    int count = 0;
    struct Counter : IClientCommand {
        int* count;
        void process(const Dynamic&) override { ++*count; }
    };
    Ref<Counter> counter = make<Counter>();
    counter->count = &count;
    data->getClientCommandsManager()->registerCommand("A:B", counter.get());
    data->ping();
    for (int i = 0; i < 60; ++i) {
        pass(1);
        data->processClientCommands();
    }
    EXPECT_EQ(count, 1);
    EXPECT_TRUE(views->seen.empty());
}

/// More questions than the library once had connections: they end, and the next ones are answered.
TEST_F(RoadToTheServer, anOutageEnds) {
    for (int i = 0; i < 4; ++i) {
        server.fail("synchronize.php", Fault::LOST_REPLY, 4);
        data->talkToNpc(1);
        pass(130);
        EXPECT_EQ(views->seen, std::vector<std::string>{"error 404 MOB188"});
        views->seen.clear();
        data->dispose();
        enter();
    }
    EXPECT_EQ(http->getPendingCount(), 0);
}

TEST_F(RoadToTheServer, aNewIdentityNeverSignsWhatTheOldOneDid) {
    moveBuildings(1, 2); // they would wait six seconds
    data->onSuccessLogin.removeAll();
    std::string guest = Session::getUid(), key = Session::verification_key;
    server.fail("mobile_index.php", Fault::LATE_REPLY, 1, 3);
    data->portalLogin({}, "a@b.example", "secret1");
    pass(1);
    EXPECT_EQ(actions(), "move_building1 move_building2");
    moveBuildings(3, 3); // still the old one's
    passUntil([&] { return Session::verification_key != key; });
    EXPECT_NE(Session::verification_key, key);
    pass(10);
    EXPECT_EQ(Session::getUid(), guest);
    EXPECT_EQ(actions(), "move_building1 move_building2 move_building3");
    int packets = server.getRequestCount("synchronize.php");
    data->portalLogin({}, "a@b.example", "secret1"); // once more, before the new session has begun
    pass(10);
    EXPECT_EQ(server.getRequestCount("synchronize.php"), packets);
    EXPECT_EQ(actions(), "move_building1 move_building2 move_building3");
    EXPECT_TRUE(views->seen.empty());
}

/// He logs in from a tunnel. First the last packet has to arrive, then the login is asked for; either takes its time.
TEST_F(RoadToTheServer, whatHeDoesWhileALoginWaitsSurvivesACrash) {
    for (const char* waitsFor : {"synchronize.php", "mobile_index.php"}) {
        SCOPED_TRACE(waitsFor);
        server.clearJournal();
        server.fail(waitsFor, Fault::LOST_REPLY, 10);
        moveBuildings(1, 1);
        data->onSuccessLogin.removeAll();
        data->portalLogin({}, "a@b.example", "secret1");
        pass(2);
        moveBuildings(2, 2);
        pass(10);
        data->dispose();
        server.fail(waitsFor, Fault::LOST_REPLY, 0);
        enter();
        EXPECT_EQ(actions(), "move_building1 move_building2");
        EXPECT_EQ(UnsentPackets::takeLost(), "");
    }
}

/// Connections stall, break and come back, and twice he logs in anew. Each trouble by itself is one that resending
/// bridges.
TEST_F(RoadToTheServer, anHourOnTheRoadLosesNothingAndShowsNothing) {
    std::minstd_rand dice(11);
    auto random = [&dice](int count) { return int(dice() % unsigned(count)); };
    std::string expected;
    for (int minute = 0, number = 0; minute < 60; ++minute) {
        SCOPED_TRACE("minute " + std::to_string(minute));
        const Fault faults[] = {Fault::NONE,      Fault::LOST_REPLY,  Fault::LATE_REPLY,
                                Fault::CUT_REPLY, Fault::EMPTY_REPLY, Fault::SERVER_ERROR};
        Fault fault = faults[random(6)];
        if (fault != Fault::NONE) server.fail("synchronize.php", fault, 1, 5 + random(50));
        for (int deeds = 1 + random(3); deeds > 0; --deeds) {
            ++number;
            moveBuildings(number, number);
            expected += (expected.empty() ? "" : " ") + std::string("move_building") + std::to_string(number);
            pass(random(8));
        }
        if (random(4) == 0) {
            listener.stop(); // a tunnel
            pass(random(3));
            listener.start();
        }
        if (minute % 25 == 24) {
            std::string key = Session::verification_key;
            data->onSuccessLogin.removeAll();
            data->portalLogin({}, "a@b.example", "secret1");
            passUntil([&] { return Session::verification_key != key; });
            data->dispose();
            enter();
        }
        passUntil([this] { return !data->hasUnsent(); });
        ASSERT_EQ(actions(), expected);
        ASSERT_EQ(views->seen, std::vector<std::string>());
    }
}

TEST_F(RoadToTheServer, refusalsReachThePlayerAndStopTheQueue) {
    struct Case {
        Fault fault;
        int value;
        const char* view;
    };
    for (const Case& c : {Case{Fault::TASK_ERROR, 0, "error 0 CLMA07"},
                          Case{Fault::ERROR_CODE, PHP::CLIENT_INVALID_VERSION, "new version"},
                          Case{Fault::ERROR_CODE, PHP::CLIENT_APPLICATION_OFFLINE, "error 1 CLMA01"}}) {
        SCOPED_TRACE(c.view);
        views->seen.clear();
        server.clearJournal();
        server.fail("synchronize.php", c.fault, 1, c.value);
        data->talkToNpc(1);
        pass(8);
        data->talkToNpc(2);
        pass(60);
        EXPECT_EQ(views->seen, std::vector<std::string>{c.view});
        EXPECT_EQ(server.getRequestCount("synchronize.php"), 1);
        data->dispose(); // the view's button starts a new session
        enter();
    }
}

TEST_F(RoadToTheServer, leavingTheAppLosesNothing) {
    moveBuildings(1, 1);
    data->initSendingTime(0);
    // one packet under way, more behind it, and no frame comes any more
    data->flush();
    moveBuildings(2, 3);
    data->sendEverything();
    EXPECT_EQ(actions(), "move_building1 move_building2 move_building3");
    EXPECT_FALSE(data->hasUnsent());
}

TEST_F(RoadToTheServer, whatGotLostIsSentAgainWhenHeLeaves) {
    listener.stop();
    moveBuildings(1, 2);
    pass(8); // the packet waits for its next try
    moveBuildings(3, 3);
    data->sendEverything(); // in vain, and without an end to the tries
    listener.start();
    data->sendEverything();
    EXPECT_EQ(actions(), "move_building1 move_building2 move_building3");

    listener.stop();
    moveBuildings(4, 4);
    pass(60);
    EXPECT_EQ(views->seen, std::vector<std::string>{"error 404 MOB188"});
    listener.start();
    data->sendEverything(); // the view's button begins anew
    EXPECT_EQ(actions(), "move_building1 move_building2 move_building3 move_building4");

    server.fail("synchronize.php", Fault::TASK_ERROR);
    moveBuildings(5, 5);
    pass(8);
    int posts = server.getRequestCount("synchronize.php");
    data->sendEverything();
    EXPECT_EQ(server.getRequestCount("synchronize.php"), posts) << "what was refused isn't sent again";
}

/// What the server can't read, or doesn't want to now, it hasn't refused. And a crash says no goodbye.
TEST_F(RoadToTheServer, whatIsToldArrivesBeforeTheNextLogin) {
    std::string expected;
    int number = 0;
    for (const auto& [fault, value] : {std::pair(Fault::LOST_REPLY, 0),
                                       {Fault::SERVER_ERROR, 0},
                                       {Fault::ERROR_CODE, PHP::CLIENT_APPLICATION_OFFLINE},
                                       {Fault::ERROR_CODE, PHP::CLIENT_INVALID_VERSION},
                                       {Fault::ERROR_CODE, PHP::CLIENT_TEAMS_SERVER_WARNING}}) {
        SCOPED_TRACE(number);
        server.fail("synchronize.php", fault, 10, value);
        for (int packet = 0; packet < 2; ++packet) { // the second waits for the first one's answer
            ++number;
            moveBuildings(number, number);
            expected += (expected.empty() ? "" : " ") + std::string("move_building") + std::to_string(number);
            pass(7);
        }
        pass(25);
        if (fault == Fault::ERROR_CODE) data->sendEverything(); // by the button of the view that says so
        data->dispose();
        server.fail("synchronize.php", fault, 0);
        enter();
        EXPECT_EQ(actions(), expected);
    }
}

/// A packet that the server can't stand doesn't keep its player out for good. One that is away as a whole costs him nothing,
/// however often he tries, and what he did is taken up by the login that finds it back.
TEST_F(RoadToTheServer, nobodyIsKeptOutByWhatHeDid) {
    std::string expected;
    struct Case {
        const char* name;
        Fault fault;
        int value = 0;
        bool isAway = false;
    };
    for (const auto& [name, fault, value, isAway] :
         {Case{"it fails at the packet", Fault::SERVER_ERROR}, Case{"it says nothing to it", Fault::EMPTY_REPLY},
          Case{"it stays busy", Fault::ERROR_CODE, PHP::CLIENT_TEAMS_SERVER_WARNING},
          Case{"it is away", Fault::SERVER_ERROR, 0, true}, Case{"it says nothing", Fault::EMPTY_REPLY, 0, true}}) {
        SCOPED_TRACE(name);
        enter();
        moveBuildings(1, 1);
        server.fail("synchronize.php", fault, 1000, value);
        if (isAway)
            server.fail("mobile_index.php", fault, 1000),
                expected += (expected.empty() ? "" : " ") + std::string("move_building1");
        pass(7);
        data->dispose();
        data = make<DataManager>(views.get());
        data->onSuccessLogin.add(bind(data, [manager = data.get()](int) { manager->initGenerator(); }));
        int failures = 0;
        for (int tries = 0; tries < 100 && !data->wasGenerator(); ++tries) {
            if (tries == 60) server.fail("synchronize.php", fault, 0), server.fail("mobile_index.php", fault, 0);
            data->guestLogin(bind(data, [&] { ++failures; }));
            passUntil([&, before = failures] { return failures > before || data->wasGenerator(); });
        }
        EXPECT_TRUE(data->wasGenerator());
        EXPECT_GT(failures, 20); // some minutes of a player's
        EXPECT_EQ(UnsentPackets::takeLost(), isAway ? "" : "LOST02");
        EXPECT_EQ(actions(), expected);
        server.fail("synchronize.php", fault, 0);
        data->dispose();
    }
}

/// What the server refuses at the next start he reads there; what he did after it counts.
TEST_F(RoadToTheServer, whoLosesSomethingReadsIt) {
    server.fail("synchronize.php", Fault::SERVER_ERROR, 10);
    moveBuildings(1, 1);
    pass(7);
    moveBuildings(2, 2);
    pass(7); // kept behind the first one, which gets no answer
    data->dispose();
    server.fail("synchronize.php", Fault::SERVER_ERROR, 0);
    server.fail("synchronize.php", Fault::TASK_ERROR);
    enter();
    EXPECT_EQ(actions(), "move_building2");
    EXPECT_EQ(UnsentPackets::takeLost(), "LOST02");
    EXPECT_EQ(UnsentPackets::takeLost(), "");
}

TEST_F(RoadToTheServer, tamperedAndForeignPacketsAreTurnedAway) {
    std::string key = Session::verification_key;
    Session::salt += "x";
    data->talkToNpc(1);
    pass(8);
    EXPECT_EQ(actions(), "");
    EXPECT_EQ(views->seen, std::vector<std::string>{"error 3 CLMA03"});
    data->dispose();
    enter();
    EXPECT_NE(Session::verification_key, key); // the old session has ended
    Session::verification_key = key;
    data->talkToNpc(1);
    pass(8);
    EXPECT_EQ(actions(), "");
}

TEST_F(RoadToTheServer, commandsAndApiCallsComeThrough) {
    struct Counter : IClientCommand {
        std::vector<int> amounts;
        void process(const Dynamic& command) override { amounts.push_back(command["amount"].toInt()); }
    };
    Ref<Counter> counter = make<Counter>();
    data->getClientCommandsManager()->registerCommand("OfferWall:WasPrepared", counter.get());
    server.sendCommand("OfferWall:WasPrepared", Dynamic::object({{"id", "a"}, {"amount", 7}}));
    server.sendCommand("Unknown:Thing", Dynamic::object());
    data->ping();
    pass(2);
    EXPECT_TRUE(counter->amounts.empty()); // it waits for a frame that may change the game
    data->processClientCommands();
    data->processClientCommands();
    EXPECT_EQ(counter->amounts, std::vector<int>{7});

    Ref<ServerApi> api = make<ServerApi>();
    std::string name;
    server.fail("server-api", Fault::SERVER_ERROR, 4); // the fifth try succeeds
    api->checkTeamPlayerNameUnique(
        "Łucja & <Olaf>", bind(api, [&](const Dynamic& reply) { name = reply["records"][0]["name"].toText(); }), {});
    pass(20);
    EXPECT_EQ(name, "Łucja & <Olaf>");
}

TEST_F(RoadToTheServer, accountsBelongToOnePlayerEach) {
    std::vector<std::string> outcomes;
    Object* owner = views.get();
    data->onInvalidLogin.add(
        bind(owner, [&](const Dynamic& reply) { outcomes.push_back("invalid " + reply["error_code"].toText()); }));
    data->onLoginConflict.add(bind(
        owner, [&](const Dynamic& reply) { outcomes.push_back("conflict " + reply["second"]["player_id"].toText()); }));
    data->onSuccessLogin.removeAll();
    data->onSuccessLogin.add(bind(owner, [&](int) { outcomes.push_back("player " + Session::getUid()); }));
    std::string guest = Session::getUid();
    for (auto [email, password] : std::initializer_list<std::pair<const char*, const char*>>{
             {"nobody", "secret1"}, {"a@b.example", "123"}, {"a@b.example", "secret1"}, {"a@b.example", "secret2"}}) {
        data->portalLogin({}, email, password);
        pass(1);
    }
    EXPECT_EQ(outcomes, (std::vector<std::string>{"invalid 101", "invalid 102", "player " + guest, "invalid 103"}));
}

TEST(PlayerStore, progressIsThereTomorrow) {
    std::string folder = std::filesystem::temp_directory_path() / ("murro_players_" + std::to_string(::getpid()));
    std::string id;
    {
        PlayerStore today(folder);
        Player& player = today.create();
        id = player.id;
        player.profile.set("lang", "cs");
        player.part("team_member").set("name", "Žofie \"the\" <Digger>");
        today.save(player);
    }
    PlayerStore tomorrow(folder);
    EXPECT_EQ(tomorrow.get(id).profile["lang"].toText(), "cs");
    EXPECT_EQ(tomorrow.get(id).state["team_member"]["name"].toText(), "Žofie \"the\" <Digger>");
    EXPECT_NE(tomorrow.create().id, id);
    std::filesystem::remove_all(folder);
}
