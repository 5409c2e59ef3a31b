/*
 * Holds the texts of the current language in one shared state and answers lookups by key. load()
 * only sets the loaders going and reports when they are done; the texts are taken over by
 * initLangData, which trans calls when it finds the loaders ready. A lookup goes through the
 * loaders' texts in order, then through the shipped ones in the wanted language, then in English.
 * Loaded texts count only while _loadedLang equals _lang, so setLang alone switches to the shipped
 * texts until a load has followed.
 */
#include "game/backend/localization/LocalizationManager.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "client/utils/NumberFormatUtil.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/storage/EmbeddedData.h"
#include "host/services/IDevConsole.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <pugixml.hpp>

const std::vector<std::string> LocalizationManager::AVAILABLE_LANGS = {
    "EN", "SK", "CZ", "DE", "DK", "ES", "FR", "HU", "IT", "NL", "PL", "PT", "RO", "SE", "FI", "TR", "BG", "GR", "RU"};

namespace {

struct State {
    // Weak, because the loaders belong to the caller. One that is gone counts as not loaded.
    std::vector<WeakRef<ILocalizationsLoader>> loaders;
    std::vector<LangData> langData;
    std::map<std::string, LangData> embedded; // by language
    Callback<> callback, failed;
    // False from the start of a load until its texts are taken over; `langData` may still hold
    // earlier ones meanwhile.
    bool wasLoaded = false;
};

State& state() {
    // Never deleted, so that it can still be used while static objects are destroyed at exit.
    static auto* made = new State;
    return *made;
}

void readEmbedded(std::map<std::string, LangData>& texts) {
    pugi::xml_document document;
    std::string xml = EmbeddedData::instance()->getAsString("assets/langs/login_screen_locas.xml");
    if (!document.load_string(xml.c_str()))
        MurroError::warning("LocalizationManager", "login_screen_locas.xml is broken", false);
    // A missing element gives an empty node in pugixml, over which the loops simply do nothing.
    // For a repeated index the last text stays.
    for (pugi::xml_node language : document.document_element().child("langs").children("language"))
        for (pugi::xml_node item : language.children("item"))
            texts[language.attribute("id").value()][item.attribute("index").value()] = item.child_value();
}

} // namespace

std::string LocalizationManager::trans(const std::string& str, const Replacements& replace, bool meta,
                                       const std::string& lang, const std::optional<std::string>& notFoundString) {
    if (str.empty()) return "?[ NULL ]?";
    if (DevConsoleFactory::getDevConsole()->getTESTER_loca_codes()) return str;
    // The takeover waits for the first lookup after loading. While a load for the same language is
    // still under way, the earlier texts go on answering.
    if (!state().wasLoaded && isAllLoaded()) initLangData();
    std::optional<std::string> text;
    if (_loadedLang == _lang)
        for (const LangData& texts : state().langData)
            if (auto found = texts.find(str); found != texts.end()) {
                // The first loader that has the key wins, even with an empty text. Such a text
                // isn't looked up among the shipped ones, but ends as not found below.
                text = found->second;
                break;
            }
    if (!text) text = getEmbeddedLoca(str, lang);
    if (text && !text->empty()) return processString(*text, replace, meta);
    return notFoundString ? *notFoundString : "??" + str + "??";
}

std::string LocalizationManager::processString(std::string txt, const Replacements& replace, bool meta) {
    if (!replace.empty()) {
        // Greek and Cyrillic letters that look the same
        txt = replaceAll(replaceAll(txt, "ΧΧΧ", "XXX"), "ХХХ", "XXX");
        // Each value takes the first "XXX" still left, so the order counts: "XXX of XXX" with 3
        // and 5 gives "3 of 5". Places without a value stay, and values without a place are
        // dropped.
        for (const Dynamic& value : replace) txt = StringUtils::replaceFirst(txt, "XXX", value.toText("null"));
    }
    if (txt.find("@@@") != std::string::npos) txt = replaceAll(txt, "@@@", meta ? "\n" : " ");
    return txt.find("…") == std::string::npos ? txt : replaceAll(txt, "…", "...");
}

std::string LocalizationManager::transToUpperCase(const std::string& str, const Replacements& replace, bool meta,
                                                  const std::string& lang, bool p_upperCaseWhole) {
    if (p_upperCaseWhole) return toUpperCase(trans(str, replace, meta, lang));
    // The text is put in capitals while "XXX" still stands in it, which capitals don't change;
    // only then are the replacements filled in, so that they keep their case.
    return processString(toUpperCase(trans(str, {}, meta, lang)), replace, meta);
}

std::string LocalizationManager::formatTime(int p_value, int p_max_hrs) {
    p_value = std::max(0, p_value); // it is over
    // A limit of 0 means 100 hours. The product is made in 64 bits, so that a huge limit can't
    // overflow. Days are rounded up: 360000 seconds are 4.17 days and show as 5, while 359999
    // still gives "99:59:59".
    if (p_value >= int64_t(p_max_hrs ? p_max_hrs : 100) * 3600)
        return LanguageFormat::counted("SHME55", int(std::ceil(p_value / 86400.0)));
    auto two = [](int value) { return (value <= 9 ? "0" : "") + formatNumber(value); };
    return two(p_value / 3600) + ":" + two(p_value / 60 % 60) + ":" + two(p_value % 60);
}

