#include "game/player/hud/ResourceBars.h"
#include "base/Numbers.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

/// Where a counter stands, what it is made of, and what it shows: an amount, or how much of a limit is there.
struct ResourceBars::Bar {
    const char *holder, *prototype, *text, *fill = nullptr, *target;
    enum Kind { XP, ENERGY, MATERIAL } kind;
    int id = 0;
    bool HudBars::*isShown;
};

const std::vector<ResourceBars::Bar>& ResourceBars::kinds() {
    static const std::vector<Bar> all = {
        {.holder = "top_exp_wrapper",
         .prototype = "xp_bar",
         .text = "lvl",
         .fill = "xpBar",
         .target = "topBtnLvl",
         .kind = Bar::XP,
         .isShown = &HudBars::xp},
        {.holder = "top_energy_wrapper",
         .prototype = "energy_bar",
         .text = "energyText",
         .fill = "energyBar",
         .target = "topBtnEnergy",
         .kind = Bar::ENERGY,
         .id = EnergyManagers::STAMINA,
         .isShown = &HudBars::energy},
        {.holder = "top_coins_wrapper",
         .prototype = "coins_bar",
         .text = "coinsLabel",
         .target = "coinsIcon",
         .kind = Bar::MATERIAL,
         .id = ItemId::ITEM_COIN,
         .isShown = &HudBars::coins},
        {.holder = "top_gems_wrapper",
         .prototype = "gems_bar",
         .text = "gemsLabel",
         .target = "gemsIcon",
         .kind = Bar::MATERIAL,
         .id = ItemId::ITEM_GEM,
         .isShown = &HudBars::gems},
        {.holder = "top_tower_energy_wrapper",
         .prototype = "tower_energy_bar",
         .text = "towerEnergyText",
         .fill = "towerEnergyBar",
         .target = "topBtnTowerEnergy",
         .kind = Bar::ENERGY,
         .id = EnergyManagers::TOWER_ENERGY,
         .isShown = &HudBars::towerEnergy},
        {.holder = "top_tower_coins_wrapper",
         .prototype = "tower_coins_bar",
         .text = "towerCoinsText",
         .target = "towerCoinsIcon",
         .kind = Bar::MATERIAL,
         .id = ItemId::TOWER_MATERIAL_COIN,
         .isShown = &HudBars::towerCoins},
        {.holder = "top_tower_crowns_wrapper",
         .prototype = "tower_crowns_bar",
         .text = "towerCrownsText",
         .target = "towerCrownsIcon",
         .kind = Bar::MATERIAL,
         .id = ItemId::TOWER_MATERIAL_CROWN,
         .isShown = &HudBars::towerCrowns},
    };
    return all;
}

ResourceBars::ResourceBars(Core* core) : _core(core), _elements(kinds().size()), _visible(kinds().size()) {
    core->getEnergyManager()->onEnergyChanged.add(bind(this, &ResourceBars::staminaChanged_handler));
    InventoryManager* inventory = core->getInventoryManager();
    inventory->onXpChanged.add(bind(this, [this] { refresh(size_t(0)); }));
    inventory->onNewLevelFinish.add(bind(this, [this](const std::vector<int>&) { refresh(size_t(0)); }));
    inventory->onItemsChanged.add(bind(this, [this](const std::string& type, int id, int) {
        for (size_t i = 0; i < kinds().size(); ++i)
            if (type == ItemType::MATERIAL && kinds()[i].kind == Bar::MATERIAL && kinds()[i].id == id) refresh(i);
    }));
}

void ResourceBars::staminaChanged_handler(int energyId, bool) {
    for (size_t i = 0; i < kinds().size(); ++i)
        if (kinds()[i].kind == Bar::ENERGY && kinds()[i].id == energyId) refresh(i);
}

void ResourceBars::setup(GUIElement* container, const HudBars& bars) {
    for (size_t i = 0; i < kinds().size(); ++i) {
        const Bar& bar = kinds()[i];
        _visible[i] = bars.*bar.isShown;
        // One that is built may have been lifted out of the container.
        GUIElement* holder = _elements[i] ? _elements[i]->getParent() : container->getChildByName(bar.holder, true);
        if (!holder) {
            _visible[i] = false;
            continue;
        }
        if (_visible[i] && !_elements[i]) {
            _elements[i] = GPrototypeFactory::create<GUIElement>(
                *_core->getPrototypesCache()->get(std::string("assets/hud/bars/") + bar.prototype + "_prototype.xml"));
            holder->addChild(_elements[i]);
        }
        holder->setVisible(_visible[i]);
    }
    refresh();
}

void ResourceBars::refresh() {
    for (size_t i = 0; i < kinds().size(); ++i) refresh(i);
}

void ResourceBars::refresh(size_t kind) {
    if (!_core || !_visible[kind] || !_elements[kind]) return;
    const Bar& bar = kinds()[kind];
    const InventoryManager& inventory = *_core->getInventoryManager();
    const EnergyManagers& energy = *_core->getEnergyManager();
    double amount = 0, limit = 0;
    std::string text;
    switch (bar.kind) {
    case Bar::XP:
        amount = inventory.getCurrentXp();
        limit = inventory.getMaxXp() > 0 ? inventory.getMaxXp() : amount;
        text = formatNumber(inventory.getLevel());
        break;
    case Bar::ENERGY:
        amount = energy.getCurrentEnergy(bar.id);
        limit = energy.getMaxEnergy(bar.id);
        text = GameHelper::formatNumber(truncToInt(amount)) + " / " + GameHelper::formatNumber(limit);
        break;
    case Bar::MATERIAL: text = GameHelper::formatNumber(inventory.getItemAmount(ItemType::MATERIAL, bar.id)); break;
    }
    GameHelper::setTextModel(_elements[kind]->getChildByName(bar.text, true), text);
    if (!bar.fill) return;
    // it lies in its track, whose width is the limit
    GUIElement* fill = _elements[kind]->getChildByName(bar.fill, true);
    double part = limit > 0 ? std::clamp(amount / limit, 0.0, 1.0) : 0;
    fill->setAnchorRight(part);
    fill->setVisible(part > 0.04); // less would be a dot beside the icon
}

std::optional<GUIElement*> ResourceBars::getDecalTarget(const std::string& type, int id) const {
    for (size_t i = 0; i < kinds().size(); ++i) {
        const Bar& bar = kinds()[i];
        bool fits = bar.kind == Bar::MATERIAL ? type == ItemType::MATERIAL && id == bar.id
                    : bar.kind == Bar::XP     ? type == ItemType::SYSTEM && id == ItemId::SYSTEM_XP
                                              : (type == ItemType::ENERGY && id == bar.id) ||
                                                (type == ItemType::SYSTEM && id == ItemId::SYSTEM_STAMINA &&
                                                 bar.id == EnergyManagers::STAMINA);
        if (!fits) continue;
        GUIElement* holder = _elements[i] ? _elements[i]->getParent() : nullptr;
        GUIElement* row = holder ? holder->getParent() : nullptr; // some screens hide all of it
        bool isSeen = holder && holder->isVisible() && (!row || row->isVisible());
        return isSeen ? _elements[i]->getChildByName(bar.target, true) : nullptr;
    }
    return std::nullopt;
}

void ResourceBars::dispose_protected() {
    _elements.assign(kinds().size(), nullptr); // they end with their container
    AbstractGameObject::dispose_protected();
}
