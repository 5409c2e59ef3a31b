/*
 * Each registration lives in two places, the listener list and _slots, tied by the number that
 * append() gives. Whichever side ends it clears the slot's _signal before going on, so that slot
 * and signal don't call each other in circles.
 */
#include "client/signals/EventSignal.h"
#include <algorithm>

namespace event {

void Slot::onDispose() {
    if (Base* signal = std::exchange(_signal, nullptr)) signal->remove(this);
    Object::onDispose();
}

Base::~Base() {
    for (const Entry& entry : _slots)
        if (entry.slot) entry.slot->_signal = nullptr;
    ListenerList::removeAll(); // a running dispatch ends here: it can't ask for slots any more
}

Ref<Slot> Base::addSlot(const CallbackBase& listener, bool once) {
    std::erase_if(_slots, [](const Entry& entry) { return !entry.listener; }); // their owners are gone
    Ref<Slot> slot = make<Slot>();
    slot->_number = append(listener);
    if (!slot->_number) return slot; // nobody to call
    slot->_signal = this;
    slot->_once = once;
    _slots.push_back({listener, slot, slot->_number});
    return slot;
}

// The binary search relies on _slots being sorted by number: new entries go to the end, and
// erasing keeps the order.
Ref<Slot> Base::findOnceSlot(uint32_t number) const {
    auto entry = std::ranges::lower_bound(_slots, number, {}, &Entry::number);
    return entry != _slots.end() && entry->number == number && entry->slot->_once ? entry->slot : nullptr;
}

void Base::remove(Slot* slot, const CallbackBase& listener) {
    auto entry = std::find_if(_slots.begin(), _slots.end(), [&](const Entry& e) {
        return slot ? e.number == slot->_number : e.listener == listener;
    });
    if (entry == _slots.end()) return;
    // Read before the erase, which makes `entry` invalid.
    uint32_t number = entry->number;
    if (entry->slot) entry->slot->_signal = nullptr;
    _slots.erase(entry);
    ListenerList::remove(number);
}

void Base::dispose(bool slots) {
    // The entries are moved out first, so code that runs on a slot's disposal finds _slots empty
    // and can't disturb this loop.
    for (const Entry& entry : std::exchange(_slots, {})) {
        if (!entry.slot) continue;
        entry.slot->_signal = nullptr;
        if (slots) entry.slot->dispose();
    }
    ListenerList::removeAll();
}

} // namespace event
