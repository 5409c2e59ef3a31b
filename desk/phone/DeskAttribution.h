#pragma once
#include "host/services/HostAppsFlyer.h"

/// Nobody advertises a desk: scripts say how the player has come, by `came install friend` and `came back letter`.
class DeskAttribution : public IAttributionSdk {
public:
    std::string getDeviceId() const override { return "desk-attribution"; }
    void start(const std::string&) override {}
};
