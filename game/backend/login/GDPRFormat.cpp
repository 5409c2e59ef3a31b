/*
 * Turns the login's reply into the contents of two popups, one for privacy consent and one for an
 * additional download. The constructors copy the fields that are present into members, and the
 * getters replace an empty text by an English one at the time of the call. Nothing is validated or
 * shown here; the objects merely hold the data for whoever displays them.
 */
#include "game/backend/login/GDPRFormat.h"
#include "base/Text.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"

namespace {

std::string orElse(const std::string& text, const char* fallback) { return text.empty() ? fallback : text; }

// A field that is present but empty overwrites the member with an empty text, for which the getter
// then gives its fallback.
void readText(const Dynamic& reply, const char* name, std::string& to) { // texts travel as Base64
    if (reply.has(name)) to = base64Decode(reply[name].toText());
}
// Anything but a number leaves the member at its initial value, so a missing field needs no test
// of its own.
void readNumber(const Dynamic& reply, const char* name, int& to) {
    if (reply[name].isNumber()) to = reply[name].toInt();
}
// A number other than 1 switches the flag off; a missing field keeps the default, which for some
// flags is true.
void readFlag(const Dynamic& reply, const char* name, bool& to) {
    if (reply[name].isNumber()) to = reply[name].toInt() == 1;
}

} // namespace

GDPRFormat::GDPRFormat(const Dynamic& reply) {
    // The mere presence of the status enables the consent, whatever its value.
    _enabled = reply.has("gdpr_status");
    readText(reply, "gdpr_loca_title", _title);
    readText(reply, "gdpr_loca_text_host", _text);
    readText(reply, "gdpr_loca_button_accept", _confirmText);
    readText(reply, "gdpr_loca_button_later", _laterText);
    readText(reply, "gdpr_loca_eula_text", _eulaText);
    readText(reply, "gdpr_loca_privacy_text", _privacyText);
    readText(reply, "gdpr_loca_privacy_link", _privacyLink);
    readFlag(reply, "gdpr_privacy_bold", _privacyBold);
    readFlag(reply, "gdpr_displayed_close", _displayedCloseButton);
    readFlag(reply, "gdpr_displayed_later", _displayedLaterButton);
    readNumber(reply, "gdpr_font_size", _fontSize);
    readNumber(reply, "gdpr_window_size", _windowSize);
    readNumber(reply, "gdpr_title_font_size", _titleFontSize);
    readFlag(reply, "gdpr_title_bold", _titleBold);
    readFlag(reply, "gdpr_red_mark_visible", _redMarkVisible);
}

std::string GDPRFormat::getTitle() const { return orElse(_title, "Privacy Policy Update"); }
std::string GDPRFormat::getConfirmText() const { return orElse(_confirmText, "Accept"); }
std::string GDPRFormat::getLaterText() const { return orElse(_laterText, "Later"); }
// The fallback is read from Session at each call and not copied in the constructor, so an address
// that a login reply puts there later is still used.
std::string GDPRFormat::getPrivacyLink() const {
    return _privacyLink.empty() ? Session::PRIVACY_POLICY_URL : _privacyLink;
}
std::string GDPRFormat::getPrivacyText() const { return orElse(_privacyText, "Privacy Policy"); }
std::string GDPRFormat::getEulaText() const { return orElse(_eulaText, "Terms of use"); }

// The fallback contains `@@@` and the marker for the link as they stand; this class does not
// replace them, so that is left to the code that shows the text.
std::string GDPRFormat::getText() const {
    return orElse(_text, "Hello, dear Vivaru!@@@"
                         "@@@"
                         "To make it easier for you to understand what information we collect and for what purpose, "
                         "Murro is updating its Privacy Policy "
                         "according to the General Data Protection Regulation (GDPR).@@@"
                         "GDPR was designed to harmonize privacy laws and brings transparency to data processing.@@@"
                         "For more details about how we use your data, click on the following link:@@@"
                         "PRIVACY_POLICY_LINK_WILL_BE_HERE@@@"
                         "@@@"
                         "Best regards,@@@"
                         "Murro team@@@"
                         "@@@"
                         "By clicking on \"Accept\", you accept the updated Privacy Policy and acknowledge that you "
                         "were informed about your rights in "
                         "accordance with GDPR.");
}

// The base constructor runs with its empty default and sees nothing of this reply. Sizes, bold
// flags and the close button therefore keep their initial values, and the privacy fields have an
// effect only where they are read again below.
DownloadDataFormat::DownloadDataFormat(const Dynamic& reply) {
    // Here the value counts: it has to be 1, while the privacy consent is enabled by the presence
    // of its field.
    _enabled = readInt(reply["additional_download_enabled"]) == 1;
    readText(reply, "additional_download_acceptance_title_text", _title);
    readText(reply, "additional_download_acceptance_body_text", _text);
    readText(reply, "additional_download_acceptance_accept_button_text", _confirmText);
    readFlag(reply, "additional_download_acceptance_display_close", _displayedLaterButton);
    readText(reply, "additional_download_acceptance_reject_button_text", _laterText);
    readText(reply, "gdpr_loca_eula_text", _eulaText); // the same links as below the consent
    readText(reply, "gdpr_loca_privacy_text", _privacyText);
    readText(reply, "additional_download_reject_body_text", _rejectOptionBodyText);
    readText(reply, "additional_download_reject_button_text", _rejectOptionButtonText);
    _downloadSize = reply["additional_download_size"].toDouble();
}

// Three texts have fallbacks of their own for the download; those for the later button and the two
// links are inherited from GDPRFormat.
std::string DownloadDataFormat::getTitle() const { return orElse(_title, "Additional resources required"); }
std::string DownloadDataFormat::getConfirmText() const { return orElse(_confirmText, "Continue"); }
std::string DownloadDataFormat::getText() const {
    return orElse(_text, "\n\nHello, dear Vivaru!\n\nThere are additional resources available to have access to latest "
                         "content. \n\nDownload size: 1 MB");
}
