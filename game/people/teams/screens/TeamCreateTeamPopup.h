#pragma once
#include "game/screens/AbstractPopup.h"

class Button;
class TextInputWrapper;

/// Founds a team, for coins, or changes the player's own: name, description, picture, who may come, and from which level.
/// Its data: "isEditing".
class TeamCreateTeamPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    void hideTextInputs() override;
    void restoreTextInputs() override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/team_create_team_popup_prototype.xml"; }
    void show_protected() override;
    bool closesBeside() const override { return !_waitingForResponse; }
    void showReady() override;

private:
    void createButtons();
    void invalidate();
    void setTeamLogo(int id);
    void onLvlLeft_handler();
    void onLvlRight_handler();
    void swapOpenType();
    void onChangeLogo_handler();
    void onCreateTeamPopup_handler();
    void awaitAnswer();
    void onSuccess();
    void onFail();

    int _selectedLogoId = -1, _reqLvl = 0, _creationCost = 0;
    bool _isOpen = true, _isEditing = false, _waitingForResponse = false;
    Ref<TextInputWrapper> _tiTeamNameWrapper, _tiTeamDescWrapper;
};
