#include "game/screens/EventAggregator.h"
#include <algorithm>

void EventAggregator::add(std::type_index type, const CallbackBase& handler, int priority, bool once) {
    if (isDisposed()) return;
    std::vector<Handler>& handlers = _handlers[type];
    std::erase_if(handlers, [](const Handler& held) { return !held.callback; }); // their owners are gone
    handlers.push_back({handler, ++_last, priority, once});
}

void EventAggregator::remove(std::type_index type, const CallbackBase& handler) {
    std::vector<Handler>& handlers = _handlers[type];
    auto found =
        std::find_if(handlers.begin(), handlers.end(), [&](const Handler& held) { return held.callback == handler; });
    if (found != handlers.end()) handlers.erase(found);
}

std::vector<EventAggregator::Handler> EventAggregator::listeners(std::type_index type) const {
    auto found = _handlers.find(type);
    if (found == _handlers.end()) return {};
    std::vector<Handler> order(found->second.rbegin(), found->second.rend());
    std::stable_sort(order.begin(), order.end(),
                     [](const Handler& a, const Handler& b) { return a.priority < b.priority; });
    return order;
}

bool EventAggregator::has(std::type_index type, int number) const {
    auto found = _handlers.find(type);
    return found != _handlers.end() && std::any_of(found->second.begin(), found->second.end(),
                                                   [&](const Handler& held) { return held.number == number; });
}

void EventAggregator::forget(std::type_index type, int number) {
    std::erase_if(_handlers[type], [&](const Handler& held) { return held.number == number; });
}

void EventAggregator::dispose_protected() {
    _handlers.clear();
    AbstractGameObject::dispose_protected();
}
