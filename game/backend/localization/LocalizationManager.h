#pragma once
#include "base/Dynamic.h"
#include "game/backend/localization/ILocalizationsLoader.h"
#include <optional>
#include <string>
#include <vector>

/// All texts that players see, by key, in their language. Until the language's own file is here, and for keys that it
/// lacks, the shipped texts of the login screens answer.
class LocalizationManager {
public:
    static const std::vector<std::string> AVAILABLE_LANGS; // the first is the default
    static inline const std::string LANG_CODE = "LANG"; // key of a language's own name

    using Replacements = std::vector<Dynamic>;
    /// "XXX" in a text gives way to the replacements, "@@@" to a line break, or to a blank without `meta`. `lang` names
    /// the language of the shipped texts. A key without text gives "??KEY??" unless `notFoundString` says otherwise.
    static std::string trans(const std::string& str, const Replacements& replace = {}, bool meta = true,
                             const std::string& lang = "", const std::optional<std::string>& notFoundString = {});
    /// With `p_upperCaseWhole` off the replacements stay as they are.
    static std::string transToUpperCase(const std::string& str, const Replacements& replace = {}, bool meta = true,
                                        const std::string& lang = "", bool p_upperCaseWhole = true);
    /// Seconds as "01:02:05"; from so many hours on as a number of days.
    static std::string formatTime(int p_value, int p_max_hrs = 100);
    static std::string processString(std::string txt, const Replacements& replace = {}, bool meta = true);

    /// Until the texts are here, and when they can't be had (`p_failed`), those that were there stay.
    static void load(const std::vector<ILocalizationsLoader*>& p_loaders, const std::string& p_lang,
                     const Callback<>& p_callback, bool p_foceLoad, const Callback<>& p_failed = {});
    static void stopLoading(); // nobody is called any more
    static bool isAllLoaded();
    static void initLangData();
    static std::optional<std::string> getEmbeddedLoca(const std::string& p_code, const std::string& p_lang = "");
    static const std::string& getLang() { return _lang; }
    static std::string getKnownLang(const std::string& p_value); // "pt-BR": "PT"; unknown: "EN"
    static std::string setLang(const std::string& p_value); // to the known one
    static void changeLang(const std::string& p_lang);
    static void clear();

private:
    static void checkAllLoaded();
    static inline std::string _lang, _loadedLang;
};
