/*
 * Runs the manager against a small table held in memory and a real inventory. It goes from no
 * owned level through a 20 percent chance to certain hits, so the later steps depend on the levels
 * set before them.
 */
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/PassiveExtensionsLoaderCSV.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/tasks/TaskManager.h"
#include "game/world/mine/PassiveEffectsManager.h"
#include <gtest/gtest.h>

TEST(PassiveEffects, GiveBackAsOftenAsTheOwnedLevelSays) {
    auto table = make<PassiveExtensionsLoaderCSV>();
    table->read("id|name_loc|mobile_asset|type|levels\n1|A|a|stamina_bonus_passive_effect|1,2\n2|B|b|xp_bonus_passive_"
                "effect|3\n");
    // Levels refer to rows of the attributes table: extension 1 at level 2 is row 2, with a chance
    // of 100 and a bonus of 100 percent.
    table->levels().read("id|level|attributes\n1|1|1,3\n2|2|2,3\n3|1|2,4\n");
    table->attributes().read("id|attribute_type|attribute_value\n1|chance|20\n2|chance|100\n3|bonus_in_percent|100\n4|"
                             "bonus_in_percent|250\n");
    auto tables = make<LoadersManager>();
    auto tasks = make<GlobalTaskManager>();
    auto energy = make<EnergyManagers>();
    auto inventory = make<InventoryManager>(nullptr, tables.get(), tasks.get(), energy.get());
    auto effects = make<PassiveEffectsManager>();
    effects->init(table.get(), inventory.get());
    EXPECT_TRUE(effects->checkEffects(4, 4, 1, 1, 5, 5, 0).empty());

    inventory->setPassiveEffectLevel(1, 1);
    int fired = 0;
    for (int x = 0; x < 50; ++x)
        for (int y = 0; y < 50; ++y) {
            // The counts -1 and 0 must give the same roll, as the manager raises negative ones to
            // 0.
            auto bonuses = effects->checkEffects(4, 4, 1, 1, x, y, -1);
            EXPECT_EQ(bonuses, effects->checkEffects(4, 4, 1, 1, x, y, 0));
            fired += int(bonuses.size());
        }
    // 2500 tiles at 20 percent make 500 expected hits with a standard deviation of 20, so the
    // tolerance spans five deviations.
    EXPECT_NEAR(fired, 500, 100); // a fifth of them

    inventory->setPassiveEffectLevel(1, 2);
    inventory->setPassiveEffectLevel(2, 1);
    // Stamina comes before xp because the map is sorted by type name.
    EXPECT_EQ(effects->checkEffects(5, 5, 1, 1, 3, 3, 0), (std::vector<ItemDef>{{2, "system", 5}, {1, "system", 12}}));
    // Both rolls still hit here, but bonuses of 0 are left out.
    EXPECT_TRUE(effects->checkEffects(0, 0, 1, 1, 3, 3, 0).empty());
}
