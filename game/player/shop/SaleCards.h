#pragma once
#include "game/player/shop/SaleRules.h"

class Core;
class GUIElement;
class ScreenAssetWrapper;
class Shopkeeper;

/// Draws what is on sale on the cards of a screen: the shop, and the shops of events. `ShopCardBehaviour`
/// does the same on screens from templates; what both tell comes from `SaleRules::getFace`.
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
    void showBadges(const GUIElement& card, const SaleItemStruct& sale, const SaleRules::Face& face);
    void showPicture(const GUIElement& card, const std::string& element, const std::string& asset, double width);
    void showPrice(const GUIElement& card, const SaleItemStruct& sale, const SaleRules::Face& face);

    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assets;
    WeakRef<Shopkeeper> _shopkeeper;
};
