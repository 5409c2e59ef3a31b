#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include "client/signals/BaseSignal.h"
#include "game/backend/login/ConflictAccountData.h"
#include <string>

class Core;
class DownloadDataFormat;
class GDPRFormat;
class GNode;
class LoginManager;
class PopupManager;
class UserAgreementManager;

/// What the player sees of the login: he chooses how to play, or between two accounts, and agrees to what must be agreed
/// to. These popups have a manager of their own, since the game's comes only with the game.
class LoginScreenManager : public AbstractGameObject {
public:
    LoginScreenManager(Core* core, LoginManager* loginManager, GNode* node);

    /// Closes what is open, and opens what fits: the conflict, the e-mail form, or the ways to play.
    void show();
    void hide(); // the player is in
    Signal0 onShow, onHide;
    // why the server refused an e-mail login; the form shows it once
    std::string loginMessage;
    static const std::string& getLang() { return _lang; } // chosen here

    void setConflictData(const Dynamic& data) { _conflictData = data; }
    void login(); // as he has chosen
    void resolveConflict(CONFLICT_RESOLUTION resolution, const ConflictAccountData* pickedAccount);

    UserAgreementManager* getUserAgreementsManager() const { return _userAgreementsManager; }
    void createGDPRScreen(GDPRFormat* format, const Callback<int>& continueCallback);
    void createDownloadDataScreen(DownloadDataFormat* format, const Callback<int>& continueCallback);

    LoginManager* getLoginManager() const { return _loginManager; }
    PopupManager* getPopupManager() const { return _loginPopupManager; }
    bool isInGame() const;
    void hideAllDialogs();
    void update(double deltaMs);
    bool back(); // the system's back key; true: somebody took it

protected:
    void dispose_protected() override;

private:
    void openAgreement(const std::string& popup, const Dynamic& data);
    static inline std::string _lang;
    WeakRef<Core> _core;
    WeakRef<LoginManager> _loginManager;
    WeakRef<PopupManager> _loginPopupManager;
    Ref<UserAgreementManager> _userAgreementsManager;
    Dynamic _conflictData;
};
