// The login as the start meets it: how it begins, and what follows from each of its answers.
#include "client/SystemUtil.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"
#include "game/backend/http/PHP.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/login/AppleManager.h"
#include "game/backend/login/GDPRFormat.h"
#include "game/backend/login/LoginManager.h"
#include "game/backend/login/UserAgreementManager.h"
#include "game/backend/storage/CDNService.h"
#include "game/backend/storage/LocalStorageService.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/backend/tracking/TimeTracking.h"
#include "game/screens/Curtain.h"
#include "game/screens/loading/LoadingNew.h"
#include "game/screens/login/LoginScreenManager.h"
#include "game/world/hero/OnStartSkinSelectionManager.h"
#include "host/services/IChatExtension.h"
#include "host/services/StaticNativeExtension.h"

// Its screens

LoginScreenManager* Core::getLoginScreenManagerInstance() {
    if (_loginScreenManager || isDisposed()) return _loginScreenManager;
    _loginScreenManager = make<LoginScreenManager>(this, _loginManager, _coreNode);
    _loginScreenManager->onShow.add(bind(_curtain.get(), &Curtain::hideLoadingContent));
    _loginScreenManager->onHide.add(bind(_curtain.get(), &Curtain::showLoadingContent));
    return _loginScreenManager;
}

PopupManager* Core::getLoginScreenPopupManager() const {
    return _loginScreenManager ? _loginScreenManager->getPopupManager() : nullptr;
}
UserAgreementManager* Core::getUserAgreementsManager() {
    return getLoginScreenManagerInstance()->getUserAgreementsManager();
}
std::string Core::getLoginScreenLanguage() const { return _loginScreenManager ? LoginScreenManager::getLang() : ""; }
void Core::showLoginScreen() { getLoginScreenManagerInstance()->show(); }

void Core::hideLoginScreen() {
    if (_loginScreenManager) _loginScreenManager->hide();
}

// It begins

void Core::initializeLoginScreen() {
    MurroError::info("Core.initializeLoginScreen");
    _dataManager->onLoginConflict.add(bind(this, &Core::loginConflict_handler));
    _dataManager->onGDPRProblem.add(bind(this, &Core::gdprProblem_handler));
    _dataManager->onDownloadProblem.add(bind(this, &Core::downloadProblem_handler));
    _dataManager->onInvalidLogin.add(bind(this, &Core::invalidLogin_handler));
    _dataManager->onSuccessLogin.add(bind(this, &Core::loginInitialized_handler));
    _dataManager->onIOError.add(bind(this, &Core::IOError_handler));
    _dataManager->onGeneratorReply.add(bind(this, &Core::initializeLoaders));
    if (SystemUtil::instance().isFakeLoginUsed()) return initializeLogin();
    if (AppleManager* apple = _loginManager->getAppleManager())
        apple->getOnLoginInvalid().add(bind(this, &Core::invalidLoginApple_handler));
    if (_loginManager->hasNoneLogin() || _loginManager->hasFacebookLogin() || _loginManager->hasGuestLogin())
        initializeFacebookManager();
    else initializeLogin();
}

void Core::initializeFacebookManager() {
    setLoadingInfo(Curtain::LOAD_PROGRESS_INIT_FACEBOOK);
    _loginManager->initializeFacebookManager(bind(this, &Core::onFacebookManagerInitialized));
}

void Core::onFacebookManagerInitialized() {
    _loginManager->getOnFBManagerInitialized().remove(bind(this, &Core::onFacebookManagerInitialized));
    initializeLogin();
}

void Core::initializeLogin() {
    bool isFake = SystemUtil::instance().isFakeLoginUsed();
    if (_loginManager->hasNoneLogin() && !isFake) showLoginScreen();
    else if (_loginManager->hasFacebookLogin() && !isFake) _loginManager->getFacebookManager()->facebookConnectClick();
    else _loginManager->login();
}

// The player is in

void Core::loginInitialized_handler(int p_bonus) {
    if (AppleManager* apple = _loginManager->getAppleManager())
        apple->getOnLoginInvalid().remove(bind(this, &Core::invalidLoginApple_handler));
    _playerSettings->setPairedAccountBonus(p_bonus);
    setLoadingInfo(Curtain::LOAD_PROGRESS_LOG);
    hideLoginScreen();
    _loginManager->loginCommit();
    TimeTracking::stopTrack(TimeTracking::TRACK_LOGIN, _dataManager);
    TimeTracking::startTrack(TimeTracking::TRACK_GENERATOR, _dataManager);
    _dataManager->initGenerator();
}

/// Another account means another game.
void Core::inGameLoginSuccessful_handler(int p_bonus) {
    _loginManager->loginCommit();
    hideLoginScreen();
    _playerSettings->setPairedAccountBonus(p_bonus);
    restart();
}

// Something must be agreed to first

