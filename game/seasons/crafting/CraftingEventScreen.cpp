#include "game/seasons/crafting/CraftingEventScreen.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ProductionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/HudButton.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/player/shop/EventShopTab.h"
#include "game/player/shop/Shopkeeper.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/FloatingTextElement.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/rewards/RewardsListBehaviour.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/crafting/CraftingEventManager.h"
#include "game/world/map/MapLocation.h"
#include "game/world/map/MapManager.h"
#include "gui/scroll/DragController.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Text.h"
#include <algorithm>

using L = LocalizationManager;

static const Register<CraftingEventScreen, HostScreenBehaviour> screen("CraftingEventScreen", [](auto& c) {
    using T = CraftingEventScreen;
    c.property("TabsButtons", &T::TabsButtons), c.property("TabsArray", &T::TabsArray),
        c.property("Materials", &T::Materials), c.property("MaterialPrefab", &T::MaterialPrefab);
    c.property("InfoPanel", &T::InfoPanel), c.property("CommonMaterials", &T::CommonMaterials),
        c.property("PremiumMaterial", &T::PremiumMaterial);
    c.method("OnBackButtonClick", &T::OnBackButtonClick), c.method("OnInfoClicked", &T::OnInfoClicked);
});
static const Register<CraftingMaterialBehaviour, UIBehaviour> material("CraftingMaterialBehaviour", [](auto& c) {
    c.property("Image", &CraftingMaterialBehaviour::Image),
        c.property("AmountText", &CraftingMaterialBehaviour::AmountText);
});
static const Register<ProgressTab, TabBehaviour> progress("ProgressTab", [](auto& c) {
    using T = ProgressTab;
    c.property("ProgressText", &T::ProgressText), c.property("TimeText", &T::TimeText),
        c.property("RewardText", &T::RewardText), c.property("AmountText", &T::AmountText);
    c.property("RewardImage", &T::RewardImage), c.property("ProgressBar", &T::ProgressBar),
        c.property("FillImage", &T::FillImage), c.property("Highlight", &T::Highlight);
    c.property("MapNotification", &T::MapNotification), c.property("MapButton", &T::MapButton),
        c.property("ClaimButton", &T::ClaimButton);
    c.method("OnMapClicked", &T::OnMapClicked), c.method("OnClaimClicked", &T::OnClaimClicked);
});
static const Register<CraftingSlotBehaviour, UIBehaviour> slots("CraftingSlotBehaviour", [](auto& c) {
    using T = CraftingSlotBehaviour;
    c.property("TitleText", &T::TitleText), c.property("AmountText", &T::AmountText),
        c.property("TimeText", &T::TimeText), c.property("GemsText", &T::GemsText), c.property("Image", &T::Image);
    c.property("CraftButton", &T::CraftButton), c.property("SpeedupButton", &T::SpeedupButton),
        c.property("ClaimButton", &T::ClaimButton), c.property("StopButton", &T::StopButton);
    c.method("OnCraftClicked", &T::OnCraftClicked), c.method("OnSpeedupClicked", &T::OnSpeedupClicked),
        c.method("OnClaimClicked", &T::OnClaimClicked), c.method("OnStopClicked", &T::OnStopClicked);
});
static const Register<CraftingOptionBehaviour, UIBehaviour> option("CraftingOptionBehaviour", [](auto& c) {
    using T = CraftingOptionBehaviour;
    c.property("NameText", &T::NameText), c.property("AmountText", &T::AmountText),
        c.property("TimeText", &T::TimeText), c.property("Costs", &T::Costs);
    c.property("Image", &T::Image), c.property("MaterialPrefab", &T::MaterialPrefab),
        c.property("CraftButton", &T::CraftButton);
    c.method("OnClick", &T::OnClick);
});
static const Register<CraftingTab, TabBehaviour> tab("CraftingTab", [](auto& c) {
    using T = CraftingTab;
    c.property("Slots", &T::Slots), c.property("OptionsPanel", &T::OptionsPanel), c.property("Options", &T::Options),
        c.property("SlotPrefab", &T::SlotPrefab), c.property("OptionPrefab", &T::OptionPrefab);
    c.method("OnCloseOptionsClicked", &T::OnCloseOptionsClicked);
});

