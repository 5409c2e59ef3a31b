#include "game/people/teams/screens/TeamLeaderboardTab.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamList.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/text/WrittenText.h"
#include <iterator>

namespace {

constexpr int BADGE_COLORS[] = {0xEFA900, 0xADABAA, 0x9F4B09}; // gold, silver, bronze
constexpr const char *GLOBAL_STRING = "global", *BADGE_MOBILE_ASSET_BASE = "ui_badge_",
                     *ANCHORED = "team_leaderboard_player_element_holder", *NOTICE = "team_leaderboard_notice";
constexpr int BADGE_SIZE = 180, MARGIN = 28, STRIP = 262;

constexpr const char* TEAM_ROW = "assets/team/team_scrollable_item_prototype.xml";
constexpr const char* PLAYER_ROW = "assets/team/team_player_scrollable_item_prototype.xml";

} // namespace

TeamLeaderboardTab::TeamLeaderboardTab(Core* core, GUIElement* tabPrototypeInstance, ScreenAssetWrapper* assetWrapper)
    : TeamTab(core, tabPrototypeInstance, assetWrapper) {
    getTeamManager()->getTeamDataHandler()->getRequestedToJoinTeamCallback().add(
        bind(this, [this] { invalidateAlreadyAppliedButtons(); }));
    for (const auto& [badge, board] : {std::pair("top_teams_region_select_badge_world", TEAMS_WORLD),
                                       {"top_teams_region_select_badge_local", TEAMS_LOCAL},
                                       {"top_members_region_select_badge_world", MEMBERS_WORLD},
                                       {"top_members_region_select_badge_local", MEMBERS_LOCAL}})
        get(badge)->onMouseUp().add(bind(this, [this, board](const GMouseInput&) {
            if (_state == board && !get(NOTICE)->isVisible()) return;
            _core->getSoundManager()->playSound(SoundManager::SND_BTN);
            select(board);
        }));
}

void TeamLeaderboardTab::invalidate() {
    createList("team_leaderboard_scrollable_part_holder", "team_leaderboard_scrollable_holder");
    _list->onScrolled.add(bind(this, &TeamLeaderboardTab::invalidateOwnRow));
    setupRegionBadges();
    select(TEAMS_WORLD);
}

void TeamLeaderboardTab::destroyScrollables() {
    if (Ref<GUIElement> row = std::exchange(_anchoredRow, nullptr)) row->dispose();
    if (GUIElement* strip = get(ANCHORED)) strip->setVisible(false);
    TeamTab::destroyScrollables();
}

// The boards

std::string TeamLeaderboardTab::getLocalMemberString() const { return getTeamManager()->currentPlayerCountry(); }
std::string TeamLeaderboardTab::getLocalTeamString() const {
    return getTeamManager()->currentPlayerHasTeam() ? getTeamManager()->currentPlayerTeamCountry()
                                                    : getLocalMemberString();
}

void TeamLeaderboardTab::setupRegionBadges() {
    auto badge = [this](const char* element, const std::string& place) {
        TeamVisuals::showPicture(_assetWrapper, get(element), BADGE_MOBILE_ASSET_BASE + toLowerCase(place), BADGE_SIZE);
    };
    badge("top_teams_region_select_badge_world", "world");
    badge("top_members_region_select_badge_world", "world");
    badge("top_teams_region_select_badge_local", getLocalTeamString());
    badge("top_members_region_select_badge_local", getLocalMemberString());
    _assetWrapper->loadAssets();
}

void TeamLeaderboardTab::select(const char* board) {
    _state = board;
    GUIElement* badges = get("leaderboard_left_part_holder");
    badges->setState("default");
    if (_core->getScreenShape()->hasNotch() || _core->getScreenShape()->hasRightNotch()) badges->setState("notch");
    badges->setState(board);
    destroyScrollables();
    _list->scrollToStart();
    get(NOTICE)->setVisible(false);
    int request = ++_request;
    auto teams = bind(this, [this, request](const std::vector<Ref<TeamDef>>& list, int position) {
        if (request == _request) leaderboardTeamDataRetrieved(list, position);
    });
    auto members = bind(this, [this, request](const std::vector<Ref<TeamPlayerDef>>& list, int position) {
        if (request == _request) leaderboardMemberDataRetrieved(list, position);
    });
    auto failed = bind(this, [this, request] {
        if (request == _request) showNotice("CLMA07");
    });
    if (_state == TEAMS_WORLD) getTeamManager()->getLeaderboardTeams(GLOBAL_STRING, teams, failed);
    else if (_state == TEAMS_LOCAL) getTeamManager()->getLeaderboardTeams(getLocalTeamString(), teams, failed);
    else
        getTeamManager()->getLeaderboardMembers(_state == MEMBERS_WORLD ? GLOBAL_STRING : getLocalMemberString(),
                                                members, failed);
}

