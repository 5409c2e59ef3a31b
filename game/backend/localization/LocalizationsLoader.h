#pragma once
#include "client/AbstractGameObject.h"
#include "game/backend/loaders/IBaseLoader.h"
#include "game/backend/localization/ILocalizationsLoader.h"
#include "game/backend/storage/Resource.h"
#include <string>
#include <vector>

struct LoadError;

/// What both kinds of text loader have in common. They stand among the tables, but load by language.
class LocalizationsLoader : public AbstractGameObject, public IBaseLoader, public ILocalizationsLoader {
public:
    // an error: use loadLang
    void load(const Callback<>& callback, const std::string& url, bool preferEmbedded) override;
    void process() override {}
    std::string name() const override { return "localizations"; }
    bool exists(int) const override { return false; }
    void setStrict(int) override {}
    void handleUndefinedRecord() override;
    bool isLoaded() const override { return _isLoaded; }

protected:
    void begin(const Callback<>& callback, const char* who);
    void onComplete(const Resource& resource);
    std::string _lang, _url;
    Resource _resource;
    bool _isLoaded = false;

private:
    std::vector<Callback<>> _loadedLangcallbacks;
};
