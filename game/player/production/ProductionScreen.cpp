#include "game/player/production/ProductionScreen.h"
#include "base/Random.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GPointer.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ProductionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionCargo.h"
#include "game/player/production/ProductionPopups.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/player/unlocks/SpecialWeeks.h"
#include "game/screens/CalendarChanged.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include <cmath>

static const Register<ProductionScreen, AbstractScreen> registered("ProductionScreen");

static constexpr int COLUMNS = 3;
static std::string trans(const char* key) { return LocalizationManager::trans(key); }

ProductionManager* ProductionScreen::production() const { return _core->getGameManagers()->getProductionManager(); }
std::string ProductionScreen::getTopTitle() const { return trans(texts().title); }
std::string ProductionScreen::getStateIcon(bool canBeBought) const {
    return "production_" + std::string(texts().shopType) + (canBeBought ? "_buy" : "_idle");
}

GUIElement* ProductionScreen::part(int index, const std::string& name) const {
    GUIElement* card = getGUIElement("slot" + std::to_string(index));
    return card ? card->getChildByName(name, true) : nullptr;
}

void ProductionScreen::setText(int index, const std::string& name, const std::string& text) const {
    if (GUIElement* element = part(index, name)) GameHelper::setTextModel(element, text);
}

void ProductionScreen::showIcon(GUIElement* element, const std::string& asset, double width, bool small,
                                const std::string& folder) const {
    auto* skin = element ? dynamic_cast<AssetSkin*>(element->getSkin()) : nullptr;
    if (!skin) return;
    if (asset.empty()) skin->removeAsset();
    else skin->attachAsset(_assetWrapper->createAsset(asset, small, folder), width);
}

// Showing

void ProductionScreen::initBeforeFirstShow_custom() {
    setupUI();
    production()->onSlotSpeedup.add(bind(this, &ProductionScreen::speedupSlotConfirmed_handler));
    _core->getEventAggregator()->Register<CalendarChanged>(bind(this, [this](const CalendarChanged&) { refresh(); }));
}

void ProductionScreen::showStart() {
    setContent("assets/production/production_prototype.xml");
    _prototypeInstance->setState(texts().type);
    showHeader();
    _btnBack = Button::create(getGUIElement("btn_back"), bind(this, [this] { handleSystemBackButton(); }), _core);
    _btnCollectAll = Button::create(getGUIElement("btn_collect_all"), bind(this, [this] { collectAll(); }), _core);
    _btnRestartAll = Button::create(getGUIElement("btn_restart_all"), bind(this, [this] { resendAll(); }), _core);
    showSlots();
    production()->onProductionScreenShow(texts().type);
    production()->onSlotArrived.add(bind(this, &ProductionScreen::slotArrived_handler));
    production()->onSlotUnlocked.add(bind(this, &ProductionScreen::refresh));
    _core->setTitle(getTopTitle());
    _core->getSoundManager()->playSound(texts().enterSound);
    showEnd();
    DWHEvents::sendShopOpened(texts().shopType, "");
}

void ProductionScreen::showHeader() {
    GUIElement* header = getGUIElement("header");
    if (auto* skin = header ? dynamic_cast<AssetSkin*>(header->getSkin()) : nullptr) {
        std::string picture = _core->getGameManagers()->getRegionsManager()->getProductionHeaderAsset(
            _core->getDataManager()->getLastRegion(), texts().type);
        skin->attachAsset(_assetWrapper->createAsset(picture, false, "graphics/gui/"), 0, 0, false,
                          header->getChildByName("loading"));
        skin->setScale(2);
    }
    GameHelper::setTextModel(getGUIElement("productionHintText"), trans(texts().hint));
}

void ProductionScreen::fitScreen() {
    GameHelper::extendElements(getCamera()->getViewport(), *_prototypeInstance,
                               {"shop_bg", "production_bg_mid", "production_border_top", "production_border_bottom"});
    constexpr double EDGE = 48;
    if (GUIElement* list = getGUIElement("production_list"))
        for (auto set : {&GUIElement::setLeft, &GUIElement::setRight})
            (list->*set)(EDGE + GameHelper::getNotchOffset(*_core));
}

void ProductionScreen::showSlots() {
    for (int i = 0; i < ProductionManager::PROD_SLOT_COUNT; ++i) {
        GUIElement* holder = getGUIElement("slot" + std::to_string(i));
        if (!holder) continue;
        holder->disposeChildren();
        holder->addChild(_assetWrapper->createGUIElement("assets/production/production_card_prototype.xml"));
        createSlotButtons(i);
    }
    production()->checkLockedSlots();
    _slots_initialized = true;
    refresh();
}

