#include "host/services/HostAtTrackingExtension.h"
#include "client/log/MurroError.h"
#include "host/services/AdvertisingIdentifierManager.h"
#include "host/services/HostFacebookExtension.h"
#include <exception>
#include <utility>

using Status = TrackingAuthorizationStatus;

HostAtTrackingExtension::HostAtTrackingExtension(Ref<HostFacebookExtension> facebook) : _facebookExtension(facebook) {
    setFacebookSettings(getStatus() == Status::Authorized);
}

void HostAtTrackingExtension::setFacebookSettings(bool isAuthorized) {
    if (isAuthorized) _facebookExtension->enableAdTrackingOnInit();
}

std::optional<Status> HostAtTrackingExtension::getStatus() const {
    try {
        return AdvertisingIdentifierManager::getTrackingAuthorizationStatus();
    } catch (const std::exception& error) {
        MurroError::warning("HostAtTrackingExtension.getStatus", std::string("Error: ") + error.what());
        return {};
    }
}

bool HostAtTrackingExtension::isFreeToDisplay() const {
    return AdvertisingIdentifierManager::ShouldRequestTrackingAuthorization();
}

void HostAtTrackingExtension::requestTrackingAuthorization(const Callback<bool>& callback) {
    _callbacks.push_back(callback);
    if (_callbacks.size() > 1) return;
    try {
        AdvertisingIdentifierManager::RequestTrackingAuthorization(
            bind(this, &HostAtTrackingExtension::requestTrackingAuthorizationResponse));
    } catch (const std::exception& error) {
        MurroError::warning("HostAtTrackingExtension.requestTrackingAuthorization",
                            std::string("Error: ") + error.what());
        requestTrackingAuthorizationResponse(Status::Error); // films wait for an answer
    }
}

void HostAtTrackingExtension::requestTrackingAuthorizationResponse(Status status) {
    bool isAuthorized = status == Status::Authorized;
    std::vector<Callback<bool>> waiting = std::exchange(_callbacks, {});
    for (size_t i = waiting.size(); i-- > 0;) waiting[i](isAuthorized);
    setFacebookSettings(isAuthorized);
}
