#include "base/Dynamic.h"
#include "base/Register.h"
#include "engine/tween/GTween.h"
#include "engine/tween/GTweenSequence.h"
#include "engine/tween/RunningTween.h"
#include <gtest/gtest.h>

namespace {
struct Lamp : Object {
    double x = 0, y = 0;
    int count = 0;
    std::string text = "1,000";
    void log(const std::string& what) { said += what + " "; }
    std::string said;
};
const Register<Lamp, Object> registered("TweenTestLamp", [](auto& c) {
    c.property("x", &Lamp::x);
    c.property("y", &Lamp::y);
    c.property("count", &Lamp::count);
    c.property("text", &Lamp::text);
});

struct GTweenTest : testing::Test {
    void SetUp() override { GTween::disposeAll(); }
    void TearDown() override { GTween::disposeAll(); }
    Callback<> say(const std::string& what) {
        return bind(lamp.get(), [this, what] { lamp->log(what); });
    }
    static void run(double seconds, int frames = 1) {
        for (int i = 0; i < frames; ++i) GTween::update(seconds * 1000);
    }
    Ref<Lamp> lamp = make<Lamp>();
};
} // namespace

TEST_F(GTweenTest, StepsRunOneAfterTheOtherAndKeepTheirTime) {
    GTween::create(lamp, 1)
        ->to("x", 10)
        ->to("count", 4)
        ->onUpdate(say("u"))
        ->onComplete(say("first"))
        ->wait(0.5)
        ->onComplete(say("waited"))
        ->next(1)
        ->by("x", 5)
        ->onComplete(say("last"));
    run(0.5);
    EXPECT_EQ(lamp->x, 5);
    EXPECT_EQ(lamp->count, 2);
    run(0.75); // 0.25 s too long: they count for the wait
    EXPECT_EQ(lamp->x, 10);
    EXPECT_EQ(lamp->said, "u u first ");
    run(0.25);
    run(0.5);
    EXPECT_EQ(lamp->x, 12.5);
    run(0.5);
    EXPECT_EQ(lamp->x, 15);
    EXPECT_EQ(lamp->said, "u u first waited last ");
    EXPECT_EQ(GTween::getRunningCount(), 0);
}

TEST_F(GTweenTest, DelayIsATimerThatNeverFiresInsideTheCall) {
    GTween::delay(0, bind(lamp.get(), [this] {
                      lamp->log("now");
                      GTween::delay(0, say("next"));
                  }));
    GTween::delay(0.1, say("tenth"));
    EXPECT_EQ(lamp->said, "");
    run(1.0 / 60);
    EXPECT_EQ(lamp->said, "now ");
    run(1.0 / 60);
    EXPECT_EQ(lamp->said, "now next ");
    run(1.0 / 60, 4); // six frames of a sixtieth are a tenth, whatever the sum's last digit says
    EXPECT_EQ(lamp->said, "now next tenth ");
}

TEST_F(GTweenTest, CurvesEasesAndTexts) {
    GTween::create(lamp, 1)->curveTo("x", 20, 10)->to("y", 8, GQuad::easeIn)->to("text", 2000);
    run(0.5);
    EXPECT_DOUBLE_EQ(lamp->x, 12.5);
    EXPECT_DOUBLE_EQ(lamp->y, 2);
    EXPECT_EQ(lamp->text, "1500");
    run(1);
    EXPECT_EQ(lamp->x, 10);
    EXPECT_EQ(lamp->text, "2000");
    for (GEase ease : {GSine::easeIn, GSine::easeOut, GSine::easeInOut, GElastic::easeIn, GElastic::easeOut,
                       GElastic::easeInOut, GBounce::easeIn, GBounce::easeOut, GBounce::easeInOut, GBack::easeOut}) {
        EXPECT_NEAR(ease(0), 0, 1e-9);
        EXPECT_NEAR(ease(1), 1, 1e-9);
    }
    EXPECT_NEAR(GSine::easeInOut(0.5), 0.5, 1e-9);
    EXPECT_GT(GQuad::easeOut(0.25), GQuad::easeIn(0.25));
}