namespace {

const std::string& KIND = ProductionType::TYPE_CRAFTING_EVENT;

CraftingEventManager& crafting() { return CraftingEventScreen::crafting(); }
ProductionManager& production() { return *Core::instance->getGameManagers()->getProductionManager(); }
std::string pictureOf(int materialId) {
    return Core::instance->getLoadersManager()->getMaterialsLoader()->getMobileAsset(materialId);
}

int countReady() {
    return int(std::ranges::count_if(production().getSlots(KIND),
                                     [](const Ref<ProductionSlot>& slot) { return slot->isDelivered(); }));
}

/// The shop of the event. A building goes to its place in the camp, or into the storage for later.
class CraftingShopTab : public EventShopTab {
public:
    WeakRef<RectTransform> BoughtBuildingPopup, PriceHolder;
    WeakRef<RewardIcon> BuildingIcon;
    WeakRef<Text> BuildingName;

    void Show() override {
        EventShopTab::Show();
        closeBoughtBuildingPopup();
    }
    void sendBuildingToLowerCamp() {
        if (!isShown(BoughtBuildingPopup)) return;
        closeBoughtBuildingPopup();
        _shopkeeper->placeBuilding(_building);
    }
    void addBuildingToInventory() {
        if (!isShown(BoughtBuildingPopup)) return;
        closeBoughtBuildingPopup();
        if (!_shopkeeper->purchase(_building)) return;
        displayBuildingPrice();
        Update2PerSecond();
    }
    void closeBoughtBuildingPopup() { setShown(BoughtBuildingPopup, false); }
    bool isAsking() const { return isShown(BoughtBuildingPopup); }

protected:
    int getEventId() const override {
        return crafting().getActiveCraftingEvent() ? crafting().getActiveCraftingEvent()->event_id : 0;
    }
    SalesPlace getPlace() const override { return SalesPlace::FAIR; }
    const char* getShopType() const override { return "shop_crafting"; }

    void Start() override {
        EventShopTab::Start();
        _shopkeeper->askForPlace = bind(this, &CraftingShopTab::buyBuilding);
    }

private:
    void buyBuilding(const SaleItemStruct& sale) {
        _building = sale;
        LoadersManager& tables = *getCore()->getLoadersManager();
        RewardsListBehaviour::Fill(*BuildingIcon, {sale.sale_object_id, sale.sale_type, sale.amount}, *this, tables);
        BuildingName->setText(L::trans(tables.getObjectNameLoc(sale.sale_object_id, sale.sale_type)));
        setShown(BoughtBuildingPopup, true);
        getAssetsWrapper()->loadAssets();
        getCore()->rest(); // its buttons lie where the card's was
    }
    void displayBuildingPrice() {
        std::string price;
        LoadersManager& tables = *getCore()->getLoadersManager();
        for (const ItemDef& cost : _shopkeeper->rules.getCosts(_building))
            price += (price.empty() ? "" : "\n") +
                     LanguageFormat::amountOf(L::trans(tables.getObjectNameLoc(cost.object_id, ItemType::MATERIAL)),
                                              -cost.amount);
        _price = make<FloatingTextElement>(getCore()->getPrototypesCache());
        _price->setSize(700, 200);
        _price->animate(PriceHolder->GetGUIElement(), price);
    }
    SaleItemStruct _building; // that he is asked about
    Ref<FloatingTextElement> _price;
};
const Register<CraftingShopTab, EventShopTab> shop("CraftingShopTab", [](auto& c) {
    using T = CraftingShopTab;
    c.property("BoughtBuildingPopup", &T::BoughtBuildingPopup), c.property("PriceHolder", &T::PriceHolder),
        c.property("BuildingIcon", &T::BuildingIcon), c.property("BuildingName", &T::BuildingName);
    c.method("sendBuildingToLowerCamp", &T::sendBuildingToLowerCamp),
        c.method("addBuildingToInventory", &T::addBuildingToInventory),
        c.method("closeBoughtBuildingPopup", &T::closeBoughtBuildingPopup);
});

} // namespace

CraftingEventManager& CraftingEventScreen::crafting() {
    return *Core::instance->getGameManagers()->getCraftingEventManager();
}

static const HudButton::Register
    button({.name = "craftingEventBtn",
            .icon = "ico_crafting",
            .isShown =
                [](Core& core) {
                    return crafting().getActiveCraftingEvent() && (core.getActiveScreen() == ScreenType::CAMP_UPPER ||
                                                                   core.getActiveScreen() == ScreenType::MINE);
                },
            .open = [](Core& core) { core.showScreen(ScreenType::CRAFTING_EVENT_SCREEN, Dynamic::object()); },
            .getText =
                [](Core&) {
                    return crafting().isCraftingEventProgressUnlocked()
                               ? L::formatTime(crafting().getRemainingTimeToShow(), 24)
                               : L::transToUpperCase("GUI0058");
                },
            .getBadge = [](Core&) { return countReady() + (crafting().canClaimReward() ? 1 : 0); }});

