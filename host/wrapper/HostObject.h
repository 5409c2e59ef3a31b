#pragma once
#include "base/Object.h"
#include <string>

/// Root of the retained model of screens: something that ends at once, or together with the frame.
class HostObject : public Object {
public:
    static bool DEBUG; // `PrintDebug` says something

    bool isDestroyed() const { return _destroyScheduled || isDisposed(); } // or about to be
    void ScheduleDestroy();
    void Destroy() { dispose(); }
    static void PrintDebug(const std::string& message); // which of these objects live

protected:
    HostObject();
    virtual void OnDestroySchedule() {}
    virtual void OnDestroy() {}
    void onDispose() final;

private:
    int _instanceId;
    bool _destroyScheduled = false;
};
