#include "game/people/teams/screens/TeamMinipopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "gui/text/GUITextLabel.h"
#include "gui/text/WrittenText.h"

static const Register<TeamMinipopup, AbstractPopup> registered("TeamMinipopup");

static constexpr double SHOW_DELAY = 0.2;

void TeamMinipopup::show_protected() {
    auto label = [this](const char* element, const std::string& text) {
        return addTextLabel(make<GUITextLabel>(getElement(element), text));
    };
    bool isSingle = _data["singleButton"].toBool(), isSwitched = _data["switchButtons"].toBool();
    if (!_data["noticeText"].isNull()) {
        _prototypeInstance->setState("notice");
        label("popup_notice_text", _data["noticeText"].toText());
    }
    label("popup_header_text", _data["headerText"].toText());
    _textLabel = label("popup_text", _data["text"].toText());
    std::string yesText = _data["yesText"].toText();
    if (isSingle) {
        _prototypeInstance->setState("singleBtn");
        label("popup_ok_btn_lbl", yesText.empty() ? LocalizationManager::trans("GUI0098") : yesText);
    } else {
        if (isSwitched) _prototypeInstance->setState("switchButtons");
        label("popup_yes_btn_lbl", yesText.empty() ? LocalizationManager::trans("GUI0014") : yesText);
        label("popup_no_btn_lbl", LocalizationManager::trans("MOB098"));
    }
    if (_data["gemButton"].toBool()) _prototypeInstance->setState("is_gem_popup");
    addButton(Button::create(getElement("popup_ok_btn"), bind(this, &TeamMinipopup::teamMinipopupOk_handler), _core));
    addButton(Button::create(getElement("popup_yes_btn"), bind(this, &TeamMinipopup::teamMinipopupYes_handler), _core));
    addButton(Button::create(getElement("popup_no_btn"), bind(this, &TeamMinipopup::teamMinipopupNo_handler), _core));
    addTween(GTween::delay(SHOW_DELAY, bind(this, [this] {
                               _assetWrapper->loadAssets();
                               AbstractPopup::show_protected();
                           })));
    invokeUpdateCallback();
}

void TeamMinipopup::update_protected(double) { invokeUpdateCallback(); }

void TeamMinipopup::invokeUpdateCallback() {
    if (_data["updateCallback"].isFunction()) _data["updateCallback"](this, _textLabel);
}

void TeamMinipopup::answer(const char* handler, const char* parameter) {
    if (_data[parameter].isNull()) _data[handler]();
    else _data[handler](_data[parameter]);
}

void TeamMinipopup::teamMinipopupYes_handler() {
    answer("yesHandler", "parametersYes");
    hideDialog();
}

void TeamMinipopup::teamMinipopupOk_handler() {
    _data["singleButtonHandler"]();
    hideDialog();
}

void TeamMinipopup::teamMinipopupNo_handler() {
    answer("noHandler", "parametersNo");
    _data["singleButtonHandler"]();
    hideDialog();
}

/// It says what the button says that changes nothing: who asked waits for an answer.
void TeamMinipopup::onClose() {
    if (_data["singleButton"].toBool()) teamMinipopupOk_handler();
    else teamMinipopupNo_handler();
}

void TeamMinipopup::hide() {
    _textLabel = nullptr;
    AbstractPopup::hide();
}

// The usual ones

void TeamMinipopup::showNotice(Core& core, const std::string& header, const std::string& text,
                               const Callback<>& closed) {
    core.getPopupManager()->showDialog<TeamMinipopup>(
        Dynamic::object({{"headerText", LocalizationManager::trans(header)},
                         {"text", LocalizationManager::trans(text)},
                         {"singleButton", true},
                         {"singleButtonHandler", closed}}),
        {.alwaysOnTop = true});
}

void TeamMinipopup::ask(Core& core, const std::string& header, const std::string& text, const Callback<>& yes,
                        const Dynamic& more) {
    Dynamic data = more.copy();
    data.set("headerText", LocalizationManager::trans(header))
        .set("text", asWritten(cleanWritten(text)))
        .set("yesHandler", yes);
    core.getPopupManager()->showDialog<TeamMinipopup>(data, {.alwaysOnTop = true});
}

void TeamMinipopup::showWait(Core& core, const Callback<TeamMinipopup*, GUITextLabel*>& update) {
    core.getPopupManager()->showDialog<TeamMinipopup>(
        Dynamic::object({{"headerText", LocalizationManager::trans("GUI3497")},
                         {"text", ""},
                         {"singleButton", true},
                         {"updateCallback", update}}),
        {.alwaysOnTop = true});
}
