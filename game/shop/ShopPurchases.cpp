// What happens when the player buys, or sells to the material seller.
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/inventory/InventoryManager.h"
#include "game/inventory/ItemType.h"
#include "game/screens/ScreenType.h"
#include "game/shop/ShopScreen.h"
#include "game/sound/SoundManager.h"
#include <algorithm>

// Other costs do not count: 3 gems and 200 coins give 3, and a price without gems gives 0.
static int gemsOf(const SaleItemStruct& sale) {
    int gems = 0;
    for (const ItemDef& cost : sale.saleRequirements) gems += cost.object_id == ItemId::ITEM_GEM ? cost.amount : 0;
    return gems;
}

void ShopScreen::buy(const Card& card) {
    // The sale is copied and the callbacks capture the copy. They keep what was tapped even if
    // listItems has filled _activeSales anew before they run.
    SaleItemStruct sale = getSale(card);
    if (sale.sale_type != ItemType::BUILDING) return _core->checkGemsConfirmation(gemsOf(sale), bind(this, [this, sale, card] { buyConfirmed(sale, card); }));
    // For a building the gems are checked before the confirmation; for all else buyConfirmed does
    // it afterwards.
    if (!_core->getInventoryManager()->hasGems(sale.saleRequirements)) return _core->showGemScreen();
    _core->checkGemsConfirmation(gemsOf(sale), bind(this, [this, sale] { placeBuilding(sale); }));
}

/// A building is paid when it stands: the lower camp does that.
void ShopScreen::placeBuilding(const SaleItemStruct& sale) {
    if (!_core->getInventoryManager()->canBuy(sale.sale_object_id, sale.sale_type, sale.sale_id, sale.saleRequirements)) return;
    _core->getSoundManager()->playSound(SoundManager::SND_SHOP_BUY);
    // Nothing has been paid or added so far. The whole sale travels in the screen's data, so that
    // the camp knows what to charge for.
    _core->showScreen(ScreenType::CAMP_LOWER, Dynamic::object({{"offer", sale.offer}, {"actionType", "shop"}, {"saleItem", Dynamic::ofRecord(sale)}, {"objectId", sale.sale_object_id}}));
}

void ShopScreen::buyConfirmed(const SaleItemStruct& sale, const Card& card) {
    // The confirmation may come when the screen has already been left; then nothing is bought.
    if (isHidden()) return;
    if (!_core->getInventoryManager()->hasGems(sale.saleRequirements)) return _core->showGemScreen();
    if (!purchase(sale)) return;
    _core->getSoundManager()->playSound(SoundManager::SND_SHOP_BUY);
    if (sale.sale_type != ItemType::MURRO_SKIN) flyOut(card, _core->getLoadersManager()->getObjectMobileAsset(sale.sale_object_id, sale.sale_type), false, sale.amount);
    // These purchases can change the list itself. Owning level 2 of an effect lets level 3 through
    // isListed, and a material sold to the last piece drops out. For the others it is enough to
    // refresh the cards.
    if (sale.sale_type == ItemType::MATERIAL || sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION) filterItems();
    else invalidate(false);
}

// All checks come before the first change, so false means that nothing was paid, given or counted.
// sellMultipleMaterial relies on this when it repeats the call until it is refused.
bool ShopScreen::purchase(const SaleItemStruct& sale) {
    InventoryManager& owned = *_core->getInventoryManager();
    if (isLimitReached(sale) || !owned.canBuy(sale.sale_object_id, sale.sale_type, sale.sale_id, sale.saleRequirements)) return false;
    _core->getDataManager()->purchaseFromShop(sale.sale_id, sale.offer);
    owned.pay(sale.sale_type, sale.sale_id, sale.saleRequirements);
    // The three ways differ in what is stored: a skin comes as a reward, an effect is set to the
    // level bought instead of being added up, and the rest goes in by amount. An EXTRA is stored
    // as an EXTENSION.
    if (sale.sale_type == ItemType::MURRO_SKIN) owned.addReward("buyExtras", sale.sale_type, sale.sale_object_id, sale.amount);
    else if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION) owned.setPassiveEffectLevel(sale.sale_object_id, sale.sale_object_level);
    else owned.addItem(sale.sale_type == ItemType::EXTRA ? ItemType::EXTENSION : sale.sale_type, sale.sale_object_id, sale.amount);
    // The count is kept under sale and offer, the same pair by which isLimitReached looks it up.
    owned.addSaleBought(sale.sale_id, sale.offer);
    // Eating comes after addItem, since the food has to be in the inventory before it can be taken
    // from there.
    if (sale.sale_type == ItemType::USABLE && _activeEatFilter && getActiveTab() == TAB_USABLE) owned.eatUsable(sale.sale_object_id, sale.amount);
    return true;
}

void ShopScreen::sellMultipleMaterial(const Card& card) {
    SaleItemStruct sale = getSale(card);
    // front() needs a requirement, and isListed lets no sale without one onto the seller's tab.
    // Each round is a full purchase with its own checks, and the first refusal ends the loop.
    // After 7 rounds of 5 coins, 35 fly out.
    int wanted = std::min(MAX_TRANSACTION_SELL_AMOUNT, _core->getInventoryManager()->getItemAmount(ItemType::MATERIAL, sale.saleRequirements.front().object_id)), sold = 0;
    while (sold < wanted && purchase(sale)) ++sold;
    if (!sold) return;
    _core->getSoundManager()->playSound(SoundManager::SND_SHOP_BUY);
    flyOut(card, _core->getLoadersManager()->getObjectMobileAsset(sale.sale_object_id, sale.sale_type), false, sold * sale.amount);
    filterItems();
}
