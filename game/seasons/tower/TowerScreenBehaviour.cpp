#include "game/seasons/tower/TowerScreenBehaviour.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/HudButton.h"
#include "game/player/hud/MaterialBars.h"
#include "game/player/hud/TopMenu.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/templates/HostPopup.h"
#include "game/seasons/passes/EventPassManager.h"
#include "game/seasons/tower/TowerEventManager.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

using L = LocalizationManager;

static const Register<TowerScreenBehaviour, HostScreenBehaviour> registered("TowerScreenBehaviour", [](auto& c) {
    using T = TowerScreenBehaviour;
    c.template members<&T::TabsButtons, &T::TabsArray, &T::TimerPanel, &T::MaterialBars, &T::EndsInText,
                       &T::RemainingText, &T::OnBackButtonClick>();
});

void TowerScreenBehaviour::open(int tabIndex) {
    Core::instance->showScreen(ScreenType::TOWER_SCREEN, Dynamic::object({{"tabIndex", tabIndex}}));
}

// The way there from the camp: at first he chooses who shall climb it.

static PassInstance* pass(Core& core) {
    return core.getGameManagers()->getEventPassManager()->getPassById(TowerEventManager::current().getEventPassId());
}

static const HudButton::Register
    button({.name = "towerButton",
            .icon = "ico_tower",
            .isShown =
                [](Core& core) {
                    TowerEventManager& tower = TowerEventManager::current();
                    return core.isTutorialFinished() && core.getActiveScreen() == ScreenType::CAMP_UPPER &&
                           (tower.isActive() || tower.isPrepared()) && (!tower.isSale() || tower.getCharacterId());
                },
            .open =
                [](Core& core) {
                    TowerEventManager& tower = TowerEventManager::current();
                    if (tower.isPrepared())
                        core.showWarning(L::trans("GUI3381") + "\n" + L::formatTime(tower.getTimeToStart()));
                    else if (tower.getCharacterId()) TowerScreenBehaviour::open(TowerScreenBehaviour::TOWER_TAB);
                    else if (!tower.isSale())
                        core.getPopupManager()->showDialogByPopupId(Popups::TowerCharacterSelectPopup);
                },
            .getText =
                [](Core&) {
                    TowerEventManager& tower = TowerEventManager::current();
                    return tower.isPrepared()   ? L::formatTime(tower.getTimeToStart(), 24)
                           : tower.isFinished() ? L::trans("GUI3647")
                                                : L::formatTime(tower.getRemainingTime(), 24);
                },
            .getBadge =
                [](Core& core) {
                    PassInstance* found = pass(core);
                    return (TowerEventManager::current().isFinalRewardReady() ? 1 : 0) +
                           (found ? found->getNumberOfUnclaimedRewards() : 0);
                }});

// The frame of the pages

/// Once it is over, its floors and its pass are no place to begin with.
int TowerScreenBehaviour::getFirstTab() const {
    int tab = _openProperties["tabIndex"].toInt(TOWER_TAB);
    return TowerEventManager::current().isFinished() && (tab == TOWER_TAB || tab == TOWERPASS_TAB) ? LEADERBOARD_TAB
                                                                                                   : tab;
}

void TowerScreenBehaviour::Start() {
    HostScreenBehaviour::Start();
    getCore()->getBottomMenu()->hide();
    getCore()->getTopMenu()->setupBars(
        {.xp = false, .energy = false, .coins = false, .gems = false, .ownLeft = 320, .ownRight = 544});
    EndsInText->setText(L::trans("GUI3328"));
    _tabsController = make<TabsController>(this);
    _tabsController->OnTabClicked.add(bind(this, &TowerScreenBehaviour::OnTabClicked));
    _tabsController->Start(getFirstTab(), {L::trans("GUI3663"), L::trans("GUI3717"), L::trans("GUI3856"),
                                           L::trans("GUI0022"), L::trans("GUI3224")});
    RefreshTabNotification();
    auto refresh = bind(this, [this](int) { RefreshTabNotification(); });
    TowerEventManager::current().LeaderbordLoaded.add(refresh);
    TowerEventManager::current().LeaderbordRewardClaimed.add(bind(this, &TowerScreenBehaviour::RefreshTabNotification));
    getCore()->getGameManagers()->getEventPassManager()->onPassPremiumBought.add(refresh);
}

