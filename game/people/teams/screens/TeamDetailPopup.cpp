#include "game/people/teams/screens/TeamDetailPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/teams/TeamDef.h"
#include "game/people/teams/TeamPlayerDef.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamList.h"
#include "game/people/teams/screens/TeamMinipopup.h"
#include "game/people/teams/screens/TeamPlayerDetailPopup.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/text/GUITextLabel.h"
#include "gui/text/WrittenText.h"

static const Register<TeamDetailPopup, AbstractPopup> registered("TeamDetailPopup");

static constexpr double SHOW_DELAY = 0.3, PATIENCE = 10; // seconds

void TeamDetailPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

/// It must not stay in the way when the server doesn't answer.
void TeamDetailPopup::show_protected() {
    TeamVisuals::getManager(_core)->getTeamById(
        _data["teamId"].toInt(), bind(this, &TeamDetailPopup::teamDataRetrieved), bind(this, &TeamDetailPopup::giveUp));
    addTween(GTween::delay(PATIENCE, bind(this, &TeamDetailPopup::giveUp)));
}

void TeamDetailPopup::giveUp() {
    if (_teamData || std::exchange(_gaveUp, true)) return;
    TeamMinipopup::showNotice(*_core, "GUI3372", "CLMA07");
    hideDialog();
}

void TeamDetailPopup::teamDataRetrieved(TeamDef* team) {
    if (_teamData || _gaveUp) return;
    _teamData = team;
    initTeamVisual(*team);
    _list = make<TeamList>(getElement("team_detail_scrollable_part_holder"),
                           getElement("team_detail_scrollable_holder"), getPopupCamera(), _assetWrapper);
    for (const Ref<TeamPlayerDef>& player : team->teamPlayers) initPlayerScrollableElement(player);
    _list->refresh();
    addTween(GTween::delay(SHOW_DELAY, bind(this, [this] { AbstractPopup::show_protected(); })));
}

void TeamDetailPopup::initTeamVisual(const TeamDef& team) {
    addButton(Button::create(getElement("team_detail_join_button"),
                             bind(this, &TeamDetailPopup::onTeamDetailJoin_handler), _core));
    addButton(Button::create(getElement("btn_close"), bind(this, &TeamDetailPopup::close), _core));
    auto label = [this](const char* element, const std::string& text) {
        addTextLabel(make<GUITextLabel>(getElement(element), text));
    };
    showWritten(getElement("team_detail_name"), team.teamName);
    setText("team_detail_id_lbl", LocalizationManager::trans("GUI3243"));
    setText("team_detail_type_lbl", LocalizationManager::trans("GUI3229"));
    setText("team_detail_score_lbl", LocalizationManager::trans("GUI3244"));
    setText("team_detail_req_level_lbl", LocalizationManager::trans("GUI3232"));
    label("team_detail_id", std::to_string(team.teamId));
    label("team_detail_score", GameHelper::formatNumber(team.teamScore));
    label("team_detail_type", TeamVisuals::getTypeText(team.isOpen));
    label("team_detail_req_level", std::to_string(team.levelReq));
    showWritten(getElement("team_detail_description"), team.teamDescription);
    setText("team_detail_member_count",
            std::to_string(team.memberCount) + " / " + std::to_string(TeamVisuals::getManager(_core)->getMaxMembers()));
    TeamVisuals::showLogo(*_core, _assetWrapper, getElement("team_detail_logo"), team.teamPictureId);
    TeamVisuals::showJoinState(*_core, _prototypeInstance, team, "team_detail_");
}

void TeamDetailPopup::initPlayerScrollableElement(TeamPlayerDef* player) {
    Ref<GUIElement> row = _assetWrapper->createGUIElement("assets/team/team_player_scrollable_item_prototype.xml");
    _list->getElement()->addChild(row);
    if (player->isTeamLeader) row->setState("is_leader");
    TeamVisuals::fillMember(*_core, _assetWrapper, row, *player);
    if (player->playerId == Dynamic(Session::getUid()).toInt()) _myRow = row;
    TeamVisuals::onTap(*_core, row, bind(this, [this, held = Ref<TeamPlayerDef>(player)] {
        TeamPlayerDetailPopup::show(*_core, held, bind(this, &TeamDetailPopup::invalidateMyPlayerLogo));
    }));
}

void TeamDetailPopup::invalidateMyPlayerLogo(int logoId) {
    if (!_myRow || logoId < 1) return;
    TeamVisuals::showLogo(*_core, _assetWrapper, _myRow->getChildByName("team_player_logo", true), logoId);
    _assetWrapper->loadAssets();
}

void TeamDetailPopup::onTeamDetailJoin_handler() {
    if (TeamVisuals::join(*_core, *_teamData, {})) hideDialog();
}

void TeamDetailPopup::hide() {
    if (_list) _list->dispose();
    AbstractPopup::hide();
}
