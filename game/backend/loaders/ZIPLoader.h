#pragma once
#include "client/AbstractGameObject.h"
#include "client/signals/BaseSignal.h"
#include "game/backend/storage/Resource.h"
#include <string>
#include <vector>

struct LoadError;

/// Fetches all tables as one archive and puts each where its loader looks for it: into the cache, and into memory until
/// this loader goes.
class ZIPLoader : public AbstractGameObject {
public:
    static inline const std::string QUARN_ZIP = "quarn.zip";
    static constexpr size_t MOST_BYTES = 16u << 20; // unpacked; no world comes near it

    Signal1<ZIPLoader*> onLoaded, onFailed;
    void loadUrl(const std::string& path);
    bool isLoaded() const { return _loaded; }
    bool isLoading() const { return _isLoading; }
    std::string getId() const { return _filePath; }

    struct Entry {
        std::string name, content;
    };
    /// Unpacks an archive; throws std::runtime_error when it is damaged, empty or too large.
    static std::vector<Entry> unpack(const std::string& bytes);

protected:
    void dispose_protected() override;

private:
    void onComplete(const Resource& resource);
    void onFail(const LoadError& error);
    void store(const std::vector<Entry>& entries);
    void finish();
    std::string _filePath;
    std::vector<std::string> _inMemory; // ids of the tables
    bool _loaded = false, _isLoading = false;
    int _unwritten = 0;
};
