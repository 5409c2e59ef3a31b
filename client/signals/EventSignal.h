#pragma once
#include "base/ListenerList.h"
#include <vector>

/// The second kind of signal: the same listener may be added twice, each registration is a slot that its owner can
/// keep and dispose, and a slot disposed during a dispatch is no longer called. One added for a single call is disposed
/// as soon as that has returned; one whose call throws stays.
namespace event {

class Base;

/// One registration. Disposing it ends it; a signal that goes first disposes its slots.
class Slot : public Object {
protected:
    void onDispose() override;

private:
    friend class Base;
    Base* _signal = nullptr;
    uint32_t _number = 0;
    bool _once = false;
};

class Base : public ListenerList {
public:
    ~Base();
    /// Takes out the slot, or the first one with that listener.
    void remove(Slot* slot, const CallbackBase& listener = {});
    /// Ends all registrations; with `slots` off the slots themselves are left as they are.
    void dispose(bool slots = true);
    void removeAll() { dispose(); }

protected:
    Ref<Slot> addSlot(const CallbackBase& listener, bool once);
    Ref<Slot> findOnceSlot(uint32_t number) const; // null: the one with this number stays

private:
    friend class Slot;
    struct Entry {
        CallbackBase listener;
        Ref<Slot> slot; // held here, so that a registration lasts though nobody keeps its slot
        uint32_t number;
    };
    std::vector<Entry> _slots; // their numbers grow
};

template<class... Args> class Signal : public Base {
public:
    Ref<Slot> add(const Callback<Args...>& listener, bool once = false) { return addSlot(listener, once); }
    void dispatch(Args... args) {
        Walk walk(*this);
        while (const CallbackBase* listener = walk.next()) {
            Ref<Slot> ending = findOnceSlot(walk.getNumber()); // the listener may take this signal along
            listener->callAs<Args...>(args...);
            if (ending) ending->dispose();
        }
    }
};

using Signal0 = Signal<>;
template<class A> using Signal1 = Signal<A>;
template<class A, class B> using Signal2 = Signal<A, B>;
template<class A, class B, class C> using Signal3 = Signal<A, B, C>;

} // namespace event
