/*
 * Tests the desk's chat from the host's service down to the file, and between two players through
 * a real game server. The clock is stepped by hand, so a test must let time pass before delayed
 * answers, saves and messages arrive. Device puts the database, the talkative members and the
 * service together for one run of the game; a second Device on the same folder is a restart.
 * Several tests call store directly, which skips the checks of write, to bring in messages from
 * others.
 */
#include "base/Clock.h"
#include "desk/chat/ChatCloud.h"
#include "desk/chat/TalkativeMembers.h"
#include "desk/server/ChatLog.h"
#include "desk/server/GameServer.h"
#include "desk/server/HttpListener.h"
#include "desk/server/PlayerStore.h"
#include "engine/files/GFileSystem.h"
#include "engine/tween/GTween.h"
#include "game/backend/Session.h"
#include "game/backend/http/SessionEnd.h"
#include "host/chat/HostChat.h"
#include "host/services/ChatMessageData.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <set>

namespace {

const std::string ROOM = "team_101_general";

/// The chat between two starts of the game, on a device that keeps its files.
struct Device {
    // The members are built with the cloud, so it must be declared before them.
    Ref<ChatCloud> cloud = make<ChatCloud>(GFileSystem::storageDirectory);
    Ref<TalkativeMembers> members = make<TalkativeMembers>(cloud.get());
    Ref<HostChat> service;
    std::vector<std::string> first, later;

