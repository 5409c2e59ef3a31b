#include "game/screens/login/LoginScreenManager.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/login/LoginManager.h"
#include "game/backend/login/UserAgreementManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/PopupManager.h"
#include "game/screens/login/ConflictAccountPopup.h"
#include "game/screens/login/LoginEmailPopup.h"
#include "game/screens/login/LoginMainPopup.h"
#include "game/screens/popups/ExitGamePopup.h"
#include "game/screens/popups/LoadingPopup.h"

static const PopupOptions ON_TOP{.alwaysOnTop = true, .multiInstance = false};

LoginScreenManager::LoginScreenManager(Core* core, LoginManager* loginManager, GNode* node)
    : _core(core), _loginManager(loginManager) {
    _lang = LocalizationManager::getLang();
    _loginPopupManager = GNode::createWithComponent<PopupManager>("loginPopups");
    node->addChild(_loginPopupManager->getNode());
    _loginPopupManager->setup(core);
    _userAgreementsManager = make<UserAgreementManager>(bind(this, &LoginScreenManager::openAgreement));
}

bool LoginScreenManager::isInGame() const { return _core && _core->isInGame(); }

void LoginScreenManager::show() {
    hideAllDialogs();
    if (!_loginPopupManager) return;
    if (!_conflictData.isNull()) _loginPopupManager->showDialog<ConflictAccountPopup>(_conflictData, ON_TOP);
    else if (isInGame() || !loginMessage.empty())
        _loginPopupManager->showDialog<LoginEmailPopup>(Dynamic::object({{"inGame", isInGame()}}), ON_TOP);
    else _loginPopupManager->showDialog<LoginMainPopup>(Dynamic::object(), ON_TOP);
    onShow.dispatch();
}

void LoginScreenManager::hide() {
    _conflictData = {}; // it was resolved
    hideAllDialogs();
    onHide.dispatch();
}

void LoginScreenManager::hideAllDialogs() {
    if (!_loginPopupManager) return;
    _loginPopupManager->hideAllDialogs();
    _loginPopupManager->hideDialogsByClass(Class::of<LoadingPopup>()); // the answer is there
}

void LoginScreenManager::update(double deltaMs) {
    if (_loginPopupManager) _loginPopupManager->update(deltaMs);
}

bool LoginScreenManager::back() {
    if (!_loginPopupManager) return false;
    AbstractPopup* front = _loginPopupManager->getFrontPopup();
    if (front && !dynamic_cast<AbstractLoginLanguagePopup*>(front) && !dynamic_cast<LoadingPopup*>(front)) {
        _loginPopupManager->onSystemBackButton(); // the phone asks something, or the game whether he leaves
        return true;
    }
    std::vector<AbstractPopup*> open =
        _loginPopupManager->getDialogsByClass(Class::of<AbstractLoginLanguagePopup>(), true);
    for (size_t i = open.size(); i-- > 0;)
        if (static_cast<AbstractLoginLanguagePopup*>(open[i])->nativeBackButton()) return true;
    std::vector<AbstractPopup*> leaving = _loginPopupManager->getDialogsByClass(Class::of<ExitGamePopup>());
    if (leaving.empty()) _loginPopupManager->showDialog<ExitGamePopup>(Dynamic::object(), {.alwaysOnTop = true});
    else _loginPopupManager->hideDialog(leaving.front());
    return true;
}

void LoginScreenManager::resolveConflict(CONFLICT_RESOLUTION resolution, const ConflictAccountData* pickedAccount) {
    if (resolution == CONFLICT_RESOLUTION::CANCEL) {
        _conflictData = {};
        if (_loginManager) _loginManager->loginRollback();
        if (!isInGame()) show();
        return;
    }
    if (!pickedAccount) return MurroError::error("LoginScreenManager.resolveConflict", "Picked account is null!");
    if (!_loginManager) return;
    _loginManager->setLoginPrefPlayerId(pickedAccount->getPlayerId());
    login();
}

/// The game that still runs is about to end: nobody should go on playing it.
void LoginScreenManager::login() {
    if (isInGame()) _core->getCurtain()->showLoading();
    if (_loginManager) _loginManager->login();
}

// What must be agreed to

void LoginScreenManager::createGDPRScreen(GDPRFormat* format, const Callback<int>& continueCallback) {
    _userAgreementsManager->createGDPRScreen(format, continueCallback);
}

void LoginScreenManager::createDownloadDataScreen(DownloadDataFormat* format, const Callback<int>& continueCallback) {
    _userAgreementsManager->createDownloadDataScreen(format, continueCallback);
}

void LoginScreenManager::openAgreement(const std::string& popup, const Dynamic& data) {
    hideAllDialogs();
    if (_loginPopupManager) _loginPopupManager->showDialog(popup, data, ON_TOP);
}

void LoginScreenManager::dispose_protected() {
    if (_loginPopupManager) _loginPopupManager->getNode()->dispose();
    _userAgreementsManager->dispose();
    AbstractGameObject::dispose_protected();
}
