#include "game/player/shop/SaleStrip.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/shop/SaleCards.h"
#include "game/player/shop/Shopkeeper.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"

static constexpr double EDGE = 50;

SaleStrip::SaleStrip(Core* core, ScreenAssetWrapper* assets, GUIElement* list, IMurroCameraController* camera)
    : _core(core), _assets(assets), _list(list), _camera(camera), _shopkeeper(make<Shopkeeper>(core)),
      _sales(make<SaleCards>(core, assets, _shopkeeper)) {}

void SaleStrip::show(const std::vector<SaleItemStruct>& sales) {
    for (const SaleItemStruct& sale : sales) {
        Card card{sale, _assets->createGUIElement(_sales->getPrototype(sale)), {}};
        card.element->setAnchorX(_width);
        _width += card.element->getPreferredWidth();
        _list->addChild(card.element);
        for (const auto& [name, action] :
             {std::pair("button", &SaleStrip::buy), {"buttonMultiple", &SaleStrip::sellMultiple}})
            if (GUIElement* button = card.element->getChildByName(name, true))
                card.buttons.push_back(Button2::create(int(_cards.size()), button,
                                                       bind(this,
                                                            [this, action = action](Button2* tapped) {
                                                                (this->*action)(_cards[size_t(tapped->data.toInt())]);
                                                            }),
                                                       _core));
        _cards.push_back(card);
    }
    fitScreen();
    refresh();
}

void SaleStrip::fitScreen() {
    double start = EDGE + GameHelper::getNotchOffset(*_core), place = _list->getAnchorX() + start - _start;
    _start = start;
    _list->setAnchorX(DragController::keepInside(place, start, _width + EDGE, _camera->getViewport().screenRight));
}

void SaleStrip::refresh() {
    for (Card& card : _cards) _sales->fill(*card.element, card.sale);
    _assets->loadAssets();
}

void SaleStrip::buy(const Card& card) {
    _shopkeeper->buy(card.sale, bind(this, [this, card] { flyOut(card, card.sale.amount); }));
}

/// What the event has left behind, as much as he may sell at once.
void SaleStrip::sellMultiple(const Card& card) {
    if (int sold = _shopkeeper->sellMultiple(card.sale)) flyOut(card, sold * card.sale.amount);
}

void SaleStrip::flyOut(const Card& card, int amount) {
    std::string icon = _core->getLoadersManager()->getObjectMobileAsset(card.sale.sale_object_id, card.sale.sale_type);
    GameHelper::createFlyoutIcon(*card.element, _assets->createAsset(icon, false), amount);
    refresh();
}

Ref<DragController> SaleStrip::drag(const GMouseInput& input) {
    const GViewport& view = _camera->getViewport();
    Ref<DragController> drag = DragController::initializeDrag(
        _list, -int(_start), int(_width + EDGE), 0, int(view.screenRight), view.zoom, roundHalfUp(input.contextX));
    drag->setSoundEnabled(true);
    return drag;
}

void SaleStrip::onDispose() {
    for (Card& card : std::exchange(_cards, {}))
        for (const Ref<Button2>& button : card.buttons) button->dispose();
    _sales->dispose();
    _shopkeeper->dispose();
    Object::onDispose();
}
