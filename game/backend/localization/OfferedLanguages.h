#pragma once
#include <string>
#include <vector>

/// The languages that a player may choose: English, and those that call themselves ready in `login_screen_locas.xml`. What
/// a language lacks is said in English, so nobody would see that he has chosen one without words.
class OfferedLanguages {
public:
    static std::vector<std::string> get(); // in the order of `LocalizationManager::AVAILABLE_LANGS`
};
