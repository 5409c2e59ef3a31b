#include "game/screens/login/ConflictAccountPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/login/LoginManager.h"
#include "game/screens/login/LoginScreenManager.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<ConflictAccountPopup, AbstractLoginLanguagePopup> registered("ConflictAccountPopup");

namespace {

std::optional<ConflictAccountData> read(const Dynamic& record) {
    ConflictAccountData account;
    return account.parseFromData(record) ? std::optional(account) : std::nullopt;
}

} // namespace

void ConflictAccountPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractLoginLanguagePopup::setup(core, dialogData);
    _inputDelay = true; // he may still be tapping at "Play"
    if (dialogData.has("accounts")) {
        Dynamic accounts = dialogData["accounts"]["account"];
        _firstAccount = read(accounts.isArray() ? accounts[0] : accounts);
        _secondAccount = read(accounts.isArray() ? accounts[1] : Dynamic());
    }
    if (dialogData.has("first")) _firstAccount = read(dialogData["first"]);
    if (dialogData.has("second")) _secondAccount = read(dialogData["second"]);
}

void ConflictAccountPopup::show_protected() {
    addButton(Button::create(getElement("left_play_btn"),
                             bind(this, [this] { resolve(CONFLICT_RESOLUTION::RESOLVE, _firstAccount); }), _core));
    addButton(Button::create(getElement("right_play_btn"),
                             bind(this, [this] { resolve(CONFLICT_RESOLUTION::RESOLVE, _secondAccount); }), _core));
    addButton(Button::create(getElement("close_btn"), bind(this, [this] { resolve(CONFLICT_RESOLUTION::CANCEL, {}); }),
                             _core));
    setText("left_play_btn_txt", LocalizationManager::transToUpperCase("WPP01"));
    setText("right_play_btn_txt", LocalizationManager::transToUpperCase("WPP01"));
    if (_firstAccount) setText("left_txt", _firstAccount->getHeader());
    if (_secondAccount) setText("right_txt", _secondAccount->getHeader());
    LoginManager* login = getLoginManager();
    if (GUIElement* right = getElement("right_part"); right && login && login->hasFacebookLogin())
        right->setState("fb_icon");
    AbstractLoginLanguagePopup::show_protected();
}

void ConflictAccountPopup::resolve(CONFLICT_RESOLUTION resolution, const std::optional<ConflictAccountData>& account) {
    std::optional<ConflictAccountData> picked = account;
    Ref<LoginScreenManager> screens = getLoginScreenManager();
    hideDialog();
    if (screens) screens->resolveConflict(resolution, picked ? &*picked : nullptr);
}
