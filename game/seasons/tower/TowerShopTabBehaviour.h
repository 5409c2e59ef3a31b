#pragma once
#include "game/player/shop/EventShopTab.h"

/// What the tower sells, for its own coins. Energy for it is of no use after its end.
class TowerShopTabBehaviour : public EventShopTab {
protected:
    int getEventId() const override;
    const char* getShopType() const override { return "shop_tower"; }
    std::string getLockedText(const SaleItemStruct& sale) const override;
};
