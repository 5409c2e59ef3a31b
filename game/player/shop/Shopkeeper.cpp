#include "game/player/shop/Shopkeeper.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"

Shopkeeper::Shopkeeper(Core* core) : rules(core), _core(core) {}

std::string Shopkeeper::getOffer(const SaleItemStruct& sale) const {
    const SalePrice price = rules.getPrice(sale);
    if (SaleRules::isSellingMaterial(sale))
        return LocalizationManager::transToUpperCase("MOB035B", {price.rows.size() == 1 ? price.rows[0].amount : 1});
    if (sale.sale_type == ItemType::USABLE && isEaten) return LocalizationManager::transToUpperCase("MOB036");
    bool isUpgrade = sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION && sale.sale_object_level > 1;
    return LocalizationManager::trans(isUpgrade ? "GUI3097" : price.isFree ? "GUI3816" : "MOB001");
}

void Shopkeeper::buy(const SaleItemStruct& sale, const Callback<>& bought) {
    auto price = [this, sale] { return rules.isForSale(sale) ? rules.getPrice(sale).getGems() : NOT_FOR_SALE; };
    auto sell = [this, sale, bought] {
        if (sale.sale_type == ItemType::BUILDING) return askForPlace ? askForPlace(sale) : placeBuilding(sale);
        if (!purchase(sale)) return;
        _core->getSoundManager()->playSound(SoundManager::SND_SHOP_BUY);
        bought();
    };
    askForGems(*_core, price, bind(this, sell), {.leaving = bind(this, [this] { onLeave.dispatch(); })});
}

/// A building is paid when it stands: the lower camp does that.
void Shopkeeper::placeBuilding(const SaleItemStruct& sale) {
    if (!rules.canPay(sale)) return;
    _core->getSoundManager()->playSound(SoundManager::SND_SHOP_BUY);
    onLeave.dispatch();
    _core->showScreen(ScreenType::CAMP_LOWER, Dynamic::object({{"offer", sale.offer},
                                                               {"actionType", "shop"},
                                                               {"saleItem", Dynamic::ofRecord(sale)},
                                                               {"objectId", sale.sale_object_id}}));
}

bool Shopkeeper::purchase(const SaleItemStruct& sale) {
    InventoryManager& owned = *_core->getInventoryManager();
    if (!rules.isForSale(sale) || !rules.getPrice(sale).isAffordable || !rules.canPay(sale)) return false;
    _core->getDataManager()->purchaseFromShop(sale.sale_id, sale.offer);
    owned.pay(sale.sale_type, sale.sale_id, rules.getCosts(sale));
    if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION)
        owned.setPassiveEffectLevel(sale.sale_object_id, sale.sale_object_level);
    else
        owned.addReward("purchase", sale.sale_type == ItemType::EXTRA ? ItemType::EXTENSION : sale.sale_type,
                        sale.sale_object_id, sale.amount);
    owned.addSaleBought(sale.sale_id, sale.offer);
    if (sale.sale_type == ItemType::USABLE && isEaten) owned.eatUsable(sale.sale_object_id, sale.amount);
    return true;
}

int Shopkeeper::sellMultiple(const SaleItemStruct& sale) {
    int wanted = rules.getMultiple(sale), sold = 0;
    while (sold < wanted && purchase(sale)) ++sold;
    if (sold) _core->getSoundManager()->playSound(SoundManager::SND_SHOP_BUY);
    return sold;
}
