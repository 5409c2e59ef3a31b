// The storage's cards: what they show, and what their buttons do.
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/geom/GPoint.h"
#include "game/Core.h"
#include "game/assets/AssetSkin.h"
#include "game/assets/BitmapAsset.h"
#include "game/assets/ScreenAssetWrapper.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MurroSkinsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/camp/CampLowerScreen.h"
#include "game/hero/MurroSkinManager.h"
#include "game/inventory/BuildingGround.h"
#include "game/inventory/InventoryManager.h"
#include "game/inventory/ItemType.h"
#include "game/inventory/StorageTabs.h"
#include "game/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/popups/EatAllConfirmationPopup.h"
#include "game/popups/InfoPopup.h"
#include "game/popups/SellBuildingPoupup.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenType.h"
#include "game/sound/SoundManager.h"
#include "game/utils/ButtonBase.h"
#include "game/utils/GameHelper.h"
#include "gui/scroll/DragController.h"

namespace {

// The name may be a path such as "buttonUse->buttonLabel". The result can be null when a prototype
// lacks the part, which addCard() uses to leave out buttons.
GUIElement* part(const GUIElement* card, const char* name) { return card->getChildByName(name, true); }
void setText(const GUIElement* card, const char* name, const std::string& text) { GameHelper::setTextModel(part(card, name), text); }

} // namespace

// Builds one empty card from the tab's prototype. It belongs to no item yet: invalidate() gives it
// one and gives it another as the strip moves, so the button actions must read card.item when
// pressed, not when created.
void StorageScreen::addCard(const Tab& tab) {
    Card card;
    card.element = _assetWrapper->createGUIElement(std::string("assets/storage/storage_") + tab.card + "_card_prototype.xml");
    // At least 1, because invalidate() divides the strip's position by this width.
    _cardWidth = std::max(1, roundHalfUp(card.element->getPreferredWidth()));
    // Only tabs with several rows, and the skins, need a height. With two rows and a height of
    // 300, the item at index 5 sits in row 1 and gets y = 300. In other single-row tabs the row is
    // 0, so the height can stay 0.
    _cardHeight = tab.rows > 1 || tab.key == std::string_view(TAB_SKINS) ? roundHalfUp(card.element->getPreferredHeight()) : 0;
    _list->addChild(card.element);
    // Taken before the push_back below, so it equals the card's place in _cards. The buttons
    // remember this index and not a pointer, as the vector moves its cards when it grows.
    int index = int(_cards.size());
    // A release that ends a drag presses nothing.
    auto add = [&](const char* name, void (*action)(StorageScreen&, Card&)) {
        GUIElement* element = part(card.element, name);
        // Prototypes differ in the buttons they have; a missing one is simply not added.
        if (!element) return;
        card.buttons.push_back(Button2::create(index, element, bind(this, [this, action](Button2* button) {
                                                   size_t i = size_t(button->data.toInt());
                                                   // The range check covers a press that arrives after
                                                   // disposeCards() has emptied _cards.
                                                   if (!DragController::isDragging() && i < _cards.size()) action(*this, _cards[i]);
                                               }), _core));
    };
    // The same button name does a different job in each tab, so the action is fixed here by the
    // tab's key and not looked up on the press.
    if (tab.key == std::string_view(TAB_BUILDING)) add("buttonUse", [](StorageScreen& s, Card& c) { s.buildingUse(c); });
    else if (tab.key == std::string_view(TAB_SKINS)) add("buttonUse", [](StorageScreen& s, Card& c) { s.murroSkinUse(c); });
    else add("buttonUse", [](StorageScreen& s, Card& c) { s.usableEat(c); });
    add("buttonUseAll", [](StorageScreen& s, Card& c) { s.usableEatAll(c); });
    add("buttonSell", [](StorageScreen& s, Card& c) { s.buildingSell(c); });
    add("buttonInfo", [](StorageScreen& s, Card& c) { s.info(c); });
    // The vector takes a copy, so the buttons have to be in the card before this line.
    _cards.push_back(card);
}

