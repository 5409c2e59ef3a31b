#include "game/people/teams/screens/TeamMyTab.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamCreateTeamPopup.h"
#include "game/people/teams/screens/TeamList.h"
#include "game/people/teams/screens/TeamMinipopup.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/text/WrittenText.h"

TeamMyTab::TeamMyTab(Core* core, GUIElement* tabPrototypeInstance, ScreenAssetWrapper* assetWrapper)
    : TeamTab(core, tabPrototypeInstance, assetWrapper) {
    auto button = [&](const char* element, void (TeamMyTab::*action)()) {
        _buttons.push_back(Button::create(get(element), bind(this, action), core));
    };
    button("team_my_leave_button", &TeamMyTab::leaveMyTeamBtn_handler);
    button("team_my_edit_button", &TeamMyTab::editMyTeamBtn_handler);
    button("team_my_detail_score_info_holder", &TeamMyTab::toggleInfoBubbleMyTeam_handler);
    button("team_create_team_btn", &TeamMyTab::onCreateTeam_handler);
    get("info_bubble")->onMouseDown().add(bind(this, [this](const GMouseInput&) {
        get("info_bubble")->setVisible(false);
    }));
    TeamVisuals::fillScoreInfo(tabPrototypeInstance);
    getTeamManager()->getTeamDataHandler()->getCurrentPlayerParsedCallback().add(bind(this, &TeamMyTab::showMyTeam));
}

void TeamMyTab::invalidate() {
    createList("team_my_right_holder", "team_my_scrollable_holder");
    get("info_bubble")->setVisible(false);
    if (!getTeamManager()->currentPlayerHasTeam()) return;
    _isOpen = true;
    showMyTeam();
    getTeamManager()->getCurrentPlayer();
}

void TeamMyTab::destroyScrollables() {
    _isOpen = false;
    _shown.clear();
    TeamTab::destroyScrollables();
}

/// All that the page tells of a team.
static std::string describe(const TeamDef& team) {
    Dynamic all = Dynamic::array();
    for (const Dynamic& value :
         {Dynamic(team.teamId), Dynamic(team.teamName), Dynamic(team.teamDescription), Dynamic(team.teamScore),
          Dynamic(team.isOpen), Dynamic(team.levelReq), Dynamic(team.memberCount), Dynamic(team.teamPictureId)})
        all.push(value);
    for (const Ref<TeamPlayerDef>& player : team.teamPlayers)
        for (const Dynamic& value :
             {Dynamic(player->playerId), Dynamic(player->playerName), Dynamic(player->playerLevel),
              Dynamic(player->playerScore), Dynamic(player->playerPictureId), Dynamic(player->isTeamLeader)})
            all.push(value);
    return all.toJson();
}

/// Others may have come or gone since. Without news the list stays where it is.
void TeamMyTab::showMyTeam() {
    Ref<TeamDef> team = getTeamManager()->getCurrentTeam();
    if (!_isOpen || !team || _shown == describe(*team)) return;
    double place = _list->getElement()->getAnchorY();
    destroyScrollables();
    _isOpen = true;
    _shown = describe(*team);
    if (!getTeamManager()->currentPlayerIsLeader() || team->memberCount < 2) _isTransferringLeadership = false;
    for (const Ref<TeamPlayerDef>& player : team->teamPlayers) initPlayerScrollableElement(player);
    initMyTeamTabVisual(*team);
    _list->getElement()->setAnchorY(place);
    _list->refresh();
}

void TeamMyTab::initPlayerScrollableElement(TeamPlayerDef* player) {
    Row& row = addRow("assets/team/team_player_scrollable_item_prototype.xml", nullptr, player);
    invalidateRow(row);
    TeamVisuals::onTap(*_core, row.element,
                       bind(this, [this, held = Ref<TeamPlayerDef>(player)] { showPlayer(held); }));
    addButton(row, "team_player_leader_kick_member", bind(this, [this, held = Ref<TeamPlayerDef>(player)] {
                  TeamMinipopup::ask(*_core, "GUI3420", held->playerName,
                                     bind(this, [this, id = held->playerId] { kickPlayerConfirmed(id); }),
                                     Dynamic::object({{"switchButtons", true}}));
              }));
}

void TeamMyTab::invalidateRow(const Row& row) {
    bool isMe = row.player->playerId == getMyId();
    row.element->setState("default");
    if (isMe) row.element->setState("is_me");
    if (row.player->isTeamLeader) row.element->setState("is_leader");
    else if (!isMe && getTeamManager()->currentPlayerIsLeaderOfPlayerTeamById(row.player->playerId))
        row.element->setState(_isTransferringLeadership ? "is_transferring" : "can_be_kicked");
}

// The card

