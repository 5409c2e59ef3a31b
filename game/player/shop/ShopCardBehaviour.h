#pragma once
#include "game/backend/records/SaleItemStruct.h"
#include "game/screens/templates/MurroBehaviour.h"
#include "host/wrapper/Prefab.h"

class RectTransform;
class RewardIcon;
class Shopkeeper;
class Text;
struct PriceRow;
struct SalePrice;
namespace wrapper {
class Button;
}

/// One material of a price.
class ShopPriceBehaviour : public MurroBehaviour {
public:
    WeakRef<Image> Icon;
    WeakRef<Text> AmountText, CurrentAmountText; // the latter in brackets, when he has less
    void Set(const PriceRow& price);

private:
    int _shownMaterial = 0;
};

/// A thing on sale, on a screen that is built from templates. A tap turns it round to its description. `SaleCards` draws
/// the same for all other screens; what both tell comes from `SaleRules::getFace`.
class ShopCardBehaviour : public MurroBehaviour {
public:
    WeakRef<Image> BGImage, EventImage, LockImage;
    WeakRef<RectTransform> ItemPanel, InfoPanel, InfoButton, PricePanel, Prices, LockPanel, EventBadge;
    WeakRef<RewardIcon> Icon;
    WeakRef<Text> TitleText, DescText, LimitText, LockedText, BuyText, GemBuyText;
    WeakRef<wrapper::Button> BuyButton, GreenBuyButton; // for materials, and for gems
    Ref<Prefab> PricePrefab;

    void SetSale(const SaleItemStruct& sale, Shopkeeper& shopkeeper, MurroBehaviour& parent); // who loads its pictures
    void Refresh();
    void OnClick();
    void OnBuyClicked();

private:
    void ShowPrice(const SalePrice& price);
    std::vector<WeakRef<ShopPriceBehaviour>> _prices;
    SaleItemStruct _sale;
    WeakRef<Shopkeeper> _shopkeeper;
};
