#include "desk/store/PurchaseDialog.h"
#include "base/Register.h"
#include "desk/store/SimulatedStore.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileSystem.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/screens/PopupManager.h"

static const Register<PurchaseDialog, AbstractPopup> registered("PurchaseDialog", [](auto& c) {
    c.method("buyMouseUp_handler", &PurchaseDialog::buyMouseUp_handler);
    c.method("cancelMouseUp_handler", &PurchaseDialog::cancelMouseUp_handler);
});

void PurchaseDialog::open(SimulatedStore* store, const StoreProduct& product) {
    PopupManager* popups = Core::instance ? Core::instance->getPopupManager() : nullptr;
    if (popups)
        popups->showDialog<PurchaseDialog>(
            Dynamic::object(
                {{"store", store}, {"id", product.id}, {"title", product.title}, {"price", product.formattedPrice}}),
            {.alwaysOnTop = true, .keepOnTop = true});
    else store->answer(product.id, false);
}

/// "#KEY" stands for a text.
static std::string translate(std::string markup) {
    for (size_t at = 0; (at = markup.find("\"#", at)) != std::string::npos;) {
        size_t end = markup.find('"', ++at);
        markup.replace(at, end - at, LocalizationManager::trans(markup.substr(at + 1, end - at - 1)));
    }
    return markup;
}

GUIElement* PurchaseDialog::buildFrom(const std::string& name, Object* controller, GUI* gui) {
    std::string path = GFileSystem::applicationDirectory + "/store/" + name;
    Ref<GFileInput> file = make<GFileInput>(path);
    file->open();
    Ref<Object> made =
        GPrototypeFactory::createInstance(*GXmlPrototypeParser::fromXml(translate(file->getBytes()), path));
    auto* element = dynamic_cast<GUIElement*>(made.get());
    element->setController(controller);
    gui->getRoot()->addChild(element);
    return element;
}

void PurchaseDialog::show_protected() {
    _prototypeInstance = buildFrom("purchase_dialog.xml", this, _ui);
    setText("product_title", _data["title"].toText());
    setText("product_price", _data["price"].toText());
    AbstractPopup::show_protected();
}

void PurchaseDialog::buyMouseUp_handler(const GMouseInput&) { answer(true); }
void PurchaseDialog::cancelMouseUp_handler(const GMouseInput&) { answer(false); }

void PurchaseDialog::answer(bool isBought) {
    _isBought = isBought;
    hideDialog();
}

void PurchaseDialog::hide() {
    AbstractPopup::hide();
    auto* store = _data["store"].to<SimulatedStore>();
    if (!std::exchange(_isAnswered, true) && store) store->answer(_data["id"].toText(), _isBought);
}
