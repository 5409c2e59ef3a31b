/*
 * Runs the login through the real `DataManager` and `LoginManager`, with HTTP, storage, clock and
 * the phone's sign-in services replaced by fakes. A test starts a login, answers the recorded
 * requests by their index or lets time pass, and then looks at what was sent, stored or signalled.
 * The fixture installs the fakes in static places and clears them again, so that the tests don't
 * affect each other. The cases cover retries, commit and rollback, Facebook, Apple, consent popups
 * and account deletion.
 */
#include "base/Clock.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/storage/PersistentStorageService.h"
#include "client/testing/FakeHttpClient.h"
#include "client/testing/MemoryStorage.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/login/AppleManager.h"
#include "game/backend/login/ConflictAccountData.h"
#include "game/backend/login/DeleteAccountManager.h"
#include "game/backend/login/LoginManager.h"
#include "game/backend/login/UserAgreementManager.h"
#include "host/services/HostFacebookExtension.h"
#include "host/services/IAppleExtension.h"
#include "host/services/IFacebookSdk.h"
#include "host/services/StaticNativeExtension.h"
#include <cstring>
#include <gtest/gtest.h>
#include <map>

namespace {

// A core that shows nothing and never restarts. Its `loginAccepted()` is empty as well, so the
// tests call `loginCommit()` and `loginRollback()` themselves where they need them.
struct QuietCore : Object, IBackendCore {
    Ref<DataManager> data;
    UserAgreementManager* agreements = nullptr;
    void showNoConnectionIndicator() override {}
    void hideNoConnectionIndicator() override {}
    void serverError(const std::string&, const std::string&, const Dynamic&, const std::string&,
                     const std::string&) override {}
    void errorNewServerVersion() override {}
    void errorTeamsServerWarning() override {}
    void restart() override {}
    void loginAccepted(const Dynamic&) override {}
    DataManager* getDataManager() const override { return data.get(); }
    IUserAgreements* getUserAgreements() override { return agreements; }
    int loginScreens = 0;
    void showLoginScreen() override { ++loginScreens; }
};

// Answers within the call with whatever `answer` holds, so a test must fill that in before it
// triggers the dialog. `dialogs` tells whether the player was asked at all.
struct Apple : IAppleExtension {
    int dialogs = 0;
    AppleSignInResponse answer;
    bool isSupported() const override { return true; }
    void logIn(const Callback<const AppleSignInResponse&>& callback) override {
        ++dialogs;
        callback(answer);
    }
};

// Keeps the callback of `logIn()` instead of calling it: the test decides when the player answers,
// even after the game below has been replaced.
struct Facebook : IFacebookSdk {
    std::string token;
    bool works = true;
    Callback<bool, const std::string&> answer;
    bool isInitialized() const override { return works; }
    void initialize(const Callback<>& done) override { done(); }
    bool isLoggedIn() const override { return !token.empty(); }
    void logIn(const Callback<bool, const std::string&>& done) override { answer = done; }
    void logOut() override { token.clear(); }
    std::string getToken() const override { return token; }
    std::string getUserId() const override { return token; }
    void activateApp() override {}
    void enableAdvertiserTracking() override {}
};

struct LoggingIn : testing::Test {
    Ref<FakeHttpClient> http = make<FakeHttpClient>();
    Ref<MemoryStorage> settings = make<MemoryStorage>();
    Ref<QuietCore> core = make<QuietCore>();
    Ref<LoginManager> login;

