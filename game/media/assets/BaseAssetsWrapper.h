#pragma once
#include "client/AbstractGameObject.h"
#include "client/signals/BaseSignal.h"
#include <deque>
#include <map>
#include <string>

class Asset;
class Core;
class ImageAsset;
class MissingAssets;

/// The pictures of one owner: it asks for them by name, loads them together, hears of the end once, and lets go of them
/// with itself. Those that didn't come then may still come, as long as it is there.
class BaseAssetsWrapper : public AbstractGameObject {
public:
    explicit BaseAssetsWrapper(Core* core, std::string prefix = "");
    /// The shared asset of that name ("_small" is added for the small one), waiting in the queue unless told otherwise.
    ImageAsset* createAsset(const std::string& mobileAsset, bool small = false,
                            const std::string& path = "graphics/all/", bool loadingEnabled = true,
                            bool highPriority = false);
    void enqueueAsset(ImageAsset* asset, bool highPriority = false);
    void resetLoadingQueue() { _loadingQueue.clear(); }
    void loadAssets(); // the whole queue
    void disposeAsset(const std::string& assetId);
    void disposeAssets();
    /// All that was started has ended; at once when there is nothing to load.
    Signal0 onAssetsLoaded;

protected:
    void dispose_protected() override;
    std::string tracePrefix() const { return "[" + _assetPrefix + "] "; }
    WeakRef<Core> _core;
    std::string _assetPrefix;

private:
    void keep(Asset* asset);
    void loadAsset(ImageAsset* asset);
    void assetEnded(Asset* asset);
    std::deque<Ref<ImageAsset>> _loadingQueue;
    std::map<std::string, Ref<ImageAsset>> _assetsMap; // loaded for this owner
    Ref<MissingAssets> _missing;
    int _assetsLoadingCnt = 0;
};
