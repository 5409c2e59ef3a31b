/*
 * Shows the owned items as a strip in which a few cards are used again and again for a list of any
 * length. showTab() drops the old cards and starts a delay, after which finishShowTab() builds
 * enough cards for the viewport and filterItems() fetches the items and places the strip.
 * invalidate() turns the strip's position into a column offset and gives the cards their items,
 * also during a drag. Until the delay ends, _showingTab holds back filtering and scrolling.
 * Pictures met during a drag can wait for a timer, and hideStart() stops both timers before it
 * takes things apart.
 */
#include "game/inventory/StorageScreen.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/Screen.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUILayout.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/assets/BitmapAsset.h"
#include "game/assets/ScreenAssetWrapper.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/camp/BuildingsFilterController.h"
#include "game/hero/MurroSkinManager.h"
#include "game/hud/BottomMenu.h"
#include "game/inventory/InventoryManager.h"
#include "game/inventory/ItemType.h"
#include "game/inventory/StorageTabs.h"
#include "game/inventory/TreasureManager.h"
#include "game/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/sound/SoundManager.h"
#include "game/utils/ButtonBase.h"
#include "game/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>
#include <cmath>

static const Register<StorageScreen, AbstractScreen> registered("StorageScreen", [](auto& c) {
    c.method("scrollMouseDown_handler", &StorageScreen::scrollMouseDown_handler);
    c.method("buildingsFilterMouseUp_handler", &StorageScreen::buildingsFilterMouseUp_handler);
});

// Each row holds the key, the card prototype's name, the number of rows in the strip and the
// method that fills a card. The vector is static, so the pointers from getTab() stay valid.
const std::vector<StorageScreen::Tab>& StorageScreen::tabs() {
    static const std::vector<Tab> all = {
        {TAB_SKINS, "skin", 1, &StorageScreen::invalidateMurroSkin},     {TAB_BUILDING, "building", 1, &StorageScreen::invalidateBuilding},
        {TAB_USABLE, "usable", 1, &StorageScreen::invalidateUsable},     {TAB_EXTRAS, "usable", 1, &StorageScreen::invalidateUsable},
        {TAB_MATERIAL, "material", 2, &StorageScreen::invalidateMaterial}, {TAB_QUEST, "quest", 2, &StorageScreen::invalidateQuest},
    };
    return all;
}

// Null for an unknown key, which showTab() uses to find a wrong one. After hideStart() the key is
// empty, so filterItems() and invalidate() do nothing when a callback comes late.
const StorageScreen::Tab* StorageScreen::getTab() const {
    for (const Tab& tab : tabs())
        if (tab.key == _activeTab) return &tab;
    return nullptr;
}

// Life

Ref<ScreenAssetWrapper> StorageScreen::getAssetWrapperInstance() { return make<ScreenAssetWrapper>(_core, "StorageAssetWrapper"); }
std::string StorageScreen::getTopTitle() const { return LocalizationManager::trans("MOB008"); }

void StorageScreen::showStart() {
    setContent("assets/storage/storage_prototype.xml");
    _list = getGUIElement("list");
    GameHelper::setTextModel(getGUIElement("noItemsText"), LocalizationManager::trans("MOB007"));
    GameHelper::setTextModel(getGUIElement("loading"), LocalizationManager::trans("MOB089"));
    GameHelper::extendElements(getCamera()->getViewport(), *_prototypeInstance, {"shop_bg", "shop_border_top", "shop_border_bottom", "listBackground"});
    initBuildingFilter();

    GUIElement* back = getGUIElement("btn_back");
    back->setAnchorX(left() + (_core->hasNotch() ? GameHelper::getNotchOffset(*_core) : 0));
    // Stays hidden until finishShowTab() has built the first cards.
    back->setVisible(false);
    _buttons.push_back(Button::create(back, bind(this, [this] { _core->back(); }), _core));
    // The tabs move closer together when 2200 units do not fit: at a zoom of 0.5 that is any
    // screen narrower than 1100.
    if (getCamera()->getViewport().zoom * 2200 > Screen::screenWidth)
        if (GUILayout* layout = getGUIElement("tabs")->getLayout()) layout->setGap(-40);
    for (const Tab& tab : tabs()) {
        GUIElement* element = getTabElement(tab.key);
        if (tab.key == std::string_view(TAB_SKINS) && !_core->getGameManagers()->getMurroSkinManager()->areSkinsEnabled()) {
            element->setVisible(false);
            continue;
        }
        _buttons.push_back(Button::create(element, bind(this, [this, key = tab.key] {
                                              if (DragController::isDragging()) return;
                                              _core->getSoundManager()->playSound(SoundManager::SND_TAB);
                                              showTab(key);
                                          }), _core));
        // The callback plays the tab sound itself, and only when the press is not part of a drag.
        _buttons.back()->setSoundEnabled(false);
    }
    std::string wanted = _data["activeTab"].toText();
    // The tab asked for in the data goes first, then one still set, then the buildings. Both flags
    // are true: the tab opens even if its key is already set, and no strip position is saved, as
    // nothing has been scrolled yet.
    showTab(!wanted.empty() ? wanted : !_activeTab.empty() ? _activeTab : TAB_BUILDING, true, true);
    showEnd();
}

