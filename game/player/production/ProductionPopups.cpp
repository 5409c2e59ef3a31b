#include "game/player/production/ProductionPopups.h"
#include "base/Register.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/Gems.h"
#include "game/player/production/ProductionManager.h"

static const Register<SpeedupPopup, AbstractPopup> speedup("SpeedupPopup", [](auto& c) {
    c.method("okMouseUp_handler", &SpeedupPopup::okMouseUp_handler);
});
static const Register<ProductionQuestionPopup, YesNoPopup> question("ProductionQuestionPopup");
static const Register<BuyProductionSlotPopup, ProductionQuestionPopup> buy("BuyProductionSlotPopup");
static const Register<CancelProductionPopup, ProductionQuestionPopup> cancel("CancelProductionPopup");

void SpeedupPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void SpeedupPopup::show_protected() {
    setText("popupText1", getData()["speedup_gems"].toText() + " ");
    setText("popupText2", LocalizationManager::trans("MOB097"));
    setText("popupText3", LocalizationManager::trans("MOB065"));
    AbstractPopup::show_protected();
}

void SpeedupPopup::okMouseUp_handler(const GMouseInput&) {
    ProductionManager* production = _core->getGameManagers()->getProductionManager();
    std::string type = getData()["slot_type"].toText();
    int index = getData()["slot_index"].toInt();
    askForGems(
        *_core, [=] { return production->getSpeedupPrice(type, index); },
        bind(production, [=] { production->onSlotSpeedup.dispatch(type, index); }));
    hideDialog();
}

void ProductionQuestionPopup::show_protected() {
    YesNoPopup::show_protected();
    setText("label", LocalizationManager::trans(getQuestion()));
}

void ProductionQuestionPopup::onConfirmButton_handler() {
    Dynamic data = getData();
    YesNoPopup::onConfirmButton_handler();
    data["callback"](data["params"][0]);
}
