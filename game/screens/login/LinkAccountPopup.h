#pragma once
#include "game/screens/AbstractPopup.h"

class LoginManager;

/// Invites a guest to keep his progress with Facebook. Its data: "source" (quest, payment, forced_update), "quest_id".
class LinkAccountPopup : public AbstractPopup {
public:
    static inline const std::string PopupId = "SurveyPopup"; // it takes that one's turn
    void setup(Core* core, const Dynamic& dialogData) override;
    /// From here on the player logs in with Facebook: with its open session, or by its dialog.
    static void connect(LoginManager* login);
    /// For guests only, and where the configuration wants it.
    static void invite(Core* core, const std::string& source, int questId = 0);

protected:
    std::string getViewResourceId() const override { return "assets/popups/link_account_popup_prototype.xml"; }
    void show_protected() override;
    void onClose() override;

private:
    void connectMouseUp_handler();
    void report(const std::string& action) const;
};

/// Asks a guest once more before he connects to Facebook.
class ConfirmFbLoginPopup : public AbstractPopup {
public:
protected:
    std::string getViewResourceId() const override { return "assets/popups/confirm_fb_login_popup_prototype.xml"; }
    void show_protected() override;

private:
    void buttonOkUp_handler();
};