void StorageScreen::hideStart() {
    // First of all, so that neither timer can fire into a screen that is being taken apart.
    for (WeakRef<GTweenStep>* timer : {&_loadTimer, &_showTimer})
        if (*timer) (*timer)->abort();
    _showingTab = false;
    // Has to come before _activeTab is cleared, as the position is kept under that key for the
    // next visit.
    if (_list) _listAnchors[_activeTab] = _list->getAnchorX();
    disposeCards();
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    if (_buildingsFilterController) _buildingsFilterController->dispose();
    _buildingsFilterController = nullptr;
    _activeTab.clear();
    _assetWrapper->dispose();
    AbstractScreen::hideStart();
}

bool StorageScreen::handleSystemBackButton() {
    GUIElement* filter = getGUIElement("buildings_filter_popup");
    // An open filter popup uses up the back press and closes; without one the press leaves the
    // screen.
    if (!filter || !filter->isVisible()) return _core->back();
    toggleBuildingsFilterVisibility();
    return true;
}

double StorageScreen::left() const { return getCamera()->getViewport().screenLeft; }
double StorageScreen::right() const { return getCamera()->getViewport().screenRight; }
double StorageScreen::home() const { return left() + 10 + GameHelper::getNotchOffset(*_core); }
// Used for the strip's end both in getStripPosition() and in the drag limits; the two must agree,
// or a strip could be placed where a drag would not let it rest.
int StorageScreen::recalculatePosition() const { return roundHalfUp(GameHelper::getScaleDiff(*_core) * Core::NATIVE_SCREEN_WIDTH + left()); }

// Tabs

GUIElement* StorageScreen::getTabElement(const std::string& tab) const { return getGUIElement(tab + "Tab"); }

void StorageScreen::showTab(const std::string& tab, bool force, bool initial) {
    // While a tab is still opening, a further request changes nothing, not even with force, so two
    // delays never run side by side.
    if ((force || tab != _activeTab) && !_showingTab) {
        _was_scroll = false;
        _scrollOffset = 0;
        // Keeps the place of the tab being left, so this must happen before the key changes.
        if (!initial) _listAnchors[_activeTab] = _list->getAnchorX();
        _activeTab = tab;
        if (!getTab()) {
            MurroError::error("StorageScreen.finishShowTab", "_activeTab = " + tab);
            // An unknown key is logged and replaced, which lets finishShowTab() use getTab()
            // without a check.
            _activeTab = TAB_BUILDING;
        }
        setTabs();
        getGUIElement("noItemsText")->setVisible(false);
        getGUIElement("loading")->setVisible(true);
        disposeCards();
        _showingTab = true;
        // The cards are made after the delay, and the loading text stands in for them meanwhile.
        _showTimer = GTween::delay(initial ? 0.5 : 0.2, bind(this, &StorageScreen::finishShowTab));
    }
    const char* event = tab == TAB_EXTRAS ? "storage_extra" : tab == TAB_USABLE ? "storage_consumables" : nullptr;
    if (event) DWHEvents::sendShopOpened(event, "");
}

/// The open tab stands higher and in another skin.
void StorageScreen::setTabs() {
    for (const Tab& tab : tabs()) {
        GUIElement* element = getTabElement(tab.key);
        bool isActive = tab.key == _activeTab;
        element->setAnchorY(isActive ? -20 : 0);
        element->setSkin(GUISkinManager::getSkin(isActive ? "tab2" : "tab1"));
        element->setState(isActive ? "selected" : "notSelected");
        GUIElement* text = element->getChildByName("text");
        // Upper-casing a text that is already in upper case changes nothing, so this can run at
        // every change of tab.
        text->setModel(toUpperCase(text->getModel().toText()));
    }
}

