#include "game/seasons/crafting/CraftingCards.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/input/GPointer.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ProductionsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/crafting/CraftingEventScreen.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>

using L = LocalizationManager;

static const Register<CraftingMaterialBehaviour, UIBehaviour> material("CraftingMaterialBehaviour", [](auto& c) {
    c.property("Image", &CraftingMaterialBehaviour::Image);
    c.property("AmountText", &CraftingMaterialBehaviour::AmountText);
});
static const Register<CraftingSlotBehaviour, UIBehaviour> slots("CraftingSlotBehaviour", [](auto& c) {
    using T = CraftingSlotBehaviour;
    c.template members<&T::TitleText, &T::AmountText, &T::TimeText, &T::GemsText, &T::Image, &T::CraftButton,
                       &T::SpeedupButton, &T::ClaimButton, &T::StopButton, &T::Shine, &T::OnCraftClicked,
                       &T::OnSpeedupClicked, &T::OnClaimClicked, &T::OnStopClicked>();
});
static const Register<CraftingOptionBehaviour, UIBehaviour> option("CraftingOptionBehaviour", [](auto& c) {
    using T = CraftingOptionBehaviour;
    c.template members<&T::NameText, &T::AmountText, &T::TimeText, &T::Costs, &T::Image, &T::MaterialPrefab,
                       &T::CraftButton, &T::OnClick>();
});

static const std::string& KIND = ProductionType::TYPE_CRAFTING_EVENT;
static std::string pictureOf(int materialId) {
    return Core::instance->getLoadersManager()->getMaterialsLoader()->getMobileAsset(materialId);
}

// A material

void CraftingMaterialBehaviour::SetMaterial(int id, MurroBehaviour& parent) {
    parent.LoadSpriteToImage(Image, pictureOf(id), "graphics/all/", {}, false);
}

// A place where something is made

ProductionSlot* CraftingSlotBehaviour::slot() const {
    const auto& all = ProductionManager::current().getSlots(KIND);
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
    setShown(Shine, isReady);
    TitleText->setText(item ? "" : L::trans(place->isIdle() ? "GUI3214" : "MOB102"));
    TimeText->setText(
        isWorking ? L::formatTime(std::max(0, roundHalfUp(place->getArrival() - ServerTime::getTimestamp()))) : "");
    AmountText->setText(item && !item->cargo.empty()
                            ? GameHelper::formatNumber(isReady ? item->cargo[0].amount : item->cargo[0].min) + "x"
                            : "");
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
    ProductionManager::current().cancelSlot(KIND, slotIndex);
    Refresh();
}

void CraftingSlotBehaviour::OnClaimClicked() {
    ProductionSlot* place = slot();
    if (!place || !place->isDelivered()) return;
    for (const ItemDef& item : ProductionManager::current().getCargoToPay(*place))
        make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(), item,
                         RewardDrop::Way{.target = screen ? screen->getMaterialElement(item.object_id) : nullptr})
            ->showAtElementPosition(Image->GetGUIElement());
    getCore()->getSoundManager()->playSound(SoundManager::SND_RECIPE_CLAIM);
    ProductionManager::current().unloadSlot(KIND, index, false);
    Refresh();
    GPointer::letGoOn(); // "Make" comes where "Collect" was, and only opens the list
}

// What can be made

void CraftingOptionBehaviour::Set(ProductionItemDef* option, MurroBehaviour& parent) {
    _option = option;
    NameText->setText(option->getItemName());
    TimeText->setText(option->getStandardTravel());
    if (!option->cargo.empty()) {
        AmountText->setText(GameHelper::formatNumber(option->cargo[0].min) + "x");
        parent.LoadSpriteToImage(Image, pictureOf(option->cargo[0].object_id), "graphics/all/", {}, false);
    }
    for (const ItemDef& cost : option->getRequirements()) {
        auto* cell =
            MaterialPrefab->InstantiatePrefab(Costs->getTransform())->GetComponent<CraftingMaterialBehaviour>();
        cell->SetMaterial(cost.object_id, parent);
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
        _costs[i]->AmountText->setText(GameHelper::formatNumber(cost.amount) +
                                       (owned < cost.amount ? " (" + GameHelper::formatNumber(owned) + ")" : ""));
        isPaid &= owned >= cost.amount;
    }
    CraftButton->setEnabled(isPaid);
}

void CraftingOptionBehaviour::OnClick() { onChosen(_option); }
