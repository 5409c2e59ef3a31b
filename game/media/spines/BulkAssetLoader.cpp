/*
 * Fetches the files of a skeleton as a chain of callbacks: each handler keeps its result and
 * requests the next file, until dispatchReady or dispatchFailed ends the chain. An answer may come
 * inside the request itself, so the whole chain can run within load. The url names the files,
 * while the label names the texture in the texture manager.
 */
#include "game/media/spines/BulkAssetLoader.h"
#include "client/log/MurroError.h"
#include "engine/textures/GTextureManager.h"
#include "game/backend/storage/LocalStorageService.h"

void BulkAssetLoader::setData(const std::string& atlas, GTexture* texture, const std::string& json) {
    _atlasData = atlas;
    _texture = GTextureShare(texture);
    _jsonData = json;
}

void BulkAssetLoader::request(const char* extension, void (BulkAssetLoader::*loaded)(const Resource&)) {
    Ref<BulkAssetLoader> alive(this); // files in memory answer at once, and the answer may end this loader
    // With the url "a/b" and ".atlas" this asks for "a/b.atlas". When load returns false, the
    // failure is reported from here.
    if (!LocalStorageService::assets()->load(_url_string + extension, bind(this, loaded),
                                             bind(this, &BulkAssetLoader::loadFailed)))
        dispatchFailed();
}

void BulkAssetLoader::hurry() {
    // Which of the files is under way isn't tracked, so all of them are named.
    for (const char* extension : {".atlas", ".json", ".png"})
        LocalStorageService::assets()->hurry(_url_string + extension);
}

void BulkAssetLoader::loadAtlas() { request(".atlas", &BulkAssetLoader::atlasLoaded); }

void BulkAssetLoader::atlasLoaded(const Resource& resource) {
    _atlasData = resource.getAsString();
    // An empty text ends the chain as a failure, and the files after it are never requested.
    if (!_atlasData.empty()) {
        loadJson();
        return;
    }
    MurroError::info("BulkAssetLoader.atlasLoaded: Atlas is empty/null " + _url_string +
                     " is null: " + (resource.isEmpty() ? "true" : "false"));
    dispatchFailed();
}

void BulkAssetLoader::loadJson() { request(".json", &BulkAssetLoader::jsonLoaded); }

void BulkAssetLoader::jsonLoaded(const Resource& resource) {
    _jsonData = resource.getAsString();
    if (!_jsonData.empty()) {
        loadGfx();
        return;
    }
    MurroError::info("BulkAssetLoader.jsonLoaded: Json is empty/null " + _url_string +
                     " is null: " + (resource.isEmpty() ? "true" : "false"));
    dispatchFailed();
}

void BulkAssetLoader::loadGfx() { request(".png", &BulkAssetLoader::gfxLoaded); }

void BulkAssetLoader::gfxLoaded(const Resource& resource) {
    // A texture already known by this label is shared instead of made twice, and the fetched
    // picture goes unused. Otherwise a decoded bitmap becomes a texture right here, and undecoded
    // data goes to createTextureLater, which reports to textureReady.
    if (GTexture* known = GTextureManager::getTexture(_label)) {
        MurroError::warning("BulkAssetLoader.onImageReady",
                            "Texture " + _label + " already exists! url: " + _url_string);
        _texture = GTextureShare::found(known);
        dispatchReady();
    } else if (resource.bitmap) {
        textureReady(GTextureManager::createTexture(_label, *resource.bitmap));
    } else {
        GTextureManager::createTextureLater(_label, resource.getAsString(), 1,
                                            bind(this, &BulkAssetLoader::textureReady));
    }
}

/// A picture that can't be read is fetched once more; without one the figure has failed, and its user shows another.
void BulkAssetLoader::textureReady(GTexture* texture) {
    if (!texture) {
        MurroError::warning("BulkAssetLoader.onImageReady", "Not ready! " + _label + " url: " + _url_string);
        LocalStorageService* cache = LocalStorageService::assets();
        // The second try uses the same handler, so its picture goes through the same choices. Once
        // refetch returns false, the chain ends as failed.
        auto loaded = bind(this, &BulkAssetLoader::gfxLoaded);
        if (!cache->refetch(_url_string + ".png", loaded, bind(this, &BulkAssetLoader::loadFailed))) dispatchFailed();
        return;
    }
    _texture = GTextureShare(texture);
    dispatchReady();
}

void BulkAssetLoader::loadFailed(const LoadError& error) {
    MurroError::warning("BulkAssetLoader.loadFailed error: " + error.id + " " + error.message, _url_string);
    dispatchFailed();
}

// Read nothing of this loader behind these: it may be gone.
void BulkAssetLoader::dispatchReady() {
    // The call may dispose this loader, which clears the member, so a local copy is what runs.
    Callback<> complete = _completeCallback;
    complete();
}

void BulkAssetLoader::dispatchFailed() {
    Callback<> failed = _failedCallback;
    failed();
}

void BulkAssetLoader::onDispose() {
    _texture = {};
    // The label and the url stay readable after this, unlike the texts.
    _atlasData.clear();
    _jsonData.clear();
    _completeCallback = _failedCallback = {};
    Object::onDispose();
}