void TowerScreenBehaviour::Hide() {
    _tabsController->dispose();
    HostScreenBehaviour::Hide();
}

void TowerScreenBehaviour::OnTabClicked(int index) {
    _selectedTab = index;
    showBars();
    _openProperties.set("tabIndex", index); // where he comes back to
    Update2PerSecond();
}

/// What fills the tower's pass, or what its shop takes.
void TowerScreenBehaviour::showBars() {
    bool isShop = _selectedTab == SHOP_TAB;
    MaterialBar &energy = *MaterialBars->LeftMaterial1, &crowns = *MaterialBars->RightMaterial1,
                &coins = *MaterialBars->RightMaterial2, &gems = *MaterialBars->RightMaterial3;
    setShown(MaterialBars->LeftMaterial2, false);
    setShown(&crowns, !isShop);
    setShown(&gems, isShop);
    energy.Setup(ItemType::ENERGY, EnergyManagers::TOWER_ENERGY);
    crowns.Setup(ItemType::MATERIAL, ItemId::TOWER_MATERIAL_CROWN);
    coins.Setup(ItemType::MATERIAL, ItemId::TOWER_MATERIAL_COIN);
    gems.Setup(ItemType::MATERIAL, ItemId::ITEM_GEM);
    energy.MaterialImage->setSprite("loot_tower_energy_small");
    crowns.MaterialImage->setSprite("ico_crown");
    const std::string& coin =
        getCore()->getLoadersManager()->getMaterialsLoader()->getMobileAsset(ItemId::TOWER_MATERIAL_COIN);
    LoadSpriteToImage(coins.MaterialImage, coin + "_small", "graphics/all/");
}

static void showBadge(TabButtonBehaviour& tab, int count) {
    tab.NotifIcon->getUiObject()->SetActive(count > 0);
    tab.NotifText->setText(std::to_string(count));
}

void TowerScreenBehaviour::RefreshTabNotification() {
    PassInstance* found = pass(*getCore());
    showBadge(*TabsButtons[TOWERPASS_TAB - 1], found ? found->getNumberOfUnclaimedRewards() : 0);
    showBadge(*TabsButtons[LEADERBOARD_TAB - 1], TowerEventManager::current().isFinalRewardReady() ? 1 : 0);
    for (int tab : {INFO_TAB, TOWER_TAB, SHOP_TAB}) showBadge(*TabsButtons[size_t(tab - 1)], 0);
}

void TowerScreenBehaviour::Update2PerSecond() {
    if (!_tabsController) return;
    _tabsController->Update2PerSecond();
    int remaining = TowerEventManager::current().getRemainingTime();
    TimerPanel->getUiObject()->SetActive(_selectedTab <= TOWER_TAB && remaining > 0);
    RemainingText->setText(remaining < 1 ? "" : L::formatTime(remaining, 24));
}

std::string TowerScreenBehaviour::GetTopTitle() const {
    int event = TowerEventManager::current().getEventId();
    return L::trans(event ? getCore()->getLoadersManager()->getStoriesLoader()->getNameLoc(event) : "GUI3719");
}

void TowerScreenBehaviour::OnBackButtonClick() {
    if (!PlayingUnlockAnimation) getCore()->showScreen(ScreenType::CAMP_UPPER, Dynamic::object());
}

/// Nobody goes back into a floor that is done, nor into any after the end: the key asks whether he wants to leave the game.
bool TowerScreenBehaviour::HandleSystemBackButton() {
    if (PlayingUnlockAnimation) return false;
    if (getCore()->getScreenManager()->getPreviousScreenId() == ScreenType::MINE) {
        int floor = getCore()->getLoadersManager()->getLocationLoader()->getTowerFloor(
            getCore()->getDataManager()->getLastMine());
        if (TowerEventManager::current().isFinished() ||
            (floor && TowerEventManager::current().isFloorCompleted(floor)))
            return false;
    }
    return HostScreenBehaviour::HandleSystemBackButton();
}

void TowerScreenBehaviour::RefreshNotch() {
    HostScreenBehaviour::RefreshNotch();
    if (_tabsController) _tabsController->RefreshNotch();
}
