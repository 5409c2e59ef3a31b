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
    virtual void loadLang(const std::string& lang, const Callback<>& callback) = 0;
    virtual bool isLoaded() const = 0;
};
