#include "game/screens/login/DeleteAccountPopup.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/login/DeleteAccountManager.h"
#include "game/managers/GameManagers.h"
#include "game/screens/Greeting.h"
#include "game/screens/PopupManager.h"
#include "game/screens/popups/LoadingPopup.h"
#include "game/screens/utils/ButtonBase.h"
#include "gui/text/GUITextLabel.h"

static const Register<DeleteAccountPopup, AbstractPopupNew> request("DeleteAccountPopup");
static const Register<CancelAccountDeletionPopup, AbstractPopupNew> cancel("CancelAccountDeletionPopup");

namespace {

/// The game starts anew when the server has confirmed; until then nothing else can be done.
void waitForRestart(PopupManager* popups) {
    if (!popups) return;
    popups->hideAllDialogs();
    popups->showDialog<LoadingPopup>(Dynamic::object(), {.alwaysOnTop = true});
}

void greet(Core& core) {
    if (core.getGameManagers()->getDeleteAccountManager()->isAccountDeletionInProgress())
        core.getPopupManager()->showDialog<CancelAccountDeletionPopup>(Dynamic::object(), {.alwaysOnTop = true});
}

const Greeting::Register deletion({.name = "deletion", .after = 0, .waits = false, .tell = greet});

} // namespace

void DeleteAccountPopup::show_protected() {
    auto add = [&](const std::string& element, auto handler) {
        return addButton(Button::create(getElement(element), bind(this, handler), _core));
    };
    for (const char* element : {"btn_continue1", "btn_continue3"}) add(element, [this] { nextPage(); });
    _reasonSelectionContinueButton = add("btn_continue2", [this] { nextPage(); });
    for (const char* element : {"btn_back2", "btn_back3"}) add(element, &DeleteAccountPopup::back);
    add("btn_back", &DeleteAccountPopup::close);
    for (int reason = REASON_MIN; reason <= REASON_MAX; ++reason)
        add("reason" + std::to_string(reason) + "_holder", [this, reason] { selectReason(reason); });
    for (const char* text : {"txt_title1", "txt11", "txt12", "txt_continue1", "txt_title2", "txt_back2",
                             "txt_continue2", "txt_title3", "txt3", "txt_back3", "txt_continue3"})
        if (GUIElement* element = getElement(text)) addTextLabel(make<GUITextLabel>(element));
    selectReason(-1);
    showPage(Page::info);
    AbstractPopupNew::show_protected();
}

void DeleteAccountPopup::showPage(Page page) {
    static constexpr const char* states[] = {"info", "reason", "confirm"};
    _state = page;
    if (!_prototypeInstance) return;
    _prototypeInstance->setState("default");
    _prototypeInstance->setState(states[int(page)]);
    selectReason(_reason); // its mark isn't the view's to show
}

void DeleteAccountPopup::selectReason(int index) {
    _reason = index;
    bool valid = index >= REASON_MIN && index <= REASON_MAX;
    if (_reasonSelectionContinueButton && _reasonSelectionContinueButton->getEnabled() != valid)
        _reasonSelectionContinueButton->setEnabledWithGrayscale(valid);
    for (int reason = REASON_MIN; reason <= REASON_MAX; ++reason)
        if (GUIElement* mark = getElement("reason" + std::to_string(reason) + "_check"))
            mark->setVisible(reason == index);
}

void DeleteAccountPopup::nextPage() {
    switch (_state) {
    case Page::info: selectReason(-1); return showPage(Page::reason);
    case Page::reason:
        if (_reason < REASON_MIN || _reason > REASON_MAX)
            return MurroError::warning("DeleteAccountPopup.displayConfirmPage",
                                       "invalid _reason " + std::to_string(_reason));
        return showPage(Page::confirm);
    case Page::confirm: return requestDelete();
    }
}

bool DeleteAccountPopup::goBack() {
    if (_state == Page::info) return false;
    showPage(_state == Page::reason ? Page::info : Page::reason);
    return true;
}

void DeleteAccountPopup::requestDelete() {
    if (DataManager* data = _core ? _core->getDataManager() : nullptr) data->requestAccountDeletion(_reason);
    waitForRestart(manager);
}

void CancelAccountDeletionPopup::show_protected() {
    int days = _core->getGameManagers()->getDeleteAccountManager()->getRemainingDaysToDeleteAccount();
    for (const char* text : {"txt_title", "txt2", "txt_keep_acc"})
        if (GUIElement* element = getElement(text)) addTextLabel(make<GUITextLabel>(element));
    if (GUIElement* element = getElement("txt1"))
        addTextLabel(make<GUITextLabel>(element, days > 1 ? LanguageFormat::counted("GUI3693", days)
                                                          : LocalizationManager::trans("GUI3694", {days})));
    addButton(Button::create(getElement("btn_keep_acc"), bind(this, &CancelAccountDeletionPopup::cancelAccountDeletion),
                             _core));
    AbstractPopupNew::show_protected();
}

void CancelAccountDeletionPopup::cancelAccountDeletion() {
    if (DataManager* data = _core ? _core->getDataManager() : nullptr) data->cancelAccountDeletion();
    waitForRestart(manager);
}
