/*
 * Starts from the list of available languages and drops those that an embedded XML file does not
 * mark as ready; the file is parsed anew at each call.
 */
#include "game/backend/localization/OfferedLanguages.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/storage/EmbeddedData.h"
#include <pugixml.hpp>

std::vector<std::string> OfferedLanguages::get() {
    pugi::xml_document document;
    document.load_string(EmbeddedData::instance()->getAsString("assets/langs/login_screen_locas.xml").c_str());
    pugi::xml_node texts = document.document_element().child("langs");
    std::vector<std::string> offered = LocalizationManager::AVAILABLE_LANGS;
    std::erase_if(offered, [&](const std::string& lang) {
        // A language without an entry gives an empty node, whose attribute reads as false, so it
        // is dropped unless it is the first one.
        bool isReady = texts.find_child_by_attribute("language", "id", lang.c_str()).attribute("ready").as_bool();
        return !isReady && lang != LocalizationManager::AVAILABLE_LANGS.front();
    });
    return offered;
}
