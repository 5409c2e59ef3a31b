#include "game/people/teams/screens/TeamPlayerDetailPopup.h"
#include "base/Lists.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/teams/TeamDef.h"
#include "game/people/teams/TeamHelper.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamMinipopup.h"
#include "game/people/teams/screens/TeamPlayerLogoSelectionPopup.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/text/WrittenText.h"
#include "host/services/TextInputWrapper.h"

static const Register<TeamPlayerDetailPopup, AbstractPopup> registered("TeamPlayerDetailPopup");

static constexpr double SHOW_DELAY = 0.3;
static constexpr int PICTURE_SIZE = 270, TEAM_PICTURE_SIZE = 130;

void TeamPlayerDetailPopup::show(Core& core, TeamPlayerDef* player, const Callback<int>& editedCallback) {
    core.getPopupManager()->showDialog<TeamPlayerDetailPopup>(
        Dynamic::object({{"playerData", player}, {"editedCallback", editedCallback}}), {.alwaysOnTop = true});
}

void TeamPlayerDetailPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _playerData = dialogData["playerData"].to<TeamPlayerDef>();
    TeamsManager* manager = TeamVisuals::getManager(core);
    manager->getInvitesSentByMyTeamRetrievedCallback().add(
        bind(this, &TeamPlayerDetailPopup::invalidateInviteStateAndButton));
    manager->getInvitesSentByMyTeam();
}

bool TeamPlayerDetailPopup::isMe() const { return std::to_string(_playerData->playerId) == Session::getUid(); }

void TeamPlayerDetailPopup::show_protected() {
    TeamsManager* manager = TeamVisuals::getManager(_core);
    showWritten(getElement("team_player_detail_name"), _playerData->playerName);
    setText("team_player_detail_level", std::to_string(_playerData->playerLevel));
    setText("team_player_detail_score", GameHelper::formatNumber(_playerData->playerScore));
    TeamVisuals::fillScoreInfo(_prototypeInstance);
    getElement("info_bubble")->onMouseDown().add(bind(this, [this](const GMouseInput&) {
        getElement("info_bubble")->setVisible(false);
    }));
    _selectedPlayerPictureId = _playerData->playerPictureId;
    TeamVisuals::showLogo(*_core, _assetWrapper, getElement("team_player_detail_logo"), _selectedPlayerPictureId,
                          PICTURE_SIZE);
    if (_playerData->teamId)
        manager->getTeamById(_playerData->teamId, bind(this, &TeamPlayerDetailPopup::teamDataRetrieved), {});
    createButtons();
    invalidateInviteStateAndButton(manager->invitationCanBeCanceled(_playerData->playerId)
                                       ? std::vector{_playerData->playerId}
                                       : std::vector<int>());
    if (isMe() && manager->isRenaming()) awaitName(); // he has closed the card before the answer came
    _assetWrapper->loadAssets();
    addTween(GTween::delay(SHOW_DELAY, bind(this, [this] { AbstractPopup::show_protected(); })));
}

void TeamPlayerDetailPopup::createButtons() {
    auto button = [this](const char* element, const Callback<>& action) {
        return addButton(Button::create(getElement(element), action, _core));
    };
    button("btn_close", bind(this, &TeamPlayerDetailPopup::close));
    button("team_player_detail_score_info_holder",
           bind(this, [this] { getElement("info_bubble")->setVisible(!getElement("info_bubble")->isVisible()); }));
    _editLogoButton = button("team_player_edit_logo_button", bind(this, &TeamPlayerDetailPopup::showSelectLogoPopup));
    _editNameButton =
        button("team_player_detail_name_change_btn", bind(this, &TeamPlayerDetailPopup::onEditNameHandler));
    _nameChangeConfirmButton = button("team_player_detail_name_change_confirm_btn",
                                      bind(this, &TeamPlayerDetailPopup::onConfirmNameChangeHandler));
    _inviteButton = button("team_player_detail_invite_btn", bind(this, &TeamPlayerDetailPopup::onInvitePlayerHandler));
    _cancelInviteButton = button("team_player_detail_cancel_invite_btn",
                                 bind(this, &TeamPlayerDetailPopup::onInviteCancelationPlayerHandler));
}

