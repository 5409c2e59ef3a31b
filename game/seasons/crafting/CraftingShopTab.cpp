#include "game/seasons/crafting/CraftingShopTab.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/shop/Shopkeeper.h"
#include "game/screens/decals/FloatingTextElement.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/rewards/RewardsListBehaviour.h"
#include "game/seasons/crafting/CraftingEventManager.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

using L = LocalizationManager;

static const Register<CraftingShopTab, EventShopTab> shop("CraftingShopTab", [](auto& c) {
    using T = CraftingShopTab;
    c.template members<&T::BoughtBuildingPopup, &T::PriceHolder, &T::BuildingIcon, &T::BuildingName,
                       &T::sendBuildingToLowerCamp, &T::addBuildingToInventory, &T::closeBoughtBuildingPopup>();
});

void CraftingShopTab::Show() {
    EventShopTab::Show();
    closeBoughtBuildingPopup();
}

void CraftingShopTab::closeBoughtBuildingPopup() { setShown(BoughtBuildingPopup, false); }
bool CraftingShopTab::isAsking() const { return isShown(BoughtBuildingPopup); }

void CraftingShopTab::sendBuildingToLowerCamp() {
    if (!isShown(BoughtBuildingPopup)) return;
    closeBoughtBuildingPopup();
    _shopkeeper->placeBuilding(_building);
}

void CraftingShopTab::addBuildingToInventory() {
    if (!isShown(BoughtBuildingPopup)) return;
    closeBoughtBuildingPopup();
    if (!_shopkeeper->purchase(_building)) return;
    displayBuildingPrice();
    Update2PerSecond();
}

int CraftingShopTab::getEventId() const {
    return CraftingEventManager::current().getActiveCraftingEvent()
               ? CraftingEventManager::current().getActiveCraftingEvent()->event_id
               : 0;
}

void CraftingShopTab::Start() {
    EventShopTab::Start();
    _shopkeeper->askForPlace = bind(this, &CraftingShopTab::buyBuilding);
}

void CraftingShopTab::buyBuilding(const SaleItemStruct& sale) {
    _building = sale;
    LoadersManager& tables = *getCore()->getLoadersManager();
    RewardsListBehaviour::Fill(*BuildingIcon, {sale.sale_object_id, sale.sale_type, sale.amount}, *this, tables);
    BuildingName->setText(L::trans(tables.getObjectNameLoc(sale.sale_object_id, sale.sale_type)));
    setShown(BoughtBuildingPopup, true);
    getAssetsWrapper()->loadAssets();
}

void CraftingShopTab::displayBuildingPrice() {
    _price = make<FloatingTextElement>(getCore()->getPrototypesCache());
    _price->setSize(700, 200);
    _price->animate(PriceHolder->GetGUIElement(),
                    describeCosts(_shopkeeper->rules.getPrice(_building).rows, *getCore()->getLoadersManager()));
}
