#include "game/people/teams/screens/TeamTab.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamDetailPopup.h"
#include "game/people/teams/screens/TeamList.h"
#include "game/people/teams/screens/TeamPlayerDetailPopup.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/ButtonBase.h"
#include "gui/text/WrittenText.h"
#include <algorithm>

TeamTab::TeamTab(Core* core, GUIElement* tabPrototypeInstance, ScreenAssetWrapper* assetWrapper)
    : _core(core), _tabPrototypeInstance(tabPrototypeInstance), _assetWrapper(assetWrapper) {
    getTeamManager()->getMemberNameEditSuccess().add(bind(this, [this] { playerNameSuccesfullyEdited(); }));
    core->getScreenShape()->onNotchChanged.add(bind(this, [this] {
        constexpr double LAID_OUT = 0.1; // seconds: a wider screen makes long messages lower
        GTween::delay(LAID_OUT, bind(this, [this] {
                          if (_list) _list->refresh();
                      }));
    }));
}

GUIElement* TeamTab::get(const char* name) const {
    return _tabPrototypeInstance ? _tabPrototypeInstance->getChildByName(name, true) : nullptr;
}
TeamsManager* TeamTab::getTeamManager() const { return TeamVisuals::getManager(_core); }
int TeamTab::getMyId() const { return Dynamic(Session::getUid()).toInt(); }

// Rows

void TeamTab::createList(const char* area, const char* holder) {
    destroyScrollables();
    if (!_list) _list = make<TeamList>(get(area), get(holder), _core->getUiCamera(), _assetWrapper);
    _list->scrollToStart();
}

void TeamTab::destroyScrollables() {
    for (const Row& row : std::exchange(_rows, {})) {
        for (const Ref<ButtonBase>& button : row.buttons) button->dispose();
        row.element->dispose();
    }
}

TeamTab::Row& TeamTab::addRow(const char* prototype, TeamDef* team, TeamPlayerDef* player) {
    Row& row = _rows.emplace_back();
    row.element = _assetWrapper->createGUIElement(prototype);
    row.team = team;
    row.player = player;
    _list->getElement()->addChild(row.element);
    if (player) TeamVisuals::fillMember(*_core, _assetWrapper, row.element, *player);
    if (team) TeamVisuals::fillTeam(*_core, _assetWrapper, row.element, *team);
    if (team && getTeamManager()->getCurrentTeam() && getTeamManager()->getCurrentTeam()->teamId == team->teamId)
        row.element->setState("is_my_team");
    return row;
}

void TeamTab::removeRow(const GUIElement* element) {
    auto found = std::find_if(_rows.begin(), _rows.end(), [&](const Row& row) { return row.element == element; });
    if (found == _rows.end()) return;
    for (const Ref<ButtonBase>& button : found->buttons) button->dispose();
    found->element->dispose();
    _rows.erase(found);
    _list->refresh();
}

void TeamTab::addButton(Row& row, const char* element, const Callback<>& action) {
    row.buttons.push_back(Button::create(row.element->getChildByName(element, true), action, _core));
}

void TeamTab::showTeam(int teamId) {
    _core->getPopupManager()->showDialog<TeamDetailPopup>(Dynamic::object({{"teamId", teamId}}));
}
void TeamTab::showPlayer(TeamPlayerDef* player) {
    TeamPlayerDetailPopup::show(*_core, player, bind(this, &TeamTab::invalidateMyPlayerLogo));
}

// What changes while it is open

void TeamTab::playerNameSuccesfullyEdited() {
    for (Row& row : _rows)
        if (row.player && row.player->playerId == getMyId()) {
            row.player = getTeamManager()->getCurrentPlayerDef();
            showWritten(row.element->getChildByName("team_player_name", true), row.player->playerName);
        }
}

void TeamTab::invalidateMyPlayerLogo(int logoId) {
    if (logoId < 1) return;
    for (const Row& row : _rows)
        if (row.player && row.player->playerId == getMyId()) {
            row.player->playerPictureId = logoId;
            TeamVisuals::showLogo(*_core, _assetWrapper, row.element->getChildByName("team_player_logo", true), logoId);
        }
    if (GUIElement* own = get("team_leaderboard_player_element")) // the pinned row is always his
        TeamVisuals::showLogo(*_core, _assetWrapper, own->getChildByName("team_player_logo", true), logoId);
    _assetWrapper->loadAssets();
}

void TeamTab::invalidateAlreadyAppliedButtons() {
    if (getTeamManager()->currentPlayerHasTeam()) return;
    for (const Row& row : _rows)
        if (row.team && getTeamManager()->getTeamDataHandler()->alreadyAppliedToTeam(row.team)) {
            TeamVisuals::setLabel(row.element, "team_already_applied_lbl", LocalizationManager::trans("GUI3356"));
            row.element->setState("already_applied");
        }
}

void TeamTab::dispose_protected() {
    destroyScrollables();
    if (_list) _list->dispose();
    if (_tabPrototypeInstance) _tabPrototypeInstance->dispose();
    AbstractGameObject::dispose_protected();
}
