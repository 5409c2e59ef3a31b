#include "game/people/teams/chest/TeamChestScreen.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamChestsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/chest/TeamChestChestAnimation.h"
#include "game/people/teams/chest/TeamChestManager.h"
#include "game/people/teams/chest/TeamChestTaskCard.h"
#include "game/people/teams/chest/TeamChestTaskManager.h"
#include "game/people/teams/screens/TeamList.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/text/WrittenText.h"
#include <algorithm>

static const Register<TeamChestScreen, AbstractScreen> registered("TeamChestScreen");

static constexpr double BAR = 740;
static constexpr double ROW = 138, COLUMN = 795; // members stand two by two
static constexpr int MEMBER_PICTURE = 96;

std::string TeamChestScreen::getTopTitle() const { return LocalizationManager::trans("TCH000"); }
Ref<ScreenAssetWrapper> TeamChestScreen::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core.get(), "TeamChestAssetWrapper");
}
IMurroCameraController* TeamChestScreen::getCamera() const { return _core->getUiCameraNew(); }
TeamChestManager& TeamChestScreen::manager() const { return *_core->getGameManagers()->getTeamChestManager(); }

void TeamChestScreen::showStart() {
    if (!manager().isRunning()) {
        showEnd();
        _core->back();
        return;
    }
    _view = setContent("assets/team/chest/team_chest_prototype.xml");
    _core->setTitle(getTopTitle());
    auto addButton = [this](const std::string& name, const Callback<>& click) {
        _buttons.push_back(Button::create(getGUIElement(name), click, _core));
    };
    addButton("btn_back", bind(this, [this] { handleSystemBackButton(); }));
    for (const std::string tab : {TAB_TASKS, TAB_REWARDS, TAB_LEADERBOARD_TEAM, TAB_INFO})
        addButton(tab + "_tab_button", bind(this, [this, tab] { openTab(tab); }));
    AssetSkin::show(getGUIElement("map_token_asset"),
                    _assetWrapper->createAsset(TeamChestTaskCard::TOKEN, false, TeamChestTaskCard::PICTURES), 80);
    manager().onStateChanged.add(bind(this, &TeamChestScreen::invalidate));
    if (manager().getTaskManager())
        manager().getTaskManager()->getTaskChangedCallback().add(bind(this, &TeamChestScreen::refreshTasks));
    getGUIElement("leaderboard_team_holder")
        ->addChild(_assetWrapper->createGUIElement("assets/team/chest/team_chest_leaderboard_team_prototype.xml"));
    _members = make<TeamList>(getGUIElement("leaderboard_team_holder"), getGUIElement("chest_members"), getCamera(),
                              _assetWrapper.get());
    _chestSpine = make<TeamChestChestAnimation>(getGUIElement("spine_holder"), _core);
    addButton("chest_touch", bind(this, [this] { _chestSpine->showOpenChestAnimation(); }));
    refreshTasks();
    openTab(_currentTab);
    showEnd();
}

void TeamChestScreen::fitScreen() {
    if (!_view) return;
    constexpr double EDGE = 40, TABS = 230;
    const ScreenShape& shape = *_core->getScreenShape();
    getGUIElement("btn_back")->setAnchorX(EDGE + shape.getLeftNotch());
    getGUIElement("tabs")->setAnchorX(TABS + shape.getLeftNotch());
    getGUIElement("counters")->setAnchorX(-EDGE - shape.getRightNotch());
    _members->refresh();
}

void TeamChestScreen::openTab(const std::string& tab) {
    _currentTab = tab;
    _view->setState(tab);
    if (tab == TAB_REWARDS) refreshChest();
    if (tab == TAB_LEADERBOARD_TEAM) refreshMembers();
    refreshTime();
    _assetWrapper->loadAssets();
}

void TeamChestScreen::invalidate() {
    if (manager().isRunning()) refreshTasks();
    else _core->back();
}

/// Who comes in the last hours may have none.
void TeamChestScreen::refreshTasks() {
    if (!_view) return;
    std::vector<TaskDef> tasks =
        manager().getTaskManager() ? manager().getTaskManager()->getTasks() : std::vector<TaskDef>();
    TaskCard::showAll(_taskClips, tasks, [this] {
        return make<TeamChestTaskCard>(_core, _assetWrapper, getGUIElement("task_holder"),
                                       getGUIElement("map_token_target"));
    });
    getGUIElement("no_tasks_text")->setModel(tasks.empty() ? LocalizationManager::trans("TCH012") : "");
    getGUIElement("map_token_text")->setModel(GameHelper::formatNumber(manager().getMapTokens()));
    _assetWrapper->loadAssets();
}

