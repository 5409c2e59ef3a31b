#pragma once
#include "game/screens/AbstractPopup.h"

/// The player's switches, his language and his account, and the ways to support and to other players.
class SettingsPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    void onClose() override; // the list of languages first
    std::string getViewResourceId() const override { return "assets/popups/settings_popup_prototype.xml"; }
    void show_protected() override;

private:
    struct Switch;
    static const std::vector<Switch>& switches();
    void createSwitches();
    void createLanguages();
    void createButtons();
    void refresh();
    void changeLanguage(const std::string& lang);
    void onBtnSocialFacebookClicked();
    void onBtnLogoutClicked();
    void onBtnFacebookClicked();
    void onBtnAppleClicked();
    void onBtnPortalClicked();
};
