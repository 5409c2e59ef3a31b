#include "game/money/payments/PackController.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/Config.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/PacksLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/payments/PaymentManager.h"
#include "game/player/inventory/GoodsCard.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

using L = LocalizationManager;

static constexpr double WIDTH = 1430; // of a page
static constexpr int CARDS = 3;

static const Register<PackController> registered("PackController", [](auto& c) {
    c.template members<&PackController::infoMouseUp_handler, &PackController::partnerMouseUp_handler,
                       &PackController::bodyMouseUp_handler>();
});

PackController::PackController(Core* core, PopupAssetWrapper* assetWrapper, const PackDef& packDef)
    : _core(core), _assetWrapper(assetWrapper), _packDef(packDef),
      _rebuyable(core->getLoadersManager()->getPacksLoader()->getMaxBuyCount(packDef.id) > 1) {
    if (const PaymentStruct* product = core->getPaymentManager()->getPackItem(packDef.id)) _paymentPack = *product;
    _prototypeInstance = assetWrapper->createGUIElement(getView());
    _prototypeInstance->setController(this);
    _buttonBuy = Button::create(part("btn_buy"), bind(this, &PackController::onBtnBuy), core);
    if (GUIElement* question = part("btn_question"))
        _buttonQuestion =
            Button::create(question, bind(this, [this] { _core->showWarning(L::trans("SPP443")); }), core);
    refreshBackground();
    refreshItems(part("items"));
    refreshFigures();
    refreshCards();
    refresh();
    update();
}

std::string PackController::getView() const {
    int look = _core->getLoadersManager()->getPacksLoader()->getGPackId(_packDef.id);
    const char* name = look == G_PACK_GREEN_ACT     ? "custom_background_green_act"
                       : look == G_PACK_VARIANT_D_2 ? "custom_background_variant_d"
                       : look != G_PACK_ZERO        ? "pack"
                       : _rebuyable                 ? "zero_rebuyable"
                                                    : "zero";
    return std::string("assets/popups/packs_") + name + "_prototype.xml";
}

GUIElement* PackController::part(const char* name, GUIElement* in) const {
    return (in ? in : _prototypeInstance.get())->getChildByName(name, true);
}

void PackController::setText(const char* name, const std::string& text, GUIElement* in) const {
    if (GUIElement* label = part(name, in)) GameHelper::setTextModel(label, text);
}

void PackController::showPicture(const char* name, const std::string& asset, double width, const std::string& path,
                                 GUIElement* in) const {
    GUIElement* element = part(name, in);
    if (!asset.empty()) AssetSkin::show(element, _assetWrapper->createAsset(asset, false, path), width);
}

// What it shows

void PackController::refreshBackground() {
    LoadersManager& tables = *_core->getLoadersManager();
    int look = tables.getPacksLoader()->getGPackId(_packDef.id);
    if (look == G_PACK_ZERO) return; // its prototype has all
    std::string asset = tables.getGPacksLoader()->getBackgroundAsset(look);
    if (asset.empty())
        return MurroError::warning("PackController.refreshBackground " + formatNumber(_packDef.id),
                                   "background asset null or empty for gpack: " + formatNumber(look));
    AssetSkin::show(part("background"), _assetWrapper->createAsset(asset, false, "graphics/gui/packs/"),
                    tables.getGPacksLoader()->getBackgroundAssetScale(look) * WIDTH, part("background_placeholder"));
}

void PackController::refreshItems(GUIElement* holder) {
    PacksLoaderCSV& table = *_core->getLoadersManager()->getPacksLoader();
    constexpr size_t MOST = 5;
    constexpr double ROOM = 1180, GAP = 30;
    if (!holder) return;
    holder->getParent()->setVisible(!table.getHideItems(_packDef.id)); // its background shows them
    std::vector<ItemDef> items = table.getPackItems(_packDef.id);
    if (items.size() > MOST) {
        MurroError::warning("PackController.refreshItems",
                            "There is more than 5 items in the pack " + formatNumber(_packDef.id), false);
        items.resize(MOST);
    }
    for (const ItemDef& item : items) {
        Ref<GUIElement> card = GoodsCard::create(*_core, *_assetWrapper, item);
        card->setPreferredWidth(std::min(card->getPreferredWidth(), (ROOM + GAP) / double(items.size()) - GAP));
        holder->addChild(card);
    }
}