void TeamPlayerDetailPopup::teamDataRetrieved(TeamDef* team) {
    if (!team || team->teamId != _playerData->teamId) return;
    showWritten(getElement("team_player_detail_team_name"), team->teamName);
    setText("team_player_detail_team_score", GameHelper::formatNumber(team->teamScore));
    TeamVisuals::showLogo(*_core, _assetWrapper, getElement("team_player_detail_team_logo"), team->teamPictureId,
                          TEAM_PICTURE_SIZE);
    _assetWrapper->loadAssets();
}

void TeamPlayerDetailPopup::invalidatePrototypeStates() {
    if (!_prototypeInstance) return;
    _prototypeInstance->setState("default");
    if (!_playerData->teamId) _prototypeInstance->setState("no_team");
    if (_isEditing) _prototypeInstance->setState("is_editing");
    if (_canInvite || _canCancelInvite) _prototypeInstance->setState("larger_height");
    if (_tiPlayerNameWrapper) _tiPlayerNameWrapper->setVisible(_isEditing);
    _nameChangeConfirmButton->setVisible(_isEditing);
    _editNameButton->setVisible(isMe() && !_isEditing);
    _editLogoButton->setVisible(isMe());
    _inviteButton->setVisible(_canInvite);
    _cancelInviteButton->setVisible(_canCancelInvite);
}

// Inviting

void TeamPlayerDetailPopup::invalidateInviteStateAndButton(const std::vector<int>& invited) {
    bool isInvited = contains(invited, _playerData->playerId);
    bool isFree = !isMe() && !_playerData->teamId && TeamVisuals::getManager(_core)->currentPlayerCanInvite();
    _canInvite = isFree && !isInvited;
    _canCancelInvite = isFree && isInvited;
    invalidatePrototypeStates();
}

void TeamPlayerDetailPopup::onInvitePlayerHandler() {
    TeamMinipopup::ask(*_core, "GUI3523", _playerData->playerName, bind(this, [this] {
        TeamVisuals::getManager(_core)->invitePlayerHandler(_playerData->playerId);
        invalidateInviteStateAndButton({_playerData->playerId});
    }));
}

void TeamPlayerDetailPopup::onInviteCancelationPlayerHandler() {
    TeamMinipopup::ask(*_core, "GUI3525", _playerData->playerName, bind(this, [this] {
        TeamVisuals::getManager(_core)->cancelInvitation(_playerData->playerId);
        invalidateInviteStateAndButton({});
    }));
}

// The name: once for free, then for gems

/// The field lies where the card has its place for it, so it waits until the card stands.
void TeamPlayerDetailPopup::showReady() {
    AbstractPopup::showReady();
    if (!isMe()) return;
    _tiPlayerNameWrapper = make<TextInputWrapper>(make<TextInput>(getElement("team_player_detail_name_editing")));
    _tiPlayerNameWrapper->setRgbColor(0.35, 0.2, 0.1);
    _tiPlayerNameWrapper->setVisible(false);
}

void TeamPlayerDetailPopup::onEditNameHandler() {
    if (_waitingForServer || !_tiPlayerNameWrapper) return;
    _isEditing = true;
    invalidatePrototypeStates();
    _tiPlayerNameWrapper->setText(_playerData->playerName);
}

