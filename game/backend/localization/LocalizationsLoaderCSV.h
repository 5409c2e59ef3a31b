#pragma once
#include "game/backend/localization/LocalizationsLoader.h"

class LocalizationHashLoader;

/// Texts as lines of key and text, kept in the cache under their hash.
class LocalizationsLoaderCSV : public LocalizationsLoader {
public:
    void loadLang(const std::string& lang, const Callback<>& callback, const Callback<>& failed) override;
    LangData getLangData() override;

private:
    void onHashLoaded(const std::string& hash);
    void readKept(const Resource& resource);
    void fetch(const LoadError&); // there is no usable file in the cache
    void arrived(const Resource& resource);
    void useOlder(const LoadError& error);
    void onFailed(const LoadError& error);
    std::vector<std::string> getOlderIds() const;
    std::string _localId;
    Ref<LocalizationHashLoader> _localizationHashLoader;
};
