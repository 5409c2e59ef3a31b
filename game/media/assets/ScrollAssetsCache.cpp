/*
 * Pictures that cells report through addToVisible wait there until update queues them, and those
 * swapped out through addToCache are disposed from the oldest on. A finished drag skips the wait;
 * other scrolling empties the visible list, so cells must report again.
 */
#include "game/media/assets/ScrollAssetsCache.h"
#include "base/Clock.h"
#include "game/media/assets/BitmapAsset.h"
#include <cmath>

namespace {
constexpr double REST = 0.5; // seconds
constexpr size_t KEPT = 10;
} // namespace

void ScrollAssetsCache::addToCache(ImageAsset* asset) {
    if (!asset) return;
    // The list may hold the last reference, so this one keeps the asset alive through the erase.
    // An asset added again moves to the newest end.
    Ref<ImageAsset> held = asset;
    std::erase(_cache, asset);
    _cache.push_back(held);
}

void ScrollAssetsCache::addToVisible(ImageAsset* asset) {
    // An asset reported again keeps its first time and its isAskedFor.
    if (asset) _visibleAssets.try_emplace(asset, Visible{asset, Clock::utcSeconds()});
}

void ScrollAssetsCache::scrollChanged(bool dragFinished) {
    if (dragFinished) _forceLoad = true;
    else _visibleAssets.clear();
}

bool ScrollAssetsCache::update() {
    if (!_assetWrapper) return false;
    bool queued = false;
    double now = std::floor(Clock::utcSeconds());
    for (auto& [key, visible] : _visibleAssets) {
        const Ref<ImageAsset>& asset = visible.asset;
        if (visible.isAskedFor || !asset->isWanting() || asset->isDisposed()) continue;
        // now is a whole second but since is not: a picture seen at 10.2 is queued from 11 on
        // (0.8), one seen at 10.7 from 12 on, as 11 gives only 0.3.
        if (!_forceLoad && now - visible.since < REST) continue;
        _assetWrapper->enqueueAsset(asset);
        visible.isAskedFor = queued = true;
    }
    // With 13 cached, at most 3 go. Visible ones are passed over, so more than ten can stay.
    size_t most = _cache.size() > KEPT ? _cache.size() - KEPT : 0, released = 0;
    for (size_t i = 0; i < _cache.size() && released < most;) {
        if (_visibleAssets.contains(_cache[i])) {
            ++i;
            continue;
        }
        _assetWrapper->disposeAsset(_cache[i]->getId());
        _cache.erase(_cache.begin() + ptrdiff_t(i));
        ++released;
    }
    if (queued) _forceLoad = false;
    return queued;
}
