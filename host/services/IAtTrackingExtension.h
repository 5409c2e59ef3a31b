#pragma once
#include "base/Callback.h"
#include <optional>

/// Whether the system lets the game track its player for advertising.
enum class TrackingAuthorizationStatus {
    // 0 to 3 match the numbers of Apple's own authorization status; the negative values lie
    // outside that range.
    NotSupported = -2,
    Error = -1,
    NotDetermined = 0,
    Restricted = 1,
    Denied = 2,
    Authorized = 3
};

class IAtTrackingExtension : public Object {
public:
    virtual std::optional<TrackingAuthorizationStatus> getStatus() const = 0; // nothing: it can't be told
    virtual bool isFreeToDisplay() const = 0;
    virtual bool isDenied() const = 0;
    virtual bool isAuthorized() const = 0;
    virtual bool isRstricted() const = 0;
    virtual bool isError() const = 0;
    virtual void requestTrackingAuthorization(const Callback<bool>& callback) = 0;
};

class DummyAtTrackingExtension : public IAtTrackingExtension {
public:
    std::optional<TrackingAuthorizationStatus> getStatus() const override { return {}; }
    bool isFreeToDisplay() const override { return false; }
    bool isDenied() const override { return false; }
    bool isAuthorized() const override { return false; }
    bool isRstricted() const override { return false; }
    bool isError() const override { return true; }
    // Answers before the call returns, so the caller's state must be ready beforehand.
    void requestTrackingAuthorization(const Callback<bool>& callback) override { callback(false); }
};
