#pragma once
#include "base/Object.h"
#include <string>
#include <vector>

class GAsset;

/// Loads assets one after the other, or several side by side. Each asset tells itself how it went.
class GAssetManager : public Object {
public:
    bool useParallelLoading = false;
    int maxParallelLoading = 5;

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
    void assetEnded(GAsset* asset); // loaded or failed
    std::vector<Ref<GAsset>> _queue;
    int _loadingCount = 0;
    bool _running = false;
};
