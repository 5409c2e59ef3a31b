#include "game/seasons/daily/DailyTasksScreen.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/hud/TopMenu.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/daily/DailyTaskCard.h"
#include "game/seasons/daily/DailyTaskTrack.h"
#include "game/seasons/daily/DailyTasksManager.h"
#include "game/seasons/daily/DailyTasksTaskManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>

static const Register<DailyTasksScreen, AbstractScreen> registered("DailyTasksScreen", [](auto& c) {
    c.method("scrollMouseDown_handler", &DailyTasksScreen::scrollMouseDown_handler);
});

std::string DailyTasksScreen::getTopTitle() const { return LocalizationManager::trans("GUI3589"); }
Ref<ScreenAssetWrapper> DailyTasksScreen::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core.get(), "DailyTasksAssetWrapper");
}
IMurroCameraController* DailyTasksScreen::getCamera() const { return _core->getUiCameraNew(); }
DailyTasksManager* DailyTasksScreen::manager() const {
    return _core && _core->getGameManagers() ? _core->getGameManagers()->getDailyTasksManager() : nullptr;
}
bool DailyTasksScreen::handleSystemBackButton() { return _core->back(); }

void DailyTasksScreen::showStart() {
    if (!manager()->isRunning()) {
        showEnd();
        _core->back();
        return;
    }
    setContent("assets/daily_tasks/daily_task_screen_prototype.xml");
    _btnClose = Button::create(getGUIElement("btn_close"), bind(this, [this] { _core->back(); }), _core);
    manager()->onChanged.add(bind(this, &DailyTasksScreen::refresh));
    showPicture("token_asset", DailyTaskCard::TOKEN, 62);
    showPicture("character_asset", "daily_task_character", 445);
    _track = make<DailyTaskTrack>(_core, _assetWrapper, getGUIElement("dailies_scrollable_bar_holder"));
    invalidate(false);
    scrollToReward();
    _core->getTopMenu()->hideTopMenu();
    showEnd();
}

void DailyTasksScreen::fitScreen() {
    if (!_track) return;
    const ScreenShape& shape = *_core->getScreenShape();
    getGUIElement("token_counter")->setAnchorX(shape.hasNotch() ? shape.getLeftNotch() + 50 : 70);
    getGUIElement("dailies_scrollable_bar")->setLeft(60 + shape.getLeftNotch());
    getGUIElement("btn_close")->setAnchorX(-40 - shape.getRightNotch());
    GUIElement* track = getGUIElement("dailies_scrollable_bar_holder");
    track->setAnchorX(DragController::keepInside(track->getAnchorX(), 0, _track->getWidth(), getWindow()));
}

void DailyTasksScreen::showPicture(const char* element, const char* asset, double width) {
    AssetSkin::show(getGUIElement(element),
                    _assetWrapper->createAsset(asset, false, AssetManager::PATH_GRAPHICS_DAILY_TASKS), width);
}

void DailyTasksScreen::unpauseScreen() {
    AbstractScreen::unpauseScreen();
    if (_core->getShowingScreen() == screenId) _core->getTopMenu()->hideTopMenu(); // else he is on his way elsewhere
}

void DailyTasksScreen::refresh() { invalidate(true); }

/// A place that is closed has no card.
void DailyTasksScreen::invalidate(bool animated) {
    if (!manager()->isRunning()) return;
    GameHelper::setTextModel(getGUIElement("token_amount_text"), GameHelper::formatNumber(manager()->getTokenAmount()));
    const std::vector<TaskDef>& tasks = manager()->getTasksTaskManager()->getTasks();
    getGUIElement("all_done_text")->setVisible(tasks.empty());
    TaskCard::showAll(_taskClips, tasks, [this] {
        return make<DailyTaskCard>(_core, _assetWrapper, getGUIElement("task_holder"),
                                   getGUIElement("token_asset_flyout_target"));
    });
    _track->refresh(animated);
    _assetWrapper->loadAssets();
}

double DailyTasksScreen::getWindow() const { return getGUIElement("dailies_scrollable_bar")->getFinalWidth(); }

/// The first reward that waits, or else the next one, or the end.
void DailyTasksScreen::scrollToReward() {
    int index = manager()->getFirstIndex(DailyTasksManager::RewardState::FINISHED);
    if (index < 0) index = manager()->getFirstIndex(DailyTasksManager::RewardState::NOT_FINISHED);
    if (index < 0) index = int(manager()->getRewards().size());
    getGUIElement("dailies_scrollable_bar_holder")->setAnchorX(-DailyTaskTrack::REWARD_WIDTH * std::max(0, index - 1));
}

void DailyTasksScreen::scrollMouseDown_handler(const GMouseInput& input) {
    if (_track->getWidth() > getWindow())
        DragController::initializeDrag(getGUIElement("dailies_scrollable_bar_holder"), 0, _track->getWidth(), 0,
                                       int(getWindow()), getCamera()->getViewport().zoom, int(input.contextX));
}

void DailyTasksScreen::hideStart() {
    if (_track) {
        _core->getTopMenu()->showTopMenu();
        _btnClose->dispose();
        for (const Ref<DailyTaskCard>& card : std::exchange(_taskClips, {})) card->dispose();
        std::exchange(_track, nullptr)->dispose();
        if (manager()) {
            manager()->markAsSeen();
            manager()->onChanged.remove(bind(this, &DailyTasksScreen::refresh));
        }
    }
    AbstractScreen::hideStart();
}
