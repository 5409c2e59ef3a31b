#include "game/money/payments/GemsPopup.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/Config.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ProductsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/storage/ResourceId.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/OfferWallManager.h"
#include "game/money/payments/GemsPopupFactory.h"
#include "game/money/payments/PaymentManager.h"
#include "game/money/payments/PriceLevelManager.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>

using L = LocalizationManager;

static const Register<GemsPopup, AbstractPopup> registered("GemsPopup", [](auto& c) {
    c.method("scrollMouseDown_handler", &GemsPopup::scrollMouseDown_handler);
});
static const Register<GemSalePopup, GemsPopup> sale("GemSalePopup");

static constexpr double PANEL = 1854, GAP = 18; // what is seen of the row, and between its cards
static constexpr size_t BEST = 2; // of the products on sale

static const SpecialWeeksInstance* getSale(Core& core) {
    return core.getGameManagers()->getSpecialWeeksManager()->getSpecialWeekGemSale();
}

Ref<PopupAssetWrapper> GemsPopup::getAssetWrapperInstance() {
    return make<PopupAssetWrapper>(_core, nullptr, ResourceId::GEM_POPUP, "GemPopupAssetWrapper");
}
std::string GemsPopup::getTitle() const { return L::transToUpperCase("MOB041"); }

void GemsPopup::sendShopOpenedEvent() const { reportOpened(payments()); }

void GemsPopup::reportOpened(PaymentManager& payments) {
    std::string ids;
    for (const PaymentStruct& product : payments.getGemItems())
        ids += (ids.empty() ? "" : ",") + formatNumber(product.def_id);
    DWHEvents::sendShopOpened("gems", "[" + ids + "]");
}

void GemsPopup::enterShop(Core& core) {
    if (OfferWallManager* offers = core.getGameManagers()->getOfferWallManager())
        offers->prepare(OfferWallManager::PLACEMENT_GEMS_POPUP);
    core.getTopMenu()->setGemsOnTop(true, 0, 0, false);
    DWHEvents::sendGemPopupOpened();
}

void GemsPopup::leaveShop(Core& core) {
    core.getTopMenu()->setGemsOnTop(false);
    core.getGameManagers()->getOfferWallManager()->seenNotification();
}

void GemsPopup::show_protected() {
    sendShopOpenedEvent();
    enterShop(*_core);
    const OfferWallManager* offers = _core->getGameManagers()->getOfferWallManager();
    if (offers && offers->shouldFocus()) _prototypeInstance->setState("focus");
    setText("name_label", getTitle());
    if (GUIElement* button = getElement("btnOfferWall"))
        addButton(Button::create(button,
                                 bind(this,
                                      [this] {
                                          OfferWallManager* wall = _core->getGameManagers()->getOfferWallManager();
                                          wall->seenNotification();
                                          wall->showOfferWall(OfferWallManager::PLACEMENT_GEMS_POPUP);
                                      }),
                                 _core));
    PurchasePopup::show_protected();
    refreshOfferWall();
    // No card promises what a sale gave that is over. The popup of the sale itself closes.
    _core->getGameManagers()->getSpecialWeeksManager()->onWeeksChanged.add(bind(this, [this] {
        bool isShown = !isDisposed() && _core && _prototypeInstance && getState() == State::STATE_DEFAULT;
        if (isShown && getProducts().size() == _cards.size()) refresh();
    }));
}

void GemsPopup::showReady() {
    PurchasePopup::showReady();
    tick();
}

void GemsPopup::tick() {
    refreshOfferWall();
    refreshSaleTime();
    makeRoomForCross();
}

void GemsPopup::makeRoomForCross() { _core->getTopMenu()->keepGemsOff(*getElement("btn_cancel"), *getPopupCamera()); }

/// How long some of the cards give more than usual.
void GemsPopup::refreshSaleTime() {
    const SpecialWeeksInstance* sale = getSale(*_core);
    int left = sale && !getSaleIds().empty() ? roundHalfUp(sale->time_finish - ServerTime::getTimestamp()) : 0;
    getElement("sale_time")->setVisible(left > 0);
    if (left > 0) setText("sale_time_text", L::formatTime(left));
}