GUIElement* StorageScreen::getCardButton(const char* name) const { return _cards.empty() ? nullptr : part(_cards.front().element, name); }
// Asks the inventory each time, so the number is right even after something was eaten or sold
// since the list was made.
int StorageScreen::getAmount(const ShopItemStruct& item) const { return _core->getInventoryManager()->getItemAmount(item.item_type, item.id); }

// Gives the card its picture. With loadAsset false the asset is only remembered in card.waiting,
// and loadTimer_handler() queues it once the strip rests. A card that changes its item several
// times in one drag overwrites the entry, so only the last picture is queued. With true the entry
// is cleared, and the caller still has to see that loadAssets() runs.
void StorageScreen::showImage(Card& card, const std::string& asset, double width, bool loadAsset, const std::string& folder) {
    ImageAsset* image = _assetWrapper->createAsset(asset, false, folder, loadAsset);
    card.waiting = loadAsset ? nullptr : image;
    if (auto* skin = dynamic_cast<AssetSkin*>(part(card.element, "image")->getSkin()); skin && image) skin->attachAsset(image, width);
}

// What they show

void StorageScreen::invalidateBuilding(Card& card, bool loadAsset) {
    const GUIElement* element = card.element;
    BuildingsLoaderCSV* table = _core->getLoadersManager()->getBuildingsLoader();
    // Regeneration decides both the icon and the number: a building with 5 shows hud_regen and 5,
    // one with 0 shows hud_storage and its greatest stamina.
    int id = card.item.id, regeneration = table->getStaminaReg(id);
    // showBuildingGround() also returns the width that the picture gets, so the ground is chosen
    // first.
    showImage(card, table->getMobileAsset(id), showBuildingGround(*element, table->getRows(id), table->getColumns(id)), loadAsset);
    part(element, "type")->setSkin(GUISkinManager::getSkin(regeneration > 0 ? "hud_regen" : "hud_storage"));
    setText(element, "value", GameHelper::formatNumber(regeneration > 0 ? regeneration : table->getMaxStamina(id)));
    // An entry with other_camp_set counts as one, whatever amount the inventory reports for its
    // id.
    setText(element, "count", std::to_string(card.item.other_camp_set ? 1 : getAmount(card.item)) + "x");
    showRegionBadge(*element, table->getBadgeMark(id), table->getColumns(id) == 3 ? 120 : table->getColumns(id) == 2 ? 100 : 60);
    setText(element, "name", LocalizationManager::trans(table->getNameLoc(id)));
    setText(element, "buttonUse->buttonLabel", LocalizationManager::transToUpperCase("MOB034"));
    setText(element, "buttonSell->buttonLabel", LocalizationManager::transToUpperCase("MOB035"));
    // Without a price above zero there is nothing to sell, and an entry with other_camp_set cannot
    // be sold from here.
    part(element, "buttonSell")->setVisible(table->getSellPrice(id) > 0 && !card.item.other_camp_set);
}

// Fills the cards of both the usables and the extras tab. The action from the table chooses the
// state and the unit, while the open tab chooses the button's label.
void StorageScreen::invalidateUsable(Card& card, bool loadAsset) {
    const GUIElement* element = card.element;
    UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
    int id = card.item.id, amount = getAmount(card.item), value = table->getValue(id);
    bool isPotion = table->getAction(id) == InventoryManager::SPEEDUP_CTRL;
    setText(element, "name", LocalizationManager::trans(table->getNameLoc(id)));
    showImage(card, table->getMobileAsset(id), 0, loadAsset);
    showRegionBadge(*element, table->getBadgeMark(id), 130);
    setText(element, "count", GameHelper::formatNumber(amount) + "x");
    card.element->setState(isPotion ? "potion" : "default");
    // A potion's value is in seconds and is shown in hours: 5400 becomes 1.5 before formatting.
    setText(element, "value", isPotion ? formatNumber(value / 3600.0) + "h" : GameHelper::formatNumber(value));
    setText(element, "buttonUse->buttonLabel", LocalizationManager::transToUpperCase(_activeTab == TAB_EXTRAS ? "MOB119" : "MOB036"));
    setText(element, "buttonUseAll->buttonStatic", LocalizationManager::transToUpperCase("MOB037") + " ");
    setText(element, "buttonUseAll->buttonLabel", " " + GameHelper::formatNumber(amount * value));
}

