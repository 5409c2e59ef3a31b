#pragma once
#include "engine/GCallback.h"
#include <string>

/// What a company's wall of offers tells: "requested", "opened", "closed", "ready", "failed" or "not_available".
struct OfferWallEvent {
    std::string placement; // by the company's own id
    std::string action;
    int errorCode = 0;
    std::string error = "";
};

/// The wall of one company. All that is the same for each of them does `HostOferWallExtension`.
class IOfferWallAdapter : public Object {
public:
    GCallback1<const OfferWallEvent&> onEvent;
    virtual std::string ProviderID() const = 0;
    virtual bool IsOfferWallAvailable() const = 0;
    virtual void InitPlacement(const std::string& placement) = 0;
    virtual bool IsPlacementReady(const std::string& placement) const = 0;
    virtual void ShowOfferWall(const std::string& placement) = 0;
};
