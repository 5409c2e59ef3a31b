/*
 * Declares a loadable file and its text and picture kinds: the base keeps the state and the
 * listeners, the derived classes turn the bytes into their content.
 */
#pragma once
#include "base/Object.h"
#include "engine/GCallback.h"
#include "engine/textures/GBitmap.h"
#include <string>

class GAssetManager;

/// A file that the engine loads. Both lists get the asset.
class GAsset : public Object {
public:
    GAsset(GAssetManager* manager, std::string url, std::string id);
    const std::string& getId() const { return _id; }
    const std::string& getUrl() const { return _url; }
    virtual bool isLoading() const { return _loading; }
    virtual bool isLoaded() const { return _loaded; }
    GCallback1<GAsset*> onLoaded;
    GCallback1<GAsset*> onFailed;
    virtual void load();

protected:
    void onDispose() override;
    virtual void dataLoaded(std::string bytes) = 0; // ends in loadingDone or loadingFailed
    void loadingDone();
    void loadingFailed(const std::string& reason);
    // Weak, because the manager holds its assets by Ref; a strong reference back would keep both
    // alive.
    WeakRef<GAssetManager> _manager;
    std::string _id, _url;
    // Never both true. Both are false before the first load and after a failure.
    bool _loading = false, _loaded = false;
};

class GTextAsset : public GAsset {
public:
    using GAsset::GAsset;
    const std::string& getText() const { return _text; }

protected:
    void dataLoaded(std::string bytes) override;
    std::string _text;
};

class GImageAsset : public GAsset {
public:
    using GAsset::GAsset;
    // Null until a picture has been decoded.
    GBitmap* getBitmap() const { return _bitmap.get(); }

protected:
    void dataLoaded(std::string bytes) override;
    Ref<GBitmap> _bitmap;
};
