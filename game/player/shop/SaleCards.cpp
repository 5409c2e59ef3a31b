#include "game/player/shop/SaleCards.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/OffersLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/PassiveExtensionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/BuildingGround.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>
#include <map>

namespace {

const std::string GRAPHICS = "graphics/all/";

GUIElement* part(const GUIElement* card, const std::string& name) { return card->getChildByName(name, true); }
void setText(const GUIElement* card, const std::string& name, const std::string& text) {
    if (GUIElement* element = part(card, name)) GameHelper::setTextModel(element, text);
}
void setShown(const GUIElement* card, const std::string& name, bool visible) {
    if (GUIElement* element = part(card, name)) element->setVisible(visible);
}

/// The material seller pays in coins or gems.
bool isSellingMaterial(const SaleItemStruct& sale) {
    return sale.sale_type == ItemType::MATERIAL && sale.sale_object_id <= ItemId::ITEM_GEM;
}

/// Of one material the card shows the picture, the name and how much is taken; of more it lists all.
bool isNamedOnCard(const SaleItemStruct& sale) { return isSellingMaterial(sale) && sale.saleRequirements.size() == 1; }

} // namespace

SaleCards::SaleCards(Core* core, ScreenAssetWrapper* assets) : _core(core), _assets(assets) {
    showImage = [assets = _assets](GUIElement& card, const std::string& asset, double width,
                                   const std::string& folder) {
        ImageAsset* image = assets->createAsset(asset, false, folder);
        GUIElement* element = part(&card, "image");
        AssetSkin::show(element, image, width);
    };
}

// May he buy it?

SaleCards::CampSkin SaleCards::isCampSkinAvailable(const Core& core, const std::string& reqType, int reqObject) {
    if (reqObject < 1 || reqType != ItemType::CAMP_SKIN ||
        core.getDataManager()->isSkinAvailable(std::to_string(reqObject)))
        return CAMPSKIN_OK;
    RegionsManager* regions = core.getGameManagers()->getRegionsManager();
    int region = core.getDataManager()->getLastRegion();
    return region < regions->getMaxRegion() && regions->getRegionBySkin(reqObject) == region + 1 ? CAMPSKIN_REGION_LOCK
                                                                                                 : CAMPSKIN_LOCK;
}

SalePrice SaleCards::getPrice(const SaleItemStruct& sale) const {
    SalePrice price;
    for (const ItemDef& cost : sale.saleRequirements) {
        if (cost.amount < 1) continue;
        auto row = std::ranges::find(price.rows, cost.object_id, &PriceRow::material);
        if (row == price.rows.end())
            row = price.rows.insert(
                row, {.material = cost.object_id,
                      .owned = _core->getInventoryManager()->getItemAmount(ItemType::MATERIAL, cost.object_id)});
        row->amount += cost.amount;
    }
    // coins come last
    if (price.rows.size() > 2) {
        std::ranges::reverse(price.rows);
        std::ranges::stable_partition(price.rows,
                                      [](const PriceRow& row) { return row.material != ItemId::ITEM_COIN; });
    }
    price.isFree = price.rows.empty();
    price.isGems = std::ranges::count(price.rows, int(ItemId::ITEM_GEM), &PriceRow::material) > 0;
    price.isAffordable = std::ranges::all_of(price.rows, &PriceRow::isEnough);
    return price;
}

int SaleCards::getLock(const SaleItemStruct& sale) const {
    if (isClosed()) return 3;
    if (isCampSkinAvailable(*_core, sale.sale_req_type, sale.sale_req_object) != CAMPSKIN_OK) return 2;
    return GameHelper::getLockType(*_core, sale.level, 0, sale.sale_req_quest_id);
}

std::string SaleCards::getLockText(const SaleItemStruct& sale) const {
    int lock = getLock(sale);
    if (!lock) return "";
    return lock == 2   ? LocalizationManager::trans("MOB254")
           : lock == 3 ? LocalizationManager::trans("GUI3639")
           : lock == 4 ? LocalizationManager::trans("GUI3645") + "\n" +
                             LocalizationManager::trans(
                                 _core->getLoadersManager()->getQuestsLoader()->getHeadingText(sale.sale_req_quest_id))
                       : LocalizationManager::trans("MOB012", {sale.level});
}

