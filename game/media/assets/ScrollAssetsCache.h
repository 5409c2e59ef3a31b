#pragma once
#include "game/media/assets/ScreenAssetWrapper.h"
#include <map>
#include <vector>

/// Loads the pictures of a long list only once their cells rest on the screen, and lets go of the oldest ones that
/// scrolled away; the last ten stay for a quick return.
class ScrollAssetsCache : public Object {
public:
    explicit ScrollAssetsCache(ScreenAssetWrapper* assetWrapper) : _assetWrapper(assetWrapper) {}
    void addToCache(ImageAsset* asset); // a cell swapped it out
    void addToVisible(ImageAsset* asset);
    void scrollChanged(bool dragFinished);
    bool update(); // true: it queued something, the wrapper should load

private:
    WeakRef<ScreenAssetWrapper> _assetWrapper;
    std::vector<Ref<ImageAsset>> _cache; // oldest first
    struct Visible {
        Ref<ImageAsset> asset;
        double since; // seconds
        bool isAskedFor = false; // from then on the wrapper cares for it
    };
    std::map<ImageAsset*, Visible> _visibleAssets;
    bool _forceLoad = true; // without waiting
};
