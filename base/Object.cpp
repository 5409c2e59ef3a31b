#include "base/Object.h"
#include <algorithm>
#include <stdexcept>

namespace {

struct Table {
    std::vector<uint32_t> generations{0};
    std::vector<uint32_t> freeSlots;
    std::vector<Object*> all;
    std::vector<Object*> parked;
};

// Never destroyed: objects that statics hold go after main has ended.
Table& table() {
    static Table* made = new Table;
    return *made;
}

} // namespace

Object::Object() {
    _index = uint32_t(table().all.size());
    table().all.push_back(this);
}

Object::~Object() {
    Table& t = table();
    if (_slot) { // ended without dispose: a constructor threw
        ++t.generations[_slot];
        t.freeSlots.push_back(_slot);
    }
    if (_state & PARKED) std::replace(t.parked.begin(), t.parked.end(), this, static_cast<Object*>(nullptr));
    t.all[_index] = t.all.back();
    t.all[_index]->_index = _index;
    t.all.pop_back();
}

uint32_t Object::slot() {
    if (_slot) return _slot;
    Table& t = table();
    if (!t.freeSlots.empty()) {
        _slot = t.freeSlots.back();
        t.freeSlots.pop_back();
    } else {
        _slot = uint32_t(t.generations.size());
        t.generations.push_back(0);
        ObjectAccess::generations = t.generations.data();
    }
    return _slot;
}

void Object::dispose() {
    if (_state & DISPOSED) return;
    _state = (_state | DISPOSED | DISPOSING) & ~DISPOSE_ENDED;
    if (_slot) {
        Table& t = table();
        ++t.generations[_slot];
        t.freeSlots.push_back(std::exchange(_slot, 0));
    }
    Ref<Object> held = this; // somebody's last Ref may go while it lets go of things
    onDispose();
    _state &= ~DISPOSING;
    if (!(_state & DISPOSE_ENDED)) throw std::logic_error("An onDispose does not end with its base's");
}

void Object::onDispose() { _state |= DISPOSE_ENDED; }

void Object::revive() {
    if (!(_state & DISPOSING)) _state &= ~DISPOSED;
}

void Object::park() {
    if (_state & PARKED) return;
    _state |= PARKED;
    table().parked.push_back(this);
}

void Object::sweep() {
    std::vector<Object*>& parked = table().parked;
    for (size_t i = 0; i < parked.size(); ++i) { // grows while objects let go of others
        Object* object = parked[i];
        if (!object) continue;
        if (object->_refs == 0 && !object->isDisposed()) object->dispose();
        parked[i] = nullptr;
        object->_state &= ~PARKED;
        if (object->_refs == 0) delete object;
    }
    parked.clear();
}

int Object::liveCount() { return int(table().all.size()); }

const std::vector<Object*>& Object::all() { return table().all; }