void ProductionScreen::createSlotButtons(int index) {
    auto add = [&](const char* name, const char* label, const char* text, const Callback<>& action) {
        setText(index, label, trans(text));
        if (GUIElement* button = part(index, name))
            _slotButtons.push_back(Button2::create(index, button, action, _core));
    };
    add("slotGetButton", "slotGetLabel", "MOB095", bind(this, [this, index] { collectSlot(index); }));
    add("slotResendButton", "slotResendLabel", "MOB096", bind(this, [this, index] { resendSlot(index); }));
    add("slotSpeedupButton", "slotSpeedupLabel", "MOB097", bind(this, [this, index] { speedup(index); }));
    add("slotCancelButton", "slotCancelLabel", "MOB098", bind(this, [this, index] {
            _core->getPopupManager()->showDialog<CancelProductionPopup>(Dynamic::object(
                {{"params", Dynamic::array({index})}, {"callback", bind(this, &ProductionScreen::cancelSlot)}}));
        }));
    add("slotSendButton", "slotSendLabel", texts().send, bind(this, [this, index] {
            _core->showScreen(
                ScreenType::PRODUCTION_OPTIONS,
                Dynamic::object({{"mode", texts().type}, {"slot", index}, {"wrapper", _assetWrapper.get()}}),
                {.loading = false});
        }));
    add("slotBuyButton", "slotBuyLabel", "MOB001", bind(this, [this, index] {
            _core->getPopupManager()->showDialog<BuyProductionSlotPopup>(
                Dynamic::object({{"msg", texts().buyQuestion},
                                 {"params", Dynamic::array({index})},
                                 {"callback", bind(this, [this](int slot) { buySlot(slot); })}}));
        }));
}

void ProductionScreen::hideStart() {
    _slots_initialized = false;
    for (const Ref<Button2>& button : std::exchange(_slotButtons, {})) button->dispose();
    for (Ref<Button>* button : {&_btnBack, &_btnCollectAll, &_btnRestartAll}) {
        if (*button) (*button)->dispose();
        *button = nullptr;
    }
    if (_core && _core->getGameManagers()) {
        production()->onSlotArrived.remove(bind(this, &ProductionScreen::slotArrived_handler));
        production()->onSlotUnlocked.remove(bind(this, &ProductionScreen::refresh));
    }
    if (_assetWrapper) _assetWrapper->dispose();
    hideEnd();
}

void ProductionScreen::unpauseScreen() {
    AbstractScreen::unpauseScreen();
    refresh();
}

void ProductionScreen::update_protected(double) {
    if (!_slots_initialized) return;
    for (const Ref<ProductionSlot>& slot : production()->getSlots(texts().type)) refreshSlotTimer(*slot);
}

bool ProductionScreen::handleSystemBackButton() { return _core->back(); }

// The cards

void ProductionScreen::refresh() {
    if (!_slots_initialized) return;
    if (GUIElement* banner = getGUIElement("banner_1a1"))
        banner->setVisible(SpecialWeeks::isRunning(SpecialWeeks::PRODUCTION));
    for (int i = 0; i < int(production()->getSlots(texts().type).size()); ++i) refreshSlotOnChange(i);
    refreshMultiButtons();
    _assetWrapper->loadAssets();
}

/// One that is ready makes both possible; else one that could be begun again makes the second.
void ProductionScreen::refreshMultiButtons() {
    if (!_slots_initialized) return;
    bool isFinished = _core->isTutorialFinished(), hasDelivered = false, canRestart = false;
    for (const Ref<ProductionSlot>& slot : production()->getSlots(texts().type)) {
        hasDelivered |= slot->isDelivered();
        canRestart |= slot->canResendSlot();
    }
    _btnCollectAll->setVisible(isFinished);
    _btnRestartAll->setVisible(isFinished);
    _btnCollectAll->setEnabledWithGrayscale(hasDelivered);
    _btnRestartAll->setEnabledWithGrayscale(hasDelivered || canRestart);
}

