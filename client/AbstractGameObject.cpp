/*
 * Ends an object's signals and registrations when it is disposed: onDispose calls the overridable
 * dispose_protected first and the base class after it.
 */
#include "client/AbstractGameObject.h"
#include "base/Lists.h"
#include "client/log/MurroError.h"
#include <exception>

void AbstractGameObject::onDispose() {
    dispose_protected();
    Object::onDispose();
}

void AbstractGameObject::dispose_protected() {
    // The list is emptied before the loop, so a repeated call finds nothing left. A std::exception
    // from one signal does not keep the others from being emptied.
    for (ListenerList* callback : std::exchange(_callbacks, {})) {
        try {
            callback->removeAll();
        } catch (const std::exception& error) {
            MurroError::warning("AbstractGameObject.dispose_protected",
                                std::string("p_callback.removeAll failed ") + error.what());
        }
    }
    for (const Ref<event::Slot>& slot : std::exchange(_slots, {})) {
        try {
            slot->dispose();
        } catch (const std::exception& error) {
            MurroError::warning("AbstractGameObject.dispose_protected", std::string("slot.dispose ") + error.what());
        }
    }
}

void AbstractGameObject::addSlot(const Ref<event::Slot>& slot) {
    if (slot) addUnique(_slots, slot);
}
