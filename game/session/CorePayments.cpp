// Real money: what a confirmed purchase gives, and packs that are offered.
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/GamePassLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/PacksLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ProductsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/money/payments/GemPopupBehaviour.h"
#include "game/money/payments/GemsPopupFactory.h"
#include "game/money/payments/PackManagerServerApi.h"
#include "game/money/payments/PaymentManager.h"
#include "game/money/payments/PaymentPopup.h"
#include "game/money/payments/PaymentPopupBehaviour.h"
#include "game/money/payments/PaymentPopupFactory.h"
#include "game/money/payments/PriceLevelManager.h"
#include "game/money/payments/PurchasePopup.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/PopupManager.h"
#include "game/screens/login/LinkAccountPopup.h"
#include "game/seasons/passes/PassPurchases.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/hero/HeroEvents.h"
#include <algorithm>
#include <cstdlib>

namespace {

constexpr const char* SOURCE = "Core.onPaymentCompleted_handler";

/// The shop in which it was bought says so itself. Its reference ids, "P7,12".
bool isShownByShop(const PopupManager& popups, const std::string& ids) {
    auto* newer = dynamic_cast<GemPopupBehaviour*>(popups.getDialogByPopupId(Popups::GemPopup));
    return (newer && newer->isFollowing(ids)) ||
           std::ranges::any_of(popups.getDialogsByClass(Class::of<PurchasePopup>(), true), [&](AbstractPopup* popup) {
               return static_cast<PurchasePopup*>(popup)->isFollowing(ids);
           });
}

} // namespace

/// A quest of the tutorial may bring a pack along; the server says which.
static void askForPackOf(Core& core, int questId) {
    IPackManager* packs = core.getPackManager();
    if (core.isTutorialFinished() || !packs || packs->haveActivePacks()) return;
    if (core.getLoadersManager()->getPacksLoader()->getPacksWithQuestId(questId).empty()) return;
    core.getDataManager()->ping(bind(packs, [packs] { packs->evaluatePacks(); }));
}

void Core::createPayments() {
    _packManager = make<PackManagerServerApi>(_loadersManager, _dataManager, _backendManagers->getServerApi());
    _packManager->init(_dataManager->getMainXml());
    _paymentManager =
        make<PaymentManager>(_packManager, _loadersManager->getProductsLoader(), _loadersManager->getPacksLoader());
    _packManager->onEvaluatePack().add(
        bind(this, [this](const IPackManager::Packs&, PacksLoaderCSV*) { packsEvaluated(); }), true);
    _packManager->evaluatePacks(true);
    _questManager->onQuestAccepted.add(bind(this, [this](QuestDef* quest) { askForPackOf(*this, quest->getDefId()); }));
    _questManager->onQuestFinished.add(bind(this, [this](int quest) { askForPackOf(*this, quest); }));
    _eventAggregator->Register<HeroActed>(bind(this, [this](const HeroActed& event) { offerEnergy(event); }));
    _paymentManager->getFetchDone().add(bind(this, [this] {
        _was_fetch = true;
        checkPacks();
    }));
    _paymentManager->getPurchaseCompleted().add(bind(this, &Core::onPaymentCompleted_handler));
    _paymentManager->getPurchaseCompleted().add(bind(this, [this](const std::string& ids) {
        if (!ids.empty()) LinkAccountPopup::invite(this, "payment");
    }));
    _paymentManager->getPurchaseFailure().add(bind(this, &Core::onPaymentFailure_handler));
    _paymentManager->getPingPaymentFailed().add(bind(this, [this] {
        bool isSaid = isShownByShop(*_popupManager, join(_paymentManager->getProcessingPurchases(), ","));
        if (!isSaid) PaymentPopupFactory::openPaymentErrorPopup(this, LocalizationManager::trans("GUI3672"));
    }));
    PassPurchases::install(*this);
    _paymentManager->initService(Session::country, Session::getUid(), Session::campaignId);
}

/// A newcomer is sold nothing for money before the tutorial has come that far.
void Core::showGemScreen() {
    if (isUnlockedUI("gems")) GemsPopupFactory::openGemsPopup(this, true);
}

// Confirmed purchases. Gems wait in `gemsFromPayments` until the player has seen them.

void Core::onPaymentCompleted_handler(const std::string& p_confirmed_ids) {
    MurroError::info("buyConfirmedPayments: " + p_confirmed_ids);
    std::string last;
    int gemsBefore = gemsFromPayments;
    for (const std::string& id : split(p_confirmed_ids, ",")) {
        if (id.empty()) continue;
        grantPurchase(last = id);
        _dataManager->setPaymentCount(_dataManager->getPaymentCount() + 1);
        _topMenu->refresh();
    }
    if (last.empty() || isShownByShop(*_popupManager, p_confirmed_ids)) return;
    int number = std::atoi(last.c_str() + 1);
    if (last.starts_with(PaymentManager::PACK_PREFIX)) PaymentPopupFactory::openPaymentPackReceivedPopup(this);
    else if (gemsFromPayments > gemsBefore) PaymentPopupFactory::openPaymentGemReceivedPopup(this);
    else if (last.starts_with(PaymentManager::EVENTPASS_PREFIX))
        PaymentPopupFactory::openPaymentEventpassReceivedPopup(this, number);
    else if (last.starts_with(PaymentManager::STORYPASS_PREFIX))
        PaymentPopupFactory::openPaymentStorypassReceivedPopup(
            this, _loadersManager->getGamePassLoader()->getPassIdByRowId(number));
    else PaymentPopupFactory::openPaymentGemReceivedPopup(this);
}

