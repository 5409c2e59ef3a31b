/*
 * Shows a yes-or-no question as a popup above the others and hands the choice to a callback. The
 * static ask() packs texts and callback into the popup's data; show_protected() builds the window
 * from it. Both buttons store their choice and close the dialog, so hide() is the one place from
 * which the callback is called.
 */
#include "desk/phone/PhoneDialog.h"
#include "base/Register.h"
#include "desk/store/PurchaseDialog.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/login/LoginScreenManager.h"

// The window's layout refers to handlers by name, so these strings and the layout have to agree.
static const Register<PhoneDialog, AbstractPopup> registered("PhoneDialog", [](auto& c) {
    c.method("yesMouseUp_handler", &PhoneDialog::yesMouseUp_handler);
    c.method("noMouseUp_handler", &PhoneDialog::noMouseUp_handler);
});

// Without a live game the answer is no, given before ask() returns; otherwise it comes later,
// after the popup is hidden.
void PhoneDialog::ask(const Question& question, const Callback<bool>& answer) {
    Core* core = Core::instance;
    if (!core || core->isDisposed()) return answer(false);
    // While the game has no popup manager yet, the login screen's own one shows the question.
    PopupManager* popups =
        core->getPopupManager() ? core->getPopupManager() : core->getLoginScreenManagerInstance()->getPopupManager();
    popups->showDialog<PhoneDialog>(Dynamic::object({{"title", question.title},
                                                     {"text", question.text},
                                                     {"yes", question.yes},
                                                     {"no", question.no},
                                                     {"answer", answer}}),
                                    {.alwaysOnTop = true, .keepOnTop = true});
}

void PhoneDialog::show_protected() {
    _prototypeInstance = PurchaseDialog::buildFrom("phone_dialog.xml", this, _ui);
    // The keys in the data double as element names: "yes" fills "phone_yes".
    for (const char* name : {"title", "text", "yes", "no"})
        setText("phone_" + std::string(name), LocalizationManager::trans(_data[name].toText()));
    AbstractPopup::show_protected();
}

void PhoneDialog::answer(bool isYes) {
    _isYes = isYes;
    hideDialog();
}

void PhoneDialog::hide() {
    AbstractPopup::hide();
    // exchange returns the old value, so the first hide() answers and later ones stop here. Closed
    // without a button, _isYes is still false.
    if (std::exchange(_isAnswered, true)) return;
    // The popup goes first: the game may open others when it hears the answer.
    GTween::delay(0, bind([answer = _data["answer"], isYes = _isYes] { answer(isYes); }));
}
