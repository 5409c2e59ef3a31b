/*
 * Checks the client's helpers for signals, timers, random numbers, formats, logging and loading,
 * often by exact values that pin their peculiar behaviour as well. The Logs tests need no real
 * time or network: their fixture sets a clock that moves in steps and a fake HTTP client, pass
 * moves time on, and the tests answer requests by hand. Facts plays the login, as an empty player
 * id holds reports back. Clock and client are global, so the fixture puts them back when a test
 * ends.
 */
#include "base/Clock.h"
#include "client/AbstractGameObject.h"
#include "client/IGameFacts.h"
#include "client/ReflectUtil.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/DWHEvents.h"
#include "client/log/LogStorage.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include "client/log/ThrownStack.h"
#include "client/signals/BaseSignal.h"
#include "client/signals/EventSignal.h"
#include "client/testing/FakeHttpClient.h"
#include "client/timers/TimeUtils.h"
#include "client/utils/ArrayUtils.h"
#include "client/utils/CustomRandom.h"
#include "client/utils/NumberFormatUtil.h"
#include "client/utils/StateMachine.h"
#include "engine/GDebug.h"
#include "engine/tween/GTween.h"
#include <cmath>
#include <gtest/gtest.h>
#include <memory>
#include <stdexcept>

namespace {

// Registers itself as the current instance for as long as it lives. Tests set id to let reports go
// out.
struct Facts : IGameFacts {
    std::string id;
    std::string playerId() override { return id; }
    Facts() { instance = this; }
    ~Facts() override { instance = nullptr; }
};

// Moves time on in steps of 100 ms. The clock goes first, so that tweens and timers called after
// it find the new time; one big tick would run an interval just once.
void pass(double seconds) {
    for (double left = seconds; left > 0; left -= 0.1) {
        Clock::step(100);
        GTween::update(100);
        IdTimer::processTick(100);
    }
}

TEST(Signals, TheArrayKindDefersRemovals) {
    Signal0 signal;
    std::string called;
    Callback<> b = bind([&] { called += "b"; }), c = bind([&] { called += "c"; });
    // Drops b and c while the signal is calling, then takes b back. c is still called in this
    // round, as its removal waits for the end, and b survives: aboc first, then ab.
    Callback<> a = bind([&] {
        called += "a";
        signal.remove(b);
        signal.remove(c);
        signal.add(b);
    });
    signal.add(a);
    signal.add(a);
    signal.add(b);
    signal.addOnce(bind([&] { called += "o"; }));
    signal.add(c);
    signal.dispatch();
    EXPECT_EQ(called, "aboc");
    EXPECT_TRUE(signal.has(b));
    signal.dispatch();
    EXPECT_EQ(called, "abocab");
    signal.add(bind([] { throw std::runtime_error("listener"); }));
    EXPECT_THROW(signal.dispatch(), std::runtime_error);
    signal.remove(a); // a listener that threw must not leave the signal dispatching
    EXPECT_FALSE(signal.has(a));
}

TEST(Signals, TheSlotKindAllowsDoublesAndEndsAtOnce) {
    event::Signal1<int> signal;
    int sum = 0;
    Ref<event::Slot> later;
    Callback<int> add = bind([&](int value) { sum += value; });
    signal.add(add);
    signal.add(add);
    // This one joined before later and disposes it in the same dispatch, so the 1000 is never
    // added.
    signal.add(bind([&](int) { later->dispose(); }), true);
    later = signal.add(bind([&](int) { sum += 1000; }));
    Object::sweep(); // a registration lasts though nobody keeps its slot
    signal.dispatch(1);
    EXPECT_EQ(sum, 2);
    signal.remove(nullptr, add);
    signal.dispatch(1);
    EXPECT_EQ(sum, 3);
    signal.dispose();
    signal.dispatch(1);
    EXPECT_EQ(sum, 3);
}

TEST(Signals, ASlotForOneCallEndsWithIt) {
    auto signal = std::make_unique<event::Signal0>();
    std::string called;
    auto held = std::make_shared<int>(0); // what a listener captured must go with its slot
    // Runs once. Its slot is not disposed until the listener has returned, and the listener n that
    // it adds must wait for the next dispatch.
    Ref<event::Slot> first = signal->add(bind([&, held] {
                                             called += "1";
                                             EXPECT_FALSE(first->isDisposed());
                                             signal->add(bind([&] { called += "n"; }), true);
                                         }),
                                         true);
    signal->add(bind([&] { called += first->isDisposed() ? "e" : "-"; }));
    signal->dispatch();
    EXPECT_EQ(called, "1e");
    // The test still holds the slot, so the count falls to 1 only if the slot itself let go of its
    // listener.
    EXPECT_EQ(held.use_count(), 1);
    signal->dispatch();
    signal->dispatch();
    EXPECT_EQ(called, "1eene"); // the last one joined at the end
    EXPECT_EQ(signal->getListenerCount(), 1);

    Ref<event::Slot> thrower = signal->add(bind([] { throw std::runtime_error("listener"); }), true);
    EXPECT_THROW(signal->dispatch(), std::runtime_error);
    EXPECT_TRUE(!thrower->isDisposed() && signal->getListenerCount() == 2);
    thrower->dispose();
    EXPECT_EQ(signal->getListenerCount(), 1);

    // Destroys the signal from within its own dispatch; the loop has to stop there without
    // touching it, and x is not heard.
    Ref<event::Slot> last = signal->add(bind([&] { signal = nullptr; }), true);
    signal->add(bind([&] { called += "x"; }));
    called.clear();
    signal->dispatch(); // the signal goes with its owner, in the middle of a call
    EXPECT_TRUE(last->isDisposed());
    EXPECT_EQ(called, "e");
}

TEST(Timers, RunOnceATickInTheirOrder) {
    std::string called;
    int interval = TimeUtils::setInterval(bind([&] { called += "i"; }), 100);
    TimeUtils::setTimeout(bind([&] {
                              called += "a";
                              TimeUtils::setTimeout(bind([&] { called += "n"; }), 0);
                          }),
                          120);
    TimeUtils::setTimeout(bind([&] { called += "b"; }), 120);
    // Three ticks of 40 reach 120: the interval has been due since 100, then come a and b in the
    // order they were set, and n, added by a with no delay, still runs in the same tick.
    for (int i = 0; i < 3; ++i) IdTimer::processTick(40);
    EXPECT_EQ(called, "iabn");
    // A tick of 1000 covers many periods, yet the interval runs once.
    IdTimer::processTick(1000);
    EXPECT_EQ(called, "iabni");
    TimeUtils::clearTimeout(interval);
    // Callbacks for the next frame run last in, first out, hence CBA.
    for (char c : {'A', 'B', 'C'}) TimeUtils::onNextFrame(bind([&, c] { called += c; }));
    IdTimer::processTick(1);
    EXPECT_EQ(called, "iabniCBA");
}

TEST(Random, TheServersNumbers) {
    // Worked out with whole numbers of 64 bits.
    auto expected = [](int64_t key) {
        int64_t a = key % CustomRandom::M1, b = key % CustomRandom::M2;
        for (int i = 0; i < 10; ++i) {
            int64_t p = a * b;
            a = (p + CustomRandom::C1) % CustomRandom::M1;
            b = (p + CustomRandom::C2) % CustomRandom::M2;
        }
        return double(a * CustomRandom::M1 + b);
    };
    for (int64_t key : {0LL, 1LL, 42LL, -7LL, 123456789LL, 2147483647LL, 900000000000LL})
        EXPECT_EQ(CustomRandom::RND(double(key)), expected(key)) << key;
    EXPECT_EQ(CustomRandom::RND(5), 379347810); // saved mines depend on it
    // 3000000 * 997 is 2991000000, beyond a signed 32-bit int, and becomes -1303967296. The other
    // arguments, 1000, 4 and 2, add up to the 1006.
    int row = int(uint32_t(3000000) * 997u); // wraps around
    EXPECT_EQ(CustomRandom::tileRND(1000, 4, 3000000, 2), expected(int64_t(row) + 1006));
}

TEST(Readers, NeverFail) {
    // The -1 marks text that is no whole number, apart from the 5 that the calls pass as their
    // default: "12.5" gives -1, the missing x gives 5.
    ReflectUtil::DEFAULT_STRING_TO_INT_VALUE = -1;
    Dynamic d = Dynamic::fromJson(
        R"({"a":7.9,"b":-7.9,"c":"12.0","d":"12.5","e":true,"f":null,"g":" 1,000 ","h":3000000000,"i":[1,2]})");
    struct {
        const char* field;
        int value;
    } cases[] = {{"a", 7}, {"b", -7}, {"c", 12}, {"d", -1}, {"e", 5}, {"g", 1000}, {"x", 5}};
    for (const auto& c : cases) EXPECT_EQ(ReflectUtil::getIntField(d, c.field, false, 5), c.value) << c.field;
    EXPECT_EQ(ReflectUtil::stringToInt("3000000000"), -1);
    EXPECT_FALSE(ReflectUtil::getStringField(d, "f", true, "default"));
    EXPECT_EQ(ReflectUtil::getStringField(d, "x", false, "default"), "default");
    EXPECT_TRUE(ReflectUtil::hasField(d["i"], "1"));
    EXPECT_FALSE(ReflectUtil::hasField(d["i"], "2"));
    EXPECT_EQ(ReflectUtil::getField(d["i"], "1").toInt(), 2);
}

TEST(Formats, AsOnScreens) {
    struct {
        double value;
        int digits;
        bool zeros;
        const char* text;
    } cases[] = {{1234567, 0, false, "1 234 567"},
                 {1234.5, 2, true, "1 234.50"},
                 {1234.5, 2, false, "1 234.5"},
                 {12, 2, true, "12.00"},
                 {2.789, 1, false, "2.7"}};
    for (const auto& c : cases) EXPECT_EQ(NumberFormatUtil::formatNumber(c.value, c.digits, c.zeros), c.text);
    // Rounds up to the next tenth, 1.234 to 1.3, unless the second argument is true.
    EXPECT_EQ(NumberFormatUtil::shorty(1234), "1.3K");
    EXPECT_EQ(NumberFormatUtil::shorty(1234, true), "1.2K");
    EXPECT_EQ(NumberFormatUtil::shorty(12345678), "12.4M");
    EXPECT_EQ(NumberFormatUtil::shorty(999), "999");
    std::vector<double> list{1.2, 1.5, 1.1, 3};
    ArrayUtils::sort(list, [](double a, double b) { return a - b; });
    // This is not rising order: 1.5 stands before 1.2, though their difference is positive. The
    // test holds on to this order, so another sort algorithm may break it.
    EXPECT_EQ(list, (std::vector<double>{1.1, 1.5, 1.2, 3}));
}

TEST(States, ChainAndWait) {
    StateMachine machine;
    // Follow moves Idle to Getup at once. Getup goes on to Move without a trigger, after 0.3 s:
    // update counts in ms, so 299 is too early and 1 more is enough.
    machine.AddTransition("Idle", "Getup", 0, "Follow");
    machine.AddTransition("Getup", "Move", 0.3);
    machine.Reset("Idle");
    machine.Trigger("Follow");
    EXPECT_EQ(machine.GetState(), "Getup");
    machine.update(299);
    EXPECT_EQ(machine.GetState(), "Getup");
    machine.update(1);
    EXPECT_EQ(machine.GetState(), "Move");
}

// Gives each test empty logs, a clock that starts at the same moment and a fake HTTP client, which
// is taken out again before the member that holds it goes.
struct Logs : testing::Test {
    Facts facts;
    Ref<FakeHttpClient> http = make<FakeHttpClient>();
    Logs() {
        Clock::useSteps(1700000000000);
        GTween::disposeAll();
        Logstash::reset();
        LogStorage::reset();
        IHttpClient::init(http);
    }
    ~Logs() override {
        GTween::disposeAll();
        LogStorage::reset();
        LogResender::stop();
        IHttpClient::init(nullptr);
        Clock::useSystem();
    }
    Dynamic record(size_t index) { return Dynamic::fromJson(http->sent[index].exchange.body); }
};

TEST_F(Logs, ReportsArriveTwiceAndRepeatsDoNot) {
    facts.id = "77";
    // Four different texts and one repeat give just three posts, so a limit beyond the repeats is
    // at work.
    for (const char* text : {"one", "one", "two", "three", "four"}) MurroError::warning("Name", text);
    ASSERT_EQ(http->sent.size(), 3u);
    EXPECT_EQ(record(0)["name"].toText(), "Name");
    EXPECT_EQ(record(0)["playerId"].toText(), "77");
    EXPECT_EQ(record(0)["log_key"].toText(), "Name_warning_one");
    pass(31);
    ASSERT_EQ(http->sent.size(), 6u);
    EXPECT_EQ(record(3)["name"].toText(), "__Name");
    EXPECT_NE(record(3)["stack"].toText().find("RESENDING __Name"), std::string::npos);
}

TEST_F(Logs, WhatCannotBePostedWaitsForTheLogin) {
    LogStorage::start();
    LogStorage::parseStorage("cut off\nold<*#*><*#*>Old<*#*>text<*#*>warning<*#*><*#*><*#*><*#*>0<*#*>0<*#*>");
    // The text holds a line break, the separator of the stored fields and a backslash, so it comes
    // back unchanged only if storing escapes them.
    MurroError::warning("Early", "line\nbreak <*#*> and \\");
    EXPECT_TRUE(http->sent.empty());
    facts.id = "77";
    LogResender::start();
    pass(6);
    ASSERT_EQ(http->sent.size(), 1u);
    EXPECT_EQ(record(0)["name"].toText(), "--Old"); // the broken first line doesn't stop it
    // A failed post keeps the record in place: the same one goes out again, and the next one only
    // after it has succeeded.
    http->answer(0, "", 500);
    pass(6);
    EXPECT_EQ(record(1)["name"].toText(), "--Old");
    http->answer(1, "");
    pass(6);
    EXPECT_EQ(record(2)["info"].toText(), "line\nbreak <*#*> and \\");
    http->answer(2, "");
    EXPECT_TRUE(LogStorage::isEmpty());
}

TEST(Links, OpenPagesAndNothingElse) {
    std::string opened;
    Callback<const std::string&> before =
        std::exchange(GetUrlUtil::opener, bind([&](const std::string& url) { opened += url + " "; }));
    // The scheme decides, in capitals or not. httpsfile:a starts like an allowed one but is none,
    // so comparing the beginning alone is not enough.
    for (const char* url :
         {"https://a.b/c?d", "HTTP://a.b", "mailto:a@b.c", "market://details?id=a", "fb://page/a", "file:///etc/passwd",
          "javascript:alert(1)", "intent://a#Intent;end", "/usr/bin/a", "", "tel:112", "httpsfile:a"})
        GetUrlUtil::getUrl(url);
    GetUrlUtil::opener = before;
    EXPECT_EQ(opened, "https://a.b/c?d HTTP://a.b mailto:a@b.c market://details?id=a fb://page/a ");
}

TEST_F(Logs, SecretsStayHere) {
    // The forms differ in how the value is enclosed. In the sixth, the escaped quote does not end
    // the value, and the last has the same inside JSON kept as a string, with one more layer of
    // escapes.
    const char* cases[] = {R"({"verification_key":"SECRET","a":1})",
                           R"({"xml_hash" : "SECRET"})",
                           "<password>SECRET</password>",
                           "a=1&token=SECRET&b=2",
                           R"({"inner":"{\"firebase_token\":\"SECRET\"}"})",
                           R"({"password":"a\"SECRET","a":1})",
                           R"({"inner":"{\"password\":\"a\\\"SECRET\"}"})"};
    for (const char* text : cases) {
        EXPECT_EQ(Logstash::mask(text).find("SECRET"), std::string::npos) << Logstash::mask(text);
        EXPECT_NE(Logstash::mask(text).find("***"), std::string::npos);
        // a server that speaks before its answer makes that the name of what went wrong
        MurroError::warning(std::string("Malformed: ") + text, text);
        MurroError::error(text, text);
    }
    facts.id = "77";
    MurroError::warning(std::string("Notice: ") + cases[0], cases[0]);
    ASSERT_EQ(http->sent.size(), 1u);
    EXPECT_EQ(http->sent[0].exchange.body.find("SECRET"), std::string::npos) << http->sent[0].exchange.body;
    EXPECT_EQ(GDebug::getLog().find("SECRET"), std::string::npos) << "the phone's own log";
    // token_count only contains the word token, and must stay readable.
    EXPECT_EQ(Logstash::mask(R"({"token_count":5,"name":"x"})"), R"({"token_count":5,"name":"x"})");
}