void StorageScreen::disposeCards() {
    // The member is emptied before anything is disposed, so a late button press finds no card.
    // Buttons go before the element they sit on.
    for (Card& card : std::exchange(_cards, {})) {
        for (const Ref<Button2>& button : card.buttons) button->dispose();
        card.element->dispose();
    }
}

void StorageScreen::finishShowTab() {
    if (isHidden() || !_list) return;
    // Cleared before the call to filterItems() below, which returns at once while it is set.
    _showingTab = false;
    getGUIElement("btn_back")->setVisible(true);
    getGUIElement("loading")->setVisible(false);
    const Tab& tab = *getTab();
    // Counts columns 400 wide plus one more for a column that is partly scrolled out: a viewport
    // of 1600 gives 5 cards in one row and 10 in two.
    int count = truncToInt(((right() - left()) / 400 + 1) * tab.rows);
    for (int i = 0; i < count; ++i) addCard(tab);
    if (tab.key == std::string_view(TAB_SKINS)) _core->getInventoryManager()->onQuestAction.dispatch(QuestAction::create("client", 1));
    _assetWrapper->resetLoadingQueue();
    getGUIElement("btn_buildings_filter")->setVisible(_activeTab == TAB_BUILDING);
    filterItems();
}

// The list

std::vector<ShopItemStruct> StorageScreen::listItems() const {
    InventoryManager& owned = *_core->getInventoryManager();
    LoadersManager& tables = *_core->getLoadersManager();
    if (_activeTab == TAB_BUILDING) {
        // The filter's "not chosen" value is passed to the inventory as 0.
        std::vector<ShopItemStruct> items = owned.getBuildings(_activeBuildingFilter == BuildingFilter::NOT_CHOSEN ? 0 : _activeBuildingFilter);
        BuildingsLoaderCSV* table = tables.getBuildingsLoader();
        // Negated, so the ascending sort puts the strongest first: regeneration per column
        // decides, then stamina per column. (5, 100) comes before (5, 80), and both before (0,
        // 900). Equal buildings keep the inventory's order.
        auto power = [table](const ShopItemStruct& item) { return std::pair(-table->getStaminaRegPerColumn(item.id), -table->getMaxStaminaPerColumn(item.id)); };
        std::stable_sort(items.begin(), items.end(), [&](const ShopItemStruct& a, const ShopItemStruct& b) { return power(a) < power(b); });
        return items;
    }
    if (_activeTab == TAB_USABLE || _activeTab == TAB_EXTRAS) {
        UsablesLoaderCSV* table = tables.getUsablesLoader();
        std::vector<ShopItemStruct> items = owned.getUsables();
        std::erase_if(items, [&](const ShopItemStruct& item) { return table->getAction(item.id) != (_activeTab == TAB_USABLE ? InventoryManager::ADD_STAMINA : InventoryManager::SPEEDUP_CTRL); });
        // The inventory's entries get their value from the table here, as the sort below compares
        // that field. Extras keep the inventory's order.
        for (ShopItemStruct& item : items) item.stamina_value = table->getValue(item.id);
        if (_activeTab == TAB_USABLE) std::stable_sort(items.begin(), items.end(), [](const ShopItemStruct& a, const ShopItemStruct& b) { return a.stamina_value > b.stamina_value; });
        return items;
    }
    if (_activeTab == TAB_MATERIAL) {
        std::vector<ShopItemStruct> items = owned.getMaterials(ItemId::STORYPASS_MATERIAL);
        for (ShopItemStruct& item : items) item.order_id = tables.getMaterialsLoader()->getOrderId(item.id);
        std::stable_sort(items.begin(), items.end(), [](const ShopItemStruct& a, const ShopItemStruct& b) { return a.order_id < b.order_id; });
        return items;
    }
    if (_activeTab == TAB_QUEST) {
        TokensLoaderCSV* table = tables.getTokensLoader();
        std::vector<ShopItemStruct> items = owned.getTokens();
        std::erase_if(items, [&](const ShopItemStruct& item) {
            int event = table->getEventId(item.id);
            // A token drops out if it is not visible and the player is no tester, or if it belongs
            // to an event whose story is not active. Being a tester does not bring back the tokens
            // of an inactive event.
            return (table->getVisibility(item.id) != 1 && !Session::isTester()) || (event > 0 && !_core->getTreasureManager()->isStoryActive(event));
        });
        return items;
    }
    // Only the skins are left here, since filterItems() has already turned away unknown keys.
    return _core->getGameManagers()->getMurroSkinManager()->getOwnedSkinsAsShopStruct();
}