void StorageScreen::invalidateMaterial(Card& card, bool) {
    MaterialsLoaderCSV* table = _core->getLoadersManager()->getMaterialsLoader();
    setText(card.element, "name", LocalizationManager::trans(table->getNameLoc(card.item.id)));
    showImage(card, table->getMobileAsset(card.item.id), 160, true);
    setText(card.element, "count", GameHelper::formatNumber(getAmount(card.item)) + "x");
    setText(card.element, "buttonInfo->buttonLabel", LocalizationManager::transToUpperCase("MOB038"));
}

void StorageScreen::invalidateQuest(Card& card, bool) {
    TokensLoaderCSV* table = _core->getLoadersManager()->getTokensLoader();
    std::string name = LocalizationManager::trans(table->getNameLoc(card.item.id));
    // Testers also get tokens that listItems() hides from others. The id is added for them, and a
    // "!" marks a token that is not visible: "Name (42)!".
    if (Session::isTester()) name += " (" + std::to_string(card.item.id) + ")" + (table->getVisibility(card.item.id) == 1 ? "" : "!");
    setText(card.element, "name", name);
    showImage(card, table->getMobileAsset(card.item.id), 160, true);
    setText(card.element, "count", GameHelper::formatNumber(getAmount(card.item)) + "x");
    setText(card.element, "buttonInfo->buttonLabel", LocalizationManager::transToUpperCase("MOB038"));
}

void StorageScreen::invalidateMurroSkin(Card& card, bool loadAsset) {
    MurroSkinsLoaderCSV* table = _core->getLoadersManager()->getMurroSkinsLoader();
    bool isWorn = card.item.id == _core->getGameManagers()->getMurroSkinManager()->getActiveSkinId();
    // The picture is attached in the default state and the final state follows. invalidate()
    // measures the card after this method, so the height it uses belongs to the final state.
    card.element->setState("default");
    showImage(card, table->getMobileAsset(card.item.id), isWorn ? 350 : 280, loadAsset, "graphics/gui/murro_skin/");
    card.element->setState(isWorn ? "selected" : "notselected");
    setText(card.element, "name", LocalizationManager::trans(table->getNameLoc(card.item.id)));
    setText(card.element, "buttonUse->buttonLabel", LocalizationManager::transToUpperCase("INGI04"));
}

// What their buttons do

/// The lower camp lets the player choose its place; it leaves the storage when he has.
void StorageScreen::buildingUse(const Card& card) {
    // Nothing leaves the inventory here; the whole item travels along with its id.
    Dynamic data = Dynamic::object({{"objectId", card.item.id}, {"other_camp_set", card.item.other_camp_set}, {"item", Dynamic::ofRecord(card.item)}, {"actionType", "storage"}});
    _core->showScreen(ScreenType::CAMP_LOWER, data);
}

void StorageScreen::buildingSell(const Card& card) {
    // The popup hands back the id, so the callback does not depend on a card that may show another
    // item by then. Ownership is checked again because the inventory can change while the dialog
    // is open.
    auto sold = bind(this, [this](int id) {
        if (_core->getInventoryManager()->hasItem(ItemType::BUILDING, id, 1)) _core->getInventoryManager()->sellBuilding(id);
        filterItems();
    });
    _core->getPopupManager()->showDialog<SellBuildingPoupup>(Dynamic::object({{"buildingId", card.item.id}, {"callback", sold}}));
}

