#include "game/backend/localization/OfferedLanguages.h"
#include "game/backend/localization/LocalizationManager.h"

std::vector<std::string> OfferedLanguages::get() {
    constexpr const char* LONG_TEXT = "CLMA01"; // never the same in two languages
    const std::vector<std::string>& all = LocalizationManager::AVAILABLE_LANGS;
    std::optional<std::string> english = LocalizationManager::getEmbeddedLoca(LONG_TEXT, all.front());
    std::vector<std::string> offered = all;
    std::erase_if(offered, [&](const std::string& lang) {
        return lang != all.front() && LocalizationManager::getEmbeddedLoca(LONG_TEXT, lang) == english;
    });
    return offered;
}
