/*
 * Declares the team tab on which a player picks a name and a picture, with handlers for its
 * buttons and for the manager's answer.
 */
#pragma once
#include "game/people/teams/screens/TeamTab.h"

class Button;
class TextInputWrapper;

/// Where a player who is new to the teams chooses his name and his picture.
class TeamCreatePlayerTab : public TeamTab {
public:
    TeamCreatePlayerTab(Core* core, GUIElement* tabPrototypeInstance, ScreenAssetWrapper* assetWrapper);
    void invalidate() override;
    void hideTextInputs() override;
    void restoreTextInputs() override;

protected:
    void dispose_protected() override;

private:
    void createBtn_handler();
    void createBtnConfirmed_handler();
    void onMemberSuccessCreate();
    void onMemberFailCreate(const std::string& reason);
    void onChangeLogo_handler();
    void setPlayerLogo(int id);

    // Null until restoreTextInputs() first runs, and again after disposal.
    Ref<TextInputWrapper> _tiPlayerNameWrapper;
    // Below 1: none chosen yet.
    int _selectedPlayerPictureId = -1;
    // True from the player's consent until success or failure is reported.
    bool _waitingForCreatePlayerResponse = false;
    Ref<Button> _changeLogoButton, _createPlayerConfirmButton;
};
