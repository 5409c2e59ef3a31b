#include "host/services/HostFacebookExtension.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "host/services/DeviceLibraries.h"
#include "host/services/IAtTrackingExtension.h"
#include "host/services/IFacebookSdk.h"
#include "host/services/StaticNativeExtension.h"

namespace {

/// A device without Facebook: its dialog ends as soon as it begins.
class NoFacebook : public IFacebookSdk {
public:
    bool isInitialized() const override { return true; }
    void initialize(const Callback<>& done) override { done(); }
    bool isLoggedIn() const override { return false; }
    void logIn(const Callback<bool, const std::string&>& done) override {
        GTween::delay(0, bind(this, [done] { done(false, "Facebook isn't here"); }));
    }
    void logOut() override {}
    std::string getToken() const override { return ""; }
    std::string getUserId() const override { return ""; }
    void activateApp() override {}
    void enableAdvertiserTracking() override {}
};

Ref<IFacebookSdk>& installed() {
    static auto* sdk = new Ref<IFacebookSdk>;
    return *sdk;
}

const char* flag(bool value) { return value ? "true" : "false"; }

} // namespace

void IFacebookSdk::install(Ref<IFacebookSdk> sdk) { installed() = sdk; }

IFacebookSdk& IFacebookSdk::instance() {
    if (!installed()) installed() = make<NoFacebook>();
    return *installed();
}

std::string HostFacebookExtension::accessToken() const { return IFacebookSdk::instance().getToken(); }
std::string HostFacebookExtension::userId() const { return IFacebookSdk::instance().getUserId(); }

void HostFacebookExtension::init() {
    IFacebookSdk& sdk = IFacebookSdk::instance();
    auto begin = [&] { sdk.initialize(bind(this, &HostFacebookExtension::onInitComplete)); };
    if (sdk.isInitialized()) MurroError::info("HostFacebookExtension.init - FB already IsInitialized");
    else if (DeviceLibraries::use("HostFacebookExtension", begin)) return;
    onInitComplete();
}

void HostFacebookExtension::onInitComplete() {
    IFacebookSdk& sdk = IFacebookSdk::instance();
    MurroError::info(std::string("HostFacebookExtension.onInitComplete - FB.IsInitialized: ") +
                     flag(sdk.isInitialized()));
    if (sdk.isInitialized()) {
        sdk.activateApp();
        bool isAllowed = StaticNativeExtension::instance().attrackingExtension()->isAuthorized();
        if (isAllowed || _enabledAdTrackinOnInit) sdk.enableAdvertiserTracking();
    } else {
        // Nobody who plays without Facebook should hear of it.
        MurroError::warning("HostFacebookExtension.onInitComplete", "Failed to initialize extension context");
    }
    if (_login) _login->getOnFBManagerInitialized().dispatch();
}

void HostFacebookExtension::enableAdTrackingOnInit() {
    _enabledAdTrackinOnInit = true;
    if (IFacebookSdk::instance().isInitialized()) IFacebookSdk::instance().enableAdvertiserTracking();
}

void HostFacebookExtension::facebookConnectClick() {
    IFacebookSdk& sdk = IFacebookSdk::instance();
    if (hasFacebookToken() && sdk.isLoggedIn()) {
        MurroError::info("Session is opened");
        return onLogin(false, "");
    }
    if (!sdk.isInitialized()) // whoever comes by e-mail or Apple hasn't needed it yet
        return sdk.initialize(bind(this, [this, asked = _session] {
            onInitComplete();
            if (asked == _session) initializedLate();
        }));
    sdk.logIn(bind(this, [this, asked = _session](bool isCancelled, const std::string& answer) {
        if (asked == _session) onLogin(isCancelled, answer);
    }));
}

void HostFacebookExtension::initializedLate() {
    if (IFacebookSdk::instance().isInitialized()) return facebookConnectClick();
    MurroError::warning("HostFacebookExtension.facebookConnectClick", "Facebook not initialized!");
    onLogin(false, "");
}

void HostFacebookExtension::onLogin(bool isCancelled, const std::string& answer) {
    if (!_login) return;
    if (IFacebookSdk::instance().isLoggedIn()) {
        MurroError::info("Facebook onLogin Success");
        return _login->getOnFBSessionInitialized().dispatch();
    }
    MurroError::info(std::string("Facebook onLogin Error isCancelled: ") + flag(isCancelled) + " RawResult: " + answer);
    _login->loginRollback();
    _login->showLoginScreen();
}

void HostFacebookExtension::logout() {
    IFacebookSdk& sdk = IFacebookSdk::instance();
    if (sdk.isInitialized() && sdk.isLoggedIn()) sdk.logOut();
}
