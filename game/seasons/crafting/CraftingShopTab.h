#pragma once
#include "game/player/shop/EventShopTab.h"

class FloatingTextElement;
class RewardIcon;

/// The shop of the crafting event. A building goes to its place in the camp, or into the storage for later.
class CraftingShopTab : public EventShopTab {
public:
    WeakRef<RectTransform> BoughtBuildingPopup, PriceHolder;
    WeakRef<RewardIcon> BuildingIcon;
    WeakRef<Text> BuildingName;

    void Show() override;
    void sendBuildingToLowerCamp();
    void addBuildingToInventory();
    void closeBoughtBuildingPopup();
    bool isAsking() const;

protected:
    int getEventId() const override;
    SalesPlace getPlace() const override { return SalesPlace::FAIR; }
    const char* getShopType() const override { return "shop_crafting"; }
    void Start() override;

private:
    void buyBuilding(const SaleItemStruct& sale);
    void displayBuildingPrice();
    SaleItemStruct _building; // that he is asked about
    Ref<FloatingTextElement> _price;
};
