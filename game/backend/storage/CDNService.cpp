#include "game/backend/storage/CDNService.h"
#include "base/Numbers.h"
#include "client/Config.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "game/backend/JsonValues.h"
#include "game/backend/storage/LocalStorageService.h"

CDNService& CDNService::instance() {
    static CDNService made;
    return made;
}

std::string CDNService::getCdnVersion(const std::string& p_contentVersion) const {
    return PersistentStorageService::instance().getString("cdn_version_" + p_contentVersion, "0");
}

void CDNService::setCdnVersion(const std::string& p_contentVersion, const std::string& p_value) {
    if (p_contentVersion.empty()) MurroError::warning("setCdnVersion", "p_contentVersion=null", false);
    else PersistentStorageService::instance().setString("cdn_version_" + p_contentVersion, p_value);
}

void CDNService::handleCdnResponse(const std::string& p_contentVersion, const Dynamic& p_json) {
    for (const char* field : {"from_version", "to_version", "file_changes"})
        if (!p_json.has(field)) return MurroError::warning("handleCdnResponse", std::string("!") + field, false);
    PersistentStorageService& settings = PersistentStorageService::instance();
    LocalStorageService* cache = LocalStorageService::assets();
    std::string client = getCdnVersion(p_contentVersion), server = p_json["to_version"].toText();
    MurroError::info("CDN: client - " + client + " (" + p_contentVersion + "), server - " + server);
    std::string last = settings.getString("environment"), current = Config::BUILD_TYPE;
    bool allDeleted = true;
    if (!settings.getString("force_delete_cache").empty()) {
        MurroError::warning("CDNService.handleCdnResponse", "CDN: delete all forced");
        cache->deleteContent();
    } else if (current != last) {
        MurroError::info("CDN: delete all cache (environment) last: " + (last.empty() ? "null" : last) +
                         " current: " + current);
        cache->deleteContent();
    } else if (p_json["from_version"].toText() == "0") {
        MurroError::info("CDN: delete all cache from_version=0");
        cache->deleteContent();
    } else {
        int count = 0;
        for (const Dynamic& entry : readList(p_json["file_changes"])) {
            std::string path = entry["file_path"].toText();
            if (path.empty() || !cache->hasOnLocal(path)) continue;
            if (!cache->deleteFile(path)) {
                allDeleted = false;
                continue;
            }
            ++count;
            MurroError::info("CDN: deleted file: " + path);
        }
        if (count) MurroError::info("CDN: deleted " + formatNumber(count) + " changed files");
    }
    settings.setString("environment", current);
    settings.setString("force_delete_cache", "");
    // With an old file left the device stays at its version, and the next profile names that file again.
    if (client != server && allDeleted) setCdnVersion(p_contentVersion, server);
}
