// The shop's cards.
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "game/Core.h"
#include "game/assets/AssetSkin.h"
#include "game/assets/BitmapAsset.h"
#include "game/assets/ScreenAssetWrapper.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/inventory/BuildingGround.h"
#include "game/inventory/InventoryManager.h"
#include "game/inventory/ItemType.h"
#include "game/localization/LocalizationManager.h"
#include "game/shop/ShopScreen.h"
#include "game/utils/GameHelper.h"
#include <algorithm>

namespace {

// The cards come from several prototypes and do not all have the same parts, so a lookup by name
// can find nothing. Whoever uses the element itself has to reckon with null, as setShown does.
GUIElement* part(const GUIElement* card, const std::string& name) { return card->getChildByName(name, true); }
void setText(const GUIElement* card, const std::string& name, const std::string& text) { GameHelper::setTextModel(part(card, name), text); }
void setShown(const GUIElement* card, const std::string& name, bool visible) {
    if (GUIElement* element = part(card, name)) element->setVisible(visible);
}

/// The material seller pays in coins or gems.
bool isSellingMaterial(const SaleItemStruct& sale) { return sale.sale_type == ItemType::MATERIAL && sale.sale_object_id <= ItemId::ITEM_GEM; }

} // namespace

// The news mix all kinds of sale, so there the layout follows the type of the single sale: a
// usable among the news gets shop_usable_card_prototype.xml. On the other tabs it follows the tab.
// Whatever has no layout of its own, the skins tab included, ends at the extras card, and so does
// a news item whose index lies past the end of _activeSales.
std::string ShopScreen::getCardPrototype(int item) const {
    std::string tab = getActiveTab();
    if (tab == TAB_NEWS && item < int(_activeSales.size())) {
        const SaleItemStruct& sale = _activeSales[size_t(item)];
        tab = sale.sale_type == ItemType::BUILDING ? TAB_BUILDING : sale.sale_type == ItemType::USABLE ? TAB_USABLE : TAB_EXTRAS;
    }
    return "assets/shop/shop_" + std::string(tab == TAB_BUILDING ? "building" : tab == TAB_USABLE ? "usable" : tab == TAB_MATERIAL_SELL ? "material_sell" : "extras") + "_card_prototype.xml";
}

// The handlers get the card that was tapped and hold no sale. buy and sellMultipleMaterial ask
// getSale at the moment of the tap, so they act on what the card shows then.
void ShopScreen::initCard(Card& card) {
    addButton(card, "button", [this](Card& tapped) { buy(tapped); });
    addButton(card, "buttonMultiple", [this](Card& tapped) { sellMultipleMaterial(tapped); });
}

void ShopScreen::fillCard(Card& card, bool loadAsset) {
    const SaleItemStruct& sale = getSale(card);
    // This has to come before the fillers: invalidateUsable sets "potion" for some sales, and a
    // card filled again with another sale would otherwise keep that state.
    card.element->setState("default");
    // The type alone does not tell the layout. A usable that gives no stamina is listed among the
    // extras and stands on their prototype, so the presence of the part "value" decides which
    // filler is used.
    if (sale.sale_type == ItemType::BUILDING) invalidateBuilding(card, loadAsset);
    else if (sale.sale_type == ItemType::USABLE && part(card.element, "value")) invalidateUsable(card, loadAsset);
    else invalidateExtras(card, loadAsset);
    showBadges(card);
    showPrice(card);
}

void ShopScreen::invalidateBuilding(Card& card, bool loadAsset) {
    const GUIElement* element = card.element;
    BuildingsLoaderCSV* table = _core->getLoadersManager()->getBuildingsLoader();
    // A positive regeneration decides both the icon and the number below. A building with
    // regeneration 5 and storage 100 shows the regeneration icon and 5; only without regeneration
    // does the storage appear.
    int id = getSale(card).sale_object_id, regeneration = table->getStaminaReg(id), columns = table->getColumns(id);
    showImage(card, table->getMobileAsset(id), showBuildingGround(*element, table->getRows(id), columns), loadAsset);
    setText(element, "name", LocalizationManager::trans(table->getNameLoc(id)));
    part(element, "type")->setSkin(GUISkinManager::getSkin(regeneration > 0 ? "hud_regen" : "hud_storage"));
    setText(element, "value", GameHelper::formatNumber(regeneration > 0 ? regeneration : table->getMaxStamina(id)));
    showRegionBadge(*element, table->getBadgeMark(id), columns == 3 ? 120 : columns == 2 ? 100 : 60);
    // Buildings are counted by what the inventory holds and limited by their own table, not by the
    // sale's limit. isLimitReached uses the same two numbers, so the label and the button agree.
    showLimit(card, _core->getInventoryManager()->getBuildingCount(id), table->getLimit(id));
}