SaleCards::Limit SaleCards::getLimit(const SaleItemStruct& sale) const {
    InventoryManager& owned = *_core->getInventoryManager();
    if (sale.sale_type == ItemType::MURRO_SKIN)
        return {_core->getGameManagers()->getMurroSkinManager()->isSkinOwned(sale.sale_object_id), 1};
    if (sale.sale_type == ItemType::BUILDING && !sale.offer)
        return {owned.getBuildingCount(sale.sale_object_id),
                _core->getLoadersManager()->getBuildingsLoader()->getLimit(sale.sale_object_id)};
    return {owned.getSaleBought(sale.sale_id, sale.offer), sale.limit};
}

bool SaleCards::isLimitReached(const SaleItemStruct& sale) const {
    InventoryManager& owned = *_core->getInventoryManager();
    Limit limit = getLimit(sale);
    if (sale.offer) return limit.bought >= limit.limit;
    if (sale.sale_type == ItemType::EXTENSION) return owned.hasItem(ItemType::EXTENSION, sale.sale_object_id, 1);
    if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION)
        return owned.getPassiveEffectLevel(sale.sale_object_id) >= sale.sale_object_level;
    return limit.limit > 0 && limit.bought >= limit.limit;
}

std::vector<SaleItemStruct> SaleCards::chooseLevels(const std::vector<SaleItemStruct>& sales) const {
    std::vector<SaleItemStruct> chosen;
    std::map<int, SaleItemStruct> upgrades;
    std::vector<int> owned;
    for (const SaleItemStruct& sale : sales) {
        if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION) {
            if (_core->getInventoryManager()->getPassiveEffectLevel(sale.sale_object_id) < sale.sale_object_level - 1)
                continue;
            SaleItemStruct& best = upgrades[sale.sale_object_id];
            if (best.sale_object_level < sale.sale_object_level) best = sale;
            continue;
        }
        if (sale.sale_type == ItemType::EXTENSION && isLimitReached(sale)) {
            if (std::find(owned.begin(), owned.end(), sale.sale_object_id) != owned.end()) continue;
            owned.push_back(sale.sale_object_id);
        }
        chosen.push_back(sale);
    }
    for (const auto& [effect, sale] : upgrades) chosen.push_back(sale);
    return chosen;
}

// Cards

std::string SaleCards::getPrototype(const SaleItemStruct& sale) const {
    const char* kind = sale.sale_type == ItemType::BUILDING ? "building"
                       : sale.sale_type == ItemType::USABLE ? "usable"
                       : isSellingMaterial(sale)            ? "material_sell"
                                                            : "extras";
    return std::string("assets/shop/shop_") + kind + "_card_prototype.xml";
}

void SaleCards::fill(GUIElement& card, const SaleItemStruct& sale) {
    card.setState("default");
    if (sale.sale_type == ItemType::BUILDING) fillBuilding(card, sale);
    else if (sale.sale_type == ItemType::USABLE && part(&card, "value")) fillUsable(card, sale);
    else fillExtras(card, sale);
    setText(&card, "extras_text", getDescription(sale));
    Limit limit = getLimit(sale);
    setShown(&card, "limitAmountValue", limit.limit > 0);
    bool isCounted = sale.sale_type == ItemType::BUILDING || sale.sale_type == ItemType::USABLE ||
                     sale.sale_type == ItemType::MURRO_SKIN;
    setText(&card, "limitAmountValue",
            (isCounted ? std::to_string(limit.bought) + "/" : LocalizationManager::trans("SHME23") + " ") +
                std::to_string(limit.limit));
    showBadges(card, sale);
    showPrice(card, sale);
}

/// The event that sells it, or that it is new; and what a special week makes of an offer.
void SaleCards::showBadges(const GUIElement& card, const SaleItemStruct& sale) {
    LoadersManager& tables = *_core->getLoadersManager();
    const SpecialWeeksManager& weeks = *_core->getGameManagers()->getSpecialWeeksManager();
    std::string event = sale.event_id > 0 ? tables.getStoriesLoader()->getShopIconGraphics(sale.event_id) : "";
    bool isNew = sale.event_id < 1 && sale.version_id >= tables.getConfigsLoader()->getContentVer();
    setShown(&card, "event_new_badge", isNew || !event.empty());
    setShown(&card, "new_badge_asset", isNew);
    setShown(&card, "event_badge_asset", !event.empty());
    if (!event.empty()) showPicture(card, "event_badge_asset", event, 80);
    setShown(&card, "special_week_offer_discount", sale.offer && weeks.isSpecialWeekOfferDiscountSo(sale.sale_id));
    setShown(&card, "special_week_double_usable_so", sale.offer && weeks.isSpecialWeekDoubleUsableSo(sale.sale_id));
}

