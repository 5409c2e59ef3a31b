#pragma once
#include "base/Object.h"
#include "game/backend/records/SaleItemStruct.h"
#include <vector>

class Button2;
class Core;
class DragController;
class GMouseInput;
class GUIElement;
class IMurroCameraController;
class SaleCards;
class ScreenAssetWrapper;
class Shopkeeper;

/// Cards with sales beside each other, on a strip to drag: the shops of events.
///
///     _strip = make<SaleStrip>(_core, _assetWrapper, getElement("cardList"), getCamera());
///     _strip->show(_strip->getShopkeeper()->rules.getEventSales(eventId, SalesPlace::EVENT_SCREEN));
class SaleStrip : public Object {
public:
    SaleStrip(Core* core, ScreenAssetWrapper* assets, GUIElement* list, IMurroCameraController* camera);
    Shopkeeper* getShopkeeper() const { return _shopkeeper; }
    void show(const std::vector<SaleItemStruct>& sales);
    void refresh(); // prices, limits and locks
    void fitScreen();
    bool isEmpty() const { return _cards.empty(); }
    Ref<DragController> drag(const GMouseInput& input);

protected:
    void onDispose() override;

private:
    struct Card {
        SaleItemStruct sale;
        Ref<GUIElement> element;
        std::vector<Ref<Button2>> buttons;
    };
    void buy(const Card& card);
    void sellMultiple(const Card& card);
    void flyOut(const Card& card, int amount);
    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assets;
    WeakRef<GUIElement> _list;
    WeakRef<IMurroCameraController> _camera;
    Ref<Shopkeeper> _shopkeeper;
    Ref<SaleCards> _sales;
    std::vector<Card> _cards;
    double _start = 0, _width = 0;
};
