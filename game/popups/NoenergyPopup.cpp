#include "game/popups/NoenergyPopup.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/ads/EnergyFilm.h"
#include "game/ads/VideoRewardsConstants.h"
#include "game/assets/AssetSkin.h"
#include "game/assets/BitmapAsset.h"
#include "game/assets/ScreenAssetWrapper.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/energy/EnergyManagers.h"
#include "game/inventory/InventoryManager.h"
#include "game/inventory/ItemType.h"
#include "game/inventory/TreasureManager.h"
#include "game/localization/LocalizationManager.h"
#include "game/screens/ScreenType.h"
#include "game/shop/SaleCards.h"
#include "game/sound/SoundManager.h"
#include "game/utils/ButtonBase.h"
#include "game/utils/GameHelper.h"

static const Register<NoenergyPopup, AbstractPopup> registered("NoenergyPopup");

void NoenergyPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "NoenergyPopup";
    _inputDelay = true;                                    // he was just tapping at a wall
    setAutoZoom();
}

void NoenergyPopup::show_protected() {
    addButton(Button::create(getElement("btn_shop_or_eat"), bind(this, &NoenergyPopup::onShopMouseUp_handler), _core));
    addButton(Button::create(getElement("btn_storage"), bind(this, &NoenergyPopup::onStorageMouseUp_handler), _core));
    addButton(Button::create(getElement("buy_directly_btn"), bind(this, &NoenergyPopup::onUsableBuyMouseUp_handler), _core));
    addButton(Button::create(getElement("film_btn"), bind(this, &NoenergyPopup::onFilmMouseUp_handler), _core));
    _film = make<EnergyFilm>(_core, VideoRewardsConstants::PLACEMENT_NO_ENERGY, EnergyManagers::STAMINA);
    setText("title", LocalizationManager::trans("GUI0066"));
    setText("film_btn_text", LocalizationManager::transToUpperCase("NEF001"));
    refresh();
    sendEvent("open", 0);
    addTween(GTween::delay(0.3, bind(this, [this] { AbstractPopup::show_protected(); })));
}

void NoenergyPopup::showPicture(const char* element, const std::string& asset, double width, bool small) {
    GUIElement* holder = getElement(element);
    ImageAsset* picture = _assetWrapper->createAsset(asset, small);
    if (auto* skin = holder ? dynamic_cast<AssetSkin*>(holder->getSkin()) : nullptr; skin && picture) skin->attachAsset(picture, width);
}

void NoenergyPopup::refresh() {
    initUsableFromStorage();
    initUsableFromShop();
    LoadersManager& tables = *_core->getLoadersManager();
    std::string energy = tables.getObjectMobileAsset(0, ItemType::ENERGY, "NoenergyPopup");
    _prototypeInstance->setState("default");
    _prototypeInstance->setState(_myUsableFromStorageId ? "storage_usable" : "no_storage_usable");
    if (_film->canWatch()) {
        _prototypeInstance->setState("film");
        showPicture("film_energy", energy, 0, true);
        setText("film_value", LocalizationManager::trans("NEF002", {_film->getMostEnergy()}));
    }
    if (_myUsableFromStorageId) {
        showPicture("usable_icon_asset", tables.getUsablesLoader()->getMobileAsset(_myUsableFromStorageId), 200);
        showPicture("usable_icon_energy", energy, 0, true);
        setText("usable_icon_text2", GameHelper::formatNumber(_myUsableFromStorageValue));
    }
    setText("btn_shop_or_eat_text", LocalizationManager::transToUpperCase(_myUsableFromStorageId ? "MOB036" : "MOB006"));
    setText("btn_storage_text", LocalizationManager::transToUpperCase("MOB008"));
    getElement("buy_directly")->setVisible(_buyableSaleId);
    if (_buyableSaleId) {
        showPicture("buy_directly_image", tables.getUsablesLoader()->getMobileAsset(_buyableObjectId), 200);
        showPicture("buy_directly_energy_icon", energy, 0, true);
        setText("buy_directly_value", GameHelper::formatNumber(_buyableObjectValue));
        setText("buy_directly_btn_gem_text", GameHelper::formatNumber(_price.front().amount));
    } else {
        MurroError::warning("NoenergyPopup.handleShopUsablePart", "Can't find buyable usable! _buyableObjectId: 0 _buyableObjectValue: 0 _buyableSaleId: 0 level: " +
                                                                      std::to_string(_core->getInventoryManager()->getLevel()));
    }
    _assetWrapper->loadAssets();
}

// The choice

void NoenergyPopup::initUsableFromStorage() {
    _myUsableFromStorageId = _myUsableFromStorageValue = 0;
    UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
    for (const ShopItemStruct& usable : _core->getInventoryManager()->getUsables()) {
        if (table->getAction(usable.id) != InventoryManager::ADD_STAMINA || table->getValue(usable.id) <= _myUsableFromStorageValue) continue;
        _myUsableFromStorageId = usable.id;
        _myUsableFromStorageValue = table->getValue(usable.id);
    }
}

