#include "game/money/payments/PurchaseGrant.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/GamePassLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/PacksLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ProductsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/money/payments/PaymentManager.h"
#include "game/money/payments/PaymentPopup.h"
#include "game/money/payments/PaymentPopupBehaviour.h"
#include "game/money/payments/PaymentPopupFactory.h"
#include "game/money/payments/PriceLevelManager.h"
#include "game/money/payments/PurchaseProgress.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/Greeting.h"
#include "game/screens/PopupManager.h"
#include "game/screens/login/LinkAccountPopup.h"
#include <algorithm>
#include <cstdlib>

static constexpr const char* SOURCE = "Core.onPaymentCompleted_handler";

static bool isPass(const std::string& id) {
    return id.starts_with(PaymentManager::EVENTPASS_PREFIX) || id.starts_with(PaymentManager::STORYPASS_PREFIX);
}

PurchaseGrant::PurchaseGrant(Core& core) : _core(core) {}

void PurchaseGrant::listen() {
    PaymentManager* payments = _core.getPaymentManager();
    payments->setCount([this] { return _core.getDataManager()->getPaymentCount(); });
    payments->getPurchaseCompleted().add(bind(this, &PurchaseGrant::onPaymentCompleted_handler));
    payments->getPurchaseCompleted().add(bind(this, [this](const std::string& ids) {
        constexpr double RECEIPT_FIRST = 1; // that of a pass is built over some frames
        if (!ids.empty())
            GTween::delay(RECEIPT_FIRST, bind(this, [this] { LinkAccountPopup::invite(&_core, "payment"); }));
    }));
    payments->getPurchaseFailure().add(bind(this, &PurchaseGrant::onPaymentFailure_handler));
    // Who plays on another device by now learns it before he pays, from the answer to whatever is asked. All others can pay
    // without one: a packet of actions would end their game when the network is bad.
    payments->onProcessingChanged.add(bind(this, [this, payments] {
        if (!payments->getProcessingPurchase().empty())
            _core.getBackendManagers()->getServerApi()->directMessageUnread({});
    }));
    payments->getPingPaymentFailed().add(bind(this, [this, payments] {
        if (!isShownByShop(join(payments->getProcessingPurchases(), ",")))
            PaymentPopupFactory::openPaymentErrorPopup(&_core, LocalizationManager::trans("GUI3672"));
    }));
}

Ref<PurchaseProgress> PurchaseGrant::follow(const std::function<bool(const std::string&)>& isMine,
                                            const std::function<int()>& getPause) {
    std::erase_if(_followed, [](const WeakRef<PurchaseProgress>& progress) { return !progress; });
    Ref<PurchaseProgress> progress = make<PurchaseProgress>(_core.getPaymentManager(), isMine, getPause);
    progress->onRefused.add(bind(this, [this] {
        PaymentPopupFactory::openPaymentErrorPopup(&_core, _core.getPaymentManager()->getFailureText());
    }));
    _followed.push_back(progress);
    return progress;
}

/// The shop in which it was bought says so itself. Its reference ids, "P7,12".
bool PurchaseGrant::isShownByShop(const std::string& ids) const {
    return std::ranges::any_of(
        _followed, [&](const WeakRef<PurchaseProgress>& progress) { return progress && progress->isFollowing(ids); });
}

void PurchaseGrant::handOverGems(const std::function<void(const ItemDef&)>& fly, int present) {
    InventoryManager* owned = _core.getInventoryManager();
    if (!owned) return; // the game ends: the server has counted them
    int gems = std::exchange(gemsFromPayments, 0) + present;
    if (gems < 1) return;
    const ItemDef item{ItemId::ITEM_GEM, ItemType::MATERIAL, gems};
    fly(item);
    owned->addItem(item.type, item.object_id, item.amount);
}

void PurchaseGrant::onPaymentCompleted_handler(const std::string& confirmedIds) {
    MurroError::info("buyConfirmedPayments: " + confirmedIds);
    std::string last;
    int gemsBefore = gemsFromPayments;
    _gemsForPass = 0;
    for (const std::string& id : split(confirmedIds, ",")) {
        if (id.empty()) continue;
        grantPurchase(last = id);
        _core.getDataManager()->setPaymentCount(_core.getDataManager()->getPaymentCount() + 1);
        _core.getTopMenu()->refresh();
    }
    if (last.empty()) return;
    PaymentPopupFactory::closeErrors(&_core);
    if (!isShownByShop(confirmedIds)) showResult(last, gemsFromPayments > gemsBefore);
}

void PurchaseGrant::showResult(const std::string& last, bool hasGems) {
    int number = std::atoi(last.c_str() + 1);
    if (last.starts_with(PaymentManager::PACK_PREFIX)) PaymentPopupFactory::openPaymentPackReceivedPopup(&_core);
    else if (_gemsForPass) PaymentPopupFactory::openPaymentPassOverPopup(&_core, _whyNoPass, _gemsForPass);
    else if (hasGems) PaymentPopupFactory::openPaymentGemReceivedPopup(&_core);
    else if (last.starts_with(PaymentManager::EVENTPASS_PREFIX))
        PaymentPopupFactory::openPaymentEventpassReceivedPopup(&_core, number);
    else if (last.starts_with(PaymentManager::STORYPASS_PREFIX))
        PaymentPopupFactory::openPaymentStorypassReceivedPopup(
            &_core, _core.getLoadersManager()->getGamePassLoader()->getPassIdByRowId(number));
    else PaymentPopupFactory::openPaymentGemReceivedPopup(&_core);
}

