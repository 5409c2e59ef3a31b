#include "game/story/events/EventShopPopup.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/ResourceBars.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/shop/SaleStrip.h"
#include "game/player/shop/Shopkeeper.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/popups/SettingsPopup.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>

static const Register<EventShopPopup, AbstractPopup> registered("EventShopPopup", [](auto& c) {
    c.method("scrollMouseDown_handler", &EventShopPopup::scrollMouseDown_handler);
});

static constexpr double PICTURE = 200, MATERIAL = 76;

int EventShopPopup::getEventId() const { return readInt(_data["eventId"]); }

void EventShopPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "EventShopPopupPrefab";
}

void EventShopPopup::show_protected() {
    LoadersManager& tables = *_core->getLoadersManager();
    auto show = [this](const char* element, ImageAsset* asset, double width) {
        AssetSkin::show(getElement(element), asset, width);
    };
    show("event_image",
         _assetWrapper->createAsset(tables.getStoriesLoader()->getShelfGraphics(getEventId()), false, "graphics/map/"),
         PICTURE);
    int material = std::max(1, readInt(_data["eventMaterialId"]));
    show("material_icon", _assetWrapper->createAsset(tables.getObjectMobileAsset(material, ItemType::MATERIAL), false),
         MATERIAL);
    addButton(Button::create(getElement("btn_close"), bind(this, &EventShopPopup::hideDialog), _core));
    _resourceBars = make<ResourceBars>(_core);
    _resourceBars->setup(_prototypeInstance, {.coins = false});
    addButton(Button::create(
        getElement("btn_settings"),
        bind(this, [this] { _core->getPopupManager()->showDialog<SettingsPopup>({}, {.alwaysOnTop = true}); }), _core));
    addButton(Button::create(getElement("btn_gems"),
                             bind(this,
                                  [this] {
                                      Core* core = _core;
                                      hideDialog();
                                      core->showGemScreen();
                                  }),
                             _core));
    addButton(Button::create(getElement("top_exp_wrapper"),
                             bind(this,
                                  [this] {
                                      const InventoryManager& owned = *_core->getInventoryManager();
                                      showTooltip(LocalizationManager::trans("GUI0001") +
                                                  formatNumber(owned.getLevel()) + "\n" +
                                                  GameHelper::formatNumber(owned.getCurrentXp()) + " / " +
                                                  GameHelper::formatNumber(owned.getMaxXp()));
                                  }),
                             _core));
    addButton(Button::create(getElement("top_energy_wrapper"),
                             bind(this,
                                  [this] {
                                      int perHour = _core->getEnergyManager()->getEnergyRegen(EnergyManagers::STAMINA);
                                      showTooltip(LocalizationManager::trans("MOB131") + ": " + formatNumber(perHour));
                                  }),
                             _core));
    _strip = make<SaleStrip>(_core.get(), _assetWrapper.get(), getElement("cardList"), getPopupCamera());
    _strip->getShopkeeper()->onLeave.add(bind(this, &EventShopPopup::hideDialog));
    _strip->show(_strip->getShopkeeper()->rules.getEventSales(getEventId(), SalesPlace::EVENT_SHOP));
    DWHEvents::sendShopOpened("event_shop", "");
    refreshText();
    AbstractPopup::show_protected();
}

void EventShopPopup::refreshText() {
    StoriesManager& stories = *_core->getStoriesManager();
    int material = std::max(1, readInt(_data["eventMaterialId"]));
    setText("material_amount",
            GameHelper::formatNumber(_core->getInventoryManager()->getItemAmount(ItemType::MATERIAL, material)));
    setText("info_text", stories.isStoryActive(getEventId())
                             ? LocalizationManager::trans("GUI3835", {LocalizationManager::formatTime(
                                                                         stories.getStoryRemainingTime(getEventId()))})
                             : LocalizationManager::trans("GUI3337"));
}

void EventShopPopup::showTooltip(const std::string& text) {
    GUIElement* tooltip = getElement("tooltip");
    bool isShown = tooltip->isVisible() && getElement("tooltip_text")->getModel().toText() == text;
    tooltip->setVisible(!isShown);
    setText("tooltip_text", text);
}

void EventShopPopup::update_protected(double) { refreshText(); }
void EventShopPopup::scrollMouseDown_handler(const GMouseInput& input) { _strip->drag(input); }

void EventShopPopup::hide() {
    if (_strip) _strip->dispose();
    _strip = nullptr;
    if (_resourceBars) _resourceBars->dispose();
    _data["onClosed"]();
    AbstractPopup::hide();
}
