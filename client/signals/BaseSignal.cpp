/*
 * A removal asked for while a dispatch runs is only noted, and the last Processing to end carries
 * it out.
 */
#include "client/signals/BaseSignal.h"

void BaseSignal::registerListener(const CallbackBase& listener, bool dispatchOnce) {
    if (!listener) return;
    if (has(listener)) std::erase(_pendingRemove, listener); // it stays after all, in its place
    else append(listener, dispatchOnce ? Once::removedAfterCall : Once::no);
}

void BaseSignal::remove(const CallbackBase& listener) {
    if (!has(listener)) return;
    if (_processingListeners) _pendingRemove.push_back(listener);
    else ListenerList::remove(listener);
}

void BaseSignal::removeAll() { ListenerList::removeAll(); }

// Nested dispatches share the counter, so only the outermost gets past this. By then it is 0, and
// remove() takes listeners out at once.
BaseSignal::Processing::~Processing() {
    if (--_signal._processingListeners) return;
    for (const CallbackBase& listener : std::exchange(_signal._pendingRemove, {}))
        static_cast<BaseSignal&>(_signal).remove(listener);
}
