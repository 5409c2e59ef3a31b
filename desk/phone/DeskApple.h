#pragma once
#include "host/services/AdvertisingIdentifierManager.h"
#include "host/services/SignInWithApple.h"

/// An Apple device on the desk: signing in with Apple, and the question whether the game may track its player. Scripts make
/// the device one by `device apple`; it stays one for as long as its storage.
class DeskApple : public IAdvertisingSystem {
public:
    explicit DeskApple(const std::string& folder); // of its file
    static void become();
    void getIdentifier(const Answer& answer) override;
    TrackingAuthorizationStatus getStatus() const override { return _status; }
    void ask(const Callback<TrackingAuthorizationStatus>& answer) override;

private:
    void keep(TrackingAuthorizationStatus status);
    void start();
    void logIn(const SignInWithApple::Callback& answer);
    std::string _file;
    TrackingAuthorizationStatus _status = TrackingAuthorizationStatus::NotSupported; // that of all other devices
};