void StorageScreen::filterItems() {
    if (!_list || _showingTab || !getTab()) return;
    // The old measures are taken before they are overwritten, as getStripPosition() compares old
    // with new. A strip still at its first column passes 0 and so goes back to the start.
    int oldCount = _scrollOffset ? int(_activeItems.size()) : 0, oldWidth = _scrollWidth, rows = getTab()->rows;
    _activeItems = listItems();
    getGUIElement("noItemsText")->setVisible(_activeItems.empty());
    // Columns are rounded up: 7 items in two rows need 4. The width never falls below the right
    // edge, and it must be set before the next line, which reads it.
    _scrollWidth = std::max(_cardWidth * ((int(_activeItems.size()) + rows - 1) / rows), truncToInt(right()));
    _list->setAnchorX(getStripPosition(_list->getAnchorX(), oldWidth, oldCount));
    invalidate(false);
    _assetWrapper->loadAssets();
}

/// A tab that was left comes back where it was; a list that changed keeps its place as well as it can.
double StorageScreen::getStripPosition(double oldX, int oldWidth, int oldCount) {
    // With an edge of 2000, a width of 5000 and 100 from recalculatePosition(), the end is -1100.
    // For a short list the end can lie right of the start; std::min keeps the range valid for
    // std::clamp.
    double start = home(), edge = right(), end = edge - (_scrollWidth - edge + recalculatePosition());
    // extract() also removes the saved place, so it is used once and later changes of the list go
    // by the current position.
    if (auto left = _listAnchors.extract(_activeTab)) return std::clamp(left.mapped(), std::min(end, start), start);
    if (oldCount < 1) return start;
    // Expresses the old position as a share of the old span, measured from both edges. Close to -1
    // from the right means the strip stood at its end, close to 0 from the left that it stood at
    // its start; it then stays at that end of the new list.
    double x = truncToInt(oldX), oldSpan = oldWidth - edge + recalculatePosition() + 10 + left(), endRatio = (x - edge) / oldSpan, startRatio = x / oldSpan;
    if (endRatio < -0.999) return end;
    if (startRatio > -0.009) return start;
    // The mean of both shares is scaled to the new span. If the width has not changed, the spans
    // cancel out and the result is the old position.
    return std::clamp((startRatio + endRatio) * 0.5 * (edge - end + 10 + left()) + edge * 0.5, std::min(end, start), start);
}

void StorageScreen::invalidate(bool dragging) {
    const Tab* tab = getTab();
    if (!_list || !tab) return;
    // The number of columns that have left the screen: 900 to the left with cards 400 wide gives
    // 2. A strip pulled beyond its start counts as 0.
    int offset = truncToInt(std::abs(std::min(0.0, _list->getAnchorX() - left())) / _cardWidth);
    // During a drag the cards change only when a column is crossed. Other calls always refill,
    // because the items behind the same offset may be new.
    if (std::exchange(_scrollOffset, offset) == offset && dragging) return;
    for (size_t i = 0; i < _cards.size(); ++i) {
        Card& card = _cards[i];
        // With an offset of 2 and two rows, the first card shows item 4.
        size_t index = i + size_t(offset * tab->rows);
        card.element->setVisible(index < _activeItems.size());
        // A card past the end is hidden but keeps its former item, so whoever searches the cards
        // must check visibility as well.
        if (index >= _activeItems.size()) continue;
        card.item = _activeItems[index];
        (this->*tab->fill)(card, !dragging);
        // Measured after filling, as the fill method sets the card's state.
        double height = card.element->getPreferredHeight();
        // Cards move along with the offset to stay in view: card 3 in two rows, with an offset of
        // 2 and a width of 400, lands at 1200.
        card.element->setAnchorX(_cardWidth * (offset + int(i) / tab->rows));
        // Skins of another height than the prototype are moved up or down to fit: 600 against 500
        // gives 65.
        card.element->setAnchorY(tab->key != std::string_view(TAB_SKINS) ? _cardHeight * int(index % size_t(tab->rows)) : height == _cardHeight ? 0 : _cardHeight - height - 35);
    }
}

// Scrolling

