#pragma once
#include "base/Object.h"

class Core;
class GTweenStep;

/// Tells the data warehouse the player's six switches: once for a device, and some seconds after he has changed one.
class PlayerSettingsTracking : public Object {
public:
    /// A report that is still waiting gives way to this one.
    static void report(Core* core, bool forceSend, double delaySeconds);

private:
    static void sendDWHEvent(Core& core);
    static inline WeakRef<GTweenStep> _delayTimer;
};
