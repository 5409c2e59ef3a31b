#pragma once
#include "game/backend/records/SaleItemStruct.h"
#include "game/screens/templates/MurroBehaviour.h"

class RectTransform;
class RewardIcon;
class Shopkeeper;
class Text;
struct SalePrice;
namespace wrapper {
class Button;
}

/// A thing on sale, on a screen that is built from templates. A tap turns it round to its description. `SaleCards` draws
/// the same for all other screens; what both tell comes from `SaleRules::getFace`.
class ShopCardBehaviour : public MurroBehaviour {
public:
    WeakRef<Image> BGImage, EventImage, LockImage;
    WeakRef<RectTransform> ItemPanel, InfoPanel, InfoButton, PricePanel, LockPanel, EventBadge;
    WeakRef<RewardIcon> Icon;
    WeakRef<Text> TitleText, DescText, LimitText, LockedText, BuyText, GemBuyText;
    WeakRef<wrapper::Button> BuyButton, GreenBuyButton; // for materials, and for gems
    // One for each material of the price: its row, icon, amount, and in brackets what he has of it
    std::vector<WeakRef<RectTransform>> RequirementPanels;
    std::vector<WeakRef<Image>> RequirementImages;
    std::vector<WeakRef<Text>> RequirementAmounts, CurrentAmounts;

    void SetSale(const SaleItemStruct& sale, Shopkeeper& shopkeeper, MurroBehaviour& parent); // who loads its pictures
    void Refresh();
    void OnClick();
    void OnBuyClicked();

private:
    void ShowPrice(const SalePrice& price);
    SaleItemStruct _sale;
    WeakRef<Shopkeeper> _shopkeeper;
};
