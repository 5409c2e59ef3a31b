#pragma once
#include "base/Callback.h"
#include <string>
#include <unordered_map>

using LangData = std::unordered_map<std::string, std::string>; // texts by key

/// Brings the texts of one language.
class ILocalizationsLoader {
public:
    virtual ~ILocalizationsLoader() = default;
    virtual LangData getLangData() = 0;
    /// Without `failed` a language that can't be had is an error, and the game ends with it.
    virtual void loadLang(const std::string& lang, const Callback<>& callback, const Callback<>& failed) = 0;
    virtual bool isLoaded() const = 0;
};
