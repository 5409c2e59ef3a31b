#pragma once
#include "game/backend/localization/LocalizationsLoader.h"

/// Texts as an XML file of categories and items.
class LocalizationsLoaderXML : public LocalizationsLoader {
public:
    void loadLang(const std::string& lang, const Callback<>& callback, const Callback<>& failed) override;
    LangData getLangData() override;

private:
    void onFailed(const LoadError& error);
};