void TeamPlayerDetailPopup::onConfirmNameChangeHandler() {
    if (_waitingForServer) return;
    std::string name = cleanWritten(_tiPlayerNameWrapper->getText());
    if (name == _playerData->playerName) return TeamMinipopup::showNotice(*_core, "GUI3360", "GUI3500");
    if (!TeamHelper::NameMemberStringCharsAreOk(name) || !TeamHelper::PlayerNameStringLengthIsOk(name))
        return TeamMinipopup::showNotice(*_core, "GUI3360", "GUI3362");
    bool isFree = TeamVisuals::getManager(_core)->canChangePlayerNameForFree();
    int price = _core->getLoadersManager()->getConfigsLoader()->getTeamsMemberNameChangePrice();
    TeamMinipopup::ask(
        *_core, "GUI3374", name, bind(this, &TeamPlayerDetailPopup::editPlayerNameConfirm),
        Dynamic::object({{"gemButton", !isFree},
                         {"yesText", isFree ? LocalizationManager::trans("GUI3816") : std::to_string(price)}}));
}

void TeamPlayerDetailPopup::editPlayerNameConfirm() {
    _isEditing = false;
    invalidatePrototypeStates();
    awaitName();
    TeamVisuals::getManager(_core)->editPlayerName(cleanWritten(_tiPlayerNameWrapper->getText()));
}

void TeamPlayerDetailPopup::awaitName() {
    TeamsManager* manager = TeamVisuals::getManager(_core);
    manager->getMemberNameEditFail().add(bind(this, &TeamPlayerDetailPopup::nameAnswered));
    manager->getMemberNameEditSuccess().add(bind(this, &TeamPlayerDetailPopup::nameAnswered));
    setWaiting(true, _editNameButton);
    getElement("team_player_detail_name_change_icon")->setState("waiting_for_server");
}

/// The manager says why it can't be had.
void TeamPlayerDetailPopup::nameAnswered() {
    setWaiting(false, _editNameButton);
    _playerData->playerName = TeamVisuals::getManager(_core)->getCurrentPlayerDef()->playerName;
    showWritten(getElement("team_player_detail_name"), _playerData->playerName);
}

void TeamPlayerDetailPopup::setWaiting(bool value, Button* button) {
    _waitingForServer = value;
    invalidatePrototypeStates();
    button->setEnabledWithGrayscale(!value);
}

// The picture

void TeamPlayerDetailPopup::showSelectLogoPopup() {
    if (_waitingForServer) return;
    _core->getPopupManager()->showDialog<TeamPlayerLogoSelectionPopup>(
        Dynamic::object({{"playerMode", true},
                         {"selectedId", _selectedPlayerPictureId},
                         {"callback", bind(this, &TeamPlayerDetailPopup::setPlayerLogo)}}),
        {.alwaysOnTop = true});
}

void TeamPlayerDetailPopup::setPlayerLogo(int id) {
    if (id < 1) return;
    _selectedPlayerPictureId = id;
    _playerData->playerPictureId = id; // for the next time that he opens his card
    _myLogoWasEdited = true;
    TeamVisuals::showLogo(*_core, _assetWrapper, getElement("team_player_detail_logo"), id, PICTURE_SIZE);
    _assetWrapper->loadAssets();
    setWaiting(true, _editLogoButton);
    setText("team_player_edit_logo_button_label", LocalizationManager::trans("GUI3466"));
    TeamVisuals::getManager(_core)->editPlayerLogo(id, bind(this, &TeamPlayerDetailPopup::logoEditFinished));
}

void TeamPlayerDetailPopup::logoEditFinished() {
    setWaiting(false, _editLogoButton);
    setText("team_player_edit_logo_button_label", LocalizationManager::trans("GUI3237"));
}

// Closing

void TeamPlayerDetailPopup::hideTextInputs() {
    if (_tiPlayerNameWrapper) _tiPlayerNameWrapper->setVisible(false);
}

void TeamPlayerDetailPopup::restoreTextInputs() {
    if (_tiPlayerNameWrapper) _tiPlayerNameWrapper->setVisible(_isEditing);
}

void TeamPlayerDetailPopup::hide() {
    AbstractPopup::hide();
    if (Ref<TextInputWrapper> gone = std::exchange(_tiPlayerNameWrapper, nullptr)) gone->dispose();
    if (std::exchange(_myLogoWasEdited, false)) _data["editedCallback"](_selectedPlayerPictureId);
}