TEST_F(Logs, ALoaderTriesAgainInGrowingSteps) {
    Ref<ExtendedLoaderLogic> loader = make<ExtendedLoaderLogic>("http://server");
    int failed = 0;
    loader->onFailed().add(bind([&](ExtendedLoaderLogic*, const std::string&) { ++failed; }));
    // Four repeats after the first request make five posts in all, and onFailed is heard once,
    // after the last.
    loader->setRetryCount(4);
    loader->request(true);
    std::vector<size_t> sentAfter;
    for (int second = 0; second < 17; ++second) {
        while (http->getPendingCount()) http->answer(http->sent.size() - 1, "", 500);
        sentAfter.push_back(http->sent.size());
        pass(1);
    }
    EXPECT_EQ(sentAfter[0], 1u);
    EXPECT_EQ(sentAfter[2], 2u);
    EXPECT_EQ(sentAfter.back(), 5u);
    EXPECT_EQ(failed, 1);
}

TEST_F(Logs, ALoaderEndsWhatIsSilentAndWaitsForWhatIsSlow) {
    Ref<ExtendedLoaderLogic> loader = make<ExtendedLoaderLogic>("http://server");
    std::string heard;
    loader->onLoaded().add(bind([&](ExtendedLoaderLogic*, const std::string& text) { heard = text; }));
    loader->onFailed().add(bind([&](ExtendedLoaderLogic*, const std::string& text) { heard = text; }));
    loader->setRetryCount(1);
    loader->request(true);
    auto passSeconds = [](int count) {
        for (int i = 0; i < count; ++i) pass(1);
    };
    passSeconds(50);
    // Progress starts the silence anew: the request outlives a second stretch of 50 but is ended
    // and repeated in the next 13.
    http->sent[0].movedBytes = 1; // a byte in a minute is enough
    passSeconds(50);
    EXPECT_EQ(http->getPendingCount(), 1);
    passSeconds(13);
    ASSERT_EQ(http->sent.size(), 2u);
    EXPECT_FALSE(http->sent[0].open); // its connection is free again
    passSeconds(40);
    http->answer(1, "late");
    EXPECT_EQ(heard, "late");

    loader->setSilenceLimit(5);
    loader->request(true);
    http->sent[2].movedBytes = -1; // it waits for its turn: that is no silence
    passSeconds(20);
    EXPECT_TRUE(http->sent[2].open);
    http->sent[2].movedBytes = 0;
    passSeconds(8);
    EXPECT_EQ(heard, "Request timeout"); // the one repeat has been used
}

} // namespace