void ProductionScreen::refreshSlotOnChange(int index) {
    const std::vector<Ref<ProductionSlot>>& slots = production()->getSlots(texts().type);
    GUIElement* card = getGUIElement("slot" + std::to_string(index));
    if (!_slots_initialized || !card || index >= int(slots.size())) return;
    Ref<ProductionSlot> slot = slots[size_t(index)];
    card->setState("default");
    card->setState(slot->getState());

    bool isLocked = slot->getState() == ProductionState::STATE_LOCKED,
         isWorking = slot->getState() == ProductionState::STATE_DELIVERING || slot->isDelivered();
    double began = isWorking ? slot->getStarted() : 0;
    bool isDouble =
        !isLocked && slot->getProducedItem() && !slot->getProducedItem()->hasTokenInCargo() &&
        (SpecialWeeks::isRunning(SpecialWeeks::PRODUCTION) || SpecialWeeks::isAt(SpecialWeeks::PRODUCTION, began));
    if (GUIElement* mark = part(index, "special_week_double_prod")) mark->setVisible(isDouble);
    if (GUIElement* mark = part(index, "special_week_half_prod"))
        mark->setVisible(isWorking && slot->getArrival() > 0 && SpecialWeeks::isAt(SpecialWeeks::PROD_TIME, began));
    if (GUIElement* badge = part(index, "event_new_badge")) badge->setVisible(false);

    if (isLocked) refreshLocked(*slot);
    else if (isWorking) refreshProduction(*slot);
    else if (slot->getState() == ProductionState::STATE_EMPTY) refreshEmpty(*slot);
    else setText(index, "slotTitle", trans("MOB092"));
    if (GUIElement* icon = part(index, "stateIcon"); icon && !isWorking && !isLocked)
        icon->setSkin(GUISkinManager::getSkin(getStateIcon(!slot->isIdle())));
    if (slot->isIdle() && slot->canResendSlot()) card->setState("again");
    _assetWrapper->loadAssets();
}

void ProductionScreen::refreshLocked(ProductionSlot& slot) {
    int i = slot.getIndexId();
    setText(i, "slotTitle", trans("MOB090"));
    if (_core->getDataManager()->getLastRegion() >= slot.getRegionId())
        return setText(i, "cardLockedText", LocalizationManager::trans("MOB039", {std::to_string(slot.getLevel())}));
    AtlasLoaderCSV& atlas = *_core->getLoadersManager()->getAtlasLoader();
    if (int region = atlas.getByRegionFilter(slot.getRegionId(), "god"); region > 0)
        setText(
            i, "cardLockedText",
            LocalizationManager::trans("MOB040", {LocalizationManager::transToUpperCase(atlas.getNameLoc(region))}));
}

void ProductionScreen::refreshEmpty(const ProductionSlot& slot) {
    int i = slot.getIndexId();
    setText(i, "slotItem", trans(texts().empty));
    GUIElement* buy = part(i, "slotBuyButton");
    bool canBuy = !slot.isInactive(), isPaid = true;
    setText(i, "slotWaitText", trans("PRODWAIT"));
    if (const std::optional<ItemDef>& price = slot.getPriceItemDef()) {
        int owned = _core->getInventoryManager()->getItemAmount(price->type, price->object_id);
        setText(i, "slotPrice",
                GameHelper::formatNumber(price->amount) +
                    (owned < price->amount ? " (" + GameHelper::formatNumber(owned) + ")" : ""));
        showIcon(part(i, "materialIcon"),
                 _core->getLoadersManager()->getObjectMobileAsset(price->object_id, price->type), 64, true);
        if (owned < price->amount) {
            canBuy = isPaid = false;
            getGUIElement("slot" + std::to_string(i))->setState("insufficient");
        }
    }
    // Who lacks coins sees that on the price.
    if (GUIElement* why = part(i, "slotWait")) why->setVisible(slot.isInactive() && isPaid);
    if (!buy) return;
    buy->setState(canBuy ? "empty" : "inactive");
    buy->setMouseEnabled(canBuy);
}

void ProductionScreen::refreshProduction(ProductionSlot& slot) {
    constexpr double ICON = 150;
    int i = slot.getIndexId();
    ProductionItemDef* item = slot.getProducedItem();
    if (!item) return;
    bool isKnown =
        _core->getLoadersManager()->getProductionLoader()->exists(item->getDefId()); // it may have left the game
    setText(i, "slotItem", isKnown ? item->getItemName() : trans(texts().title));
    ProductionCargo::showEvent(*_core, *_assetWrapper, *item, *getGUIElement("slot" + std::to_string(i)));
    ProductionCargo::show(*part(i, "slotCargo"), slot.isDelivered() ? item->getCargoVisible() : item->getOpenCargo(),
                          ICON, *_assetWrapper, *_core->getLoadersManager());
    if (slot.isDelivered()) setText(i, "slotTitle", trans(texts().delivered));
    else refreshSlotTimer(slot);
}