// The screen

void CraftingEventScreen::Start() {
    HostScreenBehaviour::Start();
    getCore()->getBottomMenu()->hide();
    const CraftingEventDef* event = crafting().getActiveCraftingEvent();
    for (int id : crafting().getCraftingEventMaterialIds()) {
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
    LoadSpriteToImage(item->Image, pictureOf(id), "graphics/all/", {}, false);
    return item;
}

void CraftingEventScreen::OnInfoClicked() { setShown(InfoPanel, !isShown(InfoPanel)); }

bool CraftingEventScreen::HandleSystemBackButton() {
    for (const auto& page : TabsArray) { // what lies over a page goes first
        if (!isShown(page)) continue;
        auto* fair = dynamic_cast<CraftingShopTab*>(page.get());
        auto* workshop = dynamic_cast<CraftingTab*>(page.get());
        if (fair && fair->isAsking()) return fair->closeBoughtBuildingPopup(), true;
        if (workshop && isShown(workshop->OptionsPanel)) return workshop->OnCloseOptionsClicked(), true;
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
    const CraftingEventDef* event = crafting().getActiveCraftingEvent();
    return event ? L::trans(getCore()->getLoadersManager()->getStoriesLoader()->getNameLoc(event->event_id)) : "";
}

GUIElement* CraftingEventScreen::getMaterialElement(int materialId) const {
    for (const auto& [id, item] : _materials)
        if (id == materialId) return item->GetGUIElement();
    return nullptr;
}

void CraftingEventScreen::Update2PerSecond(double) {
    if (!_tabsController || !crafting().getActiveCraftingEvent()) return;
    for (const auto& [id, item] : _materials)
        item->AmountText->setText(
            GameHelper::formatNumber(getCore()->getInventoryManager()->getItemAmount(ItemType::MATERIAL, id)));
    for (const auto& [tab, count] :
         {std::pair(PROGRESS_TAB, crafting().canClaimReward() ? 1 : 0), {CRAFTING_TAB, countReady()}}) {
        setShown(TabsButtons[size_t(tab - 1)]->NotifIcon, count > 0);
        TabsButtons[size_t(tab - 1)]->NotifText->setText(std::to_string(count));
    }
    _tabsController->Update2PerSecond();
}

void CraftingEventScreen::OnBackButtonClick() {
    if (!DragController::isDragging()) HandleSystemBackButton();
}

// Progress

void ProgressTab::Start() {
    TabBehaviour::Start();
    if (!crafting().getActiveCraftingEvent()) return; // it ended while the screen was coming
    const ItemDef& reward = crafting().getActiveCraftingEvent()->reward;
    LoadSpriteToImage(RewardImage, pictureOf(reward.object_id), "graphics/all/");
    AmountText->setText(std::to_string(reward.amount) + "x");
    Update2PerSecond();
}

/// One that nobody has begun, and that needn't grow back first.
static bool isAnyMineWaiting(Core& core) {
    const CraftingEventDef* event = crafting().getActiveCraftingEvent();
    return event && std::ranges::any_of(core.getLoadersManager()->getStoriesLoader()->getLocations(event->event_id),
                                        [&](int id) {
                                            const MapLocation* mine = core.getMapManager()->getLocation(id);
                                            return mine && mine->getDiggedTiles() == 0 && !mine->isRefreshing() &&
                                                   !core.getMapManager()->isMineLocked2(*mine);
                                        });
}

void ProgressTab::Update2PerSecond() {
    constexpr int STEP = CraftingEventManager::PROGRESS_REWARD_STEP;
    bool isOpen = crafting().isCraftingEventProgressUnlocked(), ready = crafting().canClaimReward();
    int done = ready ? STEP : crafting().getCraftingEventProgress() % STEP;
    ProgressText->setText(L::trans("CRA003", {std::to_string(crafting().getCraftingEventProgress()),
                                              std::to_string(crafting().getNextRewardProgress())}));
    TimeText->setText((isOpen ? "" : L::trans("CRA005") + " ") + L::formatTime(crafting().getRemainingTimeToShow()));
    setShown(FillImage, done > 0);
    FillImage->setSizeDeltaX(ProgressBar->getSizeDeltaX() * done / STEP);
    setShown(Highlight, ready);
    ClaimButton->setEnabled(ready);
    RewardText->setText(L::trans(ready ? "GUI0084" : "CRA004"));
    MapButton->setEnabled(isOpen);
    setShown(MapNotification, isOpen && isAnyMineWaiting(*getCore()));
}

void ProgressTab::OnClaimClicked() {
    if (!crafting().canClaimReward()) return;
    const ItemDef reward = crafting().getActiveCraftingEvent()->reward;
    crafting().claimReward();
    GUIElement* target = static_cast<CraftingEventScreen*>(ParentBehaviour.get())->getMaterialElement(reward.object_id);
    make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(), reward, true, false, target)
        ->showAtElementPosition(RewardImage->GetGUIElement());
    Update2PerSecond();
}

void ProgressTab::OnMapClicked() {
    if (!crafting().getActiveCraftingEvent()) return;
    getCore()->showScreen(
        ScreenType::EVENT_SCREEN,
        Dynamic::object({{"eventId", crafting().getActiveCraftingEvent()->event_id}, {"force_open_tab", "Map Tab"}}));
}

// A place where something is made

ProductionSlot* CraftingSlotBehaviour::slot() const {
    const auto& all = production().getSlots(KIND);
    return index < int(all.size()) ? all[size_t(index)].get() : nullptr;
}

void CraftingSlotBehaviour::Refresh() {
    ProductionSlot* place = slot();
    if (!place) return;
    const std::string& state = place->getState();
    bool isWorking = state == ProductionState::STATE_DELIVERING, isReady = place->isDelivered();
    ProductionItemDef* item = isWorking || isReady ? place->getProducedItem() : nullptr;
    setShown(CraftButton, place->isIdle());
    setShown(SpeedupButton, isWorking);
    setShown(StopButton, isWorking);
    setShown(ClaimButton, isReady);
    setShown(Image, item);
    TitleText->setText(item ? "" : L::trans(place->isIdle() ? "GUI3214" : "MOB102"));
    TimeText->setText(
        isWorking ? L::formatTime(std::max(0, roundHalfUp(place->getArrival() - ServerTime::getTimestamp()))) : "");
    AmountText->setText(
        item && !item->cargo.empty() ? std::to_string(isReady ? item->cargo[0].amount : item->cargo[0].min) + "x" : "");
    if (!item || item->cargo.empty()) return;
    GemsText->setText(
        std::to_string(getCore()->getLoadersManager()->getProductionLoader()->getGemsPrice(item->getDefId())));
    if (std::exchange(_shownItem, item->getDefId()) != item->getDefId())
        LoadSpriteToImage(Image, pictureOf(item->cargo[0].object_id), "graphics/all/");
}

void CraftingSlotBehaviour::OnSpeedupClicked() {
    int gems = getCore()->getLoadersManager()->getProductionLoader()->getGemsPrice(slot()->getItemId());
    if (!checkGems(*getCore(), gems)) return;
    getCore()->getPopupManager()->showDialog(
        "SpeedupPopup", Dynamic::object({{"slot_type", KIND}, {"speedup_gems", gems}, {"slot_index", index}}));
}

void CraftingSlotBehaviour::OnStopClicked() {
    getCore()->getPopupManager()->showDialog(
        "CancelProductionPopup", Dynamic::object({{"params", Dynamic::array({index})},
                                                  {"callback", bind(this, &CraftingSlotBehaviour::cancelProduction)}}));
}

void CraftingSlotBehaviour::cancelProduction(int slotIndex) {
    production().cancelSlot(KIND, slotIndex);
    Refresh();
}

void CraftingSlotBehaviour::OnClaimClicked() {
    ProductionSlot* place = slot();
    if (!place || !place->isDelivered()) return;
    for (const ItemDef& item : production().getCargoToPay(*place))
        make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(), item, true, false,
                         screen ? screen->getMaterialElement(item.object_id) : nullptr)
            ->showAtElementPosition(Image->GetGUIElement());
    getCore()->getSoundManager()->playSound(SoundManager::SND_RECIPE_CLAIM);
    production().unloadSlot(KIND, index, false);
    Refresh();
}

