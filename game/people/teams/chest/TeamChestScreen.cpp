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
#include "game/people/teams/chest/TeamChestManager.h"
#include "game/people/teams/chest/TeamChestTaskCard.h"
#include "game/people/teams/chest/TeamChestTaskManager.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/scroll/DragController.h"

static const Register<TeamChestScreen, AbstractScreen> registered("TeamChestScreen");

static constexpr double BAR = 740, CHEST = 380;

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
    addButton("btn_back", bind(this, [this] {
                  if (!DragController::isDragging()) handleSystemBackButton();
              }));
    for (const std::string tab : {TAB_TASKS, TAB_REWARDS, TAB_INFO})
        addButton(tab + "_tab_button", bind(this, [this, tab] { openTab(tab); }));
    if (auto* skin = dynamic_cast<AssetSkin*>(getGUIElement("map_token_asset")->getSkin()))
        skin->attachAsset(_assetWrapper->createAsset(TeamChestTaskCard::TOKEN, false, TeamChestTaskCard::PICTURES), 80);
    manager().onStateChanged.add(bind(this, &TeamChestScreen::invalidate));
    if (manager().getTaskManager())
        manager().getTaskManager()->getTaskChangedCallback().add(bind(this, &TeamChestScreen::refreshTasks));
    refreshTasks();
    openTab(_currentTab);
    showEnd();
}

void TeamChestScreen::openTab(const std::string& tab) {
    _currentTab = tab;
    _view->setState(tab);
    if (tab == TAB_REWARDS) refreshChest();
    refreshTime();
    _assetWrapper->loadAssets();
}

void TeamChestScreen::invalidate() {
    if (manager().isRunning()) refreshTasks();
    else _core->back();
}

/// Who comes in the last hours has none.
void TeamChestScreen::refreshTasks() {
    if (!_view) return;
    std::vector<TaskDef> tasks =
        manager().getTaskManager() ? manager().getTaskManager()->getTasks() : std::vector<TaskDef>();
    while (_taskClips.size() > tasks.size()) {
        _taskClips.back()->dispose();
        _taskClips.pop_back();
    }
    while (_taskClips.size() < tasks.size())
        _taskClips.push_back(make<TeamChestTaskCard>(_core, _assetWrapper, getGUIElement("task_holder"),
                                                     getGUIElement("map_token_target")));
    for (size_t i = 0; i < tasks.size(); ++i) _taskClips[i]->setData(tasks[i]);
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
    if (auto* skin = dynamic_cast<AssetSkin*>(getGUIElement("chest_asset")->getSkin()))
        skin->attachAsset(
            _assetWrapper->createAsset(chests.getSpineAsset(chest.id), false, TeamChestTaskCard::PICTURES), CHEST);
    getGUIElement("chest_rewards")->disposeChildren();
    for (const ItemDef& reward : chests.getRewardsByRegion(_core->getDataManager()->getLastRegion(), chest.id)) {
        Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(reward, false);
        tile->setupReward(*_core->getLoadersManager(), *_assetWrapper);
        getGUIElement("chest_rewards")->addChild(tile->getElement());
    }
}

void TeamChestScreen::refreshTime() {
    GameHelper::setTextModel(getGUIElement("countdown_header"),
                             LocalizationManager::trans(manager().isRunningFirstPart() ? "TCH014" : "TCH015"));
    GameHelper::setTextModel(getGUIElement("countdown_text"),
                             LocalizationManager::formatTime(std::max(0, manager().getSecondsToChange())));
}

void TeamChestScreen::update_protected(double delta) {
    constexpr double OFTEN = 500;                          // milliseconds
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
    _view = nullptr;
    AbstractScreen::hideStart();
}