/// Packs for hungry diggers say how much energy is in them.
void PackController::refreshFigures() {
    int systemEnergy = 0, usableCount = 0, singleUsableEnergy = 0, totalGems = 0, totalEnergy = 0;
    UsablesLoaderCSV& usables = *_core->getLoadersManager()->getUsablesLoader();
    bool hasFigures = part("usable_label");
    auto warn = [this](const std::string& text) {
        MurroError::warning("PackController.refreshFigures (" + formatNumber(_packDef.id) + ")",
                            "pack " + formatNumber(_packDef.id) + " " + text);
    };
    for (const ItemDef& item : _core->getLoadersManager()->getPacksLoader()->getPackItems(_packDef.id)) {
        if (item.type == ItemType::USABLE && usables.getAction(item.object_id) == "add_stamina") {
            if (usableCount > 0 && hasFigures) warn("has more than 1 type of usable!");
            usableCount = item.amount;
            singleUsableEnergy = int(usables.getValue(item.object_id));
            totalEnergy += usableCount * singleUsableEnergy;
            showPicture("usable_icon", usables.getMobileAsset(item.object_id), 200, "graphics/all/");
        } else if (item.type == ItemType::SYSTEM && item.object_id == ItemId::SYSTEM_STAMINA) {
            systemEnergy += item.amount;
            totalEnergy += item.amount;
        } else if (item.type == ItemType::MATERIAL && item.object_id == ItemId::ITEM_GEM) {
            totalGems += item.amount;
        } else if (hasFigures) {
            warn("has unknown object: " + item.type + " id " + formatNumber(item.object_id) + "!");
        }
    }
    setText("total_energy_label", GameHelper::formatNumber(totalEnergy));
    setText("system_energy_value_label", GameHelper::formatNumber(systemEnergy) + " " + L::trans("GUI0065"));
    setText("usable_label",
            GameHelper::formatNumber(usableCount) + "x " + GameHelper::formatNumber(singleUsableEnergy));
    setText("gem_label", GameHelper::formatNumber(totalGems));
    setText("best_value_label", L::trans("PCK02"));
    if (L::trans("PCK02").find(' ') == std::string::npos) _prototypeInstance->setState("single_word");
    setText("title_label", L::trans("GUI3664"));
    setText("tree_info_label", L::trans("GUI3665"));
    setText("info_bubble_text", L::trans("GUI3666"));
    showPicture("info_logo", "trees_logo", 180, "graphics/gui/packs/");
}

/// The same once more for each payment; the last shows that it was paid.
void PackController::refreshCards() {
    GUIElement* list = part("cardList");
    for (int i = 0; list && i < CARDS; ++i) {
        Ref<GUIElement> card = _assetWrapper->createGUIElement("assets/popups/packs_zero_rebuyable_card_prototype.xml");
        card->setState(i + 1 < CARDS ? "default" : "done");
        showPicture("pack_graphics", _core->getLoadersManager()->getPacksLoader()->getMobileAsset(_packDef.id), 190,
                    "graphics/gui/", card);
        for (const ItemDef& item : _core->getLoadersManager()->getPacksLoader()->getPackItems(_packDef.id)) {
            Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(item, false);
            UsablesLoaderCSV& usables = *_core->getLoadersManager()->getUsablesLoader();
            if (item.type == ItemType::USABLE && usables.getAction(item.object_id) == "add_stamina")
                tile->setAmountPostfix("x " + GameHelper::formatNumber(usables.getValue(item.object_id)));
            tile->setupReward(*_core->getLoadersManager(), *_assetWrapper);
            part("items", card)->addChild(tile->getElement());
        }
        list->addChild(card);
        _cards.push_back(card);
    }
}

void PackController::refresh() {
    PacksLoaderCSV& table = *_core->getLoadersManager()->getPacksLoader();
    std::string name = L::trans(_rebuyable ? "SPP442" : table.getNameLoc(_packDef.id));
    setText("name_label", Session::isTester() ? name + "(" + formatNumber(_packDef.id) + ")" : name);
    setText("packGetLabel", L::trans(_rebuyable ? "SPP11" : "MOB086"));
    refreshPrice();
    for (const Ref<GUIElement>& card : _cards) refreshPrice(card);
    _assetWrapper->loadAssets();
}

/// With a discount stands what it would cost otherwise.
void PackController::refreshPrice(GUIElement* in) {
    double discount = _core->getLoadersManager()->getPacksLoader()->getDiscount(_packDef.id);
    std::optional<StoreItemDef> item =
        _paymentPack ? _core->getPaymentManager()->getStoreItem(_paymentPack->store_id) : std::nullopt;
    if (!item && Config::isEmulator()) item = {"49.99 USD", 49.99, "USD"};
    setText("pack_price", item ? item->getPriceString() : "", in ? in : part("btn_buy"));
    GUIElement* wrapper = part("pack_discount_wrapper", in);
    if (!wrapper) return;
    wrapper->setVisible(item && discount > 0 && discount < 100);
    if (item)
        setText("packDiscount",
                StoreItemDef{"", item->priceAmount / (100 - discount) * 100, item->priceCurrencyCode}.getPriceString(),
                in);
}

void PackController::update() {
    int left = _packDef.getRemainingTime();
    setText("pack_timer", left > 0 ? L::formatTime(left) : "");
    if (GUIElement* icon = part("pack_timer_icon")) icon->setVisible(left > 0);
    if (left <= 0) _buttonBuy->setEnabledWithGrayscale(false);
}

// Taps

void PackController::onBtnBuy() {
    _buttonBuy->setEnabledWithGrayscale(false);
    onBtnBuySignal.dispatch(_packDef.id);
}

void PackController::refreshBtnBuy() { _buttonBuy->setEnabledWithGrayscale(_packDef.getRemainingTime() > 0); }

void PackController::infoMouseUp_handler(const GMouseInput&) {
    if (GUIElement* tooltip = part("info_tooltip")) tooltip->setVisible(!tooltip->isVisible());
}

/// Who plants them, and where.
void PackController::partnerMouseUp_handler(const GMouseInput&) { GetUrlUtil::getUrl(TREES_URL); }
void PackController::bodyMouseUp_handler(const GMouseInput&) {
    if (GUIElement* tooltip = part("info_tooltip")) tooltip->setVisible(false);
}

void PackController::onDispose() {
    _buttonBuy->dispose();
    if (_buttonQuestion) _buttonQuestion->dispose();
    Object::onDispose();
}
