#pragma once
#include "base/Callback.h"
#include "engine/textures/GTextureShare.h"
#include <string>

struct LoadError;
struct Resource;

/// Fetches the three files of a skeleton, one after the other: atlas text, document, picture. It holds a share of the
/// texture, which clips may go on showing.
class BulkAssetLoader : public Object {
public:
    BulkAssetLoader(const std::string& label, const std::string& url, const Callback<>& complete,
                    const Callback<>& failed)
        : _label(label), _url_string(url), _completeCallback(complete), _failedCallback(failed) {}
    /// For files that are in memory already: nothing is loaded and nobody called.
    void setData(const std::string& atlas, GTexture* texture, const std::string& json);
    void load() { loadAtlas(); }
    void hurry();

    const std::string& getLabel() const { return _label; }
    const std::string& getId() const { return _url_string; }
    const std::string& getAtlasData() const { return _atlasData; }
    const std::string& getJsonData() const { return _jsonData; }
    GTexture* getTexture() const { return _texture.get(); }

protected:
    void onDispose() override;

private:
    void loadAtlas();
    void atlasLoaded(const Resource& resource);
    void loadJson();
    void jsonLoaded(const Resource& resource);
    void loadGfx();
    void gfxLoaded(const Resource& resource);
    void textureReady(GTexture* texture);
    void loadFailed(const LoadError& error);
    void request(const char* extension, void (BulkAssetLoader::*loaded)(const Resource&));
    void dispatchReady();
    void dispatchFailed();

    std::string _label, _url_string, _atlasData, _jsonData;
    GTextureShare _texture;
    Callback<> _completeCallback, _failedCallback;
};