void SaleCards::showPicture(const GUIElement& card, const std::string& element, const std::string& asset,
                            double width) {
    GUIElement* image = part(&card, element);
    auto* skin = image ? dynamic_cast<AssetSkin*>(image->getSkin()) : nullptr;
    ImageAsset* picture = skin ? _assets->createAsset(asset, true) : nullptr;
    if (picture) skin->attachAsset(picture, width);
}

/// An upgrade tells how often it helps, now and then.
std::string SaleCards::getDescription(const SaleItemStruct& sale) const {
    if (sale.sale_type == ItemType::MURRO_SKIN) return "";
    std::string key = sale.sale_type == ItemType::TOKEN ? "MOB138"
                      : sale.loader                     ? sale.loader->getDesc(sale.sale_id)
                                                        : "",
                text = key.empty() ? "" : LocalizationManager::trans(key);
    if (sale.sale_type != ItemType::PASSIVE_EFFECT_EXTENSION) return text;
    const PassiveExtensionDef& upgrade =
        _core->getLoadersManager()->getPassiveExtensionsLoader()->getPassiveExtensionDef(sale.sale_object_id);
    for (int level : {sale.sale_object_level - 1, sale.sale_object_level})
        if (const PassiveExtensionLevelDef* step = upgrade.getExtensionLevel(level))
            text += "\n" + LocalizationManager::trans("GUI0001") + std::to_string(level) + ": " +
                    LanguageFormat::percent(step->chance) + " " + LocalizationManager::trans("EXT60");
    return text;
}

void SaleCards::fillBuilding(GUIElement& card, const SaleItemStruct& sale) {
    const GUIElement* element = &card;
    BuildingsLoaderCSV* table = _core->getLoadersManager()->getBuildingsLoader();
    int id = sale.sale_object_id, regeneration = table->getStaminaReg(id), columns = table->getColumns(id);
    showImage(card, table->getMobileAsset(id), showBuildingGround(*element, table->getRows(id), columns), GRAPHICS);
    setText(element, "name", LocalizationManager::trans(table->getNameLoc(id)));
    part(element, "type")->setSkin(GUISkinManager::getSkin(regeneration > 0 ? "hud_regen" : "hud_storage"));
    setText(element, "value", GameHelper::formatNumber(regeneration > 0 ? regeneration : table->getMaxStamina(id)));
    showRegionBadge(*element, table->getBadgeMark(id), columns == 3 ? 120 : columns == 2 ? 100 : 60);
}

void SaleCards::fillUsable(GUIElement& card, const SaleItemStruct& sale) {
    const GUIElement* element = &card;
    UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
    int id = sale.sale_object_id;
    bool isPotion = table->getAction(id) == InventoryManager::SPEEDUP_CTRL;
    if (isPotion) card.setState("potion");
    showImage(card, table->getMobileAsset(id), 0, GRAPHICS);
    setText(element, "name",
            LocalizationManager::trans(table->getNameLoc(id)) +
                (sale.amount > 1 ? " (" + std::to_string(sale.amount) + "x)" : ""));
    setText(element, "value",
            isPotion ? LanguageFormat::hours(table->getValue(id)) : GameHelper::formatNumber(table->getValue(id)));
    showRegionBadge(*element, table->getBadgeMark(id), 130);
}

