#include "game/people/teams/screens/TeamJoinTab.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/people/teams/TeamHelper.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamList.h"
#include "game/people/teams/screens/TeamMinipopup.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "host/services/TextInputWrapper.h"

TeamJoinTab::TeamJoinTab(Core* core, GUIElement* tabPrototypeInstance, ScreenAssetWrapper* assetWrapper)
    : TeamTab(core, tabPrototypeInstance, assetWrapper) {
    getTeamManager()->getTeamDataHandler()->getRequestedToJoinTeamCallback().add(
        bind(this, [this] { invalidateAlreadyAppliedButtons(); }));
    _searchButton = Button::create(get("team_join_search_btn"), bind(this, &TeamJoinTab::onSearchBtn_handler), core);
    _cancelSearchButton =
        Button::create(get("team_join_search_cancel_btn"), bind(this, &TeamJoinTab::onSearchCancelBtn_handler), core);
}

void TeamJoinTab::invalidate() {
    restoreTextInputs();
    createList("team_join_scrollable_part_holder", "team_join_scrollable_holder");
    listInvitationsAndRecommendations();
}

// The list

void TeamJoinTab::listInvitationsAndRecommendations() {
    destroyScrollables();
    _list->scrollToStart();
    setSearched(false);
    if (getTeamManager()->currentPlayerHasTeam()) return getRecommendedTeams();
    getTeamManager()->getMyInvites(forThisList(bind(this, &TeamJoinTab::invalidateMyInvites)),
                                   bind(this, &TeamJoinTab::getRecommendedTeams));
}

/// An answer that comes when the list shows something else already counts no more.
TeamsManager::TeamsCallback TeamJoinTab::forThisList(const TeamsManager::TeamsCallback& callback) {
    return bind(this, [this, callback, request = _request](const std::vector<Ref<TeamDef>>& teams) {
        if (request == _request) callback(teams);
    });
}

void TeamJoinTab::invalidateMyInvites(const std::vector<Ref<TeamDef>>& teams) {
    for (const Ref<TeamDef>& team : teams) initInviteTeamScrollableElementVisual(team);
    getRecommendedTeams();
}

void TeamJoinTab::getRecommendedTeams() {
    if (!_searched)
        getTeamManager()->getRecommendedTeams(forThisList(bind(this, &TeamJoinTab::teamDataRetrieved)), noAnswer());
}

/// Whoever searches again may have more luck.
Callback<> TeamJoinTab::noAnswer() {
    return bind(this, [this, request = _request] {
        if (request == _request && _rows.empty()) showNotice("CLMA07");
    });
}

void TeamJoinTab::showNotice(const char* text) {
    GUIElement* notice = get("team_join_no_search_results_found");
    notice->setState("no_results");
    GameHelper::setTextModel(notice, LocalizationManager::trans(text));
}

void TeamJoinTab::teamDataRetrieved(const std::vector<Ref<TeamDef>>& teams) {
    for (const Ref<TeamDef>& team : teams) initJoinTeamScrollableElementVisual(team);
    if (_rows.empty()) showNotice(_searched ? "TEAMNONE" : "TEAMEMPTY");
    _list->refresh();
}

void TeamJoinTab::initInviteTeamScrollableElementVisual(TeamDef* team) {
    Row& row = addRow("assets/team/team_scrollable_invite_prototype.xml", team, nullptr);
    row.isInvite = true;
    // Once it is refused the next one comes under the finger, and a second tap isn't meant for that one.
    row.element->setName("invitation" + std::to_string(team->teamId));
    TeamVisuals::setLabel(row.element, "team_invitation_lbl", LocalizationManager::trans("GUI3526"));
    TeamVisuals::setLabel(row.element, "team_accept_invite_btn_lbl", LocalizationManager::trans("GUI3239"));
    TeamVisuals::onTap(*_core, row.element, bind(this, [this, id = team->teamId] { showTeam(id); }));
    addButton(row, "team_accept_invite_btn",
              bind(this, [this, held = Ref<TeamDef>(team)] { onTeamDetailAcceptInvite_handler(held); }));
    addButton(row, "team_reject_invite_btn",
              bind(this, [this, held = Ref<TeamDef>(team)] { onTeamDetailRejectInvite_handler(held); }));
}

void TeamJoinTab::initJoinTeamScrollableElementVisual(TeamDef* team) {
    Row& row = addRow("assets/team/team_scrollable_item_prototype.xml", team, nullptr);
    TeamVisuals::showJoinState(*_core, row.element, *team, "team_");
    TeamVisuals::onTap(*_core, row.element, bind(this, [this, id = team->teamId] { showTeam(id); }));
    addButton(row, "team_join_btn",
              bind(this, [this, held = Ref<TeamDef>(team)] { TeamVisuals::join(*_core, *held, {}); }));
}

/// Since he was invited, others may have come.
void TeamJoinTab::onTeamDetailAcceptInvite_handler(TeamDef* team) {
    if (!getTeamManager()->canJoin(*team))
        return TeamMinipopup::showNotice(*_core, "GUI3493",
                                         team->memberCount < getTeamManager()->getMaxMembers() ? "GUI3315" : "GUI3314");
    if (getTeamManager()->isNotInProcessOfJoinning() && !getTeamManager()->currentPlayerHasTeam())
        getTeamManager()->acceptInvitation(team);
}

void TeamJoinTab::onTeamDetailRejectInvite_handler(TeamDef* team) {
    getTeamManager()->rejectInvitation(team);
    for (const Row& row : _rows)
        if (row.isInvite && row.team->teamId == team->teamId) return removeRow(row.element);
}

// Searching

void TeamJoinTab::setSearched(bool value) {
    _searched = value;
    ++_request;
    get("team_join_search_cancel_btn")->setVisible(value);
    get("team_join_no_search_results_found")->setState("default");
    if (!value) _tiSearchWrapper->setText("");
}

void TeamJoinTab::onSearchBtn_handler() {
    std::string text = TeamHelper::KeepNameCharacters(_tiSearchWrapper->getText());
    _tiSearchWrapper->setText(text);
    if (text.empty()) return;
    destroyScrollables();
    _list->scrollToStart();
    setSearched(true);
    getTeamManager()->searchTeam(text, forThisList(bind(this, &TeamJoinTab::teamDataRetrieved)), noAnswer());
}

void TeamJoinTab::onSearchCancelBtn_handler() {
    if (_searched) listInvitationsAndRecommendations();
}

void TeamJoinTab::hideTextInputs() {
    if (_tiSearchWrapper) _tiSearchWrapper->setVisible(false);
}

void TeamJoinTab::restoreTextInputs() {
    if (!_tiSearchWrapper) {
        _tiSearchWrapper = make<TextInputWrapper>(make<TextInput>(get("team_join_search_txt")));
        _tiSearchWrapper->setPromptText(LocalizationManager::trans("GUI3240"));
        _tiSearchWrapper->setRgbColor(0.35, 0.2, 0.1);
    }
    _tiSearchWrapper->setVisible(true);
}

void TeamJoinTab::dispose_protected() {
    if (Ref<TextInputWrapper> field = std::exchange(_tiSearchWrapper, nullptr)) field->dispose();
    for (const Ref<Button>& button : {_searchButton, _cancelSearchButton}) button->dispose();
    TeamTab::dispose_protected();
}