void GemsPopup::refreshOfferWall() {
    GUIElement* part = getElement("offerWall");
    if (!part) return;
    const OfferWallManager* wall = _core->getGameManagers()->getOfferWallManager();
    part->setVisible(wall->isAvailable());
    getElement("promotion_notification")->setVisible(wall->isNotification());
    setText("btnOfferWallText", L::transToUpperCase("GUI3562"));
    std::string text = L::trans(Config::isOperationSystem(Config::OS_ANDROID) ? "GUI3345" : "GUI3379");
    if (wall->isRunningPromotion())
        text += "\n" + wall->getPromotionText() + " " + L::formatTime(wall->getPromotionRemainingTime());
    setText("offerWallDesc", text);
}

bool GemsPopup::isGemProduct(const PaymentManager& payments, const std::string& referenceId) {
    return std::ranges::count(payments.getGemItems(), referenceId, &PaymentStruct::reference_id) > 0;
}

bool GemsPopup::isMine(const std::string& referenceId) const { return isGemProduct(payments(), referenceId); }

/// Those that the store has no price for can't be sold; a machine without a store makes one up.
std::vector<GemsPopup::PricedProduct> GemsPopup::getPricedProducts(PaymentManager& payments) {
    static constexpr double PRICES[] = {1.99, 4.99, 9.99, 19.99, 49.99, 99.99};
    std::vector<PricedProduct> priced;
    const std::vector<PaymentStruct>& all = payments.getGemItems();
    for (size_t i = 0; i < all.size(); ++i) {
        double emulated = PRICES[std::min(i, std::size(PRICES) - 1)];
        if (std::optional<StoreItemDef> item = payments.getStoreItem(all[i].store_id))
            priced.push_back({all[i], item->priceAmount, item->getPriceString()});
        else if (Config::isEmulator()) priced.push_back({all[i], emulated, formatNumber(emulated) + " USD"});
        else
            MurroError::warning("GemPopupBehaviour.getSortedGemImtes",
                                "StoreItemDef not found for store_id " + all[i].store_id);
    }
    std::stable_sort(priced.begin(), priced.end(),
                     [](const PricedProduct& a, const PricedProduct& b) { return a.price < b.price; });
    return priced;
}

std::vector<GemsPopup::PricedProduct> GemsPopup::getProducts() {
    std::vector<PricedProduct> products = getPricedProducts(payments());
    if (products.size() > MAX_SUPPORTED_GEM_PRODUCTS) products.resize(MAX_SUPPORTED_GEM_PRODUCTS);
    return products;
}

std::vector<int> GemsPopup::getSaleIds() const {
    const SpecialWeeksInstance* sale = getSale(*_core);
    return sale ? sale->getInfoByPriceCategory(_core->getGameManagers()->getPriceLevelManager()->getPriceLevel())
                : std::vector<int>();
}

void GemsPopup::refresh() {
    GUIElement* body = getElement("packs_body");
    if (!_card) { // the first card is the pattern of all
        _card = body->getChildAt(0)->getPrototype();
        body->disposeChildren();
    }
    std::vector<PricedProduct> products = getProducts();
    std::vector<int> onSale = getSaleIds();
    setText("no_products", products.empty() ? L::trans("GEM01") : "");
    bool isNew = products.size() != _cards.size();
    if (isNew) {
        for (const Ref<GUIElement>& card : std::exchange(_cards, {})) card->dispose();
        for (size_t i = 0; i < products.size(); ++i) {
            Ref<Object> made = GPrototypeFactory::createInstance(*_card);
            Ref<GUIElement> card = dynamic_cast<GUIElement*>(made.get());
            card->setName("gemPack" + formatNumber(int(i)));
            body->addChild(card);
            _cards.push_back(card);
            addButton(Button::create(card->getChildByName("btnBuy", true),
                                     bind(this,
                                          [this, i] {
                                              if (std::vector<PricedProduct> now = getProducts(); i < now.size())
                                                  buy(now[i].product);
                                          }),
                                     _core));
        }
    }
    if (isNew) body->setAnchorX(getOverhang() / 2);
    for (size_t i = 0; i < products.size(); ++i)
        fillCard(*_cards[i], products[i], contains(onSale, products[i].product.def_id));
}

