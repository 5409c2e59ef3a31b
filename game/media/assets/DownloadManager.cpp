/*
 * Queues assets for loading and keeps the number of loads that run at once within a limit. A
 * request waits in _waitingAssets until process moves it to _loadingAssets and starts it; ended
 * and update take entries out again and call process to fill the place.
 */
#include "game/media/assets/DownloadManager.h"
#include "base/Lists.h"
#include "client/SystemUtil.h"
#include "client/log/MurroError.h"

namespace {
constexpr double BUDGET = 3000; // milliseconds, counted in the slow steps of the core
}

int DownloadManager::getNUM_OF_SIMULTANEOUS_DOWNLOADS() { return SystemUtil::instance().isWeakDevice() ? 1 : 5; }

void DownloadManager::downloadAsset(Asset* asset, const Callback<Asset*>& onLoaded) {
    if (!asset || asset->isLoaded() || asset->isLoading() || contains(_waitingAssets, asset)) return;
    _waitingAssets.push_back(asset);
    asset->onLoaded.addOnce(bind(this, &DownloadManager::ended));
    asset->onFailed.addOnce(bind(this, &DownloadManager::ended));
    asset->onLoaded.addOnce(onLoaded);
    process();
}

void DownloadManager::process() {
    while (!isDisposed() && int(_loadingAssets.size()) < getNUM_OF_SIMULTANEOUS_DOWNLOADS() &&
           !_waitingAssets.empty()) {
        Ref<Asset> asset = _waitingAssets.front();
        _waitingAssets.pop_front();
        if (asset->isLoaded() || asset->isLoading()) continue;
        // Listed before load is called, so that ended finds the entry even if the load ends at
        // once.
        _loadingAssets.push_back({asset, BUDGET});
        asset->load();
    }
}

void DownloadManager::ended(Asset* asset) {
    std::erase_if(_loadingAssets, [&](const Running& r) { return r.asset == asset; });
    std::erase(_waitingAssets, asset);
    process();
}

// An asset over its budget loses its place, but its load isn't stopped here. With steps of 1000
// the 3000 runs down to 0, which is still in time, and the fourth step drops it.
void DownloadManager::update(double delta) {
    std::string late;
    std::erase_if(_loadingAssets, [&](Running& r) {
        r.budget -= delta;
        if (r.budget >= 0) return false;
        late += r.asset->getId() + ",";
        return true;
    });
    if (late.empty()) return;
    MurroError::warning("DownloadManager.timeout", "assets: " + late, false);
    process();
}

void DownloadManager::dispose_protected() {
    _loadingAssets.clear();
    _waitingAssets.clear();
    AbstractGameObject::dispose_protected();
}
