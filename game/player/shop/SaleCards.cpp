#include "game/player/shop/SaleCards.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/BuildingGround.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/shop/Shopkeeper.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/screens/utils/GameHelper.h"

namespace {

const std::string GRAPHICS = "graphics/all/";

GUIElement* part(const GUIElement* card, const std::string& name) { return card->getChildByName(name, true); }
void setText(const GUIElement* card, const std::string& name, const std::string& text) {
    if (GUIElement* element = part(card, name)) GameHelper::setTextModel(element, text);
}
void setShown(const GUIElement* card, const std::string& name, bool visible) {
    if (GUIElement* element = part(card, name)) element->setVisible(visible);
}

/// Of one material the card shows the picture, the name and how much is taken; of more it lists all.
bool isNamedOnCard(const SaleItemStruct& sale) {
    return SaleRules::isSellingMaterial(sale) && sale.saleRequirements.size() == 1;
}

} // namespace

SaleCards::SaleCards(Core* core, ScreenAssetWrapper* assets, Shopkeeper* shopkeeper)
    : _core(core), _assets(assets), _shopkeeper(shopkeeper) {
    showImage = [assets = _assets](GUIElement& card, const std::string& asset, double width,
                                   const std::string& folder) {
        ImageAsset* image = assets->createAsset(asset, false, folder);
        GUIElement* element = part(&card, "image");
        AssetSkin::show(element, image, width);
    };
}

const SaleRules& SaleCards::rules() const { return _shopkeeper->rules; }

std::string SaleCards::getPrototype(const SaleItemStruct& sale) const {
    const char* kind = sale.sale_type == ItemType::BUILDING ? "building"
                       : sale.sale_type == ItemType::USABLE ? "usable"
                       : SaleRules::isSellingMaterial(sale) ? "material_sell"
                                                            : "extras";
    return std::string("assets/shop/shop_") + kind + "_card_prototype.xml";
}

void SaleCards::fill(GUIElement& card, const SaleItemStruct& sale) {
    card.setState("default");
    if (sale.sale_type == ItemType::BUILDING) fillBuilding(card, sale);
    else if (sale.sale_type == ItemType::USABLE && part(&card, "value")) fillUsable(card, sale);
    else fillExtras(card, sale);
    const SaleRules::Face face = rules().getFace(sale);
    setText(&card, "extras_text", face.description);
    setShown(&card, "limitAmountValue", face.limit.limit > 0);
    bool isCounted = sale.sale_type == ItemType::BUILDING || sale.sale_type == ItemType::USABLE ||
                     sale.sale_type == ItemType::MURRO_SKIN;
    setText(&card, "limitAmountValue",
            (isCounted ? std::to_string(face.limit.bought) + "/" : LocalizationManager::trans("SHME23") + " ") +
                std::to_string(face.limit.limit));
    showBadges(card, sale, face);
    showPrice(card, sale, face);
}

/// The event that sells it, or that it is new; and what a special week makes of an offer.
void SaleCards::showBadges(const GUIElement& card, const SaleItemStruct& sale, const SaleRules::Face& face) {
    const SpecialWeeksManager& weeks = *_core->getGameManagers()->getSpecialWeeksManager();
    bool isNew =
        sale.event_id < 1 && sale.version_id >= _core->getLoadersManager()->getConfigsLoader()->getContentVer();
    setShown(&card, "event_new_badge", isNew || !face.eventIcon.empty());
    setShown(&card, "new_badge_asset", isNew);
    setShown(&card, "event_badge_asset", !face.eventIcon.empty());
    if (!face.eventIcon.empty()) showPicture(card, "event_badge_asset", face.eventIcon, 80);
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
                (sale.amount > 1 ? " (" + GameHelper::formatNumber(sale.amount) + "x)" : ""));
    setText(element, "value",
            isPotion ? LanguageFormat::hours(table->getValue(id)) : GameHelper::formatNumber(table->getValue(id)));
    showRegionBadge(*element, table->getBadgeMark(id), 130);
}