void Core::grantPurchase(const std::string& p_id) {
    int number = std::atoi(p_id.c_str() + 1);
    if (p_id.starts_with(PaymentManager::GIFT_PREFIX))
        MurroError::info("buyConfirmedPayments: Gift cards not implemented! gift_card - " + std::to_string(number));
    else if (p_id.starts_with(PaymentManager::PACK_PREFIX)) grantPack(number);
    else if (p_id.starts_with(PaymentManager::EVENTPASS_PREFIX) || p_id.starts_with(PaymentManager::STORYPASS_PREFIX))
        onPassConfirmed.dispatch(p_id);
    else grantGems(std::atoi(p_id.c_str()));
}

void Core::grantPack(int p_id) {
    MurroError::info("buyConfirmedPayments: special_offer - " + std::to_string(p_id));
    for (const ItemDef& item : _loadersManager->getPacksLoader()->getPackItems(p_id)) {
        if (item.type == ItemType::MATERIAL && item.object_id == ItemId::ITEM_GEM) gemsFromPayments += item.amount;
        else _inventoryManager->addReward(SOURCE, item.type, item.object_id, item.amount);
    }
    _packManager->buyPack(p_id);
    MurroError::warning("PaymentManager",
                        "BACKEND_OK offer: " + std::to_string(p_id) + ", gems: " + std::to_string(gemsFromPayments),
                        false);
    onPackConfirmed.dispatch(p_id);
}

void Core::grantGems(int p_id) {
    MurroError::info("buyConfirmedPayments: standard - " + std::to_string(p_id));
    ProductsLoaderCSV& products = *_loadersManager->getProductsLoader();
    const SpecialWeeksInstance* sale = _gameManagers->getSpecialWeeksManager()->getSpecialWeekInstanceAtTime(
        SpecialWeeksManager::SPECIAL_WEEK_GEM_SALE, PaymentManager::getOrderTime(std::to_string(p_id)));
    bool isOnSale = sale && sale->HasSaleOnGemPack(p_id, _gameManagers->getPriceLevelManager()->getPriceLevel());
    gemsFromPayments += products.getGems(p_id) + (isOnSale ? products.getMobileBonusGems(p_id) : 0);
    int present = products.getBonusUsable(p_id);
    if (present > 0 && _dataManager->getPaymentCount() == 0) _inventoryManager->addItem(ItemType::USABLE, present, 1);
    MurroError::warning("PaymentManager",
                        "BACKEND_OK pack: " + std::to_string(p_id) + ", gems: " + std::to_string(gemsFromPayments));
    onGemsConfirmed.dispatch(p_id);
    _gemsDirty = true;
}

void Core::onPaymentFailure_handler() {
    if (isDisposed() || !_popupManager || _popupManager->isPopup(Class::of<PaymentPopup>()) ||
        _popupManager->isPopup(Class::of<PaymentPopupBehaviour>()))
        return;
    PaymentPopupFactory::openPaymentErrorPopup(this, _paymentManager->getFailureText());
}

// Packs are offered once a session, as soon as the server has named them and the store their prices

void Core::packsEvaluated() {
    _was_pack_api = true;
    _paymentManager->getPackUpdate().add(bind(this, [this] {
        _isNewPack = true;
        if (getActiveScreen() == ScreenType::CAMP_UPPER || isTutorialFinished()) showNewPacks();
    }));
    checkPacks();
}

/// Who runs out of energy may be offered some, once in half an hour.
void Core::offerEnergy(const HeroActed& event) {
    constexpr const char* LAST_TIME = "energy_threshold_pack_last_time";
    if (event.kind != HeroActed::digStarted && event.kind != HeroActed::lacksEnergy) return;
    if (BottomMenu::isOnTowerFloor(*this)) return;         // it takes another energy
    double threshold = _loadersManager->getConfigsLoader()->getCascadePacksEnergyThreshold() / 100.0 *
                       _energyManager->getMaxEnergy(EnergyManagers::STAMINA);
    bool isLow =
        event.kind == HeroActed::lacksEnergy || _energyManager->getCurrentEnergy(EnergyManagers::STAMINA) <= threshold;
    PersistentStorageService& settings = PersistentStorageService::instance();
    double now = ServerTime::getTimestamp();
    if (!isLow || now <= settings.getInt(LAST_TIME) + PackManagerServerApi::ENERGY_THRESHOLD_PACK_SERVER_PING_COOLDOWN)
        return;
    _packManager->evaluatePacks();
    settings.setInt(LAST_TIME, int(now));
}

void Core::showNewPacks() {
    if (std::exchange(_isNewPack, false)) checkPacks();
}

void Core::checkPacks() {
    if (!_was_fetch || !_was_pack_api) return;
    _isNewPack = false;
    const PackDef* pack = _packManager->getPackWithHighestDefId();
    if (!pack || std::find(_packs_shown.begin(), _packs_shown.end(), pack->id) != _packs_shown.end()) return;
    int id = pack->id;
    _packs_shown.push_back(id);
    _popupManager->showPackPopup(PackDef::toDynamic(_packManager->getPacksWithDefId(id)), {}, id);
}
