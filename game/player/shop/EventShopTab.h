#pragma once
#include "game/player/shop/SaleRules.h"
#include "game/screens/templates/Tabs.h"
#include "host/wrapper/Prefab.h"

class ScrollView;
class ShopCardBehaviour;
class Shopkeeper;

/// The shop of an event, as a page of the event's own screen.
class EventShopTab : public TabBehaviour {
public:
    WeakRef<ScrollView> Scroll;
    Ref<Prefab> ShopCardPrefab;
    void Show() override;
    void Update2PerSecond() override; // what one pays with comes and goes

protected:
    void Start() override;
    void OnDestroy() override;
    virtual int getEventId() const = 0;
    virtual SalesPlace getPlace() const { return SalesPlace::EVENT_SHOP; }
    virtual const char* getShopType() const = 0; // for the statistics
    // why it isn't sold now
    virtual std::string getLockedText(const SaleItemStruct& /*sale*/) const { return ""; }
    Ref<Shopkeeper> _shopkeeper;

private:
    std::vector<WeakRef<ShopCardBehaviour>> _cards;
};
