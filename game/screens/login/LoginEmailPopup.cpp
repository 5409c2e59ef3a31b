#include "game/screens/login/LoginEmailPopup.h"
#include "base/Register.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/login/LoginManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/login/LoginMainPopup.h"
#include "game/screens/login/LoginScreenManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "host/services/TextInputWrapper.h"

static const Register<LoginEmailPopup, AbstractLoginLanguagePopup> registered("LoginEmailPopup");

void LoginEmailPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractLoginLanguagePopup::setup(core, dialogData);
    _inGame = dialogData["inGame"].toBool();
}

void LoginEmailPopup::show_protected() {
    addButton(Button::create(getElement("play_btn"), bind(this, &LoginEmailPopup::buttonPlay_handler), _core));
    addButton(Button::create(getElement("back_btn"), bind(this, &LoginEmailPopup::buttonBack_handler), _core));
    if (GUIElement* label = getElement("play_btn_txt"))
        setText("play_btn_txt", toUpperCase(label->getModel().toText()));
    std::string message;
    if (LoginScreenManager* screens = getLoginScreenManager()) message = std::exchange(screens->loginMessage, "");
    setText("header_txt", message.empty() ? LocalizationManager::trans("MOB156") : message);
    AbstractLoginLanguagePopup::show_protected();
}

/// The fields lie where the form has its inputs, so they wait until it has its place.
void LoginEmailPopup::showReady() {
    AbstractLoginLanguagePopup::showReady();
    auto field = [&](const char* element, bool isPassword) {
        Ref<TextInput> input = make<TextInput>(getElement(element));
        input->displayAsPassword = isPassword;
        Ref<TextInputWrapper> made = make<TextInputWrapper>(input);
        made->setRgbColor(0.35, 0.2, 0.1); // the form is light
        made->onChange().add(bind(this, &LoginEmailPopup::setPlaceHolders));
        made->onEnter().add(bind(this, &LoginEmailPopup::setPlaceHolders));
        return made;
    };
    _email = field("email_input", false);
    _password = field("password_input", true);
    setPlaceHolders();
}

void LoginEmailPopup::setPlaceHolders() {
    setText("email_txt", _email && _email->getText().empty() ? LocalizationManager::transToUpperCase("LOG03") : "");
    setText("password_txt",
            _password && _password->getText().empty() ? LocalizationManager::transToUpperCase("LOG04") : "");
}

void LoginEmailPopup::hideTextInputs() {
    for (const Ref<TextInputWrapper>& field : {_email, _password})
        if (field) field->setVisible(false);
}

void LoginEmailPopup::restoreTextInputs() {
    for (const Ref<TextInputWrapper>& field : {_email, _password})
        if (field) field->setVisible(true);
}

void LoginEmailPopup::hide() {
    AbstractLoginLanguagePopup::hide();
    for (Ref<TextInputWrapper>* field : {&_email, &_password})
        if (Ref<TextInputWrapper> gone = std::exchange(*field, nullptr)) gone->dispose();
}

void LoginEmailPopup::buttonPlay_handler() {
    Ref<LoginManager> login = getLoginManager();
    Ref<LoginScreenManager> screens = getLoginScreenManager();
    if (!login || !screens || !_email || !_password) return;
    std::string email = _email->getText(), password = _password->getText();
    if (email.empty() || password.empty()) return;
    hideDialog();
    login->setStoredLogin(email);
    login->setStoredPassword(password);
    login->setLoginTypeEmailLogin();
    screens->login();
}

void LoginEmailPopup::buttonBack_handler() {
    WeakRef<PopupManager> popups = manager;
    hideDialog();
    if (!_inGame && popups)
        popups->showDialog<LoginMainPopup>(Dynamic::object(), {.alwaysOnTop = true, .multiInstance = false});
}

bool LoginEmailPopup::closeByNativeBackButton() {
    buttonBack_handler();
    return true;
}
