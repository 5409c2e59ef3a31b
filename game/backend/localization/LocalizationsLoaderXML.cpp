/*
 * Loads one XML file for a language, with no hash and no fallback to an older file, and reads its
 * texts out of the categories. Parsing waits until getLangData is called, so a damaged file is
 * noticed only then: it gives warnings and fewer texts, not a failed load.
 */
#include "game/backend/localization/LocalizationsLoaderXML.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "game/backend/storage/LocalStorageService.h"
#include <pugixml.hpp>

void LocalizationsLoaderXML::loadLang(const std::string& lang, const Callback<>& callback, const Callback<>& failed) {
    _lang = toLowerCase(lang);
    _url = "localization/XML/" + toUpperCase(lang) + "/localization.xml";
    // Must come before answer(), which binds to the question that begin() makes.
    begin(callback, failed, "LocalizationLoaderXML.checkToLoad");
    LocalStorageService::assets()->load(_url, answer(&LocalizationsLoaderXML::onComplete),
                                        answer(&LocalizationsLoaderXML::onFailed));
}

void LocalizationsLoaderXML::onFailed(const LoadError& error) { fail("LocalizationsLoaderXML.onFailed", error); }

LangData LocalizationsLoaderXML::getLangData() {
    LangData texts;
    if (_resource.isEmpty()) return texts;
    auto broken = [](const std::string& why) { MurroError::warning("LocalizationsLoaderXML.getLangData", why, false); };
    pugi::xml_document document;
    // what stands before a fault is there
    pugi::xml_parse_result result = document.load_string(_resource.getAsString().c_str());
    // Only warns and goes on, since pugixml keeps the nodes it read before the fault.
    if (!result) broken(std::string(result.description()) + " at " + std::to_string(result.offset));
    pugi::xml_node language = document.document_element().child("language");
    if (!language) broken("there is no language element");
    for (pugi::xml_node category : language.children("category"))
        for (pugi::xml_node item : category.children("item")) {
            // An item that is empty or starts with an element ends the reading: the texts gathered
            // so far are returned, and the items after it are left out.
            if (!item.first_child() || item.first_child().type() == pugi::node_element) {
                broken(std::string("item without a text: ") + item.attribute("index").value());
                return texts;
            }
            // Takes just the first child, so text that follows a nested element or comment isn't
            // included.
            texts[item.attribute("index").value()] = item.first_child().value();
        }
    return texts;
}
