#include "game/player/inventory/Gems.h"
#include "engine/input/GPointer.h"
#include "game/Core.h"
#include "game/backend/records/ItemType.h"
#include "game/player/inventory/InventoryManager.h"

static bool hasGems(Core& core, int gems) {
    return core.getInventoryManager()->hasItem(ItemType::MATERIAL, ItemId::ITEM_GEM, gems);
}

bool checkGems(Core& core, int gems) {
    if (gems > 0 && GPointer::isHurried()) return false;
    if (hasGems(core, gems)) return true;
    core.showGemScreen();
    return false;
}

void askForGems(Core& core, const GemPrice& price, const Callback<>& agreed, const GemOptions& options) {
    auto getPrice = [price, agreed] { return agreed ? price() : NOT_FOR_SALE; };
    if (GPointer::isHurried() && getPrice() > 0) return options.cancelled();
    auto goOn = [&core, getPrice, agreed, options] {
        int gems = getPrice();
        if (gems < 0) return options.cancelled();
        if (hasGems(core, gems)) return agreed();
        options.leaving();
        core.showGemScreen();
    };
    core.checkGemsConfirmation(getPrice, bind(&core, goOn), options.cancelled);
}

void payGems(Core& core, const GemPrice& price, const Callback<>& paid, const GemOptions& options) {
    auto getPrice = [price, paid] { return paid ? price() : NOT_FOR_SALE; };
    auto take = [&core, getPrice, paid] {
        if (int gems = getPrice(); gems > 0)
            core.getInventoryManager()->removeItem(ItemType::MATERIAL, ItemId::ITEM_GEM, gems);
        paid();
    };
    askForGems(core, getPrice, bind(&core, take), options);
}