// The row: it begins with the cheapest

double GemsPopup::getOverhang() const {
    constexpr double EDGE = 30;
    GUIElement* window = getElement("scrollable_mask_wrapper");
    if (!window || _cards.empty()) return 0;
    double width = double(_cards.size()) * (_cards[0]->getPreferredWidth() + GAP) + EDGE;
    return std::max(0.0, width - PANEL);
}

void GemsPopup::scrollMouseDown_handler(const GMouseInput& input) {
    double half = getOverhang() / 2;
    if (half <= 0 || getState() != State::STATE_DEFAULT) return;
    DragController::initializeDrag(getElement("packs_body"), roundHalfUp(-half), roundHalfUp(PANEL + half), 0,
                                   roundHalfUp(PANEL), getPopupCamera()->getZoom(), roundHalfUp(input.contextX))
        ->setSoundEnabled(true);
}

void GemsPopup::hide() {
    if (_core && _prototypeInstance) leaveShop(*_core);
    PurchasePopup::hide();
}

void GemsPopup::fillCard(GUIElement& card, const PricedProduct& priced, bool isOnSale) {
    const PaymentStruct& product = priced.product;
    ProductsLoaderCSV& table = *_core->getLoadersManager()->getProductsLoader();
    auto part = [&](const char* name) { return card.getChildByName(name, true); };
    int gems = table.getGems(product.def_id), bonus = isOnSale ? table.getMobileBonusGems(product.def_id) : 0;
    card.setState("default"); // a state names only what it changes
    card.setState(bonus ? "gemSale" : table.getSelected(product.def_id) == 1 ? "popular" : "default");
    GameHelper::setTextModel(part("gemCount"), GameHelper::formatNumber(gems + bonus));
    GameHelper::setTextModel(part("crossedGemCount"), GameHelper::formatNumber(gems));
    GameHelper::setTextModel(part("bonusGemsAmount"),
                             "+" + GameHelper::formatNumber(bonus) + " " + L::transToUpperCase("GUI3152"));
    GameHelper::setTextModel(part("popular_text"), L::trans("GEM02"));
    GameHelper::setTextModel(part("gemPrice"), priced.text);
    if (auto* picture = dynamic_cast<GUITextureSkin*>(part("gem_picture")->getSkin()))
        picture->setTextureId("gem_gem" + formatNumber(table.getPicture(product.def_id)));
}

// The sale

void GemSalePopup::refresh() {
    GemsPopup::refresh();
    for (size_t i = 0; i < getCards().size(); ++i) {
        getCards()[i]->getChildByName("best_value_flag", true)->setVisible(i == BEST);
        GameHelper::setTextModel(getCards()[i]->getChildByName("best_value_text", true),
                                 L::transToUpperCase("GUI3149"));
    }
}

std::string GemSalePopup::getTitle() const { return L::transToUpperCase("SPP961"); }

void GemSalePopup::show_protected() {
    GemsPopup::show_protected();
    setText("btnOpenGemLabel", L::transToUpperCase("GUI3151"));
    addButton(Button::create(getElement("btnOpenGemShop"), bind(this, &GemSalePopup::enterGemShop), _core));
    refreshGemSale();
}

std::vector<GemsPopup::PricedProduct> GemSalePopup::getProducts() {
    std::vector<PricedProduct> products = getPricedProducts(payments()); // also those that the shop has no room for
    std::vector<int> ids = getSaleIds();
    std::erase_if(products, [&](const PricedProduct& product) { return !contains(ids, product.product.def_id); });
    return products;
}

/// A purchase that still runs when the sale ends is shown to its end.
void GemSalePopup::refreshGemSale() {
    const SpecialWeeksInstance* sale = getSale(*_core);
    int left = sale ? roundHalfUp(sale->time_finish - ServerTime::getTimestamp()) : -1;
    if (left >= 0) setText("timerLabel", L::formatTime(left));
    else if (getState() == State::STATE_DEFAULT) onClose();
}

void GemSalePopup::enterGemShop() {
    Core* core = _core;
    onClose();
    GemsPopupFactory::openGemsPopup(core, false);
}