// Languages

std::string LocalizationManager::getKnownLang(const std::string& p_value) {
    // Without a "-" the whole value is taken. "cs-CZ" is cut to "CS", which the table below turns
    // into "CZ".
    std::string lang = toUpperCase(p_value.substr(0, p_value.find('-')));
    static const std::map<std::string, std::string> OURS = {{"CS", "CZ"}, {"DA", "DK"}, {"SV", "SE"}, {"EL", "GR"}};
    if (auto ours = OURS.find(lang); ours != OURS.end()) lang = ours->second;
    return contains(AVAILABLE_LANGS, lang) ? lang : AVAILABLE_LANGS[0];
}

std::string LocalizationManager::setLang(const std::string& p_value) {
    _lang = getKnownLang(p_value);
    // Saves the known language, not the one asked for, so that an unknown wish is stored as "EN".
    PersistentStorageService::instance().setString("settings_lang", _lang);
    return _lang;
}

void LocalizationManager::changeLang(const std::string& p_lang) {
    // The check for an empty _lang matters when p_lang is empty too: they are equal, but a
    // language still has to be chosen.
    if (p_lang != _lang || _lang.empty()) setLang(p_lang); // a device may speak what nobody here does
}

std::optional<std::string> LocalizationManager::getEmbeddedLoca(const std::string& p_code, const std::string& p_lang) {
    std::map<std::string, LangData>& texts = state().embedded;
    if (texts.empty()) readEmbedded(texts);
    std::string lang = toUpperCase(!p_lang.empty() ? p_lang : _lang);
    // English is the second try for a single key as well, not just for a language that is missing
    // altogether.
    for (const std::string& tried : {lang, AVAILABLE_LANGS[0]})
        if (auto found = texts.find(tried); found != texts.end())
            if (auto text = found->second.find(p_code); text != found->second.end()) return text->second;
    return std::nullopt;
}

// Loading

void LocalizationManager::load(const std::vector<ILocalizationsLoader*>& p_loaders, const std::string& p_lang,
                               const Callback<>& p_callback, bool p_foceLoad, const Callback<>& p_failed) {
    State& s = state();
    // Calls back at once and leaves the loaders alone when the texts of this language are already
    // taken over.
    if (!p_foceLoad && s.wasLoaded && _loadedLang == p_lang) return p_callback();
    // Makes trans look out for the new texts. `langData` isn't cleared here, so that a failed load
    // leaves the earlier ones in place.
    s.wasLoaded = false;
    s.callback = p_callback;
    s.failed = p_failed;
    s.loaders.assign(p_loaders.begin(), p_loaders.end());
    Callback<> failed = p_failed ? bind([] {
        // Copied first because stopLoading empties the one in the state. It is called last, so it
        // may start another load without having that one stopped.
        Callback<> failed = state().failed;
        stopLoading();
        failed();
    })
                                 : Callback<>();
    // Runs over the caller's list, since a failure inside loadLang would clear the one in the
    // state. State is complete by now, so a loader may also answer within the call.
    for (ILocalizationsLoader* loader : p_loaders)
        loader->loadLang(p_lang, bind(&LocalizationManager::checkAllLoaded), failed);
}

void LocalizationManager::stopLoading() {
    State& s = state();
    s.callback = s.failed = {};
    s.loaders.clear();
    // Earlier texts count as loaded again, so that they go on answering if their language is still
    // the current one.
    s.wasLoaded = !s.langData.empty();
}

bool LocalizationManager::isAllLoaded() {
    const auto& loaders = state().loaders;
    // Without the check for an empty list, all_of would be true and initLangData would replace the
    // texts with nothing.
    return !loaders.empty() &&
           std::all_of(loaders.begin(), loaders.end(), [](const auto& loader) { return loader && loader->isLoaded(); });
}

void LocalizationManager::checkAllLoaded() {
    // Each loader reports here, and the callback runs once none is outstanding. A copy is called,
    // because the callback may start or stop a load and so overwrite the original.
    if (isAllLoaded()) Callback<>(state().callback)();
}

void LocalizationManager::initLangData() {
    State& s = state();
    if (s.wasLoaded || !isAllLoaded()) return;
    s.wasLoaded = true;
    // Takes the language set now, not the one given to load(), so both must be the same by the
    // time of the first lookup.
    _loadedLang = _lang;
    s.langData.clear();
    // The loaders can be used without a check, as isAllLoaded has just found them alive. Their
    // order decides whose text wins in trans.
    for (const auto& loader : s.loaders) s.langData.push_back(loader->getLangData());
}

// The shipped texts stay, as they don't depend on the language: lookups after this find their
// English part.
void LocalizationManager::clear() {
    State& s = state();
    s.langData.clear();
    s.loaders.clear();
    s.callback = s.failed = {};
    s.wasLoaded = false;
    _lang = _loadedLang = "";
}
