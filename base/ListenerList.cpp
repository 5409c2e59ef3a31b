#include "base/ListenerList.h"
#include <algorithm>

ListenerList::~ListenerList() {
    if (!_data) return;
    if (_data->walks) _data->orphaned = true; // the last dispatch frees it
    else delete _data;
}

bool ListenerList::has(const CallbackBase& callback) const {
    return _data && std::any_of(_data->entries.begin(), _data->entries.end(),
                                [&](const Entry& e) { return e.number && e.callback == callback; });
}

int ListenerList::getListenerCount() const {
    if (!_data) return 0;
    return int(std::count_if(_data->entries.begin(), _data->entries.end(),
                             [](const Entry& e) { return e.number && e.callback; }));
}

uint32_t ListenerList::append(const CallbackBase& callback, Once once) {
    if (!callback) return 0;
    if (!_data) _data = new Data;
    if (!_data->walks) {
        // Listeners whose owners are gone would pile up in a list that is seldom dispatched.
        for (Entry& entry : _data->entries)
            if (!entry.callback) take(entry, Removal::atOnce);
        clean(*_data);
    }
    _data->entries.push_back({callback, ++_data->lastNumber, once});
    return _data->lastNumber;
}

void ListenerList::take(Entry& entry, Removal removal) {
    entry.number = 0;
    entry.leftDuring = removal == Removal::afterDispatch && _data->walks ? _data->lastWalk : 0;
    _data->dirty = true;
}

void ListenerList::remove(const CallbackBase& callback, Removal removal) {
    if (!_data) return;
    for (Entry& entry : _data->entries)
        if (entry.number && entry.callback == callback) take(entry, removal);
    clean(*_data);
}

void ListenerList::remove(uint32_t number) {
    if (!_data || !number) return;
    for (Entry& entry : _data->entries)
        if (entry.number == number) take(entry, Removal::atOnce);
    clean(*_data);
}

void ListenerList::removeAll(Removal removal) {
    if (!_data) return;
    for (Entry& entry : _data->entries)
        if (entry.number) take(entry, removal);
    clean(*_data);
}

void ListenerList::removeAll() { removeAll(Removal::atOnce); }

void ListenerList::clean(Data& data) {
    if (!data.dirty || data.walks) return;
    data.dirty = false;
    // The callbacks go last: a lambda's end may reach this very list.
    std::vector<Entry> gone;
    auto keep =
        std::stable_partition(data.entries.begin(), data.entries.end(), [](const Entry& e) { return e.number != 0; });
    gone.assign(keep, data.entries.end());
    data.entries.erase(keep, data.entries.end());
}

ListenerList::Walk::Walk(const ListenerList& list) : _data(list._data) {
    if (!_data) return;
    _end = _data->entries.size();
    _id = ++_data->lastWalk;
    ++_data->walks;
}

ListenerList::Walk::~Walk() {
    if (!_data) return;
    finishLast();
    if (--_data->walks) return;
    if (_data->orphaned) delete _data;
    else clean(*_data);
}

void ListenerList::Walk::finishLast() {
    if (!_afterCall) return;
    for (Entry& entry : _data->entries)
        if (entry.number == _afterCall) {
            entry.number = 0;
            _data->dirty = true;
        }
    _afterCall = 0;
}

const CallbackBase* ListenerList::Walk::next() {
    if (!_data) return nullptr;
    finishLast();
    while (_index < _end) {
        Entry& entry = _data->entries[_index++];
        if (!entry.number && entry.leftDuring < _id) continue;
        if (!entry.callback) {
            if (entry.number) {
                entry.number = 0;
                _data->dirty = true;
            }
            continue;
        }
        _number = entry.number;
        if (entry.once == Once::removedBeforeCall) {
            entry.number = 0;
            entry.leftDuring = 0;
            _data->dirty = true;
        }
        if (entry.once == Once::removedAfterCall) _afterCall = entry.number;
        return &entry.callback; // read whole before the call begins; then it may move
    }
    return nullptr;
}
