#include "game/backend/localization/LocalizationsLoaderCSV.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "game/backend/ServerTime.h"
#include "game/backend/localization/LocalizationHashLoader.h"
#include "game/backend/storage/LocalStorageService.h"

static const std::string FOLDER = "localization_crowdin/", FILE_NAME = "localization.csv", SEPARATOR = "*#*";

LocalizationsLoaderCSV::LocalizationsLoaderCSV() : _localizationHashLoader(make<LocalizationHashLoader>()) {}

void LocalizationsLoaderCSV::loadLang(const std::string& lang, const Callback<>& callback) {
    _lang = toLowerCase(lang);
    _url = FOLDER + toUpperCase(lang) + "/" + FILE_NAME;
    begin(callback, "LocalizationLoaderCSV.checkToLoad");
    _localizationHashLoader->loadHash(_lang, bind(this, &LocalizationsLoaderCSV::onHashLoaded));
}

void LocalizationsLoaderCSV::onHashLoaded(const std::string& hash) {
    MurroError::info("LocalizationsLoaderCSV.onHashLoaded", "localization hash:" + (hash.empty() ? "null" : hash));
    LocalStorageService* cache = LocalStorageService::assets();
    std::string localId = FOLDER + _lang + "/" + (hash.empty() ? "" : hash + "_") + FILE_NAME;
    _url += "?hash=" + (hash.empty() ? formatNumber(ServerTime::getTimestamp()) : hash);
    auto complete = bind(this, &LocalizationsLoaderCSV::onComplete);
    auto failed = bind(this, &LocalizationsLoaderCSV::onFailed);
    if (cache->load(localId, complete, failed, false, "", false, false)) return;
    cache->deleteFile(FOLDER + _lang);             // older texts of this language
    if (!cache->load(_url, complete, failed, true, localId))
        MurroError::error("LocalizationsLoaderCSV.onHashLoaded", "Failed load:" + _lang);
}

void LocalizationsLoaderCSV::onFailed(const LoadError& error) {
    MurroError::error("LocalizationsLoaderCSV.onFailed", "Failed load: " + error.message);
}

LangData LocalizationsLoaderCSV::getLangData() {
    LangData texts;
    for (const std::string& line : split(_resource.getAsString(), "\n")) {
        size_t end = line.find(SEPARATOR);
        if (end != std::string::npos && end > 0) texts[line.substr(0, end)] = line.substr(end + SEPARATOR.size());
    }
    return texts;
}
