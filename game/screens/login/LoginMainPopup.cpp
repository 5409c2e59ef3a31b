#include "game/screens/login/LoginMainPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/login/AppleManager.h"
#include "game/backend/login/LoginManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/login/LoginEmailPopup.h"
#include "game/screens/utils/ButtonBase.h"
#include "host/services/INativeStage.h"

static const Register<LoginMainPopup, AbstractLoginLanguagePopup> registered("LoginMainPopup");

void LoginMainPopup::show_protected() {
    addButton(Button::create(getElement("play_btn"), bind(this, &LoginMainPopup::buttonPlay_handler), _core));
    addButton(Button::create(getElement("fb_btn"), bind(this, &LoginMainPopup::buttonFacebook_handler), _core));
    addButton(Button::create(getElement("email_btn"), bind(this, &LoginMainPopup::buttonEmail_handler), _core));
    setText("play_btn_txt", LocalizationManager::transToUpperCase("WPP01"));
    setText("new_player_txt", LocalizationManager::trans("MOB157"));
    setText("player_before_txt", LocalizationManager::trans("MOB148"));
    setText("login_via_txt", LocalizationManager::trans("MOB155"));
    LoginManager* login = getLoginManager();
    if (login && login->getAppleManager() && login->getAppleManager()->loginAvailable()) {
        _prototypeInstance->setState("apple");
        addButton(Button::create(getElement("apple_btn"), bind(this, &LoginMainPopup::buttonApple_handler), _core));
    }
    AbstractLoginLanguagePopup::show_protected();
}

void LoginMainPopup::buttonPlay_handler() {
    Ref<LoginManager> login = getLoginManager();
    if (!login) return;
    if (login->hasNoneLogin()) login->setLoginTypeGuest();
    hideDialog();
    login->login();
}

void LoginMainPopup::buttonApple_handler() {
    Ref<LoginManager> login = getLoginManager();
    if (!login) return;
    AppleManager* apple = login->getAppleManager();
    bool available = apple && apple->loginAvailable();
    if (available) login->setLoginTypeApple();
    else login->setLoginTypeGuest();
    hideDialog();
    if (available) apple->login();
    else login->login();
}

void LoginMainPopup::buttonFacebook_handler() {
    Ref<LoginManager> login = getLoginManager();
    if (!login) return;
    if (login->getFacebookManager()->hasFacebookToken()) {
        hideDialog();
        return login->loginWithFacebook();
    }
    if (GUIElement* shade = getElement("foreground_shade")) shade->setVisible(true);
    if (INativeStage* stage = NativeStageWrapper::instance())
        stage->onActivateSignal.addOnce(
            bind(this, [this] { addTween(GTween::delay(5, bind(this, &LoginMainPopup::checkFBSession))); }));
    login->loginWithFacebook();
}

void LoginMainPopup::checkFBSession() {
    LoginManager* login = getLoginManager();
    if (login && login->getFacebookManager()->hasFacebookToken()) hideDialog();
    else if (GUIElement* shade = getElement("foreground_shade")) shade->setVisible(false); // he may choose again
}

void LoginMainPopup::buttonEmail_handler() {
    LoginManager* login = getLoginManager();
    if (!login || !login->getStoredLogin().empty()) return;
    WeakRef<PopupManager> popups = manager;
    hideDialog();
    if (popups)
        popups->showDialog<LoginEmailPopup>(Dynamic::object({{"inGame", false}}),
                                            {.alwaysOnTop = true, .multiInstance = false});
}