void SaleCards::fillExtras(GUIElement& card, const SaleItemStruct& sale) {
    const GUIElement* element = &card;
    LoadersManager& tables = *_core->getLoadersManager();
    ItemDef shown{sale.sale_object_id, sale.sale_type, sale.amount};
    if (isSellingMaterial(sale)) {                         // it shows what the player gives
        if (!sale.saleRequirements.empty()) shown = sale.saleRequirements.front();
        int owned = _core->getInventoryManager()->getItemAmount(shown.type, shown.object_id), count = getMultiple(sale);
        setText(element, "material_price", GameHelper::formatNumber(sale.amount));
        setText(element, "material_sell_item_amount", "x" + GameHelper::formatNumber(owned));
        if (GUIElement* currency = part(element, "material_sell_currency"))
            currency->setSkin(
                GUISkinManager::getSkin(sale.sale_object_id == ItemId::ITEM_GEM ? "ico_gem" : "ico_coin"));
        setText(element, "buttonMultipleLabel",
                LocalizationManager::transToUpperCase("MOB035") + " " + std::to_string(count * shown.amount));
        setShown(element, "buttonMultiple", count > 1);
    }
    std::string name = LocalizationManager::trans(tables.getObjectNameLoc(shown.object_id, shown.type));
    if (int amount = isSellingMaterial(sale) ? shown.amount : sale.amount; amount > 1)
        name += " (" + GameHelper::formatNumber(amount) + "x)";
    if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION)
        name += "\n" + LocalizationManager::trans("GUI0001") + std::to_string(sale.sale_object_level);
    setText(element, "name", name);
    bool isSkin = sale.sale_type == ItemType::MURRO_SKIN;
    std::string own =
        sale.loader && !isSkin && shown.type != ItemType::MATERIAL ? sale.loader->getMobileAsset(sale.sale_id) : "";
    showImage(card, own.empty() ? tables.getObjectMobileAsset(shown.object_id, shown.type) : own,
              isSellingMaterial(sale) ? 230 : 280, isSkin ? "graphics/gui/murro_skin/" : GRAPHICS);
}

/// The price and the button; or what keeps the player from buying.
void SaleCards::showPrice(const GUIElement& card, const SaleItemStruct& sale) {
    constexpr size_t ROWS = 3;
    const GUIElement* element = &card;
    int lock = getLock(sale);
    bool limitReached = isLimitReached(sale), forSale = !lock && !limitReached;
    const SalePrice price = getPrice(sale);
    for (size_t i = 0; i < ROWS; ++i) {
        std::string row = std::to_string(i + 1);
        bool isShown = forSale && i < price.rows.size() && !isNamedOnCard(sale);
        setShown(element, "price" + row, isShown);
        if (!isShown) continue;
        const PriceRow& cost = price.rows[i];
        part(element, "price" + row)->setState(cost.isEnough() ? "default" : "short");
        setText(element, "priceValue" + row, GameHelper::formatNumber(cost.amount));
        setText(element, "priceHave" + row, cost.isEnough() ? "" : "(" + GameHelper::formatNumber(cost.owned) + ")");
        showPicture(card, "priceImage" + row,
                    _core->getLoadersManager()->getObjectMobileAsset(cost.material, ItemType::MATERIAL), 64);
    }
    int given = isNamedOnCard(sale) && !price.isFree ? price.rows[0].amount : 1;
    std::string label =
        isSellingMaterial(sale) ? LocalizationManager::transToUpperCase("MOB035") + " " + std::to_string(given)
        : sale.sale_type == ItemType::USABLE && isEaten ? LocalizationManager::transToUpperCase("MOB036")
        : sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION && sale.sale_object_level > 1
            ? LocalizationManager::trans("GUI3097")
            : LocalizationManager::trans(price.isFree ? "GUI3816" : "MOB001");
    GUIElement* button = part(element, "button");
    button->setVisible(forSale);
    button->setMouseEnabled(price.isAffordable);
    button->setState(!price.isAffordable ? "inactive" : price.isGems ? "gem" : "default");
    setText(element, "buttonLabel", label);
    setShown(element, "limitReached", limitReached);
    setText(element, "limitText", LocalizationManager::trans("MOB059"));
    setShown(element, "lock", lock && !limitReached);
    setText(element, "lockText", getLockText(sale));
}

// Purchases

/// Offers and the shops of events end while one thinks about it.
bool SaleCards::isForSale(const SaleItemStruct& sale) const {
    OffersLoaderCSV* offers = sale.offer ? _core->getLoadersManager()->getOffersLoader() : nullptr;
    if (offers && offers->getEnd(sale.sale_id) <= ServerTime::getTimestamp()) return false;
    return !getLock(sale) && !isLimitReached(sale);
}