    LoggingIn() {
        Clock::useSteps(1766000000000);
        IHttpClient::init(http);
        PersistentStorage::reset();
        // Whatever name is asked for, the same storage is handed out. It belongs to the fixture,
        // so it outlives a `LoginManager` and can show what a later one would find.
        PersistentStorage::init([this](const std::string&) { return Ref<IPersistentStorage>(settings.get()); });
        core->data = make<DataManager>(core.get());
        // Which agreements were already asked for is remembered for the whole run, beyond a single
        // test, so it has to be forgotten here.
        UserAgreementManager::forgetRun();
    }
    ~LoggingIn() override {
        if (login) login->dispose();
        core->data->dispose();
        // Requests still open are answered after both owners are disposed, and while the fake
        // client is still installed: late replies must do no harm.
        for (size_t i = 0; i < http->sent.size(); ++i) http->answer(i, "{}");
        GTween::disposeAll();
        IHttpClient::init(nullptr);
        PersistentStorage::reset();
        StaticNativeExtension::instance().reset();
        Config::PLATFORM = Config::PLATFORM_GOOGLE;
        Session::setUid("");
        ServerTime::reset();
        Clock::useSystem();
    }
    void begin() { login = make<LoginManager>(core.get()); }
    // Clock and tweens advance together in steps of half a second, so a timer fires at most one
    // step late. `pass(19)` makes 38 steps.
    void pass(double seconds) {
        for (double t = 0; t < seconds; t += 0.5) {
            Clock::step(500);
            GTween::update(500);
        }
    }
    std::string field(const std::string& name) const {
        // Looks at the latest request only. A missing parameter gives "(none)", which keeps it
        // apart from one that was sent empty.
        for (const auto& [key, value] : http->sent.back().exchange.parameters)
            if (key == name) return value;
        return "(none)";
    }
};

// A reply that the login accepts. It must end with its closing brace, since the consent test cuts
// off the last character to append more fields.
const char* const ACCEPTED =
    R"({"result":"OK","player_id":"7","verification_key":"k","xml_hash":"s","freshdesk_url":"f","device_id":"abcdef","lang":"en"})";

} // namespace

TEST_F(LoggingIn, FourTriesWithGrowingPatience) {
    int givenUp = 0;
    core->data->onIOError.add(bind(core, [&] { ++givenUp; }));
    begin();
    login->setLoginTypeGuest();
    login->login();
    size_t tries[] = {1, 2, 3, 4, 4};
    // The limits run out at 20, 40, 80 and 140 seconds. The first four checks come one second
    // before each, when the next try must not have been sent; the last, at 145, finds still four
    // requests and the attempt given up.
    double until[] = {19, 39, 79, 139, 145}, now = 0;
    for (int i = 0; i < 5; ++i) { // nobody answers
        pass(until[i] - now);
        now = until[i];
        EXPECT_EQ(http->sent.size(), tries[i]) << now;
        EXPECT_EQ(givenUp, i == 4);
    }
    login->login(); // lost connections: waits of 2, 4 and 8 seconds
    for (double wait : {2.0, 4.0, 8.0}) {
        size_t count = http->sent.size();
        http->answer(count - 1, "", 500);
        // One second before the pause is over nothing may have been sent; 1.5 seconds later the
        // next try must have been. For the pause of 4 seconds, the looks are at 3 and 4.5.
        pass(wait - 1);
        EXPECT_EQ(http->sent.size(), count);
        pass(1.5);
        EXPECT_EQ(http->sent.size(), count + 1);
    }
    http->answer(http->sent.size() - 1, ACCEPTED);
    size_t count = http->sent.size();
    // 100 seconds are longer than the longest limit of 60, so a timer that survived the accepted
    // answer would show up as another request.
    pass(100);
    EXPECT_EQ(http->sent.size(), count);
    EXPECT_EQ(givenUp, 1);
}

TEST_F(LoggingIn, OnlyAnAcceptedLoginIsRemembered) {
    begin();
    EXPECT_TRUE(login->hasNoneLogin());
    login->setStoredLogin("a@b.example");
    login->setStoredPassword("wrong");
    login->setLoginTypeEmailLogin();
    login->login();
    EXPECT_EQ(field("password"), "wrong");
    // Nothing has been committed yet, so the rollback leads to `NONE`, and the password that was
    // sent never reached the settings.
    login->loginRollback();
    EXPECT_TRUE(login->hasNoneLogin());
    EXPECT_FALSE(settings->isSet("password"));
    login->setStoredLogin("a@b.example");
    login->setStoredPassword("right");
    login->setLoginTypeEmailLogin();
    login->setLoginPrefPlayerId("12345678901");
    login->login();
    EXPECT_EQ(field("prefered_player_id"), "12345678901");
    login->loginCommit();
    // A new manager on the same storage stands for the next start of the game: it can know the
    // login only from what the commit wrote.
    login->dispose();
    begin();
    EXPECT_TRUE(login->hasPortalLogin());
    EXPECT_EQ(login->getStoredPassword(), "right");
    login->dispose();
    settings->values["password"] = "";
    begin();
    EXPECT_TRUE(login->hasNoneLogin()); // half a login is none
}

