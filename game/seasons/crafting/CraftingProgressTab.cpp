#include "game/seasons/crafting/CraftingProgressTab.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/crafting/CraftingEventManager.h"
#include "game/seasons/crafting/CraftingEventScreen.h"
#include "game/world/map/MapLocation.h"
#include "game/world/map/MapManager.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>

using L = LocalizationManager;

static const Register<ProgressTab, TabBehaviour> progress("ProgressTab", [](auto& c) {
    using T = ProgressTab;
    c.template members<&T::ProgressText, &T::TimeText, &T::RewardText, &T::AmountText, &T::RewardImage, &T::ProgressBar,
                       &T::FillImage, &T::Highlight, &T::MapNotification, &T::MapButton, &T::ClaimButton,
                       &T::OnMapClicked, &T::OnClaimClicked>();
});

void ProgressTab::Start() {
    TabBehaviour::Start();
    if (!CraftingEventManager::current().getActiveCraftingEvent()) return; // it ended while the screen was coming
    const ItemDef& reward = CraftingEventManager::current().getActiveCraftingEvent()->reward;
    LoadSpriteToImage(RewardImage,
                      getCore()->getLoadersManager()->getMaterialsLoader()->getMobileAsset(reward.object_id),
                      "graphics/all/");
    AmountText->setText(GameHelper::formatNumber(reward.amount) + "x");
    Update2PerSecond();
}

/// One that nobody has begun, and that needn't grow back first.
static bool isAnyMineWaiting(Core& core) {
    const CraftingEventDef* event = CraftingEventManager::current().getActiveCraftingEvent();
    return event && std::ranges::any_of(core.getLoadersManager()->getStoriesLoader()->getLocations(event->event_id),
                                        [&](int id) {
                                            const MapLocation* mine = core.getMapManager()->getLocation(id);
                                            return mine && mine->getDiggedTiles() == 0 && !mine->isRefreshing() &&
                                                   MapManager::isReachable(&core, id);
                                        });
}

void ProgressTab::Update2PerSecond() {
    constexpr int STEP = CraftingEventManager::PROGRESS_REWARD_STEP;
    bool isOpen = CraftingEventManager::current().isCraftingEventProgressUnlocked(),
         ready = CraftingEventManager::current().canClaimReward();
    int done = ready ? STEP : CraftingEventManager::current().getCraftingEventProgress() % STEP;
    int goal = CraftingEventManager::current().getNextRewardProgress(); // the mines beyond it count for the next one
    ProgressText->setText(
        L::trans("CRA003", {std::to_string(std::min(CraftingEventManager::current().getCraftingEventProgress(), goal)),
                            std::to_string(goal)}));
    TimeText->setText((isOpen ? "" : L::trans("CRA005") + " ") +
                      L::formatTime(CraftingEventManager::current().getRemainingTimeToShow()));
    setShown(FillImage, done > 0);
    FillImage->setSizeDeltaX(ProgressBar->getSizeDeltaX() * done / STEP);
    setShown(Highlight, ready);
    ClaimButton->setEnabled(ready);
    RewardText->setText(L::trans(ready ? "GUI0084" : "CRA004"));
    MapButton->setEnabled(isOpen);
    setShown(MapNotification, isAnyMineWaiting(*getCore()));
}

void ProgressTab::OnClaimClicked() {
    if (!CraftingEventManager::current().canClaimReward()) return;
    const ItemDef reward = CraftingEventManager::current().getActiveCraftingEvent()->reward;
    CraftingEventManager::current().claimReward();
    GUIElement* target = static_cast<CraftingEventScreen*>(ParentBehaviour.get())->getMaterialElement(reward.object_id);
    make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(), reward,
                     RewardDrop::Way{.target = target})
        ->showAtElementPosition(RewardImage->GetGUIElement());
    Update2PerSecond();
}

void ProgressTab::OnMapClicked() {
    if (!CraftingEventManager::current().getActiveCraftingEvent()) return;
    getCore()->showScreen(
        ScreenType::EVENT_SCREEN,
        Dynamic::object({{"eventId", CraftingEventManager::current().getActiveCraftingEvent()->event_id},
                         {"force_open_tab", "Map Tab"}}));
}