void StorageScreen::usableEat(Card& card) {
    // The card can be out of date; with nothing left the list is rebuilt and nothing is eaten.
    if (getAmount(card.item) < 1) return filterItems();
    UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
    int id = card.item.id, value = table->getValue(id);
    bool isPotion = table->getAction(id) == InventoryManager::SPEEDUP_CTRL;
    _core->getInventoryManager()->eatUsable(id);
    _core->getSoundManager()->playSound(SoundManager::SND_CONSUME_USABLE);
    // A potion flies out as itself with the number 1, other usables as the energy they gave.
    std::string icon = isPotion ? table->getMobileAsset(id) : _core->getLoadersManager()->getObjectMobileAsset(0, ItemType::ENERGY, "StorageScreen.usableEatUp_handler");
    // The icon is placed in the list's own coordinates, in the middle of the card: a card at 800
    // with a width of 400 gives 1000.
    GPoint place{card.element->getAnchorX() + _cardWidth / 2.0, 500};
    GameHelper::createFlyoutIcon(*_list, _assetWrapper->createAsset(icon, !isPotion), isPotion ? 1 : value, &place);
    _assetWrapper->loadAssets();
    int amount = getAmount(card.item);
    // The last piece takes its card out of the list. Otherwise two texts are enough and the strip
    // is not rebuilt: 4 left at 50 each puts 200 on the second button.
    if (amount < 1) return filterItems();
    setText(card.element, "count", std::to_string(amount) + "x");
    setText(card.element, "buttonUseAll->buttonLabel", " " + std::to_string(amount * value));
}

void StorageScreen::usableEatAll(const Card& card) {
    if (getAmount(card.item) < 1) return filterItems();
    // Item and position are captured by value, as the card may be filled anew or disposed before
    // the player confirms.
    auto confirmed = bind(this, [this, item = card.item, x = card.element->getAnchorX()] {
        // Read at confirmation and before eating, since the icon below needs the number that was
        // eaten: 4 pieces at 50 show 200, 4 potions show 4.
        int amount = getAmount(item);
        if (amount < 1 || !_list) return;
        UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
        bool isPotion = table->getAction(item.id) == InventoryManager::SPEEDUP_CTRL;
        _core->getInventoryManager()->eatUsableAll(item.id);
        _core->getSoundManager()->playSound(SoundManager::SND_CONSUME_USABLE);
        filterItems();
        std::string icon = isPotion ? table->getMobileAsset(item.id) : _core->getLoadersManager()->getObjectMobileAsset(0, ItemType::ENERGY, "StorageScreen.usableEatAllUp_handler");
        GPoint place{x + _cardWidth / 2.0, 500};
        GameHelper::createFlyoutIcon(*_list, _assetWrapper->createAsset(icon, !isPotion), isPotion ? amount : amount * table->getValue(item.id), &place);
        // filterItems() has already loaded its pictures, but the icon's asset was created after
        // that.
        _assetWrapper->loadAssets();
    });
    _core->getPopupManager()->showDialog<EatAllConfirmationPopup>(Dynamic::object({{"usable_id", card.item.id}, {"callback", confirmed}}));
}

void StorageScreen::murroSkinUse(const Card& card) {
    _core->getGameManagers()->getMurroSkinManager()->changeActiveSkin(card.item.id);
    // The set of owned skins is unchanged, so refilling the cards is enough; it updates both the
    // skin taken off and the one put on.
    invalidate(false);
    _assetWrapper->loadAssets();
}

void StorageScreen::info(const Card& card) {
    LoadersManager& tables = *_core->getLoadersManager();
    // Anything that is not a token is looked up as a material, so only those two kinds may lead
    // here.
    bool isToken = card.item.item_type == ItemType::TOKEN;
    InfoPopupData data{LocalizationManager::trans(tables.getObjectNameLoc(card.item.id, card.item.item_type)),
                       LocalizationManager::trans(isToken ? tables.getTokensLoader()->getDesc(card.item.id) : tables.getMaterialsLoader()->getDesc(card.item.id))};
    _core->getPopupManager()->showDialog<InfoPopup>(Dynamic::ofRecord(data));
}
