// The storage's cards: what they show, and what their buttons do.
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MurroSkinsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/BuildingGround.h"
#include "game/player/inventory/EatAllConfirmationPopup.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/inventory/SellBuildingPoupup.h"
#include "game/player/inventory/StorageScreen.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/popups/InfoPopup.h"
#include "game/screens/utils/GameHelper.h"

namespace {

GUIElement* part(const GUIElement* card, const char* name) { return card->getChildByName(name, true); }
void setText(const GUIElement* card, const char* name, const std::string& text) {
    GameHelper::setTextModel(part(card, name), text);
}

} // namespace

void StorageScreen::initCard(Card& card) {
    addButton(card, "buttonUse", [this](Card& used) {
        if (getActiveTab() == TAB_BUILDING) buildingUse(getItem(used));
        else if (getActiveTab() == TAB_SKINS) murroSkinUse(getItem(used));
        else usableEat(used);
    });
    addButton(card, "buttonUseAll", [this](Card& used) { usableEatAll(used); });
    addButton(card, "buttonSell", [this](Card& used) { buildingSell(getItem(used)); });
    addButton(card, "buttonInfo", [this](Card& used) { info(getItem(used)); });
}

int StorageScreen::getAmount(const ShopItemStruct& item) const {
    return _core->getInventoryManager()->getItemAmount(item.item_type, item.id);
}

void StorageScreen::fillCard(Card& card, bool loadAsset) {
    const std::string& tab = getActiveTab();
    if (tab == TAB_BUILDING) invalidateBuilding(card, loadAsset);
    else if (tab == TAB_MATERIAL) invalidateMaterial(card);
    else if (tab == TAB_QUEST) invalidateQuest(card);
    else if (tab == TAB_SKINS) invalidateMurroSkin(card, loadAsset);
    else invalidateUsable(card, loadAsset);
}

// What they show

/// The energy in so much food, or how long so many potions help.
static std::string describeValue(bool isPotion, int value, int amount) {
    return isPotion ? LanguageFormat::hours(double(value) * amount) : GameHelper::formatNumber(value * amount);
}

void StorageScreen::invalidateBuilding(Card& card, bool loadAsset) {
    const GUIElement* element = card.element;
    BuildingsLoaderCSV* table = _core->getLoadersManager()->getBuildingsLoader();
    int id = getItem(card).id, regeneration = table->getStaminaReg(id);
    showImage(card, table->getMobileAsset(id), showBuildingGround(*element, table->getRows(id), table->getColumns(id)),
              loadAsset);
    part(element, "type")->setSkin(GUISkinManager::getSkin(regeneration > 0 ? "hud_regen" : "hud_storage"));
    setText(element, "value", GameHelper::formatNumber(regeneration > 0 ? regeneration : table->getMaxStamina(id)));
    setText(element, "count", std::to_string(getItem(card).other_camp_set ? 1 : getAmount(getItem(card))) + "x");
    showRegionBadge(*element, table->getBadgeMark(id),
                    table->getColumns(id) == 3   ? 120
                    : table->getColumns(id) == 2 ? 100
                                                 : 60);
    setText(element, "name", LocalizationManager::trans(table->getNameLoc(id)));
    setText(element, "buttonUse->buttonLabel", LocalizationManager::transToUpperCase("MOB034"));
    setText(element, "buttonSell->buttonLabel", LocalizationManager::transToUpperCase("MOB035"));
    part(element, "buttonSell")->setVisible(table->getSellPrice(id) > 0 && !getItem(card).other_camp_set);
}

void StorageScreen::invalidateUsable(Card& card, bool loadAsset) {
    const GUIElement* element = card.element;
    UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
    int id = getItem(card).id, amount = getAmount(getItem(card)), value = table->getValue(id);
    bool isPotion = table->getAction(id) == InventoryManager::SPEEDUP_CTRL;
    setText(element, "name", LocalizationManager::trans(table->getNameLoc(id)));
    showImage(card, table->getMobileAsset(id), 0, loadAsset);
    setText(element, "count", GameHelper::formatNumber(amount) + "x");
    card.element->setState(isPotion ? "potion" : "default"); // first: the badge has a state of its own
    showRegionBadge(*element, table->getBadgeMark(id), 130);
    setText(element, "value", describeValue(isPotion, value, 1));
    setText(element, "buttonUse->buttonLabel",
            LocalizationManager::transToUpperCase(getActiveTab() == TAB_EXTRAS ? "MOB119" : "MOB036"));
    setText(element, "buttonUseAll->buttonStatic", LocalizationManager::transToUpperCase("MOB037") + " ");
    setText(element, "buttonUseAll->buttonLabel", " " + describeValue(isPotion, value, amount));
}

void StorageScreen::invalidateMaterial(Card& card) {
    MaterialsLoaderCSV* table = _core->getLoadersManager()->getMaterialsLoader();
    setText(card.element, "name", LocalizationManager::trans(table->getNameLoc(getItem(card).id)));
    showImage(card, table->getMobileAsset(getItem(card).id), 160, true);
    setText(card.element, "count", GameHelper::formatNumber(getAmount(getItem(card))) + "x");
    setText(card.element, "buttonInfo->buttonLabel", LocalizationManager::transToUpperCase("MOB038"));
}

