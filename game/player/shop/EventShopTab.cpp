#include "game/player/shop/EventShopTab.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/shop/SaleCards.h"
#include "game/player/shop/SaleStrip.h"
#include "game/player/shop/ShopCardBehaviour.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"

static const Register<EventShopTab, TabBehaviour> registered("EventShopTab", [](auto& c) {
    c.property("Scroll", &EventShopTab::Scroll), c.property("ShopCardPrefab", &EventShopTab::ShopCardPrefab);
});

void EventShopTab::Start() {
    TabBehaviour::Start();
    Scroll->SetUiCamera(getCore()->getUiCameraNew());
    _sales = make<SaleCards>(getCore(), static_cast<ScreenAssetWrapper*>(getAssetsWrapper()));
    std::vector<int> sizes;
    for (const SaleItemStruct& sale : SaleStrip::getEventSales(*getCore(), getEventId(), getPlace())) {
        auto* card = ShopCardPrefab->InstantiatePrefab(Scroll->content)->GetComponent<ShopCardBehaviour>();
        card->SetSale(sale, *_sales, *this, getLockedText(sale));
        sizes.push_back(roundHalfUp(card->getRectTransform()->getSizeDeltaX()));
        _cards.push_back(card);
    }
    GTween::delay(0.01, bind(this, [this, sizes] {         // the first frame gives the list its size
                      Scroll->InvalidateViewPort();
                      Scroll->SetItemSizes(sizes);
                  }));
    getAssetsWrapper()->loadAssets();
}

void EventShopTab::Show() {
    TabBehaviour::Show();
    DWHEvents::sendShopOpened(getShopType(), "");
}

void EventShopTab::Update2PerSecond() {
    for (const auto& card : _cards) card->Refresh(getLockedText(card->getSale()));
}