/// In place of the list. The same badge asks again then.
void TeamLeaderboardTab::showNotice(const char* text) {
    get(NOTICE)->setVisible(true);
    GameHelper::setTextModel(get(NOTICE), LocalizationManager::trans(text));
}

void TeamLeaderboardTab::leaderboardTeamDataRetrieved(const std::vector<Ref<TeamDef>>& teams, int position) {
    const TeamDef* own = getTeamManager()->getCurrentTeam();
    for (const Ref<TeamDef>& team : teams) {
        Row& row = addRow(TEAM_ROW, team, nullptr);
        setRank(row.element, int(_rows.size()) - 1);
        TeamVisuals::showJoinState(*_core, row.element, *team, "team_");
        TeamVisuals::onTap(*_core, row.element, bind(this, [this, id = team->teamId] { showTeam(id); }));
        addButton(row, "team_join_btn",
                  bind(this, [this, held = team] { TeamVisuals::join(*_core, *held, {.appliesInPause = true}); }));
        if (!own || own->teamId != team->teamId) continue;
        _ownRow = row.element;
        if (position < 0) position = int(_rows.size()) - 1;
    }
    if (own) {
        addAnchoredRow(TEAM_ROW);
        TeamVisuals::fillTeam(*_core, _assetWrapper, _anchoredRow, *own);
        _anchoredRow->setState("has_team");
        _anchoredRow->setState("is_my_team");
    }
    finishList(position);
}

void TeamLeaderboardTab::leaderboardMemberDataRetrieved(const std::vector<Ref<TeamPlayerDef>>& players, int position) {
    for (const Ref<TeamPlayerDef>& player : players) {
        Row& row = addRow(PLAYER_ROW, nullptr, player);
        setRank(row.element, int(_rows.size()) - 1);
        TeamVisuals::onTap(*_core, row.element, bind(this, [this, held = player] { showPlayer(held); }));
        if (player->playerId != getMyId()) continue;
        _ownRow = row.element;
        if (position < 0) position = int(_rows.size()) - 1;
    }
    if (const TeamPlayerDef* own = getTeamManager()->getCurrentPlayerDef()) {
        addAnchoredRow(PLAYER_ROW);
        TeamVisuals::fillMember(*_core, _assetWrapper, _anchoredRow, *own);
    }
    finishList(position);
}

void TeamLeaderboardTab::setRank(GUIElement* row, int position) {
    row->setState("is_leaderboards");
    GameHelper::setTextModel(row->getChildByName("team_leaderboard_rank_number", true),
                             position < 0 ? "-" : std::to_string(position + 1));
    if (position < 0 || position >= int(std::size(BADGE_COLORS))) return;
    row->setState("top_three");
    row->getChildByName("team_leaderboard_rank_badge", true)->setColor(BADGE_COLORS[position]);
}

// His own place

void TeamLeaderboardTab::addAnchoredRow(const char* prototype) {
    _anchoredRow = _assetWrapper->createGUIElement(prototype);
    get("team_leaderboard_player_element")->addChild(_anchoredRow);
}

void TeamLeaderboardTab::finishList(int position) {
    if (_anchoredRow) setRank(_anchoredRow, position);
    if (_rows.empty()) showNotice("TEAMEMPTY");
    _list->refresh();
}

void TeamLeaderboardTab::invalidateOwnRow() {
    bool isShown = _anchoredRow && !(_ownRow && _list->isInView(_ownRow));
    get(ANCHORED)->setVisible(isShown);
    get("team_leaderboard_scrollable_mask_wrapper")->setBottom(isShown ? STRIP : MARGIN);
}

void TeamLeaderboardTab::playerNameSuccesfullyEdited() {
    TeamTab::playerNameSuccesfullyEdited();
    if (_anchoredRow)
        showWritten(_anchoredRow->getChildByName("team_player_name", true),
                    getTeamManager()->getCurrentPlayerDef()->playerName);
}
