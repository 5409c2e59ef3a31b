#include "game/story/events/ShopTab.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/shop/SaleStrip.h"
#include "game/player/shop/Shopkeeper.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/events/EventScreen.h"
#include "gui/scroll/DragController.h"

static const Register<ShopTab, Object> registered("ShopTab", [](auto& c) {
    c.method("scrollMouseDown_handler", &ShopTab::scrollMouseDown_handler);
});

ShopTab::ShopTab(EventScreen* screen, GUIElement* element)
    : EventTab(screen, element),
      _strip(make<SaleStrip>(screen->getCore(), screen->getAssetWrapper(), element->getChildByName("cardList", true),
                             screen->getMapCamera())) {
    SaleRules& rules = _strip->getShopkeeper()->rules;
    rules.getClosedText = [screen = _screen](const SaleItemStruct&) {
        if (screen && screen->isAfterEventShopAvailable()) return std::string();
        return LocalizationManager::trans(screen && screen->isForSale() ? "EVS001" : "GUI3639");
    };
    _strip->show(rules.getEventSales(screen->getEventId(), SalesPlace::EVENT_SCREEN));
    GameHelper::setTextModel(part("noItemsText"), LocalizationManager::trans("MOB007"));
    part("noItemsText")->setVisible(_strip->isEmpty());
}

void ShopTab::showTab() {
    EventTab::showTab();
    refresh();
    DWHEvents::sendShopOpened("event_hub", "");
}

void ShopTab::fitScreen() { _strip->fitScreen(); }
void ShopTab::refresh() { _strip->refresh(); }
void ShopTab::scrollMouseDown_handler(const GMouseInput& input) { _screen->keepDrag(_strip->drag(input)); }

void ShopTab::onDispose() {
    _strip->dispose();
    EventTab::onDispose();
}
