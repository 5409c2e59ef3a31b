#include "game/backend/localization/LocalizationsLoader.h"
#include "client/log/MurroError.h"
#include "game/backend/Session.h"

void LocalizationsLoader::load(const Callback<>&, const std::string&, bool) {
    MurroError::error("LocalizationsLoader.load", "Use loadLang");
}
void LocalizationsLoader::handleUndefinedRecord() {
    MurroError::warning("LocalizationsLoader.handleUndefinedRecord", "Not supported");
}

void LocalizationsLoader::begin(const Callback<>& callback, const char* who) {
    _resource = {};
    _isLoaded = false;
    _loadedLangcallbacks.push_back(callback);
    if (Session::cdn_root.empty()) MurroError::warning(who, "CDN root is null!");
}

void LocalizationsLoader::onComplete(const Resource& resource) {
    _resource = resource;
    _isLoaded = true;
    while (!_loadedLangcallbacks.empty()) {
        Callback<> last = _loadedLangcallbacks.back();
        _loadedLangcallbacks.pop_back();
        last();
    }
}
