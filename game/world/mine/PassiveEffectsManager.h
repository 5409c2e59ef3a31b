#pragma once
#include "game/backend/records/ItemDef.h"
#include "game/managers/GameManagerInstance.h"
#include <map>
#include <string>
#include <vector>

class InventoryManager;
class PassiveExtensionsLoaderCSV;
struct PassiveExtensionLevelDef;

/// Upgrades that now and then give back some of what a dig took. Chance is worked out from the place: who digs the same
/// tile of the same floor again, after the game was closed in between, gets the same.
class PassiveEffectsManager : public GameManagerInstance {
public:
    static constexpr const char *STAMINA_BONUS = "stamina_bonus_passive_effect", *XP_BONUS = "xp_bonus_passive_effect";

    void init(PassiveExtensionsLoaderCSV* extensionsLoader, InventoryManager* inventoryManager);
    void invalidateMyEffects(); // the player has bought a level
    /// What this dig brings on top; mostly nothing.
    std::vector<ItemDef> checkEffects(int spentEnergy, int xpGained, int locationId, int floorOrderId, int x, int y,
                                      int resetCount) const;

private:
    WeakRef<PassiveExtensionsLoaderCSV> _extensionsLoader;
    WeakRef<InventoryManager> _inventoryManager;
    // the owned level of each kind; the loader keeps them
    std::map<std::string, const PassiveExtensionLevelDef*> _effects;
};
