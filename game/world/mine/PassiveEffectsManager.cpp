/*
 * Keeps the owned level for each type of passive extension and rolls once per type for a dig.
 * init() must come first: it stores both sources, fills the map and subscribes to the inventory,
 * so that later purchases refresh it. checkEffects() changes nothing; its roll is seeded from the
 * place, the session's number and the extension.
 */
#include "game/world/mine/PassiveEffectsManager.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "client/utils/CustomRandom.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/csv_loaders/PassiveExtensionsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/player/inventory/InventoryManager.h"
#include <algorithm>
#include <cmath>

/// Neighbouring tiles, floors and places must not share their luck.
static constexpr int LOCATION = 7919, FLOOR = 1543, COLUMN = 389, ROW = 53;
static constexpr int ROLLS = 10001, ROLLS_PER_PERCENT = 100; // from 0 to 100 percent, in hundredths

void PassiveEffectsManager::init(PassiveExtensionsLoaderCSV* extensionsLoader, InventoryManager* inventoryManager) {
    _extensionsLoader = extensionsLoader;
    _inventoryManager = inventoryManager;
    invalidateMyEffects();
    inventoryManager->onPassiveEffectsChanged.add(bind(this, &PassiveEffectsManager::invalidateMyEffects));
}

void PassiveEffectsManager::invalidateMyEffects() {
    // Entries are added or overwritten but not removed. When two owned extensions share a type,
    // the one visited later replaces the other.
    for (const auto& [id, level] : _inventoryManager->getPassiveEffects()) {
        if (!level) continue;
        const PassiveExtensionDef& extension = _extensionsLoader->getPassiveExtensionDef(id);
        if (const PassiveExtensionLevelDef* owned = extension.getExtensionLevel(level))
            _effects[extension.type] = owned;
    }
}

std::vector<ItemDef> PassiveEffectsManager::checkEffects(int spentEnergy, int xpGained, int locationId,
                                                         int floorOrderId, int x, int y, int resetCount) const {
    std::vector<ItemDef> bonuses;
    // Location and floor are widened to double before multiplying, so large ids can't overflow an
    // int. A negative reset count is treated as 0.
    double place =
        double(locationId) * LOCATION + double(floorOrderId) * FLOOR + x * COLUMN + y * ROW + std::max(resetCount, 0);
    for (const auto& [type, effect] : _effects) {
        double drawn = CustomRandom::RND(place + Session::getUniqueRnd() + effect->extension_id);
        // The roll is compared in hundredths of a percent: a chance of 20 accepts remainders up to
        // 2000, and 100 accepts all up to 10000. The negated comparison also skips a chance that
        // is not a number.
        if (!(effect->chance >= std::fmod(drawn, ROLLS) / ROLLS_PER_PERCENT)) continue;
        bool isEnergy = type == STAMINA_BONUS;
        if (!isEnergy && type != XP_BONUS) {
            MurroError::warning("PassiveEffectsManager.checkEffects", "Unknown extension type");
            continue;
        }
        // The fraction is dropped: 5 xp at 250 percent bring 12. An amount that ends at 0 adds no
        // item.
        int amount = truncToInt((isEnergy ? spentEnergy : xpGained) * effect->bonus_in_percent / 100);
        if (amount > 0) bonuses.push_back({isEnergy ? 2 : 1, ItemType::SYSTEM, amount});
    }
    return bonuses;
}