void Core::gdprProblem_handler(GDPRFormat* format, int) {
    _curtain->hideSwitchLoading();
    getLoginScreenManagerInstance()->createGDPRScreen(format, bind(this, &Core::continueLoadingAfterUserAgreement));
    if (LoadingNew* loading = _curtain->getInitialLoading()) loading->hideContent(); // its picture stays behind
}

void Core::downloadProblem_handler(DownloadDataFormat* format, int) {
    _curtain->hideSwitchLoading();
    getLoginScreenManagerInstance()->createDownloadDataScreen(format,
                                                              bind(this, &Core::continueLoadingAfterUserAgreement));
    if (LoadingNew* loading = _curtain->getInitialLoading()) loading->hideContent(); // its picture stays behind
}

void Core::continueLoadingAfterUserAgreement(int pairedAccountBonus) {
    if (LoadingNew* loading = _curtain->getInitialLoading()) {
        UserAgreementManager* agreements = getUserAgreementsManager();
        if (agreements->acceptedDownload()) loading->setDownloadSize(agreements->getDownloadSize());
        loading->showContent();
    }
    _dataManager->onSuccessLogin.dispatch(pairedAccountBonus);
}

// The server said no

void Core::loginConflict_handler(const Dynamic& p_data) {
    _curtain->hideSwitchLoading();
    getLoginScreenManagerInstance()->setConflictData(p_data);
    showLoginScreen();
}

void Core::invalidLogin_handler(const Dynamic& p_reply) {
    _curtain->hideSwitchLoading();
    AppleManager* apple = _loginManager->getAppleManager();
    bool wasSaved = apple && apple->isLoginFromSavedCredentials();
    // A token that is refused as he comes in stays so: the next try has to ask Facebook anew.
    if (_loginManager->hasFacebookLogin() && !isInGame()) _loginManager->getFacebookManager()->logout();
    _loginManager->loginRollback();
    switch (readInt(p_reply["error_code"])) {
    case PHP::CLIENT_APPLE_INVALID_LOGIN:
        if (wasSaved) return _loginManager->renewAppleLogin();
        if (isInGame()) {
            MurroError::info("Failed apple login, rollbacking");
            return _loginManager->loginRollback();
        }
        [[fallthrough]];
    case PHP::CLIENT_INVALID_FB_SESSION: return showLoginScreen();
    case PHP::ERROR_INVALID_EMAIL:
        getLoginScreenManagerInstance()->loginMessage = getText("MOB159");
        return showLoginScreen();
    case PHP::ERROR_SHORT_PASSWORD:
        getLoginScreenManagerInstance()->loginMessage = getText("MOB160");
        return showLoginScreen();
    case PHP::ERROR_USED_EMAIL:
        getLoginScreenManagerInstance()->loginMessage = getText("MOB161");
        return showLoginScreen();
    case PHP::ERROR_INVALID_INPUT:
        getLoginScreenManagerInstance()->loginMessage = getText("MOB158");
        return showLoginScreen();
    default: hideLoginScreen();
    }
}

void Core::invalidLoginApple_handler() { showLoginScreen(); }

// What the road to the server asks, and tells

bool Core::isInGame() const {
    return !Session::getUid().empty() && Session::getUid() != "0" && _dataManager && _dataManager->wasGenerator();
}
std::string Core::getText(const std::string& key) { return LocalizationManager::trans(key); }
std::string Core::getSocialAccessToken() {
    return StaticNativeExtension::instance().facebookExtension()->accessToken();
}
std::string Core::getCdnVersion(const std::string& contentVersion) {
    return CDNService::instance().getCdnVersion(contentVersion);
}
IUserAgreements* Core::getUserAgreements() { return getUserAgreementsManager(); }
/// Some players choose their first digger from the five of old.
void Core::loginAccepted(const Dynamic& reply) {
    OnStartSkinSelectionManager::FEMALE_CHAR_ALLOWED = reply["force_original_character_select"].toText() != "true";
}

void Core::setLoginLanguage(const std::string& language) { LocalizationManager::changeLang(language); }

/// The profile names the delivery network and which of its files have changed.
void Core::profileArrived(const Dynamic& profile) {
    LocalStorageService::cdnRoot = [] { return Session::cdn_root; };
    LocalStorageService::cdnVersion = [] { return CDNService::instance().getCdnVersion(Session::contentVersion); };
    std::string changes = readText(profile["file_changes"]);
    if (changes.empty()) return;
    std::string error;
    Dynamic list = Dynamic::fromJson(changes, &error);
    if (error.empty()) CDNService::instance().handleCdnResponse(Session::contentVersion, list);
    else MurroError::warning("Core.profileArrived", "file_changes: " + error, false);
}

void Core::deviceLoggedOut() {
    StaticNativeExtension::instance().chatExtension()->logout();
    _loginManager->giveUp();
    _loginManager->logout();
    _loginManager->setLoginTypeNone();
    _loginManager->loginCommit();
    for (const char* secret : {"login", "password"}) PersistentStorageService::instance().setString(secret, "");
}
