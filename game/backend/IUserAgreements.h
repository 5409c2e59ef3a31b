#pragma once
#include "base/Dynamic.h"

class DownloadDataFormat;
class GDPRFormat;

/// Knows what the player must still agree to before the game goes on.
class IUserAgreements {
public:
    virtual ~IUserAgreements() = default;
    virtual void setFormat(const Dynamic& loginReply) = 0;
    virtual GDPRFormat* getDuePrivacyConsent() = 0; // null: none must be shown
    virtual DownloadDataFormat* getDueDownloadConsent() = 0;
};
