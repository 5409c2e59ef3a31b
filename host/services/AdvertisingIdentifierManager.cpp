#include "host/services/AdvertisingIdentifierManager.h"

using Status = TrackingAuthorizationStatus;

static Ref<IAdvertisingSystem>& installed() {
    static auto* system = new Ref<IAdvertisingSystem>;
    return *system;
}

void AdvertisingIdentifierManager::install(Ref<IAdvertisingSystem> system) { installed() = system; }

void AdvertisingIdentifierManager::GetAdvertisingIdentifier(const IAdvertisingSystem::Answer& callback) {
    if (installed()) installed()->getIdentifier(callback);
    else callback("", false, Status::NotSupported, "There is no advertising identifier on this device");
}

Status AdvertisingIdentifierManager::getTrackingAuthorizationStatus() {
    return installed() ? installed()->getStatus() : Status::NotSupported;
}

bool AdvertisingIdentifierManager::CanRequestTrackingAuthorization() {
    return getTrackingAuthorizationStatus() != Status::NotSupported;
}

bool AdvertisingIdentifierManager::ShouldRequestTrackingAuthorization() {
    return getTrackingAuthorizationStatus() == Status::NotDetermined;
}

void AdvertisingIdentifierManager::RequestTrackingAuthorization(const Callback<Status>& callback) {
    if (ShouldRequestTrackingAuthorization()) installed()->ask(callback);
    else callback(getTrackingAuthorizationStatus());
}

std::string AdvertisingIdentifierManager::nameOf(Status status) {
    switch (status) {
    case Status::NotSupported: return "NotSupported";
    case Status::Error: return "Error";
    case Status::NotDetermined: return "NotDetermined";
    case Status::Restricted: return "Restricted";
    case Status::Denied: return "Denied";
    case Status::Authorized: return "Authorized";
    }
    return "";
}
