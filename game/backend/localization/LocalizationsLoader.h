#pragma once
#include "client/AbstractGameObject.h"
#include "game/backend/loaders/IBaseLoader.h"
#include "game/backend/localization/ILocalizationsLoader.h"
#include "game/backend/storage/Resource.h"
#include <string>
#include <utility>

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
    void begin(const Callback<>& callback, const Callback<>& failed, const char* who);
    void onComplete(const Resource& resource);
    void fail(const char* who, const LoadError& error);
    /// For what is asked now: when another language is asked for meanwhile, nobody hears the answer.
    template<class T, class... Args> Callback<Args...> answer(void (T::*method)(Args...)) {
        return bind(_question.get(),
                    [this, method](Args... args) { (static_cast<T*>(this)->*method)(std::forward<Args>(args)...); });
    }
    std::string _lang, _url;
    Resource _resource;
    bool _isLoaded = false;

private:
    struct Question : Object {};
    Ref<Question> _question;
    Callback<> _loadedLangcallback, _failed;
};