static void greet(Core& core) { core.getPurchaseGrant()->tellDelivered(); }
static const Greeting::Register purchases({.name = "purchases", .after = 1, .waits = false, .tell = greet});

/// Not over a loading. The gems leave their counter, and fly back to it from what tells of them; some may be spent by then.
void PurchaseGrant::tellDelivered() {
    constexpr double AGAIN = 2; // seconds
    const Dynamic& delivered = _core.getDataManager()->getMainXml()["delivered"];
    std::string goods, pass;
    for (const std::string& id : split(readText(delivered["ids"]), ","))
        if (isPass(id)) pass = id;
        else if (!goods.starts_with(PaymentManager::PACK_PREFIX)) goods = id;
    if (_hasToldDelivered || (goods.empty() && pass.empty())) return;
    if (_core.isChangingScreen() || _core.getCurtain()->isShowingLoading())
        return void(GTween::delay(AGAIN, bind(this, &PurchaseGrant::tellDelivered)));
    _hasToldDelivered = true;
    InventoryManager& owned = *_core.getInventoryManager();
    int gems = std::min(readInt(delivered["gems"]), owned.getItemAmount(ItemType::MATERIAL, ItemId::ITEM_GEM));
    if (gems > 0) owned.giveBack(ItemId::ITEM_GEM, -gems);
    gemsFromPayments += gems;
    if (!goods.empty()) showResult(goods, true);
    if (!pass.empty()) showResult(pass, false);
}

int PurchaseGrant::getReadCount() const {
    const DataManager& data = *_core.getDataManager();
    bool isToldSoon = !_hasToldDelivered && !readText(data.getMainXml()["delivered"]["ids"]).empty();
    return gemsFromPayments || isToldSoon ? 0 : data.getPaymentCount();
}

void PurchaseGrant::payBackPass(int gems, const std::string& why) {
    _whyNoPass = why;
    _gemsForPass += gems;
    gemsFromPayments += gems;
}

void PurchaseGrant::grantPurchase(const std::string& id) {
    int number = std::atoi(id.c_str() + 1);
    if (id.starts_with(PaymentManager::GIFT_PREFIX))
        MurroError::info("buyConfirmedPayments: Gift cards not implemented! gift_card - " + std::to_string(number));
    else if (id.starts_with(PaymentManager::PACK_PREFIX)) grantPack(number);
    else if (isPass(id)) onPassConfirmed.dispatch(id);
    else grantGems(std::atoi(id.c_str()));
}

void PurchaseGrant::grantPack(int id) {
    MurroError::info("buyConfirmedPayments: special_offer - " + std::to_string(id));
    for (const ItemDef& item : _core.getLoadersManager()->getPacksLoader()->getPackItems(id)) {
        if (item.type == ItemType::MATERIAL && item.object_id == ItemId::ITEM_GEM) gemsFromPayments += item.amount;
        else _core.getInventoryManager()->addReward(SOURCE, item.type, item.object_id, item.amount);
    }
    _core.getPackManager()->buyPack(id);
    MurroError::warning("PaymentManager",
                        "BACKEND_OK offer: " + std::to_string(id) + ", gems: " + std::to_string(gemsFromPayments),
                        false);
    onPackConfirmed.dispatch(id);
}

void PurchaseGrant::grantGems(int id) {
    MurroError::info("buyConfirmedPayments: standard - " + std::to_string(id));
    ProductsLoaderCSV& products = *_core.getLoadersManager()->getProductsLoader();
    GameManagers& managers = *_core.getGameManagers();
    const SpecialWeeksInstance* sale = managers.getSpecialWeeksManager()->getSpecialWeekInstanceAtTime(
        SpecialWeeksManager::SPECIAL_WEEK_GEM_SALE, PaymentManager::getOrderTime(std::to_string(id)));
    bool isOnSale = sale && sale->HasSaleOnGemPack(id, managers.getPriceLevelManager()->getPriceLevel());
    gemsFromPayments += products.getGems(id) + (isOnSale ? products.getMobileBonusGems(id) : 0);
    int present = products.getBonusUsable(id);
    if (present > 0 && _core.getDataManager()->getPaymentCount() == 0)
        _core.getInventoryManager()->addItem(ItemType::USABLE, present, 1);
    MurroError::warning("PaymentManager",
                        "BACKEND_OK pack: " + std::to_string(id) + ", gems: " + std::to_string(gemsFromPayments));
    areGemsDirty = true;
}

void PurchaseGrant::onPaymentFailure_handler() {
    PopupManager* popups = _core.getPopupManager();
    if (!popups || popups->isPopup(Class::of<PaymentPopup>()) || popups->isPopup(Class::of<PaymentPopupBehaviour>()))
        return;
    PaymentPopupFactory::openPaymentErrorPopup(&_core, _core.getPaymentManager()->getFailureText());
}
