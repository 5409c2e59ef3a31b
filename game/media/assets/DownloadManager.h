#pragma once
#include "client/AbstractGameObject.h"
#include "game/media/assets/Asset.h"
#include <deque>
#include <vector>

/// Starts a few loads at a time; the next one when one ends, or when it took too long.
class DownloadManager : public AbstractGameObject {
public:
    static int getNUM_OF_SIMULTANEOUS_DOWNLOADS(); // 5, on a weak device 1
    void downloadAsset(Asset* asset, const Callback<Asset*>& onLoaded = {});
    void update(double delta); // milliseconds of the budget that pass
    void process();

protected:
    void dispose_protected() override;

private:
    void ended(Asset* asset);
    struct Running {
        Ref<Asset> asset;
        double budget;
    };
    std::vector<Running> _loadingAssets;
    std::deque<Ref<Asset>> _waitingAssets;
};