void ProductionScreen::refreshSlotTimer(const ProductionSlot& slot) {
    if (_slots_initialized && slot.getState() == ProductionState::STATE_DELIVERING)
        setText(slot.getIndexId(), "slotTitle",
                LocalizationManager::formatTime(
                    std::max(0, int(std::lround(slot.getArrival() - ServerTime::getTimestamp())))));
}

void ProductionScreen::slotArrived_handler(ProductionSlot* slot) {
    if (slot->getType() != texts().type) return;
    refreshSlotOnChange(slot->getIndexId());
    refreshMultiButtons();
}

// What the player does

// What is earned or spent at one place decides what the others can do: all cards are drawn anew.
void ProductionScreen::collectSlot(int index) {
    collect(index);
    refresh();
    GPointer::letGoOn(); // "Send" comes where "Collect" was
}

void ProductionScreen::collectAll() {
    for (const Ref<ProductionSlot>& slot : production()->getSlots(texts().type))
        if (slot->isDelivered()) collect(slot->getIndexId());
    refresh();
}

void ProductionScreen::collect(int index) {
    createRewardDrops(index);
    production()->unloadSlot(texts().type, index);
    _core->getSoundManager()->playSound(SoundManager::SND_RECIPE_CLAIM);
}

void ProductionScreen::resendSlot(int index) {
    resend(index);
    refresh();
}

void ProductionScreen::resendAll() {
    for (const Ref<ProductionSlot>& slot : production()->getSlots(texts().type)) resend(slot->getIndexId());
    refresh();
}

void ProductionScreen::resend(int index) {
    ProductionSlot* slot = production()->getSlots(texts().type)[size_t(index)];
    if (slot->isDelivered()) {
        createRewardDrops(index);
        production()->resendSlot(texts().type, index);
        _core->getSoundManager()->playSound(SoundManager::SND_RECIPE_CLAIM);
    } else if (slot->isIdle() && slot->canResendSlot()) {
        production()->initProduction(slot);
    }
}

void ProductionScreen::cancelSlot(int index) {
    production()->cancelSlot(texts().type, index);
    refresh();
}

bool ProductionScreen::buySlot(int index) {
    bool isBought = production()->buySlot(texts().type, index);
    refresh();
    return isBought;
}

void ProductionScreen::speedup(int index) {
    ProductionSlot* slot = production()->getSlots(texts().type)[size_t(index)];
    if (speedupWithToken(index)) return;
    int price = _core->getLoadersManager()->getProductionLoader()->getGemsPrice(slot->getItemId());
    if (!checkGems(*_core, price)) return;
    _core->getPopupManager()->showDialog<SpeedupPopup>(
        Dynamic::object({{"slot_type", texts().type}, {"speedup_gems", price}, {"slot_index", index}}));
}

void ProductionScreen::speedupSlotConfirmed_handler(const std::string& type, int index) {
    if (type != texts().type) return;
    production()->speedupSlot(type, index);
    refresh();
}

/// What comes out jumps out of the card, to the left and right in turn, and flies to its counter.
void ProductionScreen::createRewardDrops(int index) {
    GUIElement *card = getGUIElement("slot" + std::to_string(index)), *list = getGUIElement("production_list");
    const ProductionSlot& slot = *production()->getSlots(texts().type)[size_t(index)];
    if (!card || !list || !slot.isDelivered()) return;
    double height = card->getPreferredHeight(), x = std::trunc((card->getWorldLeft() + card->getWorldRight()) / 2),
           y = std::trunc(height / 3 + height * (index / COLUMNS) + list->getWorldTop());
    int side = 1;
    for (const ItemDef& item : production()->getCargoToPay(slot)) {
        if (item.type == ItemType::TOKEN &&
            !ProductionCargo::isTokenVisible(*_core->getLoadersManager(), item.object_id))
            continue;
        side = -side;
        ImageAsset* icon = _assetWrapper->createAsset(
            _core->getLoadersManager()->getObjectMobileAsset(item.object_id, item.type, "Production:createRewardDrops"),
            true);
        auto drop = bind(this, [this, item, x, y, side, icon = WeakRef<ImageAsset>(icon)] {
            if (icon && _core && _core->getDecalManagerPopup())
                _core->getDecalManagerPopup()->createDrops(icon->getTexture(), x, y, side * (100 + 80 * Random::next()),
                                                           30 + 80 * Random::next(), 2, 2, item, nullptr);
        });
        if (icon->isLoaded()) drop();
        else icon->onLoaded.addOnce(drop);
    }
    _assetWrapper->loadAssets();
}