int SaleCards::getGems(const SaleItemStruct& sale) const {
    int gems = 0;
    for (const ItemDef& cost : sale.saleRequirements) gems += cost.object_id == ItemId::ITEM_GEM ? cost.amount : 0;
    return isForSale(sale) ? gems : 0;
}

void SaleCards::buy(const SaleItemStruct& sale, const Callback<>& bought) {
    if (!isForSale(sale)) return;
    auto price = [this, sale] { return getGems(sale); };
    if (sale.sale_type == ItemType::BUILDING) {
        if (!_core->getInventoryManager()->hasGems(sale.saleRequirements)) return leaveForGems();
        return _core->checkGemsConfirmation(price, bind(this, [this, sale] {
                                                if (askForPlace) askForPlace(sale);
                                                else placeBuilding(sale);
                                            }));
    }
    _core->checkGemsConfirmation(price, bind(this, [this, sale, bought] {
                                     if (!_core->getInventoryManager()->hasGems(sale.saleRequirements))
                                         return leaveForGems();
                                     if (!purchase(sale)) return;
                                     _core->getSoundManager()->playSound(SoundManager::SND_SHOP_BUY);
                                     // the next level takes its place on the card, at another price
                                     if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION) _core->rest();
                                     bought();
                                 }));
}

void SaleCards::leaveForGems() {
    onLeave.dispatch();
    _core->showGemScreen();
}

/// A building is paid when it stands: the lower camp does that.
void SaleCards::placeBuilding(const SaleItemStruct& sale) {
    if (!_core->getInventoryManager()->canBuy(sale.sale_object_id, sale.sale_type, sale.sale_id, sale.saleRequirements))
        return;
    _core->getSoundManager()->playSound(SoundManager::SND_SHOP_BUY);
    onLeave.dispatch();
    _core->showScreen(ScreenType::CAMP_LOWER, Dynamic::object({{"offer", sale.offer},
                                                               {"actionType", "shop"},
                                                               {"saleItem", Dynamic::ofRecord(sale)},
                                                               {"objectId", sale.sale_object_id}}));
}

bool SaleCards::purchase(const SaleItemStruct& sale) {
    InventoryManager& owned = *_core->getInventoryManager();
    if (!isForSale(sale) || !getPrice(sale).isAffordable ||
        !owned.canBuy(sale.sale_object_id, sale.sale_type, sale.sale_id, sale.saleRequirements))
        return false;
    _core->getDataManager()->purchaseFromShop(sale.sale_id, sale.offer);
    owned.pay(sale.sale_type, sale.sale_id, sale.saleRequirements);
    if (sale.sale_type == ItemType::MURRO_SKIN)
        owned.addReward("buyExtras", sale.sale_type, sale.sale_object_id, sale.amount);
    else if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION)
        owned.setPassiveEffectLevel(sale.sale_object_id, sale.sale_object_level);
    else if (sale.sale_type.starts_with("special_energy"))
        owned.addReward("purchase", sale.sale_type, sale.sale_object_id, sale.amount);
    else
        owned.addItem(sale.sale_type == ItemType::EXTRA ? ItemType::EXTENSION : sale.sale_type, sale.sale_object_id,
                      sale.amount);
    owned.addSaleBought(sale.sale_id, sale.offer);
    if (sale.sale_type == ItemType::USABLE && isEaten) owned.eatUsable(sale.sale_object_id, sale.amount);
    return true;
}

/// As often as he has what it takes. What costs more than one material is sold one by one.
int SaleCards::getMultiple(const SaleItemStruct& sale) const {
    const SalePrice price = getPrice(sale);
    if (!isNamedOnCard(sale) || price.isFree || getLock(sale)) return 0;
    return std::min(MAX_TRANSACTION_SELL_AMOUNT, price.rows[0].owned / price.rows[0].amount);
}

int SaleCards::sellMultiple(const SaleItemStruct& sale) {
    int wanted = getMultiple(sale), sold = 0;
    while (sold < wanted && purchase(sale)) ++sold;
    if (sold) _core->getSoundManager()->playSound(SoundManager::SND_SHOP_BUY);
    return sold;
}
