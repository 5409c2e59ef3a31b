#include "game/seasons/crafting/CraftingTab.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/seasons/crafting/CraftingCards.h"
#include "game/seasons/crafting/CraftingEventScreen.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include <algorithm>

static const Register<CraftingTab, TabBehaviour> tab("CraftingTab", [](auto& c) {
    using T = CraftingTab;
    c.template members<&T::Slots, &T::OptionsPanel, &T::Options, &T::SlotPrefab, &T::OptionPrefab,
                       &T::OnCloseOptionsClicked>();
});

static const std::string& KIND = ProductionType::TYPE_CRAFTING_EVENT;
void CraftingTab::Start() {
    TabBehaviour::Start();
    for (const Ref<ProductionSlot>& place : ProductionManager::current().getSlots(KIND)) {
        bool isFree = place->getState() == ProductionState::STATE_EMPTY &&
                      (!place->getPriceItemDef() || place->getPriceItemDef()->amount == 0);
        if (isFree) ProductionManager::current().buySlot(KIND, place->getIndexId());
        auto* card = SlotPrefab->InstantiatePrefab(Slots->getTransform())->GetComponent<CraftingSlotBehaviour>();
        card->index = place->getIndexId();
        card->onCraft = bind(this, &CraftingTab::chooseFor);
        card->screen = static_cast<CraftingEventScreen*>(ParentBehaviour.get());
        _slots.push_back(card);
    }
    std::vector<Ref<ProductionItemDef>> all = ProductionManager::current().getItems(KIND);
    std::ranges::stable_sort(all, {}, [](const Ref<ProductionItemDef>& item) { return item->getOrderId(); });
    for (const Ref<ProductionItemDef>& item : all) {
        auto* card = OptionPrefab->InstantiatePrefab(Options->content)->GetComponent<CraftingOptionBehaviour>();
        card->Set(item, *this);
        card->onChosen = bind(this, &CraftingTab::optionChosen);
        _options.push_back(card);
    }
    Options->SetUiCamera(getCore()->getUiCameraNew());
    setShown(OptionsPanel, false);
    ProductionManager::current().onSlotSpeedup.add(bind(this, &CraftingTab::speedupConfirmed));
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
    Options->WhenSized(bind(this, &CraftingTab::showOptions));
}

void CraftingTab::showOptions() {
    if (!_options.empty())
        Options->SetItemSizes(
            std::vector<int>(_options.size(), roundHalfUp(_options.front()->getRectTransform()->getSizeDeltaX())));
    Options->SetToStart();
}

void CraftingTab::Hide() {
    setShown(OptionsPanel, false);
    TabBehaviour::Hide();
}

void CraftingTab::OnCloseOptionsClicked() { setShown(OptionsPanel, false); }

void CraftingTab::optionChosen(ProductionItemDef* option) {
    ProductionSlot* place = ProductionManager::current().getSlots(KIND)[size_t(_selectedCraftSlot)];
    if (!place->isIdle()) return; // a second finger was quicker
    // each place draws its own amounts
    Ref<ProductionItemDef> item = make<ProductionItemDef>(getCore()->getLoadersManager(), option->getDefId());
    place->setProducedItem(item, ServerTime::getTimestamp() + item->getStandardTravelTime());
    ProductionManager::current().initProduction(place);
    getCore()->getSoundManager()->playSound(SoundManager::SND_BTN);
    setShown(OptionsPanel, false);
    Update2PerSecond();
}

void CraftingTab::speedupConfirmed(const std::string& kind, int slotIndex) {
    if (kind != KIND) return;
    ProductionManager::current().speedupSlot(KIND, slotIndex);
    Update2PerSecond();
}