/// Its dialog is the phone's: it stays open while the game begins anew below it.
TEST_F(LoggingIn, FacebookAnswersTheGameThatAsked) {
    // Both answers are tried, because a refusal must leave the new game as untouched as a consent.
    for (bool saysYes : {false, true}) {
        Ref<Facebook> facebook = make<Facebook>();
        IFacebookSdk::install(facebook);
        Ref<HostFacebookExtension> extension = make<HostFacebookExtension>();
        StaticNativeExtension::instance().setFacebookExtension(extension);
        PersistentStorageService::instance().setInt("login_type", LoginManager::GUEST);
        begin();
        extension->setCore(login.get());
        login->loginWithFacebook();
        EXPECT_TRUE(login->hasGuestLogin()) << "until it has answered";
        // The extension is released before its manager is disposed, then given the new one, while
        // the callback of the first dialog is still open.
        extension->setCore(nullptr);
        login->dispose();
        begin();
        extension->setCore(login.get());
        // Counted after the new manager is in place, so that any request caused by the late answer
        // stands out.
        size_t sent = http->sent.size();
        // The answer itself carries no token; the SDK is asked for it, so it must be there before
        // the callback runs.
        if (saysYes) facebook->token = "f";
        facebook->answer(!saysYes, "");
        EXPECT_TRUE(login->hasGuestLogin());
        EXPECT_EQ(http->sent.size(), sent);
        extension->setCore(nullptr);
    }
    IFacebookSdk::install(nullptr);
}

/// The start screen is shaded until Facebook has answered.
TEST_F(LoggingIn, WhereFacebookCantBeginHeMayChooseAgain) {
    Ref<Facebook> facebook = make<Facebook>();
    // `initialize()` still reports that it is done, but `isInitialized()` stays false: that is how
    // a failed start looks from outside.
    facebook->works = false;
    IFacebookSdk::install(facebook);
    Ref<HostFacebookExtension> extension = make<HostFacebookExtension>();
    StaticNativeExtension::instance().setFacebookExtension(extension);
    begin();
    extension->setCore(login.get());
    login->loginWithFacebook();
    EXPECT_EQ(core->loginScreens, 1);
    extension->setCore(nullptr);
    IFacebookSdk::install(nullptr);
}

TEST_F(LoggingIn, ARefusedAppleSignInAsksAgain) {
    // The platform must be set before `begin()`, as the constructor makes an `AppleManager` only
    // on Apple's. The fixture's destructor sets it back.
    Config::PLATFORM = Config::PLATFORM_APPLE;
    Ref<Apple> apple = make<Apple>();
    StaticNativeExtension::instance().setAppleExtension(apple.get());
    // The kind is stored as text, and "5" is `APPLE`. With its token present the constructor keeps
    // that kind.
    settings->values = {{"login_type", "5"}, {"ios_jwt_token", "old"}, {"ios_user_id", "me"}};
    begin();
    login->getAppleManager()->login();
    EXPECT_EQ(field("jwt_token"), "old");
    // The stored token was sent without asking the player.
    EXPECT_EQ(apple->dialogs, 0);
    login->loginRollback(); // what the game does with code 10
    // In order: success, user id, token, error message. It has to be ready before
    // `renewAppleLogin()`, since the fake answers at once.
    apple->answer = {true, "me", "new", ""};
    login->renewAppleLogin();
    EXPECT_EQ(apple->dialogs, 1);
    EXPECT_EQ(field("action"), "mobile_apple");
    EXPECT_EQ(field("jwt_token"), "new");
    std::string told;
    login->getAppleManager()->getOnLoginInvalid().add(bind(core, [&](const std::string& text) { told = text; }));
    // Without this the new token would be used again, and the failing dialog never opened.
    login->getAppleManager()->logout();
    apple->answer = {false, "secret", "secret", "cancelled"};
    login->getAppleManager()->login();
    // The failed answer also held an id and a token, both "secret"; the text passed on to
    // listeners must contain neither.
    EXPECT_EQ(told, R"({"success":false,"errorMessage":"cancelled"})");
}

