#include "game/player/inventory/StorageScreen.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/inventory/TreasureManager.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/EventAggregator.h"
#include <algorithm>

static const Register<StorageScreen, CardsScreen> registered("StorageScreen");

Ref<ScreenAssetWrapper> StorageScreen::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core, "StorageAssetWrapper");
}
std::string StorageScreen::getTopTitle() const { return LocalizationManager::trans("MOB008"); }

void StorageScreen::showStart() {
    std::vector<std::string> tabs = {TAB_BUILDING, TAB_USABLE, TAB_EXTRAS, TAB_MATERIAL, TAB_QUEST};
    if (_core->isUnlockedUI(TAB_SKINS) && _core->getGameManagers()->getMurroSkinManager()->areSkinsEnabled())
        tabs.push_back(TAB_SKINS);
    forgetEmptyFilter();
    std::string wanted = _data["activeTab"].toText();
    if (!contains(tabs, wanted)) wanted = TAB_BUILDING;
    if (getItems(wanted).empty()) { // rather one that has something
        auto filled = std::ranges::find_if(tabs, [this](const std::string& tab) { return !getItems(tab).empty(); });
        if (filled != tabs.end()) wanted = *filled;
    }
    showCards("assets/storage/storage_prototype.xml", tabs, wanted);
}

/// He may have placed or sold the last building that it shows, and would think that he has none.
void StorageScreen::forgetEmptyFilter() {
    if (getItems(TAB_BUILDING).empty()) forgetBuildingFilter();
}

void StorageScreen::hideStart() {
    _activeItems.clear();
    CardsScreen::hideStart();
}

bool StorageScreen::handleSystemBackButton() {
    _core->getEventAggregator()->Trigger(StorageLeft{});
    return CardsScreen::handleSystemBackButton();
}

std::string StorageScreen::getCardPrototype(int) const {
    std::string kind = getActiveTab() == TAB_SKINS    ? "skin"
                       : getActiveTab() == TAB_EXTRAS ? TAB_USABLE
                                                      : getActiveTab();
    return "assets/storage/storage_" + kind + "_card_prototype.xml";
}

int StorageScreen::getCardRows() const { return getActiveTab() == TAB_MATERIAL || getActiveTab() == TAB_QUEST ? 2 : 1; }

void StorageScreen::tabOpened(const std::string& tab) {
    _was_scroll = false;
    if (tab == TAB_EXTRAS) DWHEvents::sendShopOpened("storage_extra", "");
    if (tab == TAB_USABLE) DWHEvents::sendShopOpened("storage_consumables", "");
}

/// Some want him to look at his costumes: where there are none, a look at the rest will do.
void StorageScreen::tabShown() {
    if (getActiveTab() == TAB_SKINS || !_core->getGameManagers()->getMurroSkinManager()->areSkinsEnabled())
        _core->getInventoryManager()->onQuestAction.dispatch(QuestAction::create("client", 1));
}

int StorageScreen::listItems() {
    if (!isFilterOpen()) forgetEmptyFilter(); // while he chooses, it shows what he has chosen
    _activeItems = getItems(getActiveTab());
    return int(_activeItems.size());
}

std::vector<ShopItemStruct> StorageScreen::getItems(const std::string& tab) {
    InventoryManager& owned = *_core->getInventoryManager();
    LoadersManager& tables = *_core->getLoadersManager();
    std::vector<ShopItemStruct> items;
    auto sort = [&items](auto key) {
        std::stable_sort(items.begin(), items.end(),
                         [&](const ShopItemStruct& a, const ShopItemStruct& b) { return key(a) < key(b); });
    };
    if (tab == TAB_BUILDING) {
        items = owned.getBuildings(getBuildingFilter() == BuildingFilter::NOT_CHOSEN ? 0 : getBuildingFilter());
        BuildingsLoaderCSV* table = tables.getBuildingsLoader();
        // the strongest first
        sort([table](const ShopItemStruct& item) {
            return std::pair(-table->getStaminaRegPerColumn(item.id), -table->getMaxStaminaPerColumn(item.id));
        });
    } else if (tab == TAB_USABLE || tab == TAB_EXTRAS) {
        UsablesLoaderCSV* table = tables.getUsablesLoader();
        items = owned.getUsables();
        std::erase_if(items, [&](const ShopItemStruct& item) {
            return table->getAction(item.id) !=
                   (tab == TAB_USABLE ? InventoryManager::ADD_STAMINA : InventoryManager::SPEEDUP_CTRL);
        });
        if (tab == TAB_USABLE) sort([table](const ShopItemStruct& item) { return -table->getValue(item.id); });
    } else if (tab == TAB_MATERIAL) {
        MaterialsLoaderCSV* table = tables.getMaterialsLoader();
        items = owned.getMaterials(ItemId::STORYPASS_MATERIAL);
        // one that has left the game keeps its number, and has neither name nor picture
        std::erase_if(items, [table](const ShopItemStruct& item) { return !table->exists(item.id); });
        sort([table](const ShopItemStruct& item) { return table->getOrderId(item.id); });
    } else if (tab == TAB_QUEST) {
        TokensLoaderCSV* table = tables.getTokensLoader();
        items = owned.getTokens();
        std::erase_if(items, [&](const ShopItemStruct& item) {
            int event = table->getEventId(item.id);
            return (table->getVisibility(item.id) != 1 && !Session::isTester()) ||
                   (event > 0 && !_core->getStoriesManager()->isStoryActive(event));
        });
    } else {
        items = _core->getGameManagers()->getMurroSkinManager()->getOwnedSkinsAsShopStruct();
    }
    return items;
}

GUIElement* StorageScreen::scrollOnItem(const std::string& itemId) {
    if (isChangingTab()) return nullptr;
    int id = parseInt(itemId).value_or(0);
    auto isWanted = [&](int item) { return itemId.empty() || _activeItems[size_t(item)].id == id; };
    GUIElement* found = getCard(isWanted);
    auto item = std::find_if(_activeItems.begin(), _activeItems.end(),
                             [id](const ShopItemStruct& entry) { return entry.id == id; });
    if (found || _was_scroll || item == _activeItems.end()) return found;
    _was_scroll = true;
    scrollToItem(int(item - _activeItems.begin()));
    return getCard(isWanted);
}
