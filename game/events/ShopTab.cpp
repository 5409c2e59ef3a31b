/*
 * Sells an event's items as a row of cards that scrolls sideways. The constructor picks the items
 * from the sales table, sorts them and creates the cards; after that the set stays as it is and
 * `invalidateAllCards` only fills the cards anew, when the tab is shown and after a purchase.
 * `SaleCards` supplies the look of the cards and carries out the purchase.
 */
#include "game/events/ShopTab.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/assets/BitmapAsset.h"
#include "game/assets/ScreenAssetWrapper.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/events/EventScreen.h"
#include "game/events/StoriesManager.h"
#include "game/inventory/ItemType.h"
#include "game/localization/LocalizationManager.h"
#include "game/shop/SaleCards.h"
#include "game/utils/ButtonBase.h"
#include "game/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>

static const Register<ShopTab, Object> registered("ShopTab", [](auto& c) { c.method("scrollMouseDown_handler", &ShopTab::scrollMouseDown_handler); });

static constexpr double EDGE = 50;

ShopTab::ShopTab(EventScreen* screen, GUIElement* element) : EventTab(screen, element), _sales(make<SaleCards>(screen->getCore(), screen->getAssetWrapper())) {
    // Purchases count as closed once the screen is gone or its shop is no longer available. This
    // and `_sales` itself have to be ready before the cards are made, which use it.
    _sales->isClosed = [screen = _screen] { return !screen || !screen->isAfterEventShopAvailable(); };
    addCardsToList();
}

// What is sold

std::vector<SaleItemStruct> ShopTab::getShopItemList() const {
    SalesLoaderCSV& table = *core()->getLoadersManager()->getSalesLoader();
    std::vector<SaleItemStruct> found;
    for (int id : table.getKeys())
        if (!skipItem(id)) found.push_back(table.getSale(id));
    // The highest `order_id` comes first, and equal ones keep the order of the table: 1, 3, 3
    // becomes 3, 3, 1.
    std::stable_sort(found.begin(), found.end(), [](const SaleItemStruct& a, const SaleItemStruct& b) { return a.order_id > b.order_id; });
    return found;
}

/// Some things are sold only in one region: the player's, or the one in which he began the event.
bool ShopTab::skipItem(int p_saleItemDefId) const {
    SalesLoaderCSV& table = *core()->getLoadersManager()->getSalesLoader();
    int event = _screen->getEventId(), region = core()->getDataManager()->getLastRegion();
    if (table.getHide(p_saleItemDefId) == 1 || table.getEventId(p_saleItemDefId) != event) return true;
    StoryDef* story = core()->getStoriesManager()->getStoryDef(event);
    // Until the sale has ended the story's region replaces the player's last one; without a story,
    // or later, the last one counts.
    if (story && story->getSaleEnd() >= int(ServerTime::getTimestamp())) region = story->getSegmentedRegionId();
    // An entry for region 0 lets the item through whatever the region is.
    if (!table.isForRegion(p_saleItemDefId, region) && !table.isForRegion(p_saleItemDefId, 0)) return true;
    std::string type = table.getType(p_saleItemDefId);
    return type != ItemType::BUILDING && type != ItemType::USABLE && type != ItemType::TOKEN && type != ItemType::MATERIAL;
}

// Cards

void ShopTab::addCardsToList() {
    GUIElement* list = part("cardList");
    for (const SaleItemStruct& sale : getShopItemList()) {
        Card card{sale, assets()->createGUIElement(_sales->getPrototype(sale)), nullptr};
        // `_width` is the sum of the cards so far and thus the place of the next. After cards of
        // 300 and 320 it has grown by 620. `scrollMouseDown_handler` needs the total.
        card.element->setAnchorX(_width);
        _width += card.element->getPreferredWidth();
        list->addChild(card.element);
        // The button carries the index its card is about to get in `_cards`, so the cards must
        // keep their order. The tap that ends a scroll is not a purchase.
        card.button = Button2::create(int(_cards.size()), card.element->getChildByName("button", true), bind(this, [this](Button2* button) {
                                          if (!DragController::isDragging()) buy(_cards[size_t(button->data.toInt())]);
                                      }), core());
        // Stored as a copy, so the button has to be set before.
        _cards.push_back(card);
    }
    // The same sum as `start` in `scrollMouseDown_handler`; if they differ, the list's resting
    // place no longer matches the limit of the drag.
    list->setAnchorX(EDGE + GameHelper::getNotchOffset(*core()));
    GameHelper::setTextModel(part("noItemsText"), LocalizationManager::trans("MOB007"));
    part("noItemsText")->setVisible(_cards.empty());
    invalidateAllCards();
}

void ShopTab::invalidateAllCards() {
    for (Card& card : _cards) _sales->fill(*card.element, card.sale);
    assets()->loadAssets();
}

void ShopTab::showTab() {
    EventTab::showTab();
    invalidateAllCards();
    DWHEvents::sendShopOpened("event_hub", "");
}

void ShopTab::buy(const Card& card) {
    // The callback holds its own copy of the card, since the reference points into `_cards`, which
    // `onDispose` clears.
    _sales->buy(card.sale, bind(this, [this, card] {
        std::string icon = core()->getLoadersManager()->getObjectMobileAsset(card.sale.sale_object_id, card.sale.sale_type);
        GameHelper::createFlyoutIcon(*card.element, assets()->createAsset(icon, false), card.sale.amount);
        invalidateAllCards();
    }));
}

void ShopTab::scrollMouseDown_handler(const GMouseInput& input) {
    const GViewport& view = _screen->getMapCamera()->getViewport();
    // With a notch of 40 the row starts at 90 and the drag gets -90. The other end has EDGE as a
    // margin after the last card: cards of 1800 in all give 1850.
    int start = int(EDGE) + GameHelper::getNotchOffset(*core());
    Ref<DragController> drag = DragController::initializeDrag(part("cardList"), -start, int(_width + EDGE), 0, int(view.screenRight), view.zoom, roundHalfUp(input.contextX));
    drag->setSoundEnabled(true);
    // `drag` is local, so the screen is given the reference to hold.
    _screen->keepDrag(drag);
}

void ShopTab::onDispose() {
    // The buttons go first, while the cards that hold them are still there; the base class comes
    // last.
    for (Card& card : _cards) card.button->dispose();
    _cards.clear();
    _sales->dispose();
    EventTab::onDispose();
}
