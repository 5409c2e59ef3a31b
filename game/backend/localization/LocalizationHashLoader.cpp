/*
 * Fetches the list of hashes and picks the line of one language. The language and the callback are
 * kept in members until the answer comes, so one object serves one request at a time. A failed
 * load, a missing line and an unusable hash all end in a call with "", so the caller need not tell
 * them apart.
 */
#include "game/backend/localization/LocalizationHashLoader.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "game/backend/ServerTime.h"
#include "game/backend/storage/LocalStorageService.h"
#include <algorithm>

static const std::string FILE_ID = "localization_crowdin/hash_file.csv";

void LocalizationHashLoader::loadHash(const std::string& lang, const Callback<const std::string&>& loadedCallback) {
    _lang = lang;
    _loadedCallback = loadedCallback;
    // The kept copy goes first, and the time in the address makes each request differ from the
    // last, so that no old list answers. `newId` keeps the file's name free of that query.
    LocalStorageService::assets()->deleteFile(FILE_ID);
    LocalStorageService::assets()->load(FILE_ID + "?hash=" + formatNumber(ServerTime::getTimestamp()),
                                        bind(this, &LocalizationHashLoader::onComplete),
                                        bind(this, &LocalizationHashLoader::onFailed), {.newId = FILE_ID});
}

void LocalizationHashLoader::onComplete(const Resource& resource) {
    std::string hash, name = "/localization.csv";
    for (const std::string& line : split(resource.getAsString(), "\n")) {
        // For "cz" the line "cz/localization.csv,ab12" gives "ab12"; the folder may also be in
        // capitals. Lines without a comma are passed over, and the first match wins.
        size_t comma = line.find(',');
        std::string file = line.substr(0, comma);
        if (comma == std::string::npos || (file != _lang + name && file != toUpperCase(_lang) + name)) continue;
        hash = line.substr(comma + 1);
        break;
    }
    // It becomes part of a file's name.
    if (!std::all_of(hash.begin(), hash.end(), [](unsigned char c) { return std::isalnum(c); })) {
        MurroError::warning("LocalizationHashLoader.onComplete", "unusable hash: " + hash, false);
        hash.clear();
    }
    _loadedCallback(hash);
}

void LocalizationHashLoader::onFailed(const LoadError& error) {
    MurroError::warning("LocalizationHashLoader.onFailed", "Failed load hashlist: " + error.message, true,
                        error.message);
    _loadedCallback("");
}
