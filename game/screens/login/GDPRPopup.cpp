#include "game/screens/login/GDPRPopup.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/login/UserAgreementManager.h"
#include "game/screens/login/LoginScreenManager.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<GDPRPopup, AbstractLoginLanguagePopup> privacy("GDPRPopup");
static const Register<DownloadDataPopup, GDPRPopup> download("DownloadDataPopup");

void GDPRPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractLoginLanguagePopup::setup(core, dialogData);
    _format = dialogData["format"].to<GDPRFormat>();
    if (!_format) _format = make<GDPRFormat>();
}

UserAgreementManager* GDPRPopup::getAgreements() const {
    LoginScreenManager* screens = getLoginScreenManager();
    return screens ? screens->getUserAgreementsManager() : nullptr;
}

void GDPRPopup::show_protected() {
    auto add = [&](const char* element, auto handler) {
        addButton(Button::create(getElement(element), bind(this, handler), _core));
    };
    add("green_btn", [this] { handleAccept(); });
    add("brown_btn", [this] { handleLater(); });
    add("close_btn", [this] { handleLater(); });
    add("eula_btn", [] { GetUrlUtil::getUrl(Session::EULA_URL); });
    add("privacy_btn", [] { GetUrlUtil::getUrl(Session::PRIVACY_POLICY_URL); });
    // The policy's link in the text can be tapped.
    if (GUIElement* body = getElement("main_txt"))
        body->onMouseClick().add(bind(this, [](const GMouseInput& input) {
            auto* element = dynamic_cast<GUIElement*>(input.target.get());
            auto* font = element ? dynamic_cast<GUIFontSkin*>(element->getSkin()) : nullptr;
            if (!font) return;
            std::string link = font->getTextRenderer().getLinkAt(input.localX, input.localY);
            if (!link.empty()) GetUrlUtil::getUrl(link);
        }));
    setText("title_txt", _format->getTitle());
    setText("eula_btn_txt", _format->getEulaText());
    setText("privacy_btn_txt", _format->getPrivacyText());
    refresh();
    AbstractLoginLanguagePopup::show_protected();
}

void GDPRPopup::refresh() {
    _prototypeInstance->setState("default");
    if (_format->isDisplayedCloseButton()) _prototypeInstance->setState("close_button");
    if (_format->isDisplayedLaterButton()) _prototypeInstance->setState("both_buttons");
    if (_format->isRedMarkVisible()) _prototypeInstance->setState("red_mark");
    setText("brown_btn_txt", _format->getLaterText());
    setText("green_btn_txt", _format->getConfirmText());
    setBody(processText(_format->getText()));
}

void GDPRPopup::setBody(const std::string& markup) {
    GUIElement* body = getElement("main_txt");
    if (auto* font = body ? dynamic_cast<GUIFontSkin*>(body->getSkin()) : nullptr)
        font->getTextRenderer().setUseMarkup(true);
    setText("main_txt", markup);
}

std::string GDPRPopup::processText(const std::string& value) const {
    std::string label =
        _format->isPrivacyBold() ? "<b>" + _format->getPrivacyText() + "</b>" : _format->getPrivacyText();
    std::string text =
        replaceAll(value, "PRIVACY_POLICY_LINK_WILL_BE_HERE", "@" + label + "@" + _format->getPrivacyLink() + "@");
    // "@label@https://address@" becomes a link.
    for (size_t from = 0;;) {
        size_t mark = std::min(text.find("@http://", from), text.find("@https://", from));
        if (mark == std::string::npos) break;
        size_t start = mark ? text.rfind('@', mark - 1) : std::string::npos, end = text.find('@', mark + 1);
        if (start == std::string::npos || end == std::string::npos) {
            from = mark + 1;
            continue;
        }
        std::string link = "<a target=\"_blank\" href=\"" + text.substr(mark + 1, end - mark - 1) +
                           "\"><font color='#102FDE'><u>" + text.substr(start + 1, mark - start - 1) +
                           "</u></font></a>";
        text.replace(start, end - start + 1, link);
        from = start + link.size();
    }
    return replaceAll(text, "@@@", "\n");
}

void GDPRPopup::handleAccept() {
    if (!answer()) return;
    make<ServerApi>()->gdprAgree();
    finish();
}

void GDPRPopup::handleLater() {
    if (!answer()) return;
    make<ServerApi>()->gdprDisagree();
    finish();
}

void GDPRPopup::finish() {
    Ref<UserAgreementManager> agreements = getAgreements();
    hideDialog();
    if (agreements) agreements->continueAfterAgreement();
}

void DownloadDataPopup::refresh() {
    auto* format = dynamic_cast<DownloadDataFormat*>(_format.get());
    bool rejected = _rejectionWindowSetup && format;
    _prototypeInstance->setState("default");
    _prototypeInstance->setState("download_data");
    if (_format->isDisplayedCloseButton()) _prototypeInstance->setState("close_button");
    if (_format->isDisplayedLaterButton() && !rejected) {
        _prototypeInstance->setState("both_buttons");
        setText("brown_btn_txt", _format->getLaterText());
    }
    // A refusal that has no texts of its own keeps the usual ones.
    bool hasLabel = rejected && !format->getRejectOptionButtonText().empty(),
         hasBody = rejected && !format->getRejectOptionBodyText().empty();
    setText("green_btn_txt", hasLabel ? format->getRejectOptionButtonText() : _format->getConfirmText());
    setBody(hasBody ? format->getRejectOptionBodyText() : _format->getText());
}

void DownloadDataPopup::handleAccept() {
    if (!answer()) return;
    if (UserAgreementManager* agreements = getAgreements()) agreements->downloadAgree();
    finish();
}

void DownloadDataPopup::handleLater() {
    _rejectionWindowSetup = true;
    refresh();
}
