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

/// Coins and gems are not sold here, nor what the shop hides.
std::vector<SaleItemStruct> SaleStrip::getEventSales(Core& core, int eventId) {
    LoadersManager& tables = *core.getLoadersManager();
    SalesLoaderCSV& table = *tables.getSalesLoader();
    bool isKnown = core.getStoriesManager()->getStoryDef(eventId);
    int region =
        isKnown ? core.getStoriesManager()->getSegmentedRegionId(eventId) : core.getDataManager()->getLastRegion();
    std::vector<SaleItemStruct> found;
    for (int id : table.getKeys()) {
        if (table.getHide(id) == 1 || table.getEventId(id) != eventId ||
            (!table.isForRegion(id, region) && !table.isForRegion(id, 0)))
            continue;
        SaleItemStruct sale = table.getSale(id);
        bool isExtra = sale.sale_type == ItemType::EXTENSION || sale.sale_type == ItemType::EXTRA,
             isMoney = sale.sale_type == ItemType::MATERIAL && sale.sale_object_id <= ItemId::ITEM_GEM;
        if (!isMoney && !(isExtra && tables.getExtrasLoader()->getHideTablet(sale.sale_object_id) == 1))
            found.push_back(sale);
    }
    found = make<SaleCards>(&core, nullptr)->chooseLevels(found);
    std::stable_sort(found.begin(), found.end(),
                     [](const SaleItemStruct& a, const SaleItemStruct& b) { return a.order_id > b.order_id; });
    return found;
}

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
