#pragma once
#include "base/Callback.h"
#include "game/backend/storage/Resource.h"
#include <string>

struct LoadError;

/// Asks for the list of text files' hashes, always afresh: a file whose hash changed is fetched anew.
class LocalizationHashLoader : public Object {
public:
    /// Calls back with the hash of the language's file, or with "" when there is none.
    void loadHash(const std::string& lang, const Callback<const std::string&>& loadedCallback);

private:
    void onComplete(const Resource& resource);
    void onFailed(const LoadError& error);
    std::string _lang;
    Callback<const std::string&> _loadedCallback;
};
