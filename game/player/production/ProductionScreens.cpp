// The production screens of the three buildings in the camp.
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ProductionsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionScreen.h"

/// Caravans bring what no mine has. They look like the region that they start from.
class ProductionCaravanScreen : public ProductionScreen {
public:
    /// The inventory counts caravans, for quests.
    bool buySlot(int index) override {
        if (!ProductionScreen::buySlot(index)) return false;
        _core->getInventoryManager()->addItem(ItemType::CARAVAN, 1, 1);
        return true;
    }

protected:
    const Texts& texts() const override {
        static const Texts texts{"caravan",        "MOB094", "MOB062", "PRODSEND",
                                 "MOB093",         "MOB091", "MOB240", SoundManager::SND_CARAVAN_ENTER,
                                 "caravan_outpost"};
        return texts;
    }
    std::string getStateIcon(bool canBeBought) const override {
        constexpr const char* NAMES[] = {"egypt", "valhalla", "china", "atlantis", "greece", "amazon", "terra", "mars"};
        int region = _core->getDataManager()->getLastRegion();
        return std::string("production_caravan_") + (canBeBought ? "buy_" : "idle_") +
               NAMES[region >= 1 && region <= 8 ? region - 1 : 0];
    }
};

/// Pots make food. A token hurries them without a question.
class ProductionKitchenScreen : public ProductionScreen {
protected:
    const Texts& texts() const override {
        static const Texts texts{"cooking", "ABNA009", "MOB061", "MOB099",
                                 "MOB101",  "MOB100",  "MOB238", SoundManager::SND_KITCHEN_ENTER,
                                 "kitchen"};
        return texts;
    }
    bool speedupWithToken(int index) override {
        int token = _core->getLoadersManager()->getProductionLoader()->getSpeedupTokenId(
            production()->getSlots("cooking")[size_t(index)]->getItemId());
        if (token < 1 || !_core->getInventoryManager()->hasItem(ItemType::TOKEN, token, 1)) return false;
        production()->onSlotSpeedup.dispatch("cooking", index);
        return true;
    }
};

/// Anvils make bars and tools of ore.
class ProductionMetalurgScreen : public ProductionScreen {
protected:
    const Texts& texts() const override {
        static const Texts texts{"metalurg", "MOB116", "MOB060", "MOB115",
                                 "MOB101",   "MOB102", "MOB239", SoundManager::SND_METALLURG_ENTER,
                                 "foundry"};
        return texts;
    }
    std::string getStateIcon(bool canBeBought) const override {
        return canBeBought ? "production_metalurg_buy" : "production_metalurg_idle";
    }
};

static const Register<ProductionCaravanScreen, ProductionScreen> caravan("ProductionCaravanScreen");
static const Register<ProductionKitchenScreen, ProductionScreen> kitchen("ProductionKitchenScreen");
static const Register<ProductionMetalurgScreen, ProductionScreen> metalurg("ProductionMetalurgScreen");