void ShopScreen::invalidateUsable(Card& card, bool loadAsset) {
    const GUIElement* element = card.element;
    const SaleItemStruct& sale = getSale(card);
    UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
    int id = sale.sale_object_id;
    // A potion's value is in seconds and is shown in hours: 5400 / 3600.0 gives 1.5. The divisor
    // has to stay a floating-point number, or the half hour would be cut off.
    bool isPotion = table->getAction(id) == InventoryManager::SPEEDUP_CTRL;
    if (isPotion) card.element->setState("potion");
    showImage(card, table->getMobileAsset(id), 0, loadAsset);
    setText(element, "name", LocalizationManager::trans(table->getNameLoc(id)) + (sale.amount > 1 ? " (" + std::to_string(sale.amount) + "x)" : ""));
    setText(element, "value", isPotion ? formatNumber(table->getValue(id) / 3600.0) + "h" : GameHelper::formatNumber(table->getValue(id)));
    showRegionBadge(*element, table->getBadgeMark(id), 130);
    showLimit(card, _core->getInventoryManager()->getSaleBought(sale.sale_id, sale.offer), sale.limit);
}

void ShopScreen::invalidateExtras(Card& card, bool loadAsset) {
    const GUIElement* element = card.element;
    const SaleItemStruct& sale = getSale(card);
    LoadersManager& tables = *_core->getLoadersManager();
    // This is the item whose name and picture the card shows. It is normally the thing bought, and
    // the branch below replaces it for the material seller.
    ItemDef shown{sale.sale_object_id, sale.sale_type, sale.amount};
    if (isSellingMaterial(sale) && !sale.saleRequirements.empty()) {   // it shows what the player gives
        // With the material seller the sale's own object is the coin or gem that the player
        // receives, and the first requirement is the material he hands over. From here on name and
        // image follow the material, while sale.amount is the money paid for it.
        shown = sale.saleRequirements.front();
        // The card shows all that he owns, but the button for many offers no more than
        // MAX_TRANSACTION_SELL_AMOUNT. sellMultipleMaterial works out the same minimum, so both
        // places must change together.
        int owned = _core->getInventoryManager()->getItemAmount(shown.type, shown.object_id), count = std::min(owned, MAX_TRANSACTION_SELL_AMOUNT);
        setText(element, "material_price", GameHelper::formatNumber(sale.amount));
        setText(element, "material_sell_item_amount", "x" + GameHelper::formatNumber(owned));
        if (GUIElement* currency = part(element, "material_sell_currency")) currency->setSkin(GUISkinManager::getSkin(sale.sale_object_id == ItemId::ITEM_GEM ? "ico_gem" : "ico_coin"));
        setText(element, "buttonMultipleLabel", LocalizationManager::transToUpperCase("MOB035") + " " + std::to_string(count));
        // The plain button already sells one, so the second appears only from two upwards.
        setShown(element, "buttonMultiple", count > 1);
    }
    std::string name = LocalizationManager::trans(tables.getObjectNameLoc(shown.object_id, shown.type));
    // A bundle of 5 gets " (5x)" after its name. A sold material is left out, because its
    // sale.amount counts the coins or gems and not the pieces.
    if (sale.amount > 1 && !isSellingMaterial(sale)) name += " (" + GameHelper::formatNumber(sale.amount) + "x)";
    if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION) name += "\n" + LocalizationManager::trans("GUI0001") + std::to_string(sale.sale_object_level);
    setText(element, "name", name);
    bool isSkin = sale.sale_type == ItemType::MURRO_SKIN;
    // A sale may bring a picture of its own, looked up by the sale's id and not by the object's.
    // Skins and materials do not use it, and an empty name falls back to the picture of the
    // object.
    std::string own = sale.loader && !isSkin && shown.type != ItemType::MATERIAL ? sale.loader->getMobileAsset(sale.sale_id) : "";
    showImage(card, own.empty() ? tables.getObjectMobileAsset(shown.object_id, shown.type) : own, isSellingMaterial(sale) ? 230 : 280, loadAsset, isSkin ? "graphics/gui/murro_skin/" : "graphics/all/");
    std::string description = sale.loader && !isSkin ? sale.loader->getDesc(sale.sale_id) : "";
    setText(element, "extras_text", description.empty() ? "" : LocalizationManager::trans(description));
    // A skin is owned or not, so the truth value serves as the count: the label reads "0/1" before
    // the purchase and "1/1" after it.
    showLimit(card, isSkin ? isLimitReached(sale) : _core->getInventoryManager()->getSaleBought(sale.sale_id, sale.offer), isSkin ? 1 : sale.limit);
}

void ShopScreen::showBadges(const Card& card) {
    const SaleItemStruct& sale = getSale(card);
    // The badge is stricter than the news tab, which also takes the version before the current
    // one. With content version 10, a sale of version 9 without an event is listed there but has
    // no badge.
    setShown(card.element, "event_new_badge", sale.event_id > 0 || sale.version_id >= _core->getLoadersManager()->getConfigsLoader()->getContentVer());
}

