#pragma once
#include "game/people/teams/TeamPlayerDef.h"
#include "game/screens/AbstractPopup.h"

class Button;
class TeamDef;
class TextInputWrapper;

/// The card of a player, with his team. On his own card the player changes his name and his picture; a player without a
/// team can be invited from his. Its data: "playerData", a `TeamPlayerDef`, and "editedCallback", which gets the new
/// picture's id when the popup closes after a change.
class TeamPlayerDetailPopup : public AbstractPopup {
public:
    static void show(Core& core, TeamPlayerDef* player, const Callback<int>& editedCallback = {});

    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    void hideTextInputs() override;
    void restoreTextInputs() override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/team_player_detail_popup_prototype.xml"; }
    void show_protected() override;
    bool closesBeside() const override { return !_waitingForServer; }
    void showReady() override;

private:
    bool isMe() const;
    void createButtons();
    void teamDataRetrieved(TeamDef* team);
    void invalidatePrototypeStates(); // which parts and buttons show

    // Inviting
    void invalidateInviteStateAndButton(const std::vector<int>& invited);
    void onInvitePlayerHandler();
    void onInviteCancelationPlayerHandler();

    // The name
    void onEditNameHandler();
    void onConfirmNameChangeHandler();
    void editPlayerNameConfirm();
    void awaitName();
    void nameAnswered();
    void setWaiting(bool value, Button* button);

    // The picture
    void showSelectLogoPopup();
    void setPlayerLogo(int id);
    void logoEditFinished();

    Ref<TeamPlayerDef> _playerData;
    int _selectedPlayerPictureId = 0;
    bool _canInvite = false, _canCancelInvite = false, _isEditing = false, _myLogoWasEdited = false;
    bool _waitingForServer = false; // a change is on its way; no other may begin
    Ref<TextInputWrapper> _tiPlayerNameWrapper;
    WeakRef<Button> _editNameButton, _nameChangeConfirmButton, _editLogoButton, _inviteButton, _cancelInviteButton;
};
