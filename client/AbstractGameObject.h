#pragma once
#include "base/Object.h"
#include "client/signals/EventSignal.h"
#include <vector>

/// Base of the game's long-lived objects: managers, loaders, helpers. Disposing one silences the signals that it owns
/// and ends its registrations at others.
class AbstractGameObject : public Object {
protected:
    /// What a subclass lets go of; an override ends with its base's.
    virtual void dispose_protected();
    void onDispose() final;

    /// Registers a signal of this object, to be emptied at the end, and returns it.
    template<class List> List& addCallback(List& callback) {
        _callbacks.push_back(&callback);
        return callback;
    }
    void addSlot(const Ref<event::Slot>& slot);

private:
    std::vector<ListenerList*> _callbacks;
    std::vector<Ref<event::Slot>> _slots;
};
