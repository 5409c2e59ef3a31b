#pragma once
#include "base/ListenerList.h"
#include <vector>

/// The client library's signals. They refuse doubles and keep a listener's place. One removed during a dispatch is
/// still called by it; one added then waits for the next; one added with `addOnce` is gone when the dispatch returns.
class BaseSignal : public ListenerList {
public:
    void remove(const CallbackBase& listener);
    void removeAll();
    void destroy() { removeAll(); }

protected:
    void registerListener(const CallbackBase& listener, bool dispatchOnce);

    /// Marks a dispatch, and performs the removals that came during it however it ends.
    class Processing {
    public:
        explicit Processing(BaseSignal& signal) : _signal(signal) { ++signal._processingListeners; }
        ~Processing();

    private:
        BaseSignal& _signal;
    };

private:
    std::vector<CallbackBase> _pendingRemove;
    int _processingListeners = 0;
};

template<class... Args> class Signal : public BaseSignal {
public:
    void add(const Callback<Args...>& listener) { registerListener(listener, false); }
    void addOnce(const Callback<Args...>& listener) { registerListener(listener, true); }
    void dispatch(Args... args) {
        Processing processing(*this);
        dispatchTo<Args...>(args...);
    }
};

using Signal0 = Signal<>;
template<class A> using Signal1 = Signal<A>;
template<class A, class B> using Signal2 = Signal<A, B>;
template<class A, class B, class C> using Signal3 = Signal<A, B, C>;