TEST_F(LoggingIn, ConsentComesBeforeTheGame) {
    std::vector<std::string> opened;
    auto agreements = make<UserAgreementManager>(
        bind(core, [&](const std::string& popup, const Dynamic&) { opened.push_back(popup); }));
    core->agreements = agreements;
    // -1 means that the game hasn't begun; otherwise it holds the bonus that was handed over, here
    // the 1 of `paired_account_bonus`.
    int begun = -1;
    // The same callback serves the login without questions and the end of either screen, so
    // `begun` changes whichever way the game is reached.
    auto goOn = bind(core, [&](int bonus) { begun = bonus; });
    core->data->onSuccessLogin.add(goOn);
    core->data->onGDPRProblem.add(
        bind(core, [&](GDPRFormat* format, int) { agreements->createGDPRScreen(format, goOn); }));
    core->data->onDownloadProblem.add(
        bind(core, [&](DownloadDataFormat* format, int) { agreements->createDownloadDataScreen(format, goOn); }));
    // The accepted reply without its last brace, continued with fields that demand both
    // agreements. The title travels in Base64, so its accented letters also test the decoding.
    std::string reply = std::string(ACCEPTED, std::strlen(ACCEPTED) - 1) +
                        R"(,"paired_account_bonus":"1","gdpr_status":2,"gdpr_loca_title":")" + base64Encode("Žádost") +
                        R"(","additional_download_enabled":"1","additional_download_accepted":0})";
    begin();
    login->setLoginTypeGuest();
    login->login();
    http->answer(http->sent.size() - 1, reply);
    EXPECT_EQ(opened, std::vector<std::string>{"GDPRPopup"});
    EXPECT_EQ(GDPRFormat(Dynamic::fromJson(reply)).getTitle(), "Žádost");
    agreements->continueAfterAgreement();
    EXPECT_EQ(opened.back(), "DownloadDataPopup");
    // The first consent only leads to the second question; the game must still wait.
    EXPECT_EQ(begun, -1);
    agreements->downloadAgree();
    agreements->continueAfterAgreement();
    EXPECT_EQ(begun, 1);
    begun = -1;
    login->login(); // asked once in a run
    // The same reply demands both agreements again, yet the popups stay at two and the game begins
    // directly.
    http->answer(http->sent.size() - 1, reply);
    EXPECT_EQ(opened.size(), 2u);
    EXPECT_EQ(begun, 1);
    // Of these values only "1.6.3" hides the screen. The third shows that a list parted by a
    // semicolon is accepted.
    for (auto [versions, shown] : std::initializer_list<std::pair<const char*, bool>>{
             {"1.6.2", true}, {"1.6.3", false}, {"9.0.0;1.0.0", true}, {"", true}})
        EXPECT_EQ(UserAgreementManager::canShowInCurrentGameVersion(versions), shown) << versions;
}

TEST_F(LoggingIn, AccountsAndTheirEnd) {
    ConflictAccountData account;
    // The id comes as a number too large for 32 bits and must keep every digit as text, while the
    // level comes as text and must become a number.
    account.parseFromData(
        Dynamic::fromJson(R"({"name":"Player 12 Player","surname":"Z","level":"12","player_id":12345678901})"));
    EXPECT_EQ(account.getPlayerId(), "12345678901");
    EXPECT_EQ(account.getLevel(), 12);
    Ref<DeleteAccountManager> deletion = make<DeleteAccountManager>();
    // Days are rounded up: 1 second and 86400 both give 1, while 86401 gives 2. A time already
    // past gives 0 rather than a negative number, but the deletion still counts as in progress.
    for (auto [seconds, days] : std::initializer_list<std::pair<int, int>>{{1, 1}, {86400, 1}, {86401, 2}, {-5, 0}}) {
        ServerTime::setTimestamp(1000000);
        core->data->initGenerator();
        http->answer(http->sent.size() - 1,
                     R"({"result":"OK","deletion":{"delete_at":")" + std::to_string(1000000 + seconds) + "\"}}");
        // `init()` follows the answer that brings `delete_at`. The same manager serves all four
        // rounds, so each call must replace what the former one left.
        deletion->init(core->data, nullptr);
        EXPECT_TRUE(deletion->isAccountDeletionInProgress());
        EXPECT_EQ(deletion->getRemainingDaysToDeleteAccount(), days);
    }
}
