#include "host/wrapper/HostObject.h"
#include "client/log/MurroError.h"

bool HostObject::DEBUG = false;

HostObject::HostObject() {
    static int lastInstanceId = 0;
    _instanceId = ++lastInstanceId;
}

void HostObject::ScheduleDestroy() {
    if (isDestroyed()) return;
    _destroyScheduled = true;
    OnDestroySchedule();
}

void HostObject::onDispose() {
    OnDestroy();
    Object::onDispose();
}

void HostObject::PrintDebug(const std::string& message) {
    if (!DEBUG) return;
    int count = 0;
    std::string ids;
    for (Object* object : Object::all()) {
        auto* living = dynamic_cast<HostObject*>(object);
        if (!living || living->isDisposed()) continue;
        ++count;
        ids += std::to_string(living->_instanceId) + ",";
    }
    MurroError::info("HostObject", "NUMBER_OF_INSTANCES: " + std::to_string(count) + " " + message);
    MurroError::info("HostObject", "not destroyed: " + ids);
}
