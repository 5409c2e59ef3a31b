/*
 * Pins down how callbacks, listener lists and object lifetime work together: a disposed owner is
 * no longer called, listeners may change or destroy the list that is calling them, and a dropped
 * object stays usable until `Object::sweep`.
 */
#include "engine/GCallback.h"
#include <gtest/gtest.h>

namespace {

struct Counter : Object {
    int sum = 0;
    void add(int amount) { sum += amount; }
    void tick() { sum += 100; }
};

TEST(Callback, FallsSilentWithItsOwner) {
    Ref<Counter> counter = make<Counter>();
    GCallback1<int> list;
    list.add(bind(counter, &Counter::add));
    list.add(bind(counter, &Counter::add));
    list.add(bind(counter, &Counter::tick));
    list.dispatch(1);
    // `add` was bound twice but counts once, since equal callbacks are one listener: 1 + 100 =
    // 101.
    EXPECT_EQ(counter->sum, 101);
    list.remove(bind(counter, &Counter::tick));
    list.dispatch(1);
    EXPECT_EQ(counter->sum, 102);
    counter->dispose();
    list.dispatch(1);
    EXPECT_EQ(counter->sum, 102);
    EXPECT_FALSE(list.hasListeners());
}

TEST(Callback, AllIsLegalDuringADispatch) {
    // Clears what earlier tests left, so that `before` isn't too high.
    Object::sweep();
    int before = Object::liveCount();
    struct Owner : Object {
        GCallback0 list;
    };
    Ref<Owner> owner = make<Owner>();
    std::string called;
    owner->list.addOnce(bind([&] {
        called += "a";
        owner->list.dispatch();
    }));
    owner->list.add(bind([&] {
        called += "b";
        owner->list.add(bind([&] { called += "late"; }));
        owner->list.removeAll();
    }));
    owner->list.add(bind([&] { called += "c"; }));
    owner->list.add(bind([&] {
        owner->dispose();
        owner = nullptr;
    }));
    owner->list.dispatch();
    // "a" is already off the list when it dispatches again, so the inner round starts with "b".
    // That one empties the list, so "late", "c" and the disposing listener never run, and `owner`
    // is still set below.
    EXPECT_EQ(called, "ab");
    owner->list.add(bind([&] {
        Owner* plain = owner;
        plain->dispose();
        owner = nullptr;
        called += "d";
    }));
    owner->list.add(bind([&] { called += "e"; }));
    owner->list.dispatch();
    // "e" still runs although the listener before it disposed the owner and dropped the last
    // reference to it.
    EXPECT_EQ(called, "abde");
    Object::sweep();
    EXPECT_EQ(Object::liveCount(), before);
}

TEST(Object, LivesToTheEndOfTheFrame) {
    Object::sweep();
    int before = Object::liveCount();
    Ref<Counter> counter = make<Counter>();
    Counter* plain = counter;
    WeakRef<Counter> weak = plain;
    counter = nullptr;
    // No reference is left here, yet the object is still there, because only a sweep frees it.
    plain->add(1);
    EXPECT_EQ(weak->sum, 1);
    counter = plain; // taken up again
    Object::sweep();
    EXPECT_EQ(weak.get(), plain);
    counter = nullptr;
    Object::sweep();
    EXPECT_FALSE(weak);
    EXPECT_EQ(Object::liveCount(), before);
}

} // namespace
