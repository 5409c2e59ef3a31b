#include "game/player/hud/MaterialBars.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/context/IGContext.h"
#include "engine/input/GMouseInput.h"
#include "game/backend/records/ItemType.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/GameHelper.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>

static const Register<MaterialBar, MurroBehaviour> bar("MaterialBar", [](auto& c) {
    using T = MaterialBar;
    c.template members<&T::ProgressImage, &T::MaterialImage, &T::BgImage, &T::ProgressText, &T::PlusButton,
                       &T::OnPlusButtonClicked>();
});
static const Register<MaterialBars, MurroBehaviour> bars("MaterialBars", [](auto& c) {
    using T = MaterialBars;
    c.template members<&T::LeftMaterial1, &T::LeftMaterial2, &T::RightMaterial1, &T::RightMaterial2, &T::RightMaterial3,
                       &T::TowerEnergyToolTip, &T::XPToolTip, &T::EnergyToolTip, &T::OnMaterial1Click,
                       &T::OnMaterial2Click>();
});

static const std::string &SYSTEM = ItemType::SYSTEM, &ENERGY = ItemType::ENERGY;
static constexpr int XP = ItemId::SYSTEM_XP, STAMINA = ItemId::SYSTEM_STAMINA;

// One

void MaterialBar::Setup(const std::string& itemType, int itemId) {
    _itemType = itemType;
    _itemId = itemId;
    setShown(PlusButton, Shows(ItemType::MATERIAL, ItemId::ITEM_GEM));
    Refresh();
}

bool MaterialBar::Shows(const std::string& itemType, int itemId) const {
    return _itemType == itemType && _itemId == itemId;
}

void MaterialBar::Refresh() {
    const InventoryManager& inventory = *getCore()->getInventoryManager();
    const EnergyManagers& energy = *getCore()->getEnergyManager();
    double amount = 0, limit = 0;
    if (Shows(SYSTEM, XP)) {
        amount = inventory.getCurrentXp();
        limit = inventory.getMaxXp() > 0 ? inventory.getMaxXp() : amount;
        ProgressText->setText(formatNumber(inventory.getLevel()));
    } else if (_itemType == ENERGY || Shows(SYSTEM, STAMINA)) {
        int kind = Shows(ENERGY, EnergyManagers::TOWER_ENERGY) ? EnergyManagers::TOWER_ENERGY : EnergyManagers::STAMINA;
        amount = energy.getCurrentEnergy(kind);
        limit = energy.getMaxEnergy(kind);
        ProgressText->setText(GameHelper::formatNumber(truncToInt(amount)) + " / " + GameHelper::formatNumber(limit));
    } else {
        ProgressText->setText(GameHelper::formatNumber(inventory.getItemAmount(_itemType, _itemId)));
    }
    constexpr double LEAST = 0.04; // less would be a dot beside the icon
    double part = limit > 0 ? std::clamp(amount / limit, 0.0, 1.0) : 0;
    setShown(ProgressImage, part > LEAST);
    ProgressImage->getRectTransform()->setSizeDeltaX(part * BgImage->getRectTransform()->getRectW());
}

void MaterialBar::OnItemChanged(const std::string& itemType, int itemId) {
    if (getUiObject()->isActiveSelf() && Shows(itemType, itemId)) Refresh();
}

void MaterialBar::OnPlusButtonClicked() {
    if (Shows(ItemType::MATERIAL, ItemId::ITEM_GEM) && getCore()->isUnlockedUI("gems")) getCore()->showGemScreen();
}

// All

std::vector<MaterialBar*> MaterialBars::all() const {
    std::vector<MaterialBar*> bars;
    for (MaterialBar* bar :
         {LeftMaterial1.get(), LeftMaterial2.get(), RightMaterial1.get(), RightMaterial2.get(), RightMaterial3.get()})
        if (bar) bars.push_back(bar);
    return bars;
}

void MaterialBars::Start() {
    MurroBehaviour::Start();
    auto changed = [this](const std::string& type, int id) {
        for (MaterialBar* bar : all()) bar->OnItemChanged(type, id);
    };
    InventoryManager& inventory = *getCore()->getInventoryManager();
    inventory.onItemsChanged.add(bind(this, [changed](const std::string& type, int id, int) { changed(type, id); }));
    inventory.onXpChanged.add(bind(this, [changed] { changed(SYSTEM, XP); }));
    inventory.onNewLevelFinish.add(bind(this, [changed](const std::vector<int>&) { changed(SYSTEM, XP); }));
    getCore()->getEnergyManager()->onEnergyChanged.add(bind(this, [changed](int energy, bool) {
        changed(ENERGY, energy);
        if (energy == EnergyManagers::STAMINA) changed(SYSTEM, STAMINA);
    }));
    closeToolTips();
    if (IGContext* context = Engine::instance().getContext())
        context->onMouseInput.add(bind(this, [this](const GMouseInput& input) {
            if (input.type == GMouseInput::DOWN) closeToolTips();
        }));
}

/// A tap on the counter also closes what it has opened.
void MaterialBars::showToolTip(MaterialToolTip* wanted) {
    if (wanted && wanted != _closed) wanted->Show();
}

void MaterialBars::closeToolTips() {
    _closed = nullptr;
    for (MaterialToolTip* toolTip : {TowerEnergyToolTip.get(), XPToolTip.get(), EnergyToolTip.get()}) {
        if (!toolTip || !toolTip->isOpen()) continue;
        toolTip->OnCloseClick();
        _closed = toolTip;
    }
}

bool MaterialBars::closePanel() {
    closeToolTips();
    return bool(_closed);
}

void MaterialBars::OnMaterial1Click() {
    bool isTower = LeftMaterial1->Shows(ENERGY, EnergyManagers::TOWER_ENERGY);
    showToolTip(isTower ? TowerEnergyToolTip.get() : LeftMaterial1->Shows(SYSTEM, XP) ? XPToolTip.get() : nullptr);
}

void MaterialBars::OnMaterial2Click() {
    if (LeftMaterial2->Shows(SYSTEM, STAMINA)) showToolTip(EnergyToolTip);
}

std::optional<GUIElement*> MaterialBars::getDecalTarget(const std::string& type, int id) const {
    if (isDestroyed() || !getUiObject()->isActiveInHierarchy()) return std::nullopt;
    for (MaterialBar* bar : all())
        if (bar->getUiObject()->isActiveSelf() && bar->Shows(type, id)) return bar->MaterialImage->GetGUIElement();
    return std::nullopt;
}
