#include "game/player/shop/SaleStrip.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ExtrasLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/shop/SaleCards.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>

static constexpr double EDGE = 50;
static constexpr int FAIR_SHOP = 2;

// What is offered

/// An event keeps its prices by the region in which he met it. What one pays with comes from the next region already.
static bool isForRegion(Core& core, const SaleItemStruct& sale, bool withEarlier) {
    StoriesManager& stories = *core.getStoriesManager();
    int region = stories.getStoryDef(sale.event_id) ? stories.getSegmentedRegionId(sale.event_id)
                                                    : core.getDataManager()->getLastRegion();
    int reached = withEarlier && sale.sale_type == ItemType::MATERIAL ? region + 1 : 0;
    return std::ranges::any_of(sale.event_region_id, [&](const std::string& entry) {
        int wanted = parseInt(entry).value_or(0);
        return wanted == 0 || wanted == region || wanted <= reached;
    });
}

static bool isCampKnown(Core& core, const SaleItemStruct& sale) {
    SaleCards::CampSkin skin = SaleCards::isCampSkinAvailable(core, sale.sale_req_type, sale.sale_req_object);
    bool isForAll = sale.event_region_id.size() == 1 && parseInt(sale.event_region_id[0]).value_or(0) == 0;
    return isForAll ? skin != SaleCards::CAMPSKIN_LOCK : skin == SaleCards::CAMPSKIN_OK;
}

bool SaleStrip::isOffered(Core& core, int saleId, SalesPlace place) {
    LoadersManager& tables = *core.getLoadersManager();
    SalesLoaderCSV& table = *tables.getSalesLoader();
    if (table.getHide(saleId) == 1) return false;
    const SaleItemStruct sale = table.getSale(saleId);
    const std::string& type = sale.sale_type;
    bool isShop = place == SalesPlace::SHOP || place == SalesPlace::EVENT_SHOP;
    if (sale.event_id && !isForRegion(core, sale, isShop)) return false;
    if (!isShop) {
        bool isThing = type == ItemType::BUILDING || type == ItemType::USABLE || type == ItemType::TOKEN;
        return place == SalesPlace::FAIR ? isThing && sale.shop_id == FAIR_SHOP : isThing || type == ItemType::MATERIAL;
    }
    if (place == SalesPlace::SHOP && !core.getStoriesManager()->isStoryActive(sale.event_id, true)) return false;
    if (place == SalesPlace::EVENT_SHOP && type == ItemType::MATERIAL && sale.sale_object_id <= ItemId::ITEM_GEM)
        return false;
    if ((type == ItemType::EXTENSION || type == ItemType::EXTRA) &&
        tables.getExtrasLoader()->getHideTablet(sale.sale_object_id) == 1)
        return false;
    return type != ItemType::BUILDING || isCampKnown(core, sale);
}

std::vector<SaleItemStruct> SaleStrip::getEventSales(Core& core, int eventId, SalesPlace place) {
    SalesLoaderCSV& table = *core.getLoadersManager()->getSalesLoader();
    std::vector<SaleItemStruct> found;
    for (int id : table.getKeys())
        if (table.getEventId(id) == eventId && isOffered(core, id, place)) found.push_back(table.getSale(id));
    bool isDearestFirst = place == SalesPlace::EVENT_SCREEN;
    std::ranges::stable_sort(found, {}, [isDearestFirst](const SaleItemStruct& sale) {
        return std::pair(isDearestFirst ? -sale.order_id : sale.order_id, sale.sale_id);
    });
    return make<SaleCards>(&core, nullptr)->chooseLevels(found);
}

// The strip

SaleStrip::SaleStrip(Core* core, ScreenAssetWrapper* assets, GUIElement* list, IMurroCameraController* camera)
    : _core(core), _assets(assets), _list(list), _camera(camera), _sales(make<SaleCards>(core, assets)) {}

void SaleStrip::show(const std::vector<SaleItemStruct>& sales) {
    for (const SaleItemStruct& sale : sales) {
        Card card{sale, _assets->createGUIElement(_sales->getPrototype(sale)), nullptr};
        card.element->setAnchorX(_width);
        _width += card.element->getPreferredWidth();
        _list->addChild(card.element);
        card.button = Button2::create(int(_cards.size()), card.element->getChildByName("button", true),
                                      bind(this,
                                           [this](Button2* button) {
                                               if (!DragController::isDragging())
                                                   buy(_cards[size_t(button->data.toInt())]);
                                           }),
                                      _core);
        _cards.push_back(card);
    }
    _list->setAnchorX(EDGE + GameHelper::getNotchOffset(*_core));
    refresh();
}

void SaleStrip::refresh() {
    for (Card& card : _cards) _sales->fill(*card.element, card.sale);
    _assets->loadAssets();
}

void SaleStrip::buy(const Card& card) {
    _sales->buy(card.sale, bind(this, [this, card] {
                    std::string icon =
                        _core->getLoadersManager()->getObjectMobileAsset(card.sale.sale_object_id, card.sale.sale_type);
                    GameHelper::createFlyoutIcon(*card.element, _assets->createAsset(icon, false), card.sale.amount);
                    refresh();
                }));
}

Ref<DragController> SaleStrip::drag(const GMouseInput& input) {
    const GViewport& view = _camera->getViewport();
    int start = int(EDGE) + GameHelper::getNotchOffset(*_core);
    Ref<DragController> drag = DragController::initializeDrag(
        _list, -start, int(_width + EDGE), 0, int(view.screenRight), view.zoom, roundHalfUp(input.contextX));
    drag->setSoundEnabled(true);
    return drag;
}

void SaleStrip::onDispose() {
    for (Card& card : std::exchange(_cards, {})) card.button->dispose();
    _sales->dispose();
    Object::onDispose();
}
