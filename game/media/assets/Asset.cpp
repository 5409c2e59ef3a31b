#include "game/media/assets/Asset.h"
#include "game/backend/storage/LocalStorageService.h"

int64_t Asset::bytes_downloaded = 0;
int64_t Asset::bytes_cached = 0;

Asset::Asset(std::string id, std::string source) : id(std::move(id)), source(std::move(source)) {}

void Asset::load() {
    if (!isWanting() || isDisposed()) return;
    std::string path = getFilePath();
    LocalStorageService* cache = LocalStorageService::assets();
    if (_loading) return cache->hurry(path);
    _loading = true;
    _loaded = _failed = false;
    bool isLocal = cache->hasOnLocal(path) || LocalStorageService::hasEmbedded(path);
    auto arrived = [this, isLocal](const Resource& resource) {
        (isLocal ? bytes_cached : bytes_downloaded) += int64_t(resource.bytes.size());
        onResource(resource);
    };
    cache->load(path, bind(this, arrived), bind(this, &Asset::onLoaderFailed));
}

bool Asset::refetch() {
    return LocalStorageService::assets()->refetch(getFilePath(), bind(this, &Asset::onResource),
                                                  bind(this, &Asset::onLoaderFailed));
}

void Asset::finish(bool success) {
    _loading = false;
    _loaded = success;
    _failed = !success;
    (success ? onLoaded : onFailed).dispatch(this);
}

std::string Asset::toString() const {
    auto flag = [](bool value) { return value ? "true" : "false"; };
    return "[ASSET id:" + id + ", assetPath:" + assetPath + ", isLoaded:" + flag(_loaded) +
           ",isLoading:" + flag(_loading) + ", isDisposed:" + flag(isDisposed()) + ", isFailed: " + flag(_failed);
}

void Asset::onDispose() {
    _loading = _loaded = false;
    Object::onDispose();
}
