#pragma once
#include "game/screens/login/AbstractLoginLanguagePopup.h"

/// The ways to play: as a guest, or with an account of somewhere.
class LoginMainPopup : public AbstractLoginLanguagePopup {
protected:
    std::string getViewResourceId() const override { return "assets/loading_new/login_main_popup_prototype.xml"; }
    void show_protected() override;
    bool closeByNativeBackButton() override { return false; }

private:
    void buttonPlay_handler();
    void buttonApple_handler();
    void buttonFacebook_handler();
    void checkFBSession(); // the player is back from there
    void buttonEmail_handler();
};