// What can be made

void CraftingOptionBehaviour::Set(ProductionItemDef* option, MurroBehaviour& parent) {
    _option = option;
    NameText->setText(option->getItemName());
    TimeText->setText(option->getStandardTravel());
    if (!option->cargo.empty()) {
        AmountText->setText(std::to_string(option->cargo[0].min) + "x");
        parent.LoadSpriteToImage(Image, pictureOf(option->cargo[0].object_id), "graphics/all/", {}, false);
    }
    for (const ItemDef& cost : option->getRequirements()) {
        auto* cell =
            MaterialPrefab->InstantiatePrefab(Costs->getTransform())->GetComponent<CraftingMaterialBehaviour>();
        parent.LoadSpriteToImage(cell->Image, pictureOf(cost.object_id), "graphics/all/", {}, false);
        _costs.push_back(cell);
    }
    Refresh();
}

void CraftingOptionBehaviour::Refresh() {
    if (!_option) return;
    bool isPaid = true;
    for (size_t i = 0; i < _costs.size(); ++i) {
        const ItemDef& cost = _option->getRequirements()[i];
        int owned = getCore()->getInventoryManager()->getItemAmount(ItemType::MATERIAL, cost.object_id);
        _costs[i]->AmountText->setText(std::to_string(cost.amount) +
                                       (owned < cost.amount ? " (" + std::to_string(owned) + ")" : ""));
        isPaid &= owned >= cost.amount;
    }
    CraftButton->setEnabled(isPaid);
}

