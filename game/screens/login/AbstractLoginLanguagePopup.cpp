#include "game/screens/login/AbstractLoginLanguagePopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/localization/OfferedLanguages.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/login/LoginScreenManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static const Register<AbstractLoginLanguagePopup, AbstractPopup> registered("AbstractLoginLanguagePopup");

namespace {
constexpr double LINE_GAP = 30;
}

LoginLanguageRow::LoginLanguageRow(const std::string& lang, GUIElement* element, Core* core,
                                   const Callback<const std::string&>& onClick)
    : _lang(lang), _element(element) {
    GUIElement* label = element->getChildByName("language_txt", true);
    GameHelper::setTextModel(label,
                             LocalizationManager::getEmbeddedLoca(LocalizationManager::LANG_CODE, lang).value_or(lang));
    if (onClick)
        _button = Button::create(element->getChildByName("hit_area", true),
                                 bind(this, [this, onClick] { onClick(_lang); }), core, label);
}

void LoginLanguageRow::placeAt(int index) {
    _element->setAnchorX(_element->getPreferredWidth() * (index % LANGS_IN_ROW));
    _element->setAnchorY((_element->getPreferredHeight() + LINE_GAP) * (index / LANGS_IN_ROW));
    if (_lang == LocalizationManager::getLang()) _element->setState("selected");
}

void LoginLanguageRow::dispose_protected() {
    if (_button) _button->dispose();
    AbstractGameObject::dispose_protected();
}

LoginScreenManager* AbstractLoginLanguagePopup::getLoginScreenManager() const {
    return _core ? _core->getLoginScreenManagerInstance() : nullptr;
}

LoginManager* AbstractLoginLanguagePopup::getLoginManager() const {
    LoginScreenManager* screens = getLoginScreenManager();
    return screens ? screens->getLoginManager() : nullptr;
}

void AbstractLoginLanguagePopup::show_protected() {
    if (_core->isInGame()) _prototypeInstance->setState("inGame"); // it darkens the game
    createLanguageHolder();
    AbstractPopup::show_protected();
}

void AbstractLoginLanguagePopup::createLanguageHolder() {
    bool isKnown = !Session::getUid().empty() && Session::getUid() != "0";
    GUIElement* handle = getElement("current_language");
    if (isKnown || _languageBar || !handle) {
        if (GUIElement* button = getElement("current_language_button"); button && isKnown) button->setVisible(false);
        return;
    }
    _languageBar = _assetWrapper->createGUIElement("assets/loading_new/login_language_dialog.xml");
    _prototypeInstance->addChild(_languageBar);
    _showHideButton = addButton(Button::create(getElement("show_hide_btn_hitarea"),
                                               bind(this, &AbstractLoginLanguagePopup::switchVisibility), _core,
                                               getElement("current_language_button")));
    auto add = [&](const std::string& lang, GUIElement* holder, const Callback<const std::string&>& onClick) {
        Ref<GUIElement> panel = _assetWrapper->createGUIElement("assets/loading_new/login_single_language_panel.xml");
        if (holder) holder->addChild(panel);
        _languages.push_back(make<LoginLanguageRow>(lang, panel, _core, onClick));
        return _languages.back();
    };
    add(LocalizationManager::getLang(), handle, {});
    GUIElement* holder = _languageBar->getChildByName("language_holder", true);
    int index = 0;
    for (const std::string& lang : OfferedLanguages::get())
        add(lang, holder, bind(this, &AbstractLoginLanguagePopup::changeLanguage))->placeAt(index++);
    constexpr int EDGE = 60, ROW = 112, IN_ROW = LoginLanguageRow::LANGS_IN_ROW;
    GUIElement* top = _languageBar->getChildByName("language_top_holder", true);
    top->setPreferredHeight(EDGE + ROW * ((index + IN_ROW - 1) / IN_ROW));
    top->setAnchorY(-top->getPreferredHeight());
}

void AbstractLoginLanguagePopup::changeLanguage(const std::string& lang) {
    if (lang != LocalizationManager::getLang() && _core) _core->changeLang(lang);
}

// The bar

void AbstractLoginLanguagePopup::switchVisibility() { slide(!_languageVisible); }

void AbstractLoginLanguagePopup::slide(bool open) {
    GUIElement* top = _languageBar ? _languageBar->getChildByName("language_top_holder", true) : nullptr;
    if (!top) return;
    _tween.stop();
    _languageVisible = open;
    if (_showHideButton) _showHideButton->setEnabled(false);
    _languageBar->setState(open ? "showing" : "hiding");
    _tween = GTween::create(top, ANIMATION_DURATION)
                 ->to("anchorY", open ? 0 : -top->getPreferredHeight(), GQuad::easeOut)
                 ->onComplete(bind(this, &AbstractLoginLanguagePopup::slid));
}

void AbstractLoginLanguagePopup::slid() {
    _languageBar->setState(_languageVisible ? "shown" : "hidden");
    if (_showHideButton) _showHideButton->setEnabled(true);
}

bool AbstractLoginLanguagePopup::nativeBackButton() {
    if (!_languageVisible) return closeByNativeBackButton();
    slide(false);
    return true;
}

bool AbstractLoginLanguagePopup::closeByNativeBackButton() {
    hideDialog();
    return true;
}

void AbstractLoginLanguagePopup::hide() {
    AbstractPopup::hide();
    if (_languageVisible) slide(false);
}

void AbstractLoginLanguagePopup::dispose_protected() {
    _tween.stop();
    for (const Ref<LoginLanguageRow>& row : _languages) row->dispose();
    if (_languageBar) _languageBar->dispose();
    AbstractPopup::dispose_protected();
}