/// The event that the material is from; of others what the sale says.
std::string SaleCards::describeOrigin(const SaleItemStruct& sale, int material) const {
    LoadersManager& tables = *_core->getLoadersManager();
    int event = tables.getMaterialsLoader()->getEventId(material);
    std::string key = event > 0     ? tables.getStoriesLoader()->getNameLoc(event)
                      : sale.loader ? sale.loader->getDesc(sale.sale_id)
                                    : "";
    return key.empty() ? "" : LocalizationManager::trans("GUI3146") + ": " + LocalizationManager::trans(key);
}

void SaleCards::fillExtras(GUIElement& card, const SaleItemStruct& sale) {
    const GUIElement* element = &card;
    LoadersManager& tables = *_core->getLoadersManager();
    ItemDef shown{sale.sale_object_id, sale.sale_type, sale.amount};
    if (SaleRules::isSellingMaterial(sale)) { // it shows what the player gives
        if (const std::vector<ItemDef> costs = rules().getCosts(sale); !costs.empty()) shown = costs.front();
        int owned = _core->getInventoryManager()->getItemAmount(shown.type, shown.object_id),
            count = rules().getMultiple(sale);
        setText(element, "material_price", GameHelper::formatNumber(sale.amount));
        setText(element, "material_sell_event_name", describeOrigin(sale, shown.object_id));
        setText(element, "material_sell_item_amount", "x" + GameHelper::formatNumber(owned));
        if (GUIElement* currency = part(element, "material_sell_currency"))
            currency->setSkin(
                GUISkinManager::getSkin(sale.sale_object_id == ItemId::ITEM_GEM ? "ico_gem" : "ico_coin"));
        setText(element, "buttonMultipleLabel",
                LocalizationManager::transToUpperCase("MOB035B", {count * shown.amount}));
        setShown(element, "buttonMultiple", count > 1);
    }
    std::string name = LocalizationManager::trans(tables.getObjectNameLoc(shown.object_id, shown.type));
    if (int amount = SaleRules::isSellingMaterial(sale) ? shown.amount : sale.amount; amount > 1)
        name += " (" + GameHelper::formatNumber(amount) + "x)";
    if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION)
        name += "\n" + LocalizationManager::trans("GUI0001") + std::to_string(sale.sale_object_level);
    setText(element, "name", name);
    bool isSkin = sale.sale_type == ItemType::MURRO_SKIN;
    std::string own =
        sale.loader && !isSkin && shown.type != ItemType::MATERIAL ? sale.loader->getMobileAsset(sale.sale_id) : "";
    showImage(card, own.empty() ? tables.getObjectMobileAsset(shown.object_id, shown.type) : own,
              SaleRules::isSellingMaterial(sale) ? 230 : 280, isSkin ? "graphics/gui/murro_skin/" : GRAPHICS);
}

/// The price and the button; or what keeps the player from buying.
void SaleCards::showPrice(const GUIElement& card, const SaleItemStruct& sale, const SaleRules::Face& face) {
    const GUIElement* element = &card;
    const SalePrice& price = face.price;
    bool forSale = face.obstacle.empty();
    showPriceRows(*part(element, "prices"), forSale && !isNamedOnCard(sale) ? price.rows : std::vector<PriceRow>(),
                  *_assets, *_core->getLoadersManager());
    GUIElement* button = part(element, "button");
    button->setVisible(forSale);
    button->setMouseEnabled(price.isAffordable);
    button->setState(!price.isAffordable ? "inactive" : price.isGems ? "gem" : "default");
    setText(element, "buttonLabel", _shopkeeper->getOffer(sale));
    setShown(element, "limitReached", face.isSoldOut);
    setShown(element, "lock", !forSale && !face.isSoldOut);
    for (const char* text : {"limitText", "lockText"}) setText(element, text, face.obstacle);
}
