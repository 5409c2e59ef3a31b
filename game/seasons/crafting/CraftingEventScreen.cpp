#include "game/seasons/crafting/CraftingEventScreen.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/HudButton.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/crafting/CraftingCards.h"
#include "game/seasons/crafting/CraftingEventManager.h"
#include "game/seasons/crafting/CraftingShopTab.h"
#include "game/seasons/crafting/CraftingTab.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

using L = LocalizationManager;

static const Register<CraftingEventScreen, HostScreenBehaviour> screen("CraftingEventScreen", [](auto& c) {
    using T = CraftingEventScreen;
    c.template members<&T::TabsButtons, &T::TabsArray, &T::Materials, &T::MaterialPrefab, &T::InfoPanel,
                       &T::CommonMaterials, &T::PremiumMaterial, &T::OnBackButtonClick, &T::OnInfoClicked>();
});

static const HudButton::Register
    button({.name = "craftingEventBtn",
            .icon = "ico_crafting",
            .isShown =
                [](Core& core) {
                    return CraftingEventManager::current().getActiveCraftingEvent() &&
                           (core.getActiveScreen() == ScreenType::CAMP_UPPER ||
                            core.getActiveScreen() == ScreenType::MINE);
                },
            .open = [](Core& core) { core.showScreen(ScreenType::CRAFTING_EVENT_SCREEN, Dynamic::object()); },
            .getText =
                [](Core&) {
                    return CraftingEventManager::current().isCraftingEventProgressUnlocked()
                               ? L::formatTime(CraftingEventManager::current().getRemainingTimeToShow(), 24)
                               : L::transToUpperCase("GUI0058");
                },
            .getBadge =
                [](Core&) {
                    return CraftingEventManager::current().countReady() +
                           (CraftingEventManager::current().canClaimReward() ? 1 : 0);
                }});

// The screen

void CraftingEventScreen::Start() {
    HostScreenBehaviour::Start();
    getCore()->getBottomMenu()->hide();
    const CraftingEventDef* event = CraftingEventManager::current().getActiveCraftingEvent();
    for (int id : CraftingEventManager::current().getCraftingEventMaterialIds()) {
        _materials.emplace_back(id, addMaterial(id, *Materials));
        bool isPremium = event && event->reward.object_id == id;
        _materials.emplace_back(id, addMaterial(id, isPremium ? *PremiumMaterial : *CommonMaterials));
    }
    _tabsController = make<TabsController>(this);
    _tabsController->Start(PROGRESS_TAB, {L::trans("CRA001"), L::trans("CRA002"), L::trans("GUI0022")});
    GetAssetWrapper()->loadAssets();
}

CraftingMaterialBehaviour* CraftingEventScreen::addMaterial(int id, RectTransform& row) {
    auto* item = MaterialPrefab->InstantiatePrefab(row.getTransform())->GetComponent<CraftingMaterialBehaviour>();
    item->SetMaterial(id, *this);
    return item;
}

void CraftingEventScreen::OnInfoClicked() { setShown(InfoPanel, !isShown(InfoPanel)); }

bool CraftingEventScreen::HandleSystemBackButton() {
    for (const auto& page : TabsArray) { // what lies over a page goes first
        if (!isShown(page)) continue;
        auto* fair = dynamic_cast<CraftingShopTab*>(page.get());
        auto* workshop = dynamic_cast<CraftingTab*>(page.get());
        if (fair && fair->isAsking()) {
            fair->closeBoughtBuildingPopup();
            return true;
        }
        if (workshop && isShown(workshop->OptionsPanel)) {
            workshop->OnCloseOptionsClicked();
            return true;
        }
    }
    if (!isShown(InfoPanel)) return HostScreenBehaviour::HandleSystemBackButton();
    OnInfoClicked();
    return true;
}

void CraftingEventScreen::Hide() {
    _tabsController->dispose();
    HostScreenBehaviour::Hide();
}

std::string CraftingEventScreen::GetTopTitle() const {
    const CraftingEventDef* event = CraftingEventManager::current().getActiveCraftingEvent();
    return event ? L::trans(getCore()->getLoadersManager()->getStoriesLoader()->getNameLoc(event->event_id)) : "";
}

GUIElement* CraftingEventScreen::getMaterialElement(int materialId) const {
    for (const auto& [id, item] : _materials)
        if (id == materialId) return item->GetGUIElement();
    return nullptr;
}

void CraftingEventScreen::Update2PerSecond() {
    if (!_tabsController || !CraftingEventManager::current().getActiveCraftingEvent()) return;
    for (const auto& [id, item] : _materials)
        item->AmountText->setText(
            GameHelper::formatNumber(getCore()->getInventoryManager()->getItemAmount(ItemType::MATERIAL, id)));
    for (const auto& [tab, count] : {std::pair(PROGRESS_TAB, CraftingEventManager::current().canClaimReward() ? 1 : 0),
                                     {CRAFTING_TAB, CraftingEventManager::current().countReady()}}) {
        setShown(TabsButtons[size_t(tab - 1)]->NotifIcon, count > 0);
        TabsButtons[size_t(tab - 1)]->NotifText->setText(std::to_string(count));
    }
    _tabsController->Update2PerSecond();
}

void CraftingEventScreen::OnBackButtonClick() { HandleSystemBackButton(); }
