#include "game/player/shop/ShopCardBehaviour.h"
#include "base/Register.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/shop/Shopkeeper.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/rewards/RewardsListBehaviour.h"
#include "game/screens/utils/GameHelper.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

using L = LocalizationManager;

static const Register<ShopPriceBehaviour, UIBehaviour> prices("ShopPriceBehaviour", [](auto& c) {
    using T = ShopPriceBehaviour;
    c.template members<&T::Icon, &T::AmountText, &T::CurrentAmountText>();
});
static const Register<ShopCardBehaviour, UIBehaviour> registered("ShopCardBehaviour", [](auto& c) {
    using T = ShopCardBehaviour;
    c.template members<&T::BGImage, &T::EventImage, &T::LockImage, &T::ItemPanel, &T::InfoPanel, &T::InfoButton,
                       &T::PricePanel, &T::LockPanel, &T::EventBadge, &T::Icon, &T::TitleText, &T::DescText,
                       &T::LimitText, &T::LockedText, &T::BuyText, &T::GemBuyText, &T::BuyButton, &T::GreenBuyButton,
                       &T::Prices, &T::PricePrefab, &T::OnClick, &T::OnBuyClicked>();
});

static const char* getBackground(const std::string& type) {
    return type == ItemType::MURRO_SKIN         ? "shop_card_blue"
           : type == ItemType::BUILDING         ? "shop_card_brown"
           : type == ItemType::USABLE           ? "shop_card_green"
           : type.starts_with("special_energy") ? "shop_card_purple"
                                                : "shop_card_yellow";
}

void ShopPriceBehaviour::Set(const PriceRow& price) {
    AmountText->setText(GameHelper::formatNumber(price.amount));
    CurrentAmountText->setText(price.getShortage());
    setShown(CurrentAmountText, !price.isEnough());
    if (std::exchange(_shownMaterial, price.material) != price.material)
        LoadSpriteToImage(Icon,
                          getCore()->getLoadersManager()->getObjectMobileAsset(price.material, ItemType::MATERIAL),
                          "graphics/all/");
}

void ShopCardBehaviour::SetSale(const SaleItemStruct& sale, Shopkeeper& shopkeeper, MurroBehaviour& parent) {
    _sale = sale;
    _shopkeeper = &shopkeeper;
    LoadersManager& loaders = *getCore()->getLoadersManager();
    int id = sale.sale_object_id,
        badge = sale.sale_type == ItemType::BUILDING ? loaders.getBuildingsLoader()->getBadgeMark(id)
                : sale.sale_type == ItemType::USABLE ? loaders.getUsablesLoader()->getBadgeMark(id)
                                                     : 0;
    BGImage->setSprite(getBackground(sale.sale_type));
    RewardsListBehaviour::Fill(*Icon, {id, sale.sale_type, sale.amount, badge}, parent, loaders);
    TitleText->setText(L::trans(loaders.getObjectNameLoc(id, sale.sale_type)));
    const SaleRules::Face face = shopkeeper.rules.getFace(sale);
    setShown(EventBadge, !face.eventIcon.empty());
    if (!face.eventIcon.empty()) parent.LoadSpriteToImage(EventImage, face.eventIcon, "graphics/all/", {}, false);
    DescText->setText(face.description);
    setShown(InfoButton, !face.description.empty());
    setShown(InfoPanel, false);
    Refresh();
}

void ShopCardBehaviour::Refresh() {
    if (!_shopkeeper) return;
    const SaleRules::Face face = _shopkeeper->rules.getFace(_sale);
    setShown(PricePanel, face.obstacle.empty());
    setShown(LockPanel, !face.obstacle.empty());
    LockImage->setSprite(face.isSoldOut ? "icon_check_green" : "icon_lock");
    LockedText->setText(face.obstacle);
    LimitText->setText(face.limit.limit > 0 ? std::to_string(face.limit.bought) + "/" + std::to_string(face.limit.limit)
                                            : "");
    ShowPrice(face.price);
}

void ShopCardBehaviour::ShowPrice(const SalePrice& price) {
    while (_prices.size() < price.rows.size())
        _prices.push_back(PricePrefab->InstantiatePrefab(Prices->getTransform())->GetComponent<ShopPriceBehaviour>());
    for (size_t i = 0; i < _prices.size(); ++i) {
        setShown(_prices[i], i < price.rows.size());
        if (i < price.rows.size()) _prices[i]->Set(price.rows[i]);
    }
    for (const WeakRef<Text>& text : {BuyText, GemBuyText}) text->setText(_shopkeeper->getOffer(_sale));
    BuyButton->getUiObject()->SetActive(!price.isGems);
    GreenBuyButton->getUiObject()->SetActive(price.isGems);
    for (const WeakRef<wrapper::Button>& button : {BuyButton, GreenBuyButton}) button->setEnabled(price.isAffordable);
}

void ShopCardBehaviour::OnClick() {
    if (DescText->getText().empty()) return;
    bool isFront = ItemPanel->getUiObject()->isActiveSelf();
    setShown(ItemPanel, !isFront);
    setShown(InfoButton, !isFront);
    setShown(InfoPanel, isFront);
}

void ShopCardBehaviour::OnBuyClicked() {
    if (!_shopkeeper) return;
    auto fly = [this] {
        bool isInPopup = dynamic_cast<PopupAssetWrapper*>(getAssetsWrapper()); // then it flies above that
        make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(),
                         ItemDef{_sale.sale_object_id, _sale.sale_type, _sale.amount},
                         RewardDrop::Way{.usePopupCamera = isInPopup})
            ->showAtElementPosition(Icon->GetGUIElement());
        Refresh();
    };
    _shopkeeper->buy(_sale, bind(this, fly));
}
