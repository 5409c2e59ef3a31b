/*
 * Loads files as text or pictures and works through a queue of them. GAsset::load reads the bytes
 * and hands them to dataLoaded, which ends in loadingDone or loadingFailed; for a queued asset
 * their dispatch calls the manager's assetEnded, which starts the next one.
 */
#include "engine/assets/GAsset.h"
#include "base/Lists.h"
#include "engine/GDebug.h"
#include "engine/assets/GAssetManager.h"
#include "engine/files/GFileInput.h"
#include <algorithm>

GAsset::GAsset(GAssetManager* manager, std::string url, std::string id)
    : _manager(manager), _id(std::move(id)), _url(std::move(url)) {}

void GAsset::load() {
    if (_loading || _loaded || isDisposed()) return;
    _loading = true;
    Ref<GFileInput> file = make<GFileInput>(_url);
    file->openAsync(bind(this, [this, file = file.get()](bool read) {
        if (read) dataLoaded(file->getBytes());
        else loadingFailed("it can't be read");
    }));
}

void GAsset::loadingDone() {
    _loading = false;
    // Set before the dispatch, so listeners already see a loaded asset.
    _loaded = true;
    onLoaded.dispatch(this);
}

void GAsset::loadingFailed(const std::string& reason) {
    // Both flags are now false, so load can be called again.
    _loading = false;
    GDebug::warning("The asset " + _id + " (" + _url + ") did not load: " + reason);
    onFailed.dispatch(this);
}

void GAsset::onDispose() {
    if (_manager) _manager->removeAsset(this);
    Object::onDispose();
}

void GTextAsset::dataLoaded(std::string bytes) {
    _text = std::move(bytes);
    loadingDone();
}

void GImageAsset::dataLoaded(std::string bytes) {
    std::string error;
    _bitmap = GBitmap::decode(bytes, &error);
    if (_bitmap) loadingDone();
    else loadingFailed(error);
}

void GAssetManager::addAsset(GAsset* asset) {
    if (asset) addUnique(_assets, asset);
}

void GAssetManager::removeAsset(GAsset* asset) {
    auto found = std::find(_assets.begin(), _assets.end(), asset);
    if (found != _assets.end()) _assets.erase(found);
}

void GAssetManager::addAssetToQueue(GAsset* asset) {
    if (!asset) return;
    addAsset(asset);
    _queue.push_back(asset);
}

void GAssetManager::loadQueue() {
    _running = true;
    loadNext();
}

bool GAssetManager::isLoading() const { return _loadingCount > 0 || (_running && !_queue.empty()); }

void GAssetManager::loadNext() {
    int most = useParallelLoading ? maxParallelLoading : 1;
    // With a limit of 5 and seven assets waiting, five start at once and each one that ends lets
    // another in.
    while (_running && _loadingCount < most && !_queue.empty()) {
        Ref<GAsset> asset = _queue.front();
        _queue.erase(_queue.begin());
        if (asset->isDisposed() || asset->isLoaded()) continue;
        // Counted and listened to before load, because a load that ends at once calls assetEnded
        // from within it.
        ++_loadingCount;
        asset->onLoaded.addOnce(bind(this, &GAssetManager::assetEnded));
        asset->onFailed.addOnce(bind(this, &GAssetManager::assetEnded));
        asset->load();
    }
    // From here on, a new asset in the queue waits for another loadQueue.
    if (!_loadingCount && _queue.empty()) _running = false;
}

void GAssetManager::assetEnded(GAsset*) {
    --_loadingCount;
    loadNext();
}

void GAssetManager::onDispose() {
    // The list is emptied first: a dispose can call removeAsset, which would otherwise erase from
    // the list being walked.
    for (const Ref<GAsset>& asset : std::exchange(_assets, {})) asset->dispose();
    _queue.clear();
    Object::onDispose();
}