void StorageScreen::scrollMouseDown_handler(const GMouseInput& input) {
    if (!_list || _showingTab) return;
    int notch = GameHelper::getNotchOffset(*_core);
    Ref<DragController> drag = DragController::initializeDrag(_list, roundHalfUp(-10 - left() - notch), roundHalfUp(_scrollWidth - right() + recalculatePosition()), notch, roundHalfUp(right() - 2 * notch),
                                                              getCamera()->getViewport().zoom, roundHalfUp(input.contextX));
    // Both callbacks are needed, so that the cards follow the strip while it is dragged and while
    // it is updated.
    for (GCallback0* moved : {&drag->onDragging, &drag->onUpdating}) moved->add(bind(this, [this] { invalidate(); }));
    // Pictures load when the strip rests.
    for (GCallback0* ended : {&drag->onDragFinished, &drag->onUpdateFinished})
        ended->add(bind(this, [this] {
            // Each new end starts the wait again, so a quick series of drags loads its pictures
            // once.
            if (_loadTimer) _loadTimer->abort();
            _loadTimer = GTween::delay(1, bind(this, &StorageScreen::loadTimer_handler));
        }));
    drag->setSoundEnabled(true);
    addDragController(drag);
}

void StorageScreen::loadTimer_handler() {
    if (isHidden()) return;
    // Taking the asset out of the card means that a later timer does not queue it again.
    for (Card& card : _cards)
        if (ImageAsset* asset = std::exchange(card.waiting, {}).get()) _assetWrapper->enqueueAsset(asset);
    _assetWrapper->loadAssets();
}

// Finds the card that shows an item and moves the strip to it if needed, at most once for each
// opened tab; showTab() resets that flag. An empty id means the first card. Null means that the
// tab is not ready or the item is not in the list.
GUIElement* StorageScreen::scrollOnItem(const std::string& itemId) {
    if (_showingTab || _cards.empty()) return nullptr;
    if (itemId.empty()) return _cards.front().element;
    // Text that is no number becomes 0, which matches no card.
    int id = parseInt(itemId).value_or(0);
    auto find = [&]() -> GUIElement* {
        for (const Card& card : _cards)
            if (id && card.element->isVisible() && card.item.id == id) return card.element;
        return nullptr;
    };
    GUIElement* found = find();
    if (found || _was_scroll) return found;
    auto item = std::find_if(_activeItems.begin(), _activeItems.end(), [id](const ShopItemStruct& entry) { return entry.id == id; });
    if (item == _activeItems.end()) return nullptr;
    _was_scroll = true;
    // Item 6 in two rows with cards 400 wide puts the strip at -1190 from the left edge. The
    // division is not rounded, so item 7 gives three and a half columns.
    _list->setAnchorX(left() - double(item - _activeItems.begin()) / getTab()->rows * _cardWidth + 10);
    // The cards still show their old items until this call, so the second search has to come after
    // it.
    invalidate(false);
    _assetWrapper->loadAssets();
    return find();
}

// The buildings' filter

void StorageScreen::initBuildingFilter() {
    GUIElement* holder = getGUIElement("buildings_filter_popup");
    holder->disposeChildren();
    holder->setVisible(false);
    Ref<GUIElement> panel = _assetWrapper->createGUIElement("assets/shop/buildings_filter_prototype.xml");
    holder->addChild(panel);
    _buildingsFilterController = make<BuildingsFilterController>(_core, panel, BuildingsFilterController::REGIONS_OFF);
    _buildingsFilterController->onFilterChange.add(bind(this, &StorageScreen::updateFilter));
    // Opening and closing share one toggle. Both buttons go into _buttons, so hideStart() disposes
    // them with the others.
    for (GUIElement* button : {getGUIElement("btn_buildings_filter"), holder->getChildByName("btn_close_filter_popup", true)})
        if (button) _buttons.push_back(Button::create(button, bind(this, &StorageScreen::toggleBuildingsFilterVisibility), _core));
}

void StorageScreen::updateFilter(int filter) {
    // Kept in the member for listItems(), and not cleared by hideStart(). If a tab is still
    // opening, filterItems() does nothing now and finishShowTab() applies the filter later.
    _activeBuildingFilter = filter;
    _core->getSoundManager()->playSound(SoundManager::SND_BTN_2);
    filterItems();
}

void StorageScreen::toggleBuildingsFilterVisibility() {
    if (DragController::isDragging()) return;
    GUIElement* holder = getGUIElement("buildings_filter_popup");
    holder->setVisible(!holder->isVisible());
    // Only on opening, so the panel shows the filter in force.
    if (holder->isVisible()) _buildingsFilterController->refresh(_activeBuildingFilter);
}

void StorageScreen::buildingsFilterMouseUp_handler(const GMouseInput& input) {
    GUIElement* holder = getGUIElement("buildings_filter_popup");
    // Closes only when the holder itself was hit; a release on something inside it has another
    // dispatcher and leaves it open.
    if (input.dispatcher.get() == holder) holder->setVisible(false);
}
