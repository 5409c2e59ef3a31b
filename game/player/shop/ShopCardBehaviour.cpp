#include "game/player/shop/ShopCardBehaviour.h"
#include "base/Register.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/shop/SaleCards.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/rewards/RewardsListBehaviour.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/scroll/DragController.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/Text.h"

using L = LocalizationManager;

static const Register<ShopCardBehaviour, UIBehaviour> registered("ShopCardBehaviour", [](auto& c) {
    using T = ShopCardBehaviour;
    c.property("Icon", &T::Icon), c.property("NameText", &T::NameText), c.property("PriceText", &T::PriceText),
        c.property("LimitText", &T::LimitText);
    c.property("LockText", &T::LockText), c.property("PriceImage", &T::PriceImage),
        c.property("BuyButton", &T::BuyButton);
    c.method("OnBuyClicked", &T::OnBuyClicked);
});

void ShopCardBehaviour::SetSale(const SaleItemStruct& sale, SaleCards& sales, MurroBehaviour& parent,
                                const std::string& lockedText) {
    _sale = sale;
    _sales = &sales;
    _lockedText = lockedText;
    LoadersManager& loaders = *getCore()->getLoadersManager();
    RewardsListBehaviour::Fill(*Icon, {sale.sale_object_id, sale.sale_type, sale.amount}, parent, loaders);
    NameText->setText(L::trans(loaders.getObjectNameLoc(sale.sale_object_id, sale.sale_type)));
    if (!sale.saleRequirements.empty())
        parent.LoadSpriteToImage(PriceImage,
                                 loaders.getObjectMobileAsset(sale.saleRequirements[0].object_id, ItemType::MATERIAL),
                                 "graphics/all/", {}, false);
    Refresh();
}

void ShopCardBehaviour::Refresh(const std::string& lockedText) {
    _lockedText = lockedText;
    Refresh();
}

void ShopCardBehaviour::Refresh() {
    if (!_sales) return;
    std::string lock = !_lockedText.empty() ? _lockedText : _sales->getLockText(_sale);
    bool isSoldOut = _sales->isLimitReached(_sale), isLocked = !lock.empty() || isSoldOut;
    BuyButton->getUiObject()->SetActive(!isLocked);
    LockText->getUiObject()->SetActive(isLocked);
    LockText->setText(lock.empty() ? L::trans("MOB059") : lock);
    LimitText->setText(
        _sale.limit < 1 ? ""
                        : std::to_string(getCore()->getInventoryManager()->getSaleBought(_sale.sale_id, _sale.offer)) +
                              "/" + std::to_string(_sale.limit));
    if (_sale.saleRequirements.empty()) return;
    const ItemDef& price = _sale.saleRequirements[0];
    PriceText->setText(GameHelper::formatNumber(price.amount));
    // missing gems can be bought
    BuyButton->setEnabled(price.object_id == ItemId::ITEM_GEM ||
                          getCore()->getInventoryManager()->getItemAmount(ItemType::MATERIAL, price.object_id) >=
                              price.amount);
}

void ShopCardBehaviour::OnBuyClicked() {
    if (!_sales || DragController::isDragging()) return;
    _sales->buy(_sale, bind(this, [this] {
                    make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(),
                                     ItemDef{_sale.sale_object_id, _sale.sale_type, _sale.amount}, true)
                        ->showAtElementPosition(Icon->GetGUIElement());
                    Refresh();
                }));
}