TEST(DWHEvents, SayWhatTheWarehouseExpects) {
    Ref<AbstractGameObject> owner = make<AbstractGameObject>();
    std::string sent;
    // Writes down the event's name and fields as text, so the checks below compare the order of
    // the fields as well.
    DWHEvents::sender =
        bind(owner.get(), [&](const std::string& event, const Dynamic& fields, const Callback<const Dynamic&>&) {
            sent = event + " " + fields.toJson();
        });
    DWHEvents::sendGemPopupOpened();
    EXPECT_EQ(sent, "view_gem_pack {}");
    DWHEvents::sendMinigameCanceled(7);
    EXPECT_EQ(sent, R"(minigame_end {"def_id":7,"solve_button":null,"material_diff":null})");
    DWHEvents::sendEventDeviceAdIdObtained("00000000-0000-0000", "AAID");
    EXPECT_EQ(sent, R"(device_ad_id_obtained {"device_ad_id":"00000000-0000-0000","id_type":"AAID","disabled":true})");
    // The numbers after material are id, amount, before and after: 10 + 5 = 15.
    DWHEvents::sendStoryPassChestOpened(3, 40, {"material", 1, 5, 10, 15});
    EXPECT_EQ(
        sent,
        R"(game_pass_chest_opened {"game_pass_id":3,"game_pass_xp":40,"object_diff":[{"before":10,"after":15,"amount":5,"object_type":"material","object_id":1}]})");
    // The sender refers to sent, a local of this test, so it must not stay behind.
    DWHEvents::sender = {};
}

// Stands outside the unnamed namespace: inside it, the name in the stack would have a prefix and
// starts_with would fail.
[[noreturn]] void breakDown() { throw std::out_of_range("too far"); }

TEST(MurroError, AnExceptionTellsWhereItWasThrown) {
    try {
        breakDown();
    } catch (const std::exception& error) {
        EXPECT_TRUE(getThrownStack(error).starts_with("breakDown()")) << getThrownStack(error);
    }
    // An exception that was never thrown must not be given the stack of the one before.
    EXPECT_FALSE(getThrownStack(std::runtime_error("never thrown")).starts_with("breakDown()"));
}
