/*
 * Keeps the state of one request for a language and ends it in success or failure. A derived
 * loader calls begin() first, then starts its loads with callbacks made by answer(), and finishes
 * through onComplete or fail.
 */
#include "game/backend/localization/LocalizationsLoader.h"
#include "client/log/MurroError.h"
#include "game/backend/Session.h"
#include "game/backend/storage/LocalStorageService.h"

void LocalizationsLoader::load(const Callback<>&, const std::string&, bool) {
    MurroError::error("LocalizationsLoader.load", "Use loadLang");
}
void LocalizationsLoader::handleUndefinedRecord() {
    MurroError::warning("LocalizationsLoader.handleUndefinedRecord", "Not supported");
}

void LocalizationsLoader::begin(const Callback<>& callback, const Callback<>& failed, const char* who) {
    // Callbacks from answer() are bound to the old question, so disposing of it silences answers
    // still on their way. The new one must exist before answer() is used.
    if (_question) _question->dispose();
    _question = make<Question>();
    _resource = {};
    _isLoaded = false;
    _loadedLangcallback = callback;
    _failed = failed;
    if (Session::cdn_root.empty()) MurroError::warning(who, "CDN root is null!");
}

void LocalizationsLoader::onComplete(const Resource& resource) {
    _resource = resource;
    _isLoaded = true;
    // Resource and flag are set before, because the listener asks isLoaded(). The member is
    // emptied before the call, so a new request made inside it can store its own callback.
    std::exchange(_loadedLangcallback, {})();
}

void LocalizationsLoader::fail(const char* who, const LoadError& error) {
    std::string text = "Failed load: " + error.message;
    if (!_failed) return MurroError::error(who, text);
    MurroError::warning(who, text, false);
    std::exchange(_failed, {})();
}