    Device() {
        // The database is installed before the service is made, and is taken away in the
        // destructor after all three are disposed of.
        chat::CloudDatabase::install(cloud);
        service = make<HostChat>();
    }
    ~Device() {
        service->dispose();
        members->dispose();
        cloud->dispose();
        chat::CloudDatabase::install(nullptr);
    }
    // Runs twenty frames of 50 milliseconds for each second, so pass(1) is 20 frames and pass(5)
    // is 100. The clock moves first, so tweens and service see the new time.
    void pass(double seconds) {
        for (int frame = 0; frame < seconds * 20; ++frame) {
            Clock::step(50);
            GTween::update(50);
            service->update(Clock::utcSeconds());
        }
    }
    void signIn() {
        // The token becomes the user "desk_7" after 0.15 seconds, well within the second that
        // passes.
        service->login("desk-7");
        pass(1);
    }
    void enter() {
        service->createRoomIfNotExists(ROOM, 10);
        service->startListenForNewMessages(ROOM);
        // The first callback fills first; the other two both fill later, so a test sees new and
        // changed messages in one list.
        service->join(ROOM, collect(first), collect(later), collect(later));
        pass(1);
    }
    // The texts are held by reference and must live as long as messages may come. newest is the
    // message handed over last, by whichever callback.
    IChatExtension::Messages collect(std::vector<std::string>& texts) {
        return bind(service.get(), [this, &texts](const std::vector<Ref<ChatMessageData>>& messages) {
            for (const Ref<ChatMessageData>& message : messages) {
                texts.push_back(message->isDeleted() ? "deleted" : message->text);
                newest = message;
            }
        });
    }
    Ref<ChatMessageData> newest;
};

struct Chat : testing::Test {
    // Remembers the real folder before SetUp replaces it, so that TearDown can put it back.
    std::string folder = GFileSystem::storageDirectory;
    void SetUp() override {
        // A fixed start makes the times the same in each run.
        Clock::useSteps(1768478400000);
        GFileSystem::storageDirectory = testing::TempDir() + "chat";
        // Files of an earlier test would bring back its user and its messages.
        std::filesystem::remove_all(GFileSystem::storageDirectory);
    }
    void TearDown() override {
        GFileSystem::storageDirectory = folder;
        Clock::useSystem();
        // Delayed calls that are still waiting must not run in the next test.
        GTween::disposeAll();
        Object::sweep();
    }
};

TEST_F(Chat, isThereTomorrowAndKnowsWhatWasRead) {
    {
        Device today;
        // This token lacks the beginning "desk-", so nobody is signed in.
        today.service->login("stolen");
        today.pass(1);
        EXPECT_FALSE(today.service->isSigned());
        today.service->login("desk-7");
        today.pass(1);
        EXPECT_EQ(today.service->getUID(), "desk_7");
        today.enter();
        EXPECT_EQ(today.first.size(), 7u);
        EXPECT_TRUE(today.service->hasUnseenMessage(ROOM));

        today.service->sendMessage(ROOM, "Is anybody here?");
        today.pass(1);
        EXPECT_EQ(today.later.back(), "Is anybody here?");
        // Kept now, because newest will be the answer when the question is to be deleted.
        std::string question = today.newest->k;
        today.pass(5);
        // Five seconds are enough for a member to answer.
        ASSERT_EQ(today.later.size(), 2u) << "the question, and an answer";

        // The newest message counts as seen, and this is saved, so the next start must find
        // nothing unseen.
        today.service->setLastSeenMessage(ROOM, today.newest->key);
        EXPECT_FALSE(today.service->hasUnseenMessages());
        today.service->saveLastSeen();
        today.service->deleteMessage(ROOM, question);
        today.pass(1);
    }
    // the app has ended while it wrote
    std::ofstream(GFileSystem::storageDirectory + "/chat.json", std::ios::app) << "\n{\"user\":\"des";
    // There is no login here: the user comes from the file.
    Device tomorrow;
    tomorrow.enter();
    // Seven from the beginning, the question and its answer make nine. The question is at index 7
    // and has been deleted, but keeps its place.
    ASSERT_EQ(tomorrow.first.size(), 9u);
    EXPECT_EQ(tomorrow.first[7], "deleted");
    EXPECT_FALSE(tomorrow.service->hasUnseenMessages());
    tomorrow.pass(60);
    EXPECT_TRUE(tomorrow.service->hasUnseenMessages()) << "members talk by themselves";
}

TEST_F(Chat, pagesLeadThroughTheWholeRoomWithoutGapsOrDoubles) {
    Device device;
    device.signIn();
    // The ids don't sort as they were written: by name "m10" comes before "m2". So the right order
    // can come only from the times, which now makes distinct though the clock stands still.
    for (int i = 0; i < 25; ++i) {
        std::string id = "m" + std::to_string(i);
        device.cloud->store(
            HostChat::getEnvironment() + "/chat/rooms/" + ROOM + "/messages/" + id,
            Dynamic::object({{"m", id}, {"uid", "desk_8"}, {"t", device.cloud->now().toField()}, {"k", id}}));
    }
    device.service->createRoomIfNotExists(ROOM, 10);
    std::vector<std::string> read;
    ChatMessageKey key;
    // Begins with an empty key, and each round goes on from the newest message that has arrived.
    // All 25 must come once and in order.
    for (int page = 0; page < 4; ++page) {
        device.service->getLaterMessages(ROOM, key, device.collect(read), 0);
        device.pass(1);
        key = device.newest->key;
    }
    ASSERT_EQ(read.size(), 25u);
    for (int i = 0; i < 25; ++i) EXPECT_EQ(read[i], "m" + std::to_string(i));

    read.clear();
    // The key is now that of m24. The three before it are expected, oldest first and without m24
    // itself.
    device.service->getOlderMessages(ROOM, key, device.collect(read), 3);
    device.pass(1);
    EXPECT_EQ(read, (std::vector<std::string>{"m21", "m22", "m23"}));
}

TEST_F(Chat, losesNothingAndBelievesNobodysClock) {
    Device device;
    device.signIn();
    device.enter();
    std::string messages = HostChat::getEnvironment() + "/chat/rooms/" + ROOM + "/messages/";
    auto say = [&](const std::string& id, const chat::Timestamp& time) {
        device.cloud->store(messages + id,
                            Dynamic::object({{"m", id}, {"uid", "desk_8"}, {"t", time.toField()}, {"k", id}}));
    };
    // Three groups of twelve messages from the future: 3 minutes, 30 minutes and about 76 years
    // ahead, a second apart within each group. In the group of 3 minutes the one with i = 2 is 182
    // seconds ahead. None of them may be shown.
    for (int64_t later : {int64_t(3), int64_t(30), int64_t(40000000)}) // minutes
        for (int i = 0; i < 12; ++i)
            say("in " + std::to_string(later) + "." + std::to_string(i),
                {device.cloud->now().seconds + later * 60 + i, 0});
    device.pass(1);
    EXPECT_TRUE(device.later.empty());
    // These have the right time and must all come through, although 36 later ones lie in the same
    // collection.
    for (int i = 0; i < 15; ++i) say("m" + std::to_string(i), device.cloud->now());
    device.pass(1);
    EXPECT_EQ(device.later.size(), 15u) << "more than the database tells at once";

    device.service->leave(ROOM);
    // Said after leaving the room, so they must come when it is entered again.
    for (int i = 0; i < 25; ++i) say("away" + std::to_string(i), device.cloud->now());
    device.pass(1);
    device.first.clear();
    device.later.clear();
    device.enter();
    // They may arrive through either list. The set counts a text once, even if it is told twice.
    std::set<std::string> heard(device.first.begin(), device.first.end());
    heard.insert(device.later.begin(), device.later.end());
    EXPECT_EQ(std::ranges::count_if(heard, [](const std::string& text) { return text.starts_with("away"); }), 25)
        << "what was said while he was away";

    device.service->leave(ROOM);
    chat::Timestamp soon = device.cloud->now();
    device.service->setLastSeenMessage(ROOM, {soon.seconds, soon.nanoseconds});
    // The room claims a last message 59 minutes after the last one seen, but no such message
    // exists, so nothing may count as unseen.
    soon.seconds += 59 * 60;
    device.cloud->store(HostChat::getEnvironment() + "/chat/rooms/" + ROOM,
                        Dynamic::object({{"last_message", "none"}, {"last_timestamp", soon.toField()}}));
    device.pass(1);
    EXPECT_FALSE(device.service->hasUnseenMessages()) << "there is nothing to read";

    std::string lost;
    device.service->onMessageFailed.add(bind(device.service.get(), [&](const std::string& text) { lost = text; }));
    // Without a user the database refuses the write, and the service must hand back the text that
    // was lost.
    device.cloud->signOut();
    device.service->sendMessage(ROOM, "Can you hear me?");
    device.pass(1);
    EXPECT_EQ(lost, "Can you hear me?");
}

TEST_F(Chat, nobodySpeaksForAnother) {
    Device device;
    device.signIn();
    device.enter();
    ASSERT_EQ(device.first.size(), 7u);
    std::vector<std::string> said = device.first;
    // The document "odd" will carry the key of another message. It must appear beside that one,
    // under its own writer, and not in its place.
    std::string key = device.newest->k; // everybody in the room knows it
    device.cloud->store(HostChat::getEnvironment() + "/chat/rooms/" + ROOM + "/messages/odd",
                        Dynamic::object({{"m", "Whoever reads this is a fool"},
                                         {"uid", "desk_8"},
                                         {"t", device.cloud->now().toField()},
                                         {"k", key}}));
    device.service->leave(ROOM);
    device.first.clear();
    device.enter();
    said.push_back("Whoever reads this is a fool");
    // The eight texts are the seven from before in the same order, and then the new one.
    EXPECT_EQ(device.first, said);
    EXPECT_EQ(device.newest->uid, "desk_8");
}

/// Two who share a server, each with a game of his own, and a program that was never asked in.
TEST_F(Chat, playersOfOneServerHearEachOtherAndSpeakForThemselves) {
    const std::string anna = "100001", ben = "100002", room = "dev/chat/rooms/team_101_general";
    // A stream doesn't create folders, so this comes before the players' files. Both players are
    // in team 101, each with a session key that play repeats.
    std::filesystem::create_directories(GFileSystem::storageDirectory);
    for (const std::string& id : {anna, ben})
        std::ofstream(GFileSystem::storageDirectory + "/player_" + id + ".json")
            << R"({"profile":{},"state":{"team":{"id":101},"session":{"key":"key of )" << id << R"("}}})";
    GameServer server({.players = GFileSystem::storageDirectory});
    HttpListener listener(server);
    listener.start();
    // The session is shared by the whole process, so this must be called before anything is said
    // or asked in a player's name.
    auto play = [](const std::string& id) {
        Session::setUid(id);
        Session::verification_key = id.empty() ? "" : "key of " + id;
    };
    // Each has a folder, and so a file, of his own; what one hears of the other must have come
    // through the server.
    Ref<ChatCloud> cloud = make<ChatCloud>(GFileSystem::storageDirectory + "/anna"),
                   other = make<ChatCloud>(GFileSystem::storageDirectory + "/ben");
    for (const Ref<ChatCloud>& one : {cloud, other}) one->share(listener.getAddress());
    // Stores the message in the cloud of whoever speaks. As store checks nothing, it is the server
    // that must turn away what isn't allowed. ahead moves the time by seconds, and the key is the
    // last part of the document's name.
    auto say = [&](const std::string& id, const std::string& document, const std::string& user, const std::string& text,
                   int ahead = 0) {
        play(id);
        chat::Timestamp time = cloud->now();
        time.seconds += ahead;
        (id == ben ? other : cloud)
            ->store(document, Dynamic::object({{"m", text},
                                               {"uid", user},
                                               {"t", time.toField()},
                                               {"k", document.substr(document.rfind('/') + 1)}}));
    };
    say(anna, room + "/messages/1", "desk_100001", "Is anybody here?");
    play(ben);
    // Listeners are told nothing while nobody is signed in.
    other->signInWithCustomToken("desk-" + ben, {});
    std::vector<std::string> heard;
    // Must be held until the end of the test, or Ben stops listening. Each call brings the whole
    // result, so heard is filled anew.
    Ref<Object> listening =
        other->listen(chat::Query{.collection = room + "/messages", .orderBy = "t"},
                      bind(other.get(), [&](const std::vector<chat::Document>& messages, const std::string&) {
                          heard.clear();
                          for (const chat::Document& message : messages) heard.push_back(message.fields["m"].toText());
                      }));
    // One second in Ben's name, time for more than one exchange with the server.
    auto pass = [&] {
        play(ben);
        for (int frame = 0; frame < 20; ++frame) Clock::step(50), GTween::update(50);
    };
    pass();
    EXPECT_EQ(heard, std::vector<std::string>{"Is anybody here?"});
    say(ben, room + "/messages/2", "desk_100002", "Hello!");
    // Anna tries to replace Ben's message, to write as Ben, and to use writers that merely
    // resemble a player's. None of it may reach him.
    say(anna, room + "/messages/2", "desk_100001", "over his words");
    say(anna, room + "/messages/3", "desk_100002", "in his name");
    for (const char* odd : {"100002", "x_100002", "desk_100002_1", "desk_0100002", ""})
        say(anna, room + "/messages/odd", odd, "nearly");
    // 86400 seconds are a day ahead. This one, and the one for team 102, must stay unheard as
    // well.
    say(anna, room + "/messages/4", "desk_100001", "from tomorrow", 86400);
    say(anna, "dev/chat/rooms/team_102_general/messages/5", "desk_100001", "to others");
    // No player has this number, so the message is let through.
    say(anna, room + "/messages/6", "desk_20001", "a member whom nobody plays");
    pass();
    EXPECT_EQ(heard, (std::vector<std::string>{"Is anybody here?", "Hello!", "a member whom nobody plays"}));
    // This request names no player, so the answer may not hold the room's words.
    GameServer::Answer stranger = server.answer({.method = "POST", .path = "chat", .body = "{}"});
    EXPECT_EQ(stranger.body.find("Hello!"), std::string::npos);

    // Anna goes on elsewhere: what she says here waits, and she reads why. It is heard when she is back, also after a start.
    int ends = 0;
    Ref<ChatCloud> reader = other;
    SessionEnd::onEnded().add(bind(reader.get(), [&ends](int, const Dynamic&) { ++ends; }));
    play(anna);
    // This key isn't the one in Anna's file. The server refuses her, so the message stays unsent,
    // and the end of the session is reported once.
    Session::verification_key = "of before";
    cloud->store(room + "/messages/7",
                 Dynamic::object({{"m", "Late"}, {"uid", "desk_100001"}, {"t", cloud->now().toField()}, {"k", "7"}}));
    EXPECT_EQ(ends, 1);
    // No frame has passed since the message was stored, so it is the disposing that writes it to
    // the file.
    cloud->dispose();
    play(anna);
    // The new cloud reads the unsent message from the file, and share sends it at once, now with
    // the right key.
    cloud = make<ChatCloud>(GFileSystem::storageDirectory + "/anna");
    cloud->share(listener.getAddress());
    pass();
    EXPECT_EQ(heard.back(), "Late");
    // Leaves no player in the session for the tests that follow.
    play("");
    cloud->dispose();
    other->dispose();
}

TEST_F(Chat, aTeamsWordsStayInItsRoom) {
    PlayerStore players("");
    Player &anna = players.create(), &carla = players.create();
    anna.part("team").set("id", 101);
    carla.part("team").set("id", 102);
    ChatLog log("");
    std::string user = "desk_" + anna.id, name = "dev/chat/rooms/team_101_general/messages/1";
    Dynamic message = Dynamic::object({{"m", "Hello!"},
                                       {"uid", user},
                                       {"k", "1"},
                                       {"t", chat::Timestamp{Clock::utcMilliseconds() / 1000}.toField()}});
    // The answer to Anna's own message already contains it.
    EXPECT_NE(log.answer(anna, 0, "", Dynamic::object({{name, message}}).toJson()).find("Hello!"), std::string::npos);
    // Carla asks from the beginning and gets nothing, as the room belongs to team 101.
    Dynamic told = Dynamic::fromJson(log.answer(carla, 0, "", "{}"));
    EXPECT_EQ(told["documents"].keys().size(), 0u) << "she is in another team";
    carla.part("team").set("id", 101);
    // She passes on what she was told last, as ChatCloud does. The message is older than that
    // answer, but her room has changed, so it must still come.
    told = Dynamic::fromJson(log.answer(carla, told["heard"].toInt(), told["room"].toText(), "{}"));
    EXPECT_EQ(told["documents"].keys().size(), 1u) << "she comes later";
    // With the new room and the new count the same question brings nothing twice.
    told = Dynamic::fromJson(log.answer(carla, told["heard"].toInt(), told["room"].toText(), "{}"));
    EXPECT_EQ(told["documents"].keys().size(), 0u) << "there is nothing new";
}

TEST_F(Chat, anEarlierManagerKeepsStill) {
    Device device;
    device.signIn();
    device.enter();
    // Clears what entering the room brought, so that only later messages count.
    device.later.clear();
    // A second manager takes over while the service still runs. From then on the earlier one may
    // deliver nothing, neither the player's own message nor what members say within a minute.
    Ref<chat::ChatManager> next = make<chat::ChatManager>(HostChat::getEnvironment());
    device.service->sendMessage(ROOM, "nobody hears this");
    device.pass(60);
    EXPECT_TRUE(device.later.empty());
    next->dispose();
}

} // namespace
