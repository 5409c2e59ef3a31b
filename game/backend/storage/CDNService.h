#pragma once
#include "base/Dynamic.h"
#include <string>

/// Keeps the cache in step with the content delivery network: the player's profile says which files changed, and those
/// are deleted, so that they are fetched anew.
class CDNService {
public:
    static CDNService& instance();
    // that the cache corresponds to; "0": none
    std::string getCdnVersion(const std::string& p_contentVersion) const;
    void setCdnVersion(const std::string& p_contentVersion, const std::string& p_value);
    void handleCdnResponse(const std::string& p_contentVersion, const Dynamic& p_json);
};
