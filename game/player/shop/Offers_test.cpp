#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ExtrasLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/OffersLoaderCSV.h"
#include "game/backend/testing/QuietCore.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/shop/OffersManager.h"
#include "game/player/tasks/TaskManager.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include <gtest/gtest.h>

/// What can be bought comes first, then what is sold out, then what is for later; all else isn't there.
TEST(Offers, AreListedByWhatThePlayerCanHave) {
    constexpr int NOW = 1700000000;
    ServerTime::setTimestamp(NOW);
    Ref<QuietCore> core = make<QuietCore>();
    Ref<DataManager> dataManager = make<DataManager>(core.get());
    Ref<LoadersManager> tables = make<LoadersManager>();
    tables->init(1);
    Ref<GlobalTaskManager> tasks = make<GlobalTaskManager>();
    Ref<EnergyManagers> energy = make<EnergyManagers>();
    Ref<InventoryManager> inventory = make<InventoryManager>(dataManager, tables, tasks, energy);
    Ref<MurroSkinManager> skins = make<MurroSkinManager>();
    tables->getExtrasLoader()->read("id|hide_tablet\n1|1\n2|0\n");
    auto row = [](int id, int start, int end, const char* rest) {
        return std::to_string(id) + "|" + std::to_string(NOW + start) + "|" + std::to_string(NOW + end) + "|" + rest +
               "\n";
    };
    OffersLoaderCSV& offers = *tables->getOffersLoader();
    offers.read("id|start|end|regions|limit|type|object_id|hide|level|order_id|requirements\n" +
                row(1, -9, 900, "|2|usable|1|0|1|5|") + row(2, -9, 800, "3,5|2|usable|1|0|1|1|") +
                row(3, -9, 700, "0|0|usable|1|0|1|1|") + row(4, -9, 600, "|2|building|1|0|30|1|") +
                row(5, -9, 0, "|2|usable|1|0|1|1|") + row(6, 0, 900, "|2|usable|1|0|1|1|") +
                row(7, -9, 900, "|2|usable|1|-1|1|1|") + row(8, -9, 900, "|2|extension|1|0|1|1|") +
                row(9, -9, 900, "|2|extension|2|0|1|2|") + row(10, -9, 900, "|2|camp_skin|1|0|1|1|"));
    Ref<OffersManager> manager = make<OffersManager>();
    std::string listed;
    for (const SaleItemStruct& offer : manager->filterSales(&offers, tables->getExtrasLoader(), inventory, skins, 4))
        listed += std::to_string(offer.sale_id) + " ";
    EXPECT_EQ(listed, "9 1 3 4 ");
    EXPECT_EQ(manager->getSpecialOfferFinishTime(), NOW + 600); // also of one that is for later
    inventory->addSaleBought(9, true);
    inventory->addSaleBought(9, true);
    inventory->addSaleBought(9, true);
    EXPECT_EQ(manager->filterSales(&offers, tables->getExtrasLoader(), inventory, skins, 4).front().sale_id, 1);
    for (Object* object : std::initializer_list<Object*>{manager, skins, inventory, energy, tasks, tables, dataManager})
        object->dispose();
    ServerTime::reset();
}
