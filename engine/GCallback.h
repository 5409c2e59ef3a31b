#pragma once
#include "base/ListenerList.h"

/// The engine's lists of listeners. A listener already held is not added again; one added with `addOnce` goes before
/// its call; one removed during a dispatch is no longer called, one added then waits for the next.
template<class... Args> class GCallback : public ListenerList {
public:
    void add(const Callback<Args...>& listener) {
        if (!has(listener)) append(listener);
    }
    void addOnce(const Callback<Args...>& listener) {
        if (!has(listener)) append(listener, Once::removedBeforeCall);
    }
    void remove(const CallbackBase& listener) { ListenerList::remove(listener); }
    void dispatch(Args... args) const { dispatchTo<Args...>(args...); }
};

using GCallback0 = GCallback<>;
template<class A> using GCallback1 = GCallback<A>;
template<class A, class B> using GCallback2 = GCallback<A, B>;
template<class A, class B, class C> using GCallback3 = GCallback<A, B, C>;
