#pragma once
#include "client/AbstractGameObject.h"
#include "game/backend/IUserAgreements.h"
#include "game/backend/login/GDPRFormat.h"
#include <string>

/// Knows from the login's reply what the player must still agree to, has it asked, and lets the start go on after it.
class UserAgreementManager : public AbstractGameObject, public IUserAgreements {
public:
    static constexpr int GDPR_NEED_CONFIRM = 0, GDPR_CONFIRMED = 1, GDPR_REVOKED = 2;
    static constexpr int NEED_TO_DOWNLOAD_DATA = 0, ALREADY_LOADED_DATA = 1;

    /// Opens the popup of that name with the format: the login screens' popup manager does it.
    using Opener = Callback<const std::string&, const Dynamic&>;
    explicit UserAgreementManager(const Opener& openPopup) : _openPopup(openPopup) {}

    void setFormat(const Dynamic& reply) override { _xmlFormat = reply; }
    GDPRFormat* getDuePrivacyConsent() override;
    DownloadDataFormat* getDueDownloadConsent() override;

    /// Asks, and calls back with the bonus for a paired account when the player is through with all.
    void createGDPRScreen(GDPRFormat* format, const Callback<int>& continueCallback);
    void createDownloadDataScreen(DownloadDataFormat* format, const Callback<int>& continueCallback);
    void continueAfterAgreement(); // a consent popup has closed
    void downloadAgree();
    bool acceptedDownload() const { return _acceptedDownload; }
    double getDownloadSize() const { return _downloadSize; } // megabytes
    static bool canShowInCurrentGameVersion(const std::string& versions);
    static void forgetRun() { _seenGDPR = false; } // for tests

private:
    static inline bool _seenGDPR = false; // asked once in a run of the app, also over restarts
    Opener _openPopup;
    Callback<int> afterAgreementCallback;
    Dynamic _xmlFormat;
    Ref<GDPRFormat> _privacy;
    Ref<DownloadDataFormat> _download;
    bool _acceptedDownload = false;
    double _downloadSize = 0;
};
