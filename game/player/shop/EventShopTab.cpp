#include "game/player/shop/EventShopTab.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "game/Core.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/shop/ShopCardBehaviour.h"
#include "game/player/shop/Shopkeeper.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"

static const Register<EventShopTab, TabBehaviour> registered("EventShopTab", [](auto& c) {
    c.property("Scroll", &EventShopTab::Scroll);
    c.property("ShopCardPrefab", &EventShopTab::ShopCardPrefab);
});

void EventShopTab::Start() {
    TabBehaviour::Start();
    Scroll->SetUiCamera(getCore()->getUiCameraNew());
    _shopkeeper = make<Shopkeeper>(getCore());
    _shopkeeper->rules.getClosedText = [this](const SaleItemStruct& sale) { return getLockedText(sale); };
    std::vector<int> sizes;
    for (const SaleItemStruct& sale : _shopkeeper->rules.getEventSales(getEventId(), getPlace())) {
        auto* card = ShopCardPrefab->InstantiatePrefab(Scroll->content)->GetComponent<ShopCardBehaviour>();
        card->SetSale(sale, *_shopkeeper, *this);
        sizes.push_back(roundHalfUp(card->getRectTransform()->getSizeDeltaX()));
        _cards.push_back(card);
    }
    Scroll->WhenSized(bind(this, [this, sizes] { Scroll->SetItemSizes(sizes); }));
    getAssetsWrapper()->loadAssets();
}

/// A question about gems may still be open: it is over with the shop.
void EventShopTab::OnDestroy() {
    if (_shopkeeper) _shopkeeper->dispose();
    TabBehaviour::OnDestroy();
}

void EventShopTab::Show() {
    TabBehaviour::Show();
    DWHEvents::sendShopOpened(getShopType(), "");
}

void EventShopTab::Update2PerSecond() {
    for (const auto& card : _cards) card->Refresh();
}