void TeamChestScreen::refreshChest() {
    TeamChestManager::Chest chest = manager().getChest();
    TeamChestChestsLoaderCSV& chests = _core->getLoadersManager()->getTeamChestsLoader()->chests();
    GameHelper::setTextModel(getGUIElement("chest_name_text"), LocalizationManager::trans(chests.getNameLoc(chest.id)));
    GameHelper::setTextModel(getGUIElement("chest_progress_text"), GameHelper::formatNumber(chest.tokens) + " / " +
                                                                       GameHelper::formatNumber(chest.maxTokens));
    GameHelper::setTextModel(
        getGUIElement("filled_text"),
        chest.filledBefore ? LocalizationManager::trans("TCH013", {std::to_string(chest.filledBefore)}) : "");
    getGUIElement("progress_bar_chest")->setVisible(chest.tokens > 0);
    getGUIElement("progress_bar_chest")
        ->setPreferredWidth(chest.maxTokens ? roundHalfUp(BAR * chest.tokens / chest.maxTokens) : 0);
    _chestSpine->displayChest(chest.id);
    if (chest.filledBefore) _chestSpine->showOpenChestAnimation(); // his team has filled one
    getGUIElement("chest_rewards")->disposeChildren();
    for (const ItemDef& reward : chests.getRewardsByRegion(_core->getDataManager()->getLastRegion(), chest.id)) {
        Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(reward, false);
        tile->setupReward(*_core->getLoadersManager(), *_assetWrapper);
        getGUIElement("chest_rewards")->addChild(tile->getElement());
    }
}

/// Who has done most for the team stands first.
void TeamChestScreen::refreshMembers() {
    GUIElement* list = getGUIElement("chest_members");
    list->disposeChildren();
    const TeamDef* team = _core->getGameManagers()->getTeamsManager()->getCurrentTeam();
    std::vector<Ref<TeamPlayerDef>> members = team ? team->teamPlayers : std::vector<Ref<TeamPlayerDef>>();
    std::stable_sort(members.begin(), members.end(),
                     [](const auto& a, const auto& b) { return a->playerScore > b->playerScore; });
    for (size_t i = 0; i < members.size(); ++i) {
        Ref<GUIElement> row = _assetWrapper->createGUIElement("assets/team/chest/team_chest_member_prototype.xml");
        const TeamPlayerDef& member = *members[i];
        GameHelper::setTextModel(row->getChildByName("member_rank", true), std::to_string(i + 1));
        showWritten(row->getChildByName("member_name", true), member.playerName);
        GameHelper::setTextModel(row->getChildByName("member_score", true),
                                 GameHelper::formatNumber(member.playerScore));
        TeamVisuals::showLogo(*_core, _assetWrapper, row->getChildByName("member_logo", true), member.playerPictureId,
                              MEMBER_PICTURE);
        row->setAnchorX(double(i % 2) * COLUMN);
        row->setAnchorY(double(i / 2) * ROW);
        list->addChild(row);
    }
    list->setPreferredHeight(double((members.size() + 1) / 2) * ROW);
    _members->scrollToStart();
}

/// In the last hours tasks can only be handed in.
void TeamChestScreen::refreshTime() {
    const TeamChestTaskManager* tasks = manager().getTaskManager();
    GameHelper::setTextModel(getGUIElement("countdown_header"),
                             LocalizationManager::trans(manager().isRunningFirstPart()        ? "TCH014"
                                                        : tasks && tasks->isAnyTaskFinished() ? "TCH015"
                                                                                              : "GUI3638"));
    GameHelper::setTextModel(getGUIElement("countdown_text"),
                             LocalizationManager::formatTime(std::max(0, manager().getSecondsToChange())));
}

void TeamChestScreen::update_protected(double delta) {
    constexpr double OFTEN = 500; // milliseconds
    if (!_view || (_sinceRefresh += delta) < OFTEN) return;
    _sinceRefresh = 0;
    refreshTime();
    if (!manager().isRunning()) _core->back();
}

bool TeamChestScreen::handleSystemBackButton() {
    if (_currentTab != TAB_INFO) return _core->back();
    openTab(TAB_TASKS);
    return true;
}

void TeamChestScreen::hideStart() {
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    for (const Ref<TeamChestTaskCard>& card : std::exchange(_taskClips, {})) card->dispose();
    manager().onStateChanged.remove(bind(this, &TeamChestScreen::invalidate));
    if (manager().getTaskManager())
        manager().getTaskManager()->getTaskChangedCallback().remove(bind(this, &TeamChestScreen::refreshTasks));
    if (Ref<TeamChestChestAnimation> chest = std::exchange(_chestSpine, nullptr)) chest->dispose();
    if (Ref<TeamList> members = std::exchange(_members, nullptr)) members->dispose();
    _view = nullptr;
    AbstractScreen::hideStart();
}
