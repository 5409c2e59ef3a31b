#pragma once
#include "host/services/IFacebookExtension.h"

/// Logs the player in with Facebook. Whatever its dialog answers, he is never left waiting: either the login goes on, or he
/// is where he was and may choose again.
class HostFacebookExtension : public IFacebookExtension {
public:
    std::string accessToken() const override;
    std::string userId() const override;
    void init() override;
    void facebookConnectClick() override;
    void logout() override;
    bool hasFacebookToken() const override { return !accessToken().empty(); }
    IFacebookExtension* setCore(IFacebookLogin* login) override { return _login = login, ++_session, this; }
    void enableAdTrackingOnInit(); // now, or as soon as Facebook is ready

private:
    void onInitComplete();
    void initializedLate();
    void onLogin(bool isCancelled, const std::string& answer);
    IFacebookLogin* _login = nullptr;
    int _session = 0; // whose dialog was open when it ended hears nothing
    bool _enabledAdTrackinOnInit = false;
};
