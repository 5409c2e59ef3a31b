#pragma once
#include "base/Object.h"
#include <functional>
#include <string>

class Core;
class GUIElement;
class SaleRules;
class ScreenAssetWrapper;
class Shopkeeper;
struct SaleItemStruct;

/// Draws what is on sale on the cards of a screen: the shop, and the shops of events. On screens from templates
/// `ShopCardBehaviour` does the same: whoever changes what a card shows changes both.
///
///     _sales = make<SaleCards>(_core, _assetWrapper, _shopkeeper);
///     Ref<GUIElement> card = _assetWrapper->createGUIElement(_sales->getPrototype(sale));
///     _sales->fill(*card, sale);
class SaleCards : public Object {
public:
    SaleCards(Core* core, ScreenAssetWrapper* assets, Shopkeeper* shopkeeper);
    // loads it at once, if nobody says otherwise
    std::function<void(GUIElement& card, const std::string& asset, double width, const std::string& folder)> showImage;

    std::string getPrototype(const SaleItemStruct& sale) const;
    void fill(GUIElement& card, const SaleItemStruct& sale);

private:
    const SaleRules& rules() const;
    void fillBuilding(GUIElement& card, const SaleItemStruct& sale);
    void fillUsable(GUIElement& card, const SaleItemStruct& sale);
    void fillExtras(GUIElement& card, const SaleItemStruct& sale);
    std::string describeOrigin(const SaleItemStruct& sale, int material) const;
    void showBadges(const GUIElement& card, const SaleItemStruct& sale);
    void showPicture(const GUIElement& card, const std::string& element, const std::string& asset, double width);
    void showPrice(const GUIElement& card, const SaleItemStruct& sale);

    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assets;
    WeakRef<Shopkeeper> _shopkeeper;
};