void ShopScreen::showLimit(const Card& card, int bought, int limit) {
    // A limit of 0 means that there is none, so the label is hidden and its old text may stay.
    // With a limit of 5 and 2 bought it reads "2/5".
    setShown(card.element, "limitAmountValue", limit > 0);
    if (limit > 0) setText(card.element, "limitAmountValue", std::to_string(bought) + "/" + std::to_string(limit));
}

/// The price and the button; or what keeps the player from buying.
void ShopScreen::showPrice(const Card& card) {
    constexpr int ROWS = 3;
    const GUIElement* element = card.element;
    const SaleItemStruct& sale = getSale(card);
    InventoryManager& owned = *_core->getInventoryManager();
    int lock = getLock(sale);
    bool limitReached = isLimitReached(sale), forSale = !lock && !limitReached, affordable = true, free = true;
    // This is a copy, since the lines below reorder and shorten it for display. The sale keeps its
    // full requirements, which the purchase pays.
    std::vector<ItemDef> price = sale.saleRequirements;
    // Only three or more costs are reordered, and the others keep their order among themselves:
    // coin, A, B becomes A, B, coin. With two costs the order of the table stays.
    if (price.size() > 2) std::stable_partition(price.begin(), price.end(), [](const ItemDef& cost) { return cost.object_id != ItemId::ITEM_COIN; });   // coins come last
    auto gems = std::find_if(price.begin(), price.end(), [](const ItemDef& cost) { return cost.object_id == ItemId::ITEM_GEM; });
    bool isGemPrice = gems != price.end();
    // Once gems are among the costs, the gem entry alone is shown in the first row. The braces
    // copy the entry before the vector is overwritten, so the iterator is not needed afterwards.
    if (isGemPrice) price = {*gems};
    for (int i = 0; i < ROWS; ++i) {
        std::string row = std::to_string(i + 1);
        bool isShown = forSale && !isSellingMaterial(sale) && i < int(price.size()) && price[size_t(i)].amount > 0;
        setShown(element, "price" + row, isShown);
        // This stands before the jump for hidden rows, because a cost of 0 is hidden and must
        // still be counted. An empty price also leaves the sale free.
        if (i < int(price.size())) free &= price[size_t(i)].amount < 1;
        if (!isShown) continue;
        const ItemDef& cost = price[size_t(i)];
        int have = owned.getItemAmount(ItemType::MATERIAL, cost.object_id);
        bool enough = isGemPrice || have >= cost.amount;   // missing gems can be bought
        // Only shown rows are counted. For a locked card or the material seller no row is shown,
        // so this stays true and the button is not greyed out on account of the price.
        affordable &= enough;
        setText(element, "priceValue" + row, GameHelper::formatNumber(cost.amount));
        setText(element, "priceHave" + row, enough ? "" : "(" + GameHelper::formatNumber(have) + ")");
        ImageAsset* icon = _assetWrapper->createAsset(_core->getLoadersManager()->getObjectMobileAsset(cost.object_id, ItemType::MATERIAL), true);
        GUIElement* image = part(element, "priceImage" + row);
        // A prototype may lack the image or give it another kind of skin; then the row keeps its
        // numbers and gets no icon.
        if (auto* skin = image ? dynamic_cast<AssetSkin*>(image->getSkin()) : nullptr; skin && icon) skin->attachAsset(icon, 64);
    }
    // The first case that fits wins: selling one piece, eating at once, raising an effect beyond
    // its first level, and last the free or the ordinary label. The eat label asks for the filter
    // and the usable tab together, the same test by which purchase decides to eat.
    std::string label = isSellingMaterial(sale) ? LocalizationManager::transToUpperCase("MOB035") + " 1"
                        : sale.sale_type == ItemType::USABLE && _activeEatFilter && getActiveTab() == TAB_USABLE ? LocalizationManager::transToUpperCase("MOB036")
                        : sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION && sale.sale_object_level > 1 ? LocalizationManager::trans("GUI3097")
                                                                                                              : LocalizationManager::trans(free ? "GUI3816" : "MOB001");
    GUIElement* button = part(element, "button");
    button->setVisible(forSale);
    button->setMouseEnabled(affordable);
    // The missing price is tested first. A gem price never makes the button inactive, as each of
    // its shown costs counts as enough.
    button->setState(!affordable ? "inactive" : isGemPrice ? "gem" : "default");
    setText(element, "buttonLabel", label);
    setShown(element, "limitReached", limitReached);
    setText(element, "limitText", LocalizationManager::trans("MOB059"));
    // A reached limit goes before a lock, so a card never shows both.
    setShown(element, "lock", lock && !limitReached);
    // Code 2 is what getLock returns for a camp skin that is not available. All codes but 2 and 4
    // get the text with the level, even 0, where the lock itself is hidden.
    setText(element, "lockText", lock == 2 ? LocalizationManager::trans("MOB254") : lock == 4 ? LocalizationManager::trans("GUI3645") : LocalizationManager::trans("MOB012", {sale.level}));
}