void StorageScreen::invalidateQuest(Card& card) {
    TokensLoaderCSV* table = _core->getLoadersManager()->getTokensLoader();
    std::string name = LocalizationManager::trans(table->getNameLoc(getItem(card).id));
    if (Session::isTester())
        name +=
            " (" + std::to_string(getItem(card).id) + ")" + (table->getVisibility(getItem(card).id) == 1 ? "" : "!");
    setText(card.element, "name", name);
    showImage(card, table->getMobileAsset(getItem(card).id), 160, true);
    setText(card.element, "count", GameHelper::formatNumber(getAmount(getItem(card))) + "x");
    setText(card.element, "buttonInfo->buttonLabel", LocalizationManager::transToUpperCase("MOB038"));
}

void StorageScreen::invalidateMurroSkin(Card& card, bool loadAsset) {
    MurroSkinsLoaderCSV* table = _core->getLoadersManager()->getMurroSkinsLoader();
    bool isWorn = getItem(card).id == _core->getGameManagers()->getMurroSkinManager()->getActiveSkinId();
    card.element->setState("default");
    showImage(card, table->getMobileAsset(getItem(card).id), isWorn ? 350 : 280, loadAsset, "graphics/gui/murro_skin/");
    card.element->setState(isWorn ? "selected" : "notselected");
    setText(card.element, "name", LocalizationManager::trans(table->getNameLoc(getItem(card).id)));
    setText(card.element, "buttonUse->buttonLabel", LocalizationManager::transToUpperCase("INGI04"));
}

// What their buttons do

/// The lower camp lets the player choose its place; it leaves the storage when he has.
void StorageScreen::buildingUse(const ShopItemStruct& item) {
    Dynamic data = Dynamic::object({{"objectId", item.id},
                                    {"other_camp_set", item.other_camp_set},
                                    {"item", Dynamic::ofRecord(item)},
                                    {"actionType", "storage"}});
    _core->showScreen(ScreenType::CAMP_LOWER, data);
}

void StorageScreen::buildingSell(const ShopItemStruct& item) {
    auto sold = bind(this, [this](int id) {
        if (_core->getInventoryManager()->hasItem(ItemType::BUILDING, id, 1))
            _core->getInventoryManager()->sellBuilding(id);
        filterItems();
    });
    _core->getPopupManager()->showDialog<SellBuildingPoupup>(
        Dynamic::object({{"buildingId", item.id}, {"callback", sold}}));
}

void StorageScreen::usableEat(Card& card) {
    ShopItemStruct item = getItem(card);
    if (getAmount(item) < 1) return filterItems();
    UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
    int value = table->getValue(item.id);
    bool isPotion = table->getAction(item.id) == InventoryManager::SPEEDUP_CTRL;
    _core->getInventoryManager()->eatUsable(item.id);
    _core->getSoundManager()->playSound(SoundManager::SND_CONSUME_USABLE);
    flyOut(card,
           isPotion ? table->getMobileAsset(item.id)
                    : _core->getLoadersManager()->getObjectMobileAsset(0, ItemType::ENERGY,
                                                                       "StorageScreen.usableEatUp_handler"),
           !isPotion, isPotion ? 1 : value);
    int amount = getAmount(item);
    if (amount < 1) return filterItems();
    setText(card.element, "count", GameHelper::formatNumber(amount) + "x");
    setText(card.element, "buttonUseAll->buttonLabel", " " + describeValue(isPotion, value, amount));
}

void StorageScreen::usableEatAll(const Card& card) {
    ShopItemStruct item = getItem(card);
    if (getAmount(item) < 1) return filterItems();
    auto confirmed = bind(this, [this, item, card] {
        int amount = getAmount(item);
        if (amount < 1 || isHidden()) return;
        UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
        bool isPotion = table->getAction(item.id) == InventoryManager::SPEEDUP_CTRL;
        _core->getInventoryManager()->eatUsableAll(item.id);
        _core->getSoundManager()->playSound(SoundManager::SND_CONSUME_USABLE);
        filterItems();
        flyOut(card,
               isPotion ? table->getMobileAsset(item.id)
                        : _core->getLoadersManager()->getObjectMobileAsset(0, ItemType::ENERGY,
                                                                           "StorageScreen.usableEatAllUp_handler"),
               !isPotion, isPotion ? amount : amount * table->getValue(item.id));
    });
    _core->getPopupManager()->showDialog<EatAllConfirmationPopup>(
        Dynamic::object({{"usable_id", item.id}, {"callback", confirmed}}));
}

void StorageScreen::murroSkinUse(const ShopItemStruct& item) {
    _core->getGameManagers()->getMurroSkinManager()->changeActiveSkin(item.id);
    invalidate(false);
}

void StorageScreen::info(const ShopItemStruct& item) {
    LoadersManager& tables = *_core->getLoadersManager();
    bool isToken = item.item_type == ItemType::TOKEN;
    InfoPopupData data{LocalizationManager::trans(tables.getObjectNameLoc(item.id, item.item_type)),
                       LocalizationManager::trans(isToken ? tables.getTokensLoader()->getDesc(item.id)
                                                          : tables.getMaterialsLoader()->getDesc(item.id))};
    _core->getPopupManager()->showDialog<InfoPopup>(Dynamic::ofRecord(data));
}
