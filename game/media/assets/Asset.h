#pragma once
#include "client/signals/BaseSignal.h"
#include "game/backend/storage/Resource.h"
#include <string>

struct LoadError;

/// One file that the game loads on demand and turns into something usable. Assets are shared by id through the
/// `AssetManager`. Each load ends in exactly one of `onLoaded` and `onFailed`. Whoever wants an asset loads it, however
/// often that has failed before.
class Asset : public Object {
public:
    Asset(std::string id, std::string source);
    const std::string& getId() const { return id; }
    void setAssetsPath(const std::string& path) { assetPath = path; } // the folder below "mobile/"
    std::string getFilePath() const { return "mobile/" + assetPath + source + fileExtension; }
    bool isLoading() const { return _loading; }
    bool isLoaded() const { return _loaded; } // usable
    bool isFailed() const { return _failed; }
    /// `load` has something to do: it isn't here, or what came can't be used.
    virtual bool isWanting() const { return !_loaded; }
    void load();
    virtual std::string toString() const;

    int users = 0; // screens, popups and mines that show it now
    Signal1<Asset*> onLoaded;
    Signal1<Asset*> onFailed;
    static int64_t bytes_downloaded, bytes_cached;

protected:
    virtual void onResource(const Resource& resource) { finish(true); } // ends in `finish`, or in `refetch`
    virtual void onLoaderFailed(const LoadError&) { finish(false); }
    /// What came can't be used: it is asked for once more. False the second time.
    bool refetch();
    void finish(bool success);
    void onDispose() override;

    std::string id, source, assetPath, fileExtension;
    bool _loading = false, _loaded = false, _failed = false;
};
