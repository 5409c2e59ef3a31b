#pragma once
#include "host/services/IAtTrackingExtension.h"
#include <vector>

class HostFacebookExtension;

/// The system's question whether the game may track its player for advertising. Facebook hears when he agrees.
class HostAtTrackingExtension : public IAtTrackingExtension {
public:
    explicit HostAtTrackingExtension(Ref<HostFacebookExtension> facebook);
    std::optional<TrackingAuthorizationStatus> getStatus() const override;
    bool isFreeToDisplay() const override;
    bool isDenied() const override { return getStatus() == TrackingAuthorizationStatus::Denied; }
    bool isAuthorized() const override { return getStatus() == TrackingAuthorizationStatus::Authorized; }
    bool isRstricted() const override { return getStatus() == TrackingAuthorizationStatus::Restricted; }
    bool isError() const override { return getStatus() == TrackingAuthorizationStatus::Error; }
    /// Whoever asks while the question is open shares its answer.
    void requestTrackingAuthorization(const Callback<bool>& callback) override;

private:
    void setFacebookSettings(bool isAuthorized);
    void requestTrackingAuthorizationResponse(TrackingAuthorizationStatus status);
    Ref<HostFacebookExtension> _facebookExtension;
    std::vector<Callback<bool>> _callbacks;
};
