/*
 * Checks which calls an AnimationState makes to its listeners and in what order, how it rounds
 * time, and how listener lists behave when changed during a call. The fixture has two animations
 * without timelines, a lasting 1 second and b lasting 0, and listeners that write what they hear
 * into log. run repeats apply, then update, for each frame.
 */
#include "engine/components/clip/ClipStructure.h"
#include "engine/components/clip/Exception.h"
#include "engine/components/clip/animation/AnimationState.h"
#include <gtest/gtest.h>

namespace {
struct Listener : Object {
    void add(TrackEntry& entry) { heard += entry.toString(); }
    std::string heard;
};

struct AnimationStateTest : testing::Test {
    AnimationStateTest() {
        data->animations = {make<Animation>("a", std::vector<Ref<Timeline>>{}, 1, "loop"),
                            make<Animation>("b", std::vector<Ref<Timeline>>{}, 0, std::nullopt)};
        state = make<AnimationState>(make<AnimationStateData>(data.get()).get());
        structure = make<ClipStructure>(data.get());
        say(state->onStart, "start");
        say(state->onEnd, "end");
        say(state->onComplete, "complete");
    }
    void say(Listeners& list, std::string what) {
        list.add(
            bind(listener.get(), [this, what](TrackEntry& entry) { log += what + "(" + entry.toString() + ") "; }));
    }
    void run(double seconds, double frame = 0.02) {
        // Adding a half rounds to the nearest count, so a quotient a hair below 51 for 1.02 / 0.02
        // still gives 51 frames.
        for (int i = 0; i < int(seconds / frame + 0.5); ++i) {
            state->apply(*structure);
            state->update(frame);
        }
    }
    std::string log;
    Ref<Listener> listener = make<Listener>();
    Ref<ClipStructureData> data = make<ClipStructureData>();
    Ref<AnimationState> state;
    Ref<ClipStructure> structure;
};
} // namespace

// With frames of 0.02 the 50th apply poses 0.98 and the 51st poses 1, so 1 second is too short to
// complete and 1.02 is enough.
TEST_F(AnimationStateTest, TellsOfEachPass) {
    struct Case {
        const char* name;
        bool loop;
        double seconds;
        const char* log;
    } cases[] = {
        {"a", false, 1, "start(a) "},
        {"a", false, 1.02, "start(a) complete(a) end(a) "}, // in the frame that reaches the end
        {"a", false, 3, "start(a) complete(a) end(a) "},
        {"a", true, 3.02, "start(a) complete(a) complete(a) complete(a) "},
        {"b", true, 3, "start(b) "},
        {"b", false, 0.02, "start(b) complete(b) end(b) "},
    };
    for (const Case& c : cases) {
        state->setAnimationByName(c.name, c.loop);
        // Starting a case may first end the entry that the case before left playing; cutting at
        // the last start drops that.
        log = log.substr(log.rfind("start"));
        run(c.seconds);
        EXPECT_EQ(log, c.log) << c.name << c.loop << c.seconds;
    }
}

TEST_F(AnimationStateTest, KeepsWholeMilliseconds) {
    state->setAnimationByName("a", true);
    // Each step of 0.4 ms is rounded back to 0, while one of 0.6 ms is rounded up to 1 ms, so ten
    // of those make 0.01.
    run(0.004, 0.0004);
    EXPECT_EQ(state->getCurrent()->time, 0);
    run(0.006, 0.0006);
    EXPECT_DOUBLE_EQ(state->getCurrent()->time, 0.01);
}

TEST_F(AnimationStateTest, AnimationsMayFollowFromInsideListeners) {
    EXPECT_THROW(state->setAnimationByName("c", true), Exception);
    state->onEnd.add(bind(listener.get(), [this](TrackEntry& entry) {
        if (entry.toString() == "a") state->setAnimationByName("b", true);
    }));
    state->setAnimationByName("a", false);
    // When update clears a, its end listener starts b. b has to stay current, and the end of a may
    // be logged just once.
    run(2);
    EXPECT_EQ(log, "start(a) complete(a) end(a) start(b) ");
    EXPECT_EQ(state->getCurrent(7)->toString(), "b");
    // b goes without an end call, and the run at the bottom finds no track, so neither adds to the
    // log.
    state->clear();
    EXPECT_EQ(state->getCurrent(), nullptr);
    EXPECT_EQ(log, "start(a) complete(a) end(a) start(b) ");
    run(1);
}

TEST_F(AnimationStateTest, ListsAreWalkedAsTheyStand) {
    TrackEntry* entry = state->setAnimationByName("a", true);
    Listeners list;
    list.add(bind(listener.get(), &Listener::add));
    list.add(bind(listener.get(), &Listener::add));
    list.invoke(*entry);
    // Binding the same object and method again makes an equal callback: the second add changed
    // nothing, and the name is heard once. The remove below relies on the same equality.
    EXPECT_EQ(listener->heard, "a");
    list.remove(bind(listener.get(), &Listener::add));
    list.invoke(*entry);
    EXPECT_EQ(listener->heard, "a");
    EXPECT_THROW(list.add({}), Exception);

    // A leaves and brings B: alone, B waits for the next call; with C behind A, C is passed over and B is called.
    for (bool withC : {false, true}) {
        std::string called;
        Listeners lists;
        Callback<TrackEntry&> b = bind(listener.get(), [&](TrackEntry&) { called += "B"; }), a;
        a = bind(listener.get(), [&](TrackEntry&) {
            called += "A";
            lists.remove(a);
            lists.add(b);
        });
        lists.add(a);
        if (withC) lists.add(bind(listener.get(), [&](TrackEntry&) { called += "C"; }));
        // Alone, A leaves B at place 0 while the walk moves on to place 1 and stops. With C the
        // list becomes C, B, and place 1 is B.
        lists.invoke(*entry);
        EXPECT_EQ(called, withC ? "AB" : "A");
    }
}
