#include "game/player/inventory/GreenRingPopup.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/CardsScreen.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/shop/Shopkeeper.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static const Register<GreenRingPopup, AbstractPopup> registered("GreenRingPopup", [](auto& c) {
    c.template members<&GreenRingPopup::onShopMouseUp_handler, &GreenRingPopup::onBuyDown_handler,
                       &GreenRingPopup::onBuyRings2x_handler, &GreenRingPopup::onBuyRings10x_handler>();
});

static constexpr int TWO_RINGS = GreenRingPopup::GREEN_RINGS_2X_SALE_ID,
                     TEN_RINGS = GreenRingPopup::GREEN_RINGS_10X_SALE_ID;

void GreenRingPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true; // he was just tapping at the beacon
    setAutoZoom();
}

void GreenRingPopup::show_protected() {
    _wasGemScreen = false;
    _shopkeeper = make<Shopkeeper>(_core);
    _shopkeeper->onLeave.add(bind(this, [this] {
        if (!std::exchange(_wasGemScreen, true)) sendEvent("gem_screen");
    }));
    addButton(Button::create(getElement("btn_cancel"), bind(this, &GreenRingPopup::close), _core));
    addTween(GTween::delay(0.2, bind(this, &GreenRingPopup::refresh)));
    addTween(GTween::delay(0.3, bind(this, [this] { AbstractPopup::show_protected(); })));
    sendEvent("open");
}

void GreenRingPopup::refresh() {
    for (const auto& [element, key] :
         {std::pair("popupStaticHeader", "NEP16"), {"text2x", "NEP20"}, {"text10x", "NEP21"}, {"desc", "NEP17"}})
        setText(element, LocalizationManager::trans(key));
    showSale(TWO_RINGS, "buttonRing2x", "iconRing2x");
    showSale(TEN_RINGS, "buttonRing10x", "iconRing10x");
    _assetWrapper->loadAssets();
}

void GreenRingPopup::showSale(int sale, const std::string& button, const std::string& icon) {
    SalesLoaderCSV& sales = *_core->getLoadersManager()->getSalesLoader();
    const SalePrice price = _shopkeeper->rules.getPrice(sales.getSale(sale));
    if (price.rows.size() == 1)
        GameHelper::setTextModel(getElement(button)->getChildByName("buttonLabel", true),
                                 GameHelper::formatNumber(price.rows[0].amount));
    showPicture(icon, sales.getMobileAsset(sale), 200);
}

// Buying

void GreenRingPopup::onBuyDown_handler(const GMouseInput& input) {
    pushButton(dynamic_cast<GUIElement*>(input.target.get()));
}
void GreenRingPopup::onBuyRings2x_handler(const GMouseInput&) { buy(TWO_RINGS); }
void GreenRingPopup::onBuyRings10x_handler(const GMouseInput&) { buy(TEN_RINGS); }

void GreenRingPopup::buy(int id) {
    restorePushedButton();
    const SaleItemStruct sale = _core->getLoadersManager()->getSalesLoader()->getSale(id);
    if (_shopkeeper->rules.getPrice(sale).isFree) return;
    _shopkeeper->buy(sale, bind(this, [this, sale] {
                         addRewardElement(_prototypeInstance);
                         createRewardDrops({{sale.sale_object_id, sale.sale_type, sale.amount}});
                         hideDialogSendState(sale.sale_id == TWO_RINGS ? "purchase_2" : "purchase_10");
                     }));
}

// Its end

void GreenRingPopup::onShopMouseUp_handler(const GMouseInput&) {
    Ref<Core> core = _core.get();
    hideDialogSendState("shop");
    CardsScreen::open(*core, ScreenType::SHOP, Dynamic::object({{"activeTab", "extras"}, {"scrollToSale", TWO_RINGS}}));
}

void GreenRingPopup::sendEvent(Core* core, const std::string& action, int locationId) {
    DWHEvents::sendNewEvent(
        "out_of_greenring",
        Dynamic::object(
            {{"action", action},
             {"version", core->getDataManager()->getGreenringVersion() < 2 ? "control" : "test"},
             {"gems_status", core->getInventoryManager()->getItemAmount(ItemType::MATERIAL, ItemId::ITEM_GEM)},
             {"location_id", locationId}}));
}

void GreenRingPopup::hideDialogSendState(const std::string& state) {
    sendEvent(state);
    hideDialog();
}

void GreenRingPopup::hide() {
    if (_shopkeeper) _shopkeeper->dispose();
    _wasGemScreen = false;
    AbstractPopup::hide();
}
