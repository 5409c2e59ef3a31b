/*
 * Decides from the stored login reply which consent is due and chains the popups that ask for it.
 * A caller passes a non-null format from a getDue method, with its callback, to the matching
 * create method. Once a popup has closed, continueAfterAgreement either opens the download popup,
 * if that consent is still due, or runs the callback with the bonus. Both screens share one stored
 * callback.
 */
#include "game/backend/login/UserAgreementManager.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/ReflectUtil.h"
#include "game/backend/JsonValues.h"
#include "game/backend/http/ServerApi.h"

GDPRFormat* UserAgreementManager::getDuePrivacyConsent() {
    if (_seenGDPR || !_xmlFormat.has("gdpr_status")) return nullptr;
    int status = readInt(_xmlFormat["gdpr_status"]);
    if (status != GDPR_NEED_CONFIRM && status != GDPR_REVOKED) return nullptr;
    // The member keeps the format alive for the raw pointer returned below; the next call that
    // gets this far replaces it.
    _privacy = make<GDPRFormat>(_xmlFormat);
    return _privacy->isEnabled() ? _privacy.get() : nullptr;
}

DownloadDataFormat* UserAgreementManager::getDueDownloadConsent() {
    if (_acceptedDownload || !_xmlFormat.has("additional_download_enabled") ||
        readInt(_xmlFormat["additional_download_accepted"]) != NEED_TO_DOWNLOAD_DATA ||
        !canShowInCurrentGameVersion(_xmlFormat["additional_download_ios_min_client_version"].toText()))
        return nullptr;
    _downloadSize = _xmlFormat["additional_download_size"].toDouble();
    _download = make<DownloadDataFormat>(_xmlFormat);
    return _download->isEnabled() ? _download.get() : nullptr;
}

bool UserAgreementManager::canShowInCurrentGameVersion(const std::string& versions) {
    auto value = [](const std::string& version) {
        std::vector<std::string> parts = split(version, ".");
        // Weights put the parts into one comparable number: "1.2.3" gives 100020003 and "1.2"
        // gives 100020000. Parts after the third are ignored.
        int weights[] = {100000000, 10000, 1}, sum = 0;
        for (size_t i = 0; i < 3 && i < parts.size(); ++i)
            sum = wrapAdd(sum, wrapMultiply(ReflectUtil::stringToIntDef(parts[i], 0), weights[i]));
        return sum;
    };
    // One entry at or below the running version is enough, so the lowest in the list decides.
    for (const std::string& version : split(versions, ";"))
        if (value(version) <= value(Config::VERSION_NUMBER)) return true;
    return false;
}

void UserAgreementManager::createGDPRScreen(GDPRFormat* format, const Callback<int>& continueCallback) {
    afterAgreementCallback = continueCallback;
    _seenGDPR = true;
    _openPopup("GDPRPopup", Dynamic::object({{"format", format}}));
}

void UserAgreementManager::createDownloadDataScreen(DownloadDataFormat* format, const Callback<int>& continueCallback) {
    afterAgreementCallback = continueCallback;
    _openPopup("DownloadDataPopup", Dynamic::object({{"format", format}}));
}

void UserAgreementManager::continueAfterAgreement() {
    int bonus = readInt(_xmlFormat["paired_account_bonus"]);
    // A copy, because opening the next screen assigns the member again, and so may whatever the
    // callback starts.
    Callback<int> goOn = afterAgreementCallback;
    if (DownloadDataFormat* format = getDueDownloadConsent()) createDownloadDataScreen(format, goOn);
    else goOn(bonus);
}

void UserAgreementManager::downloadAgree() {
    make<ServerApi>()->downloadAgree();
    // The stored reply still says that consent is needed; this flag is what stops
    // getDueDownloadConsent from asking again.
    _acceptedDownload = true;
}