TEST_F(GTweenTest, JumpsBackUntilTheTargetIsGone) {
    auto pulse = [&](int times) {
        return GTween::create(lamp, 1)
            ->name("start")
            ->to("x", 1)
            ->next(1)
            ->to("x", 0)
            ->repeat("start", times)
            ->onComplete(say("round"));
    };
    pulse(2);
    run(1, 20);
    EXPECT_EQ(lamp->said, "round round round ");
    pulse(2147483647);
    run(1, 20);
    EXPECT_EQ(GTween::getRunningCount(), 1);
    lamp->dispose();
    run(1, 2);
    EXPECT_EQ(GTween::getRunningCount(), 0);
}

TEST_F(GTweenTest, SkipAbortAndClear) {
    WeakRef<GTweenStep> step = GTween::create(lamp, 5)->to("x", 3)->onComplete(say("skipped"));
    step->skip();
    EXPECT_EQ(lamp->x, 3);
    EXPECT_EQ(lamp->said, "skipped ");
    EXPECT_TRUE(step->isSequenceComplete());
    EXPECT_EQ(step->getSequence(), nullptr);

    Ref<GTweenStep> aborted = GTween::create(lamp, 1)->to("x", 9)->onComplete(say("never"));
    run(0.5);
    aborted->abort();
    aborted->skip();
    run(1, 3);
    EXPECT_EQ(lamp->x, 6);

    Ref<GTweenStep> silent = GTween::create(lamp, 1)->to("x", 9)->onComplete(say("never"));
    silent->clearCallbacks();
    run(1);
    EXPECT_EQ(lamp->x, 9);
    EXPECT_EQ(lamp->said, "skipped ");
}

TEST_F(GTweenTest, CallbacksMayEndTheirOwnTween) {
    Ref<GTweenStep> step;
    step = GTween::create(lamp, 1)
               ->to("x", 1)
               ->onUpdate(bind(lamp.get(), [&] { step->skip(); }))
               ->onComplete(bind(lamp.get(), [&] {
                   lamp->log("done");
                   step->skip();
                   step->abort();
                   GTween::disposeAll();
               }));
    run(0.25, 3);
    EXPECT_EQ(lamp->said, "done ");
    EXPECT_EQ(lamp->x, 1);
}

TEST_F(GTweenTest, AMemberHoldsOneTweenAtATime) {
    RunningTween move;
    for (double goal : {100, 8}) move = GTween::create(lamp, 1)->to("x", goal)->onComplete(say("there"));
    run(0.5);
    EXPECT_EQ(lamp->x, 4);
    EXPECT_TRUE(move.isRunning());
    run(0.5);
    EXPECT_EQ(lamp->said, "there ");
    EXPECT_FALSE(move.isRunning());

    GTweenStep* first = GTween::delay(1, say("first"));
    move = first;
    move = first->wait(1)->onComplete(say("second")); // of the same sequence: that goes on
    run(1, 2);
    EXPECT_EQ(lamp->said, "there first second ");

    move = GTween::delay(1, say("never"));
    move.stop();
    { // the last one ends with its owner
        RunningTween last;
        last = GTween::delay(1, say("never"));
    }
    run(1, 2);
    EXPECT_EQ(lamp->said, "there first second ");
}

TEST_F(GTweenTest, AThrowingCallbackEndsOneUpdateOnly) {
    GTween::delay(0, bind(lamp.get(), [] { throw std::runtime_error("broken"); }));
    GTween::delay(0, say("after"));
    EXPECT_THROW(run(0.1), std::runtime_error);
    EXPECT_EQ(lamp->said, "");
    run(0.1);
    EXPECT_EQ(lamp->said, "after ");
}

TEST_F(GTweenTest, MovesFieldsOfADynamicObject) {
    Dynamic record = Dynamic::object({{"amount", 10}});
    GTween::createOn(record, 1)->to("amount", 20);
    run(0.5);
    EXPECT_EQ(record["amount"].toDouble(), 15);
}
