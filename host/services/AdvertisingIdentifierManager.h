#pragma once
#include "host/services/IAtTrackingExtension.h"
#include <string>

/// What a phone's system knows about advertising. It answers on the main thread, in any frame.
class IAdvertisingSystem : public Object {
public:
    /// The device's number for it, whether it may be used, what the player has said to that, and what went wrong.
    using Answer = Callback<const std::string&, bool, TrackingAuthorizationStatus, const std::string&>;
    virtual void getIdentifier(const Answer& answer) = 0;
    virtual TrackingAuthorizationStatus getStatus() const = 0;
    virtual void ask(const Callback<TrackingAuthorizationStatus>& answer) = 0; // the player; once in the app's life
};

/// The device's number for advertising, where it has one and the player allows it.
class AdvertisingIdentifierManager {
public:
    static void install(Ref<IAdvertisingSystem> system); // without one there is no number, and nothing to ask
    static void GetAdvertisingIdentifier(const IAdvertisingSystem::Answer& callback);
    static bool CanRequestTrackingAuthorization();
    static TrackingAuthorizationStatus getTrackingAuthorizationStatus();
    static bool ShouldRequestTrackingAuthorization();
    static void RequestTrackingAuthorization(const Callback<TrackingAuthorizationStatus>& callback);
    static std::string nameOf(TrackingAuthorizationStatus status);
};
