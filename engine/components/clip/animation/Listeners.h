#pragma once
#include "base/Callback.h"
#include "engine/components/clip/Exception.h"
#include <algorithm>
#include <vector>

class Event;
class TrackEntry;

/// Who hears of an animation's course. A call walks the list as it stands: one added while it runs is called too if
/// its place is still ahead, and when one removes itself, the one after it is passed over this time.
template<class... Args> class BaseListeners {
public:
    /// One that is there already is not added again.
    void add(const Callback<Args...>& listener) {
        if (!listener) throw Exception("listener cannot be null.");
        std::erase_if(_listeners, [](auto& known) { return !known; });
        if (std::ranges::find(_listeners, listener) == _listeners.end()) _listeners.push_back(listener);
    }
    void remove(const Callback<Args...>& listener) {
        auto found = std::ranges::find(_listeners, listener);
        if (found != _listeners.end()) _listeners.erase(found);
    }
    void dispose() { _listeners.clear(); }
    void invoke(Args... args) const {
        for (size_t i = 0; i < _listeners.size(); ++i) {
            Callback<Args...> listener = _listeners[i]; // the list may move while it is called
            listener(args...);
        }
    }

private:
    std::vector<Callback<Args...>> _listeners;
};

class Listeners : public BaseListeners<TrackEntry&> {};
class EventListeners : public BaseListeners<TrackEntry&, Event&> {};
