#pragma once
#include "game/backend/records/SaleItemStruct.h"
#include "game/screens/templates/MurroBehaviour.h"

class RewardIcon;
class SaleCards;
class Text;
namespace wrapper {
class Button;
}

/// A thing on sale, on a screen that is built from templates.
class ShopCardBehaviour : public MurroBehaviour {
public:
    WeakRef<RewardIcon> Icon;
    WeakRef<Text> NameText, PriceText, LimitText, LockText;
    WeakRef<Image> PriceImage;
    WeakRef<wrapper::Button> BuyButton;

    /// `parent` loads its pictures, `sales` sells it. With a `lockedText` it can't be bought now, and that tells why.
    void SetSale(const SaleItemStruct& sale, SaleCards& sales, MurroBehaviour& parent,
                 const std::string& lockedText = "");
    void Refresh();
    void Refresh(const std::string& lockedText);
    const SaleItemStruct& getSale() const { return _sale; }
    void OnBuyClicked();

private:
    SaleItemStruct _sale;
    std::string _lockedText;
    WeakRef<SaleCards> _sales;
};