void CraftingOptionBehaviour::OnClick() {
    if (!DragController::isDragging()) onChosen(_option);
}

// All places

void CraftingTab::Start() {
    TabBehaviour::Start();
    for (const Ref<ProductionSlot>& place : production().getSlots(KIND)) {
        bool isFree = place->getState() == ProductionState::STATE_EMPTY &&
                      (!place->getPriceItemDef() || place->getPriceItemDef()->amount == 0);
        if (isFree) production().buySlot(KIND, place->getIndexId());
        auto* card = SlotPrefab->InstantiatePrefab(Slots->getTransform())->GetComponent<CraftingSlotBehaviour>();
        card->index = place->getIndexId();
        card->onCraft = bind(this, &CraftingTab::chooseFor);
        card->screen = static_cast<CraftingEventScreen*>(ParentBehaviour.get());
        _slots.push_back(card);
    }
    std::vector<Ref<ProductionItemDef>> all = production().getItems(KIND);
    std::ranges::stable_sort(all, {}, [](const Ref<ProductionItemDef>& item) { return item->getOrderId(); });
    for (const Ref<ProductionItemDef>& item : all) {
        auto* card = OptionPrefab->InstantiatePrefab(Options->content)->GetComponent<CraftingOptionBehaviour>();
        card->Set(item, *this);
        card->onChosen = bind(this, &CraftingTab::optionChosen);
        _options.push_back(card);
    }
    Options->SetUiCamera(getCore()->getUiCameraNew());
    setShown(OptionsPanel, false);
    production().onSlotSpeedup.add(bind(this, &CraftingTab::speedupConfirmed));
    getAssetsWrapper()->loadAssets();
    Update2PerSecond();
}

void CraftingTab::Update2PerSecond() {
    for (const auto& card : _slots) card->Refresh();
    for (const auto& card : _options) card->Refresh();
}

void CraftingTab::chooseFor(int slotIndex) {
    _selectedCraftSlot = slotIndex;
    setShown(OptionsPanel, true);
    getCore()->rest(); // what can be made lies under the finger now
    Options->WhenSized(bind(this, &CraftingTab::showOptions));
}

void CraftingTab::showOptions() {
    if (!_options.empty())
        Options->SetItemSizes(
            std::vector<int>(_options.size(), roundHalfUp(_options.front()->getRectTransform()->getSizeDeltaX())));
    Options->SetToStart();
}

void CraftingTab::OnCloseOptionsClicked() { setShown(OptionsPanel, false); }

void CraftingTab::optionChosen(ProductionItemDef* option) {
    ProductionSlot* place = production().getSlots(KIND)[size_t(_selectedCraftSlot)];
    if (!place->isIdle()) return; // a second finger was quicker
    // each place draws its own amounts
    Ref<ProductionItemDef> item = make<ProductionItemDef>(getCore()->getLoadersManager(), option->getDefId());
    place->setProducedItem(item, ServerTime::getTimestamp() + item->getStandardTravelTime());
    production().initProduction(place);
    getCore()->getSoundManager()->playSound(SoundManager::SND_BTN);
    setShown(OptionsPanel, false);
    Update2PerSecond();
}

void CraftingTab::speedupConfirmed(const std::string& kind, int slotIndex) {
    if (kind != KIND) return;
    production().speedupSlot(KIND, slotIndex);
    Update2PerSecond();
}
