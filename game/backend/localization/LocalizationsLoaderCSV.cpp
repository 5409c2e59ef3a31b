/*
 * Gets the texts of a language in steps, each of which falls back to the next: ask for the hash,
 * try the cached file of that hash, fetch it, and at last use an older file. The hash is part of
 * the cached name, so changed texts are looked for under a new name and the outdated file isn't
 * mistaken for them. Each step is passed on by answer(), so a new request for another language
 * breaks off the chain.
 */
#include "game/backend/localization/LocalizationsLoaderCSV.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/files/GFileSystem.h"
#include "game/backend/ServerTime.h"
#include "game/backend/localization/LocalizationHashLoader.h"
#include "game/backend/storage/LocalStorageService.h"

static const std::string FOLDER = "localization_crowdin/", FILE_NAME = "localization.csv", SEPARATOR = "*#*",
                         SIZE = "texts_size_"; // and the language: in bytes

void LocalizationsLoaderCSV::loadLang(const std::string& lang, const Callback<>& callback, const Callback<>& failed) {
    // The cache folder and the hash request use small letters, the address capitals.
    _lang = toLowerCase(lang);
    _url = FOLDER + toUpperCase(lang) + "/" + FILE_NAME;
    begin(callback, failed, "LocalizationLoaderCSV.checkToLoad");
    _localizationHashLoader = make<LocalizationHashLoader>();
    _localizationHashLoader->loadHash(_lang, answer(&LocalizationsLoaderCSV::onHashLoaded));
}

void LocalizationsLoaderCSV::onHashLoaded(const std::string& hash) {
    MurroError::info("LocalizationsLoaderCSV.onHashLoaded", "localization hash:" + (hash.empty() ? "null" : hash));
    // For "cz" and hash "ab12" the name is "localization_crowdin/cz/ab12_localization.csv";
    // without a hash the "ab12_" is left out.
    _localId = FOLDER + _lang + "/" + (hash.empty() ? "" : hash + "_") + FILE_NAME;
    // A known hash keeps the address the same for the same texts. Without one the time makes it
    // new, so that no outdated answer is reused.
    _url += "?hash=" + (hash.empty() ? formatNumber(ServerTime::getTimestamp()) : hash);
    auto failed = answer(&LocalizationsLoaderCSV::fetch);
    // Looks only in the cache, where a missing file is nothing unusual and isn't tracked. If load
    // returns false, the fetch is started here; otherwise a failure leads to it through the
    // callback.
    if (!LocalStorageService::assets()->load(_localId, answer(&LocalizationsLoaderCSV::readKept), failed,
                                             {.loadFromRemoteEnabled = false, .trackFail = false}))
        fetch({});
}

/// Half of the texts look like all of them: only their size tells.
void LocalizationsLoaderCSV::readKept(const Resource& resource) {
    int size = PersistentStorageService::instance().getInt(SIZE + _lang);
    // With a size of 0 there is nothing to compare, and the file is accepted. A file of another
    // size is fetched again under the same name.
    if (size == 0 || size == int(resource.bytes.size())) onComplete(resource);
    else fetch({});
}

void LocalizationsLoaderCSV::fetch(const LoadError&) {
    LocalStorageService::assets()->load(_url, answer(&LocalizationsLoaderCSV::arrived),
                                        answer(&LocalizationsLoaderCSV::useOlder), {.newId = _localId});
}

void LocalizationsLoaderCSV::arrived(const Resource& resource) {
    // Older files go only now that the new one is here; until then useOlder may need them. That
    // leaves one file for the language, so one stored size is enough.
    for (const std::string& older : getOlderIds()) LocalStorageService::assets()->deleteFile(older);
    PersistentStorageService::instance().setInt(SIZE + _lang, int(resource.bytes.size()));
    onComplete(resource);
}

/// Yesterday's texts are better than none.
void LocalizationsLoaderCSV::useOlder(const LoadError& error) {
    std::vector<std::string> older = getOlderIds();
    if (older.empty()) return onFailed(error);
    MurroError::warning("LocalizationsLoaderCSV.useOlder", older.back() + ": " + error.message, false);
    // Takes the last file listed, from the cache alone. Its size isn't compared, as the stored
    // size is kept by language and not by file.
    LocalStorageService::assets()->load(older.back(), answer(&LocalizationsLoaderCSV::onComplete),
                                        answer(&LocalizationsLoaderCSV::onFailed), {.loadFromRemoteEnabled = false});
}

/// Other files of this language in the cache.
std::vector<std::string> LocalizationsLoaderCSV::getOlderIds() const {
    std::string folder = FOLDER + _lang;
    std::vector<std::string> ids;
    for (const std::string& name : GFileSystem::getDirectoryListing(LocalStorageService::assets()->resolvePath(folder)))
        if (std::string id = folder + "/" + name; id != _localId) ids.push_back(id);
    return ids;
}

void LocalizationsLoaderCSV::onFailed(const LoadError& error) { fail("LocalizationsLoaderCSV.onFailed", error); }

LangData LocalizationsLoaderCSV::getLangData() {
    LangData texts;
    for (const std::string& line : split(_resource.getAsString(), "\n")) {
        // Only the first separator splits the line, so a later one stays in the text.
        // "KEY*#*Hello" ends its key at 3, and the text starts at 6. Lines without a separator or
        // with an empty key are skipped, and a repeated key keeps its last text.
        size_t end = line.find(SEPARATOR);
        if (end != std::string::npos && end > 0) texts[line.substr(0, end)] = line.substr(end + SEPARATOR.size());
    }
    return texts;
}