void TeamMyTab::initMyTeamTabVisual(const TeamDef& team) {
    GUIElement* card = get("team_my_left_part");
    card->setState(getTeamManager()->currentPlayerIsLeader() ? "is_leader" : "is_member");
    showWritten(get("team_my_name"), team.teamName);
    showWritten(get("team_my_description"), team.teamDescription);
    auto text = [this](const char* element, const std::string& value) {
        GameHelper::setTextModel(get(element), value);
    };
    text("team_my_score", GameHelper::formatNumber(team.teamScore));
    text("team_my_id", std::to_string(team.teamId));
    text("team_my_type", TeamVisuals::getTypeText(team.isOpen));
    text("team_my_req_level", std::to_string(team.levelReq));
    text("team_my_member_count",
         std::to_string(team.memberCount) + " / " + std::to_string(getTeamManager()->getMaxMembers()));
    TeamVisuals::showLogo(*_core, _assetWrapper, get("team_my_logo"), team.teamPictureId);
    invalidateLeaveButton();
    _assetWrapper->loadAssets();
}

/// A leader who isn't alone must find a successor before he can go.
void TeamMyTab::invalidateLeaveButton() {
    const TeamsManager& manager = *getTeamManager();
    const char* text = !manager.currentPlayerIsLeader()            ? "GUI3316"
                       : manager.getCurrentTeam()->memberCount < 2 ? "GUI3317"
                       : _isTransferringLeadership                 ? "GUI3319"
                                                                   : "GUI3318";
    TeamVisuals::setLabel(get("team_my_left_part"), "team_my_leave_button_label", LocalizationManager::trans(text));
}

void TeamMyTab::toggleInfoBubbleMyTeam_handler() { get("info_bubble")->setVisible(!get("info_bubble")->isVisible()); }

bool TeamMyTab::closePanel() {
    GUIElement* bubble = _isOpen && _core->getActiveScreen() == ScreenType::TEAM ? get("info_bubble") : nullptr;
    bool isOpen = bubble && bubble->isVisible();
    if (isOpen) toggleInfoBubbleMyTeam_handler();
    return isOpen;
}

// Founding and changing

void TeamMyTab::onCreateTeam_handler() {
    if (getTeamManager()->isJoinCooldownRunning())
        return TeamMinipopup::showWait(*_core, bind(getTeamManager(), &TeamsManager::onUpdateCreateWarningPopup));
    _core->getPopupManager()->showDialog<TeamCreateTeamPopup>(Dynamic::object({{"isEditing", false}}));
}

void TeamMyTab::editMyTeamBtn_handler() {
    if (!getTeamManager()->getCurrentTeam()) return; // he has just dissolved it
    _core->getPopupManager()->showDialog<TeamCreateTeamPopup>(Dynamic::object({{"isEditing", true}}));
}

// Leaving

void TeamMyTab::leaveMyTeamBtn_handler() {
    TeamsManager* manager = getTeamManager();
    const TeamDef* team = manager->getCurrentTeam();
    if (!team) return;
    bool isLeader = manager->currentPlayerIsLeader();
    if (isLeader && team->memberCount > 1) return changeTransferringLeadership();
    Dynamic notice = Dynamic::object(
        {{"noticeText", LocalizationManager::trans("GUI3495", {manager->getJoinCooldownHoursDuration()})}});
    if (isLeader)
        TeamMinipopup::ask(*_core, "GUI3317", LocalizationManager::trans("GUI3380") + " " + team->teamName,
                           bind(manager, [manager] { manager->deleteCurrentTeam(); }), notice);
    else
        TeamMinipopup::ask(*_core, "GUI3316", team->teamName, bind(manager, [manager] { manager->leaveCurrentTeam(); }),
                           notice);
}

void TeamMyTab::changeTransferringLeadership() {
    _isTransferringLeadership = !_isTransferringLeadership;
    for (const Row& row : _rows) invalidateRow(row);
    invalidateLeaveButton();
}

void TeamMyTab::showPlayer(TeamPlayerDef* player) {
    if (!_isTransferringLeadership) return TeamTab::showPlayer(player);
    if (player->playerId != getMyId())
        TeamMinipopup::ask(*_core, "GUI3318", player->playerName,
                           bind(this, [this, id = player->playerId] { transferLeadershipConfirmed(id); }));
}

void TeamMyTab::transferLeadershipConfirmed(int playerId) {
    TeamPlayerDef* leader = playerId > 0 ? getTeamManager()->transferLeadership(playerId) : nullptr;
    if (!leader) return;
    _isTransferringLeadership = false;
    for (const Row& row : _rows) {
        row.player->isTeamLeader = row.player->playerId == leader->playerId;
        invalidateRow(row);
    }
    initMyTeamTabVisual(*getTeamManager()->getCurrentTeam());
}

void TeamMyTab::kickPlayerConfirmed(int playerId) {
    if (playerId < 1) return;
    getTeamManager()->removePlayerFromTeam(playerId);
    for (size_t i = 0; i < _rows.size(); ++i)
        if (_rows[i].player->playerId == playerId) {
            removeRow(_rows[i].element);
            return initMyTeamTabVisual(*getTeamManager()->getCurrentTeam());
        }
}

void TeamMyTab::dispose_protected() {
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    TeamTab::dispose_protected();
}