void NoenergyPopup::initUsableFromShop() {
    _buyableSaleId = _buyableObjectId = _buyableObjectValue = 0;
    SalesLoaderCSV* sales = _core->getLoadersManager()->getSalesLoader();
    UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
    for (int id : sales->getKeys()) {
        int event = sales->getEventId(id), object = sales->getObjectId(id);
        if (sales->getType(id) != ItemType::USABLE || sales->getLevel(id) > _core->getInventoryManager()->getLevel() || sales->getShopId(id) || sales->getHide(id) == 1 ||
            (event && !_core->getTreasureManager()->isStoryActive(event)) ||
            SaleCards::isCampSkinAvailable(*_core, sales->getReqType(id), sales->getReqObject(id)) != SaleCards::CAMPSKIN_OK ||
            table->getAction(object) != InventoryManager::ADD_STAMINA || table->getValue(object) <= _buyableObjectValue)
            continue;
        std::vector<ItemDef> price = sales->getRequirements(id);
        if (price.empty() || price.front().object_id != ItemId::ITEM_GEM || price.front().amount < 1) continue;
        _buyableSaleId = id;
        _buyableObjectId = object;
        _buyableObjectValue = table->getValue(object);
        _price = price;
    }
}

// Eating

void NoenergyPopup::onShopMouseUp_handler() {
    if (!_myUsableFromStorageId) {
        _core->showScreen(ScreenType::SHOP, Dynamic::object({{"activeTab", "usable"}, {"fromNoEnergyPopup", true}}), false);
        return hideDialogWithState("shop");
    }
    if (_core->getInventoryManager()->hasItem(ItemType::USABLE, _myUsableFromStorageId, 1)) {
        _core->getInventoryManager()->eatUsable(_myUsableFromStorageId);
        _core->getSoundManager()->playSound(SoundManager::SND_CONSUME_USABLE);
        ++_wasUseUsable;
        rise("energy_animation", _myUsableFromStorageValue);
    }
    initUsableFromStorage();
    if (_myUsableFromStorageId) refresh();
    else hideDialogWithState("close");
}

void NoenergyPopup::onStorageMouseUp_handler() {
    hideDialog();
    _core->showScreen(ScreenType::STORAGE, Dynamic::object({{"activeTab", "usable"}}), false);
}

void NoenergyPopup::onUsableBuyMouseUp_handler() {
    if (_buyableSaleId) _core->checkGemsConfirmation(_price.front().amount, bind(this, &NoenergyPopup::onGemsConfirmation));
}

void NoenergyPopup::onGemsConfirmation() {
    if (!_buyableSaleId) return;
    InventoryManager& owned = *_core->getInventoryManager();
    if (!owned.hasGems(_price)) {
        _core->showGemScreen();
        return hideDialogWithState("gem_screen");
    }
    if (!owned.canBuy(_buyableObjectId, ItemType::USABLE, _buyableSaleId, _price)) return;
    _core->getDataManager()->purchaseFromShop(_buyableSaleId, false);
    owned.pay(ItemType::USABLE, _buyableSaleId, _price);
    owned.addItem(ItemType::USABLE, _buyableObjectId, 1);
    owned.eatUsable(_buyableObjectId);
    ++_wasBuyUsable;
    rise("energy_animation_buy_directly", _buyableObjectValue);
    refresh();
}

void NoenergyPopup::onFilmMouseUp_handler() {
    if (!_film->isRunning()) _film->watch(Dynamic::object({{"type", VideoRewardsConstants::PLACEMENT_NO_ENERGY}, {"location_id", _data["lastMineId"].toInt()}}), bind(this, &NoenergyPopup::filmEnded));
}

void NoenergyPopup::filmEnded(int energy) {
    if (energy > 0) {
        ++_wasFilm;
        _core->getSoundManager()->playSound(SoundManager::SND_CONSUME_USABLE);
        rise("energy_animation_film", energy);
    }
    refresh();
}

void NoenergyPopup::rise(const char* name, int value) {
    GUIElement* element = getElement(name);
    if (!element) return;
    GameHelper::setTextModel(element->getChildByName("energy_animation_text", true), "+" + GameHelper::formatNumber(value));
    element->setAnchorY(0);
    element->setVisible(true);
    addTween(GTween::create(element, 1)->to("anchorY", -200)->onComplete(bind(element, [element] { element->setVisible(false); })));
}

// Its end

void NoenergyPopup::backMouseUp_handler(const GMouseInput& input) {
    auto* element = dynamic_cast<GUIElement*>(input.dispatcher.get());
    if (element && element->getName() == "black_screen") hideDialogWithState("close");
}

void NoenergyPopup::sendEvent(const std::string& action, int count) const {
    const EnergyManagers& energy = *_core->getEnergyManager();
    constexpr int KIND = EnergyManagers::STAMINA;
    Dynamic event = Dynamic::object({{"action", action},
                                     {"camp_set", _core->getDataManager()->getCampState()},
                                     {"gems_status", _core->getInventoryManager()->getItemAmount(ItemType::MATERIAL, ItemId::ITEM_GEM)},
                                     {"inventory", _core->getInventoryManager()->getStoredEnergy()},
                                     {"location_id", _core->getDataManager()->getLastMine()},
                                     {"max_stamina", energy.getMaxEnergy(KIND)},
                                     {"stamina", truncToInt(energy.getCurrentEnergy(KIND))},
                                     {"stamina_reg", energy.getEnergyRegen(KIND)},
                                     {"version", "ad_without"},
                                     {"hud", _data["calledFromHud"].toBool() ? 1 : 0}});
    if (action == "open") event.set("ad_clickable", _film && _film->canWatch());
    if (count) event.set("use_usable_count", count);
    DWHEvents::sendNewEvent("out_of_energy", event);
}

void NoenergyPopup::hideDialogWithState(const std::string& state) {
    if (_wasBuyUsable) sendEvent("usable_buy", _wasBuyUsable);
    if (_wasUseUsable) sendEvent("use_usable", _wasUseUsable);
    if (!_wasBuyUsable && !_wasUseUsable && !_wasFilm) sendEvent(state, 0);
    hideDialog();
}
