/*
 * Gathers one owner's pictures in a queue, starts them as a batch and counts the endings, good or
 * bad, until onAssetsLoaded can be sent. The assets themselves are shared through AssetManager, so
 * an owner adds itself to an asset's users when it keeps it and gives that back on disposal.
 * Pictures still wanting after their attempt go to MissingAssets, which brings them back through
 * keep.
 */
#include "game/media/assets/BaseAssetsWrapper.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/MissingAssets.h"
#include <algorithm>

BaseAssetsWrapper::BaseAssetsWrapper(Core* core, std::string prefix)
    : _core(core), _assetPrefix(std::move(prefix)), _missing(make<MissingAssets>()) {
    _missing->onCame.add(bind(this, &BaseAssetsWrapper::keep));
}

ImageAsset* BaseAssetsWrapper::createAsset(const std::string& mobileAsset, bool small, const std::string& path,
                                           bool loadingEnabled, bool highPriority) {
    std::string name = mobileAsset + (small ? "_small" : "");
    // Null when the name already belongs to an asset of another kind.
    ImageAsset* asset = AssetManager::getInstance()->createImageAsset(name, name);
    if (!asset) return nullptr;
    asset->setAssetsPath(path);
    if (loadingEnabled) enqueueAsset(asset, highPriority);
    return asset;
}

void BaseAssetsWrapper::enqueueAsset(ImageAsset* asset, bool highPriority) {
    auto known = _assetsMap.find(asset->getId());
    // A disposed asset must leave the map, or its successor under the same id would meet a stale
    // entry.
    if (known != _assetsMap.end() && known->second->isDisposed()) _assetsMap.erase(known);
    auto queued = std::find(_loadingQueue.begin(), _loadingQueue.end(), asset);
    Ref<ImageAsset> held = asset;
    if (queued != _loadingQueue.end()) {
        if (!highPriority) return;
        _loadingQueue.erase(queued);
    } else if (!asset->isWanting()) {
        return keep(asset); // others show it, and may go before this owner
    }
    if (highPriority) _loadingQueue.push_front(held);
    else _loadingQueue.push_back(held);
}

void BaseAssetsWrapper::loadAssets() {
    if (_loadingQueue.empty()) {
        if (!_assetsLoadingCnt) onAssetsLoaded.dispatch();
        return;
    }
    // The queue is emptied and the whole batch counted before anything starts, because an asset
    // can end inside loadAsset. With three queued, an immediate end leaves 2, not 0, and the
    // signal waits.
    std::deque<Ref<ImageAsset>> batch = std::exchange(_loadingQueue, {});
    _assetsLoadingCnt += int(batch.size()); // what still runs counts on
    for (const Ref<ImageAsset>& asset : batch) loadAsset(asset);
}

// Counts this owner once per asset, however often it is called.
void BaseAssetsWrapper::keep(Asset* asset) {
    Ref<ImageAsset>& known = _assetsMap[asset->getId()];
    if (known == asset) return;
    ++asset->users;
    known = dynamic_cast<ImageAsset*>(asset);
}

/// It came for somebody who has gone meanwhile.
static void letGoUnused(Asset* asset) {
    // Waits a tick so that the other listeners to the same arrival can call keep first.
    GTween::delay(0, bind([held = Ref<Asset>(asset)] {
                      if (!held->users) AssetManager::getInstance()->disposeAsset(held);
                  }));
}

void BaseAssetsWrapper::loadAsset(ImageAsset* asset) {
    if (!asset->isWanting() || asset->isDisposed()) return assetEnded(asset);
    asset->onLoaded.addOnce(bind(&letGoUnused));
    asset->onLoaded.addOnce(bind(this, &BaseAssetsWrapper::assetEnded));
    asset->onFailed.addOnce(bind(this, &BaseAssetsWrapper::assetEnded));
    asset->load();
}

void BaseAssetsWrapper::assetEnded(Asset* asset) {
    // Only one of the two signals has fired; a listener left on the other would later count the
    // same asset down again.
    asset->onLoaded.remove(bind(this, &BaseAssetsWrapper::assetEnded));
    asset->onFailed.remove(bind(this, &BaseAssetsWrapper::assetEnded));
    if (asset->isFailed()) MurroError::info(asset->getId() + " load failed!");
    if (asset->isLoaded()) keep(asset);
    if (asset->isWanting() && !asset->isDisposed()) _missing->add(asset);
    if (--_assetsLoadingCnt == 0) onAssetsLoaded.dispatch();
}

void BaseAssetsWrapper::disposeAsset(const std::string& assetId) {
    auto known = _assetsMap.extract(assetId);
    if (!known.empty()) AssetManager::getInstance()->disposeAsset(known.mapped());
}

void BaseAssetsWrapper::disposeAssets() {
    // The map is emptied first, so a second call can't give back the same users twice.
    for (const auto& [id, asset] : std::exchange(_assetsMap, {})) AssetManager::getInstance()->disposeAsset(asset);
}

void BaseAssetsWrapper::dispose_protected() {
    _loadingQueue.clear();
    _missing->clear();
    // Set to zero without a signal: an owner that goes never reports its batch as loaded.
    _assetsLoadingCnt = 0;
    disposeAssets();
    AbstractGameObject::dispose_protected();
}
