#pragma once
#include "game/screens/login/AbstractLoginLanguagePopup.h"

class TextInputWrapper;

/// The form for an account with an e-mail address. The server judges what is filled in.
class LoginEmailPopup : public AbstractLoginLanguagePopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    void hideTextInputs() override;
    void restoreTextInputs() override;

protected:
    std::string getViewResourceId() const override { return "assets/loading_new/login_email_popup_prototype.xml"; }
    void show_protected() override;
    void showReady() override;
    bool closeByNativeBackButton() override;

private:
    void setPlaceHolders();
    void buttonPlay_handler();
    void buttonBack_handler();
    Ref<TextInputWrapper> _email, _password;
    bool _inGame = false;
};
