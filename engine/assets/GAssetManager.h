#pragma once
#include "base/Object.h"
#include "engine/GCallback.h"
#include <string>
#include <vector>

class GAsset;

/// Loads assets one after the other, or several side by side.
class GAssetManager : public Object {
public:
    bool useParallelLoading = false;
    int maxParallelLoading = 5;
    GCallback0 onQueueLoaded;
    GCallback1<GAsset*> onQueueFailed;          // each one that failed; the queue goes on

    virtual void addAsset(GAsset* asset);
    virtual void removeAsset(GAsset* asset);
    void addAssetToQueue(GAsset* asset);
    void loadQueue();
    bool isLoading() const;

protected:
    void onDispose() override;
    std::vector<Ref<GAsset>> _assets;

private:
    void loadNext();
    void assetLoaded(GAsset* asset);
    void assetFailed(GAsset* asset);
    std::vector<Ref<GAsset>> _queue;
    int _loadingCount = 0;
    bool _running = false;
};
