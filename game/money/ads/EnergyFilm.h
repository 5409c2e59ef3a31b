#pragma once
#include "game/backend/records/ItemDef.h"
#include "game/money/ads/RewardFilm.h"
#include <vector>

class Core;
class VideoRewardsManager;
struct VideoAdsDef;

/// A film that is paid with energy. The energy is there as soon as the film has ended, so nothing is lost when the
/// popup that offered it closes:
///
///     _film = make<EnergyFilm>(_core, VideoRewardsConstants::PLACEMENT_NO_ENERGY);
///     if (_film->canWatch()) _film->watch(tracking, bind(this, [this](const ItemDef& reward) { .. }));
class EnergyFilm : public Object {
public:
    EnergyFilm(Core* core, const std::string& placement);
    bool canWatch() const;
    int getMostEnergy() const; // that it may bring
    std::vector<int> getAmounts() const; // all that it may bring
    /// `seen` is told what it has brought, which may be long after its end.
    void watch(const Dynamic& trackingData, const Callback<const ItemDef&>& seen, const Callback<>& ended);
    bool isRunning() const { return RewardFilm::isRunning(_placement); }

private:
    VideoRewardsManager* videos() const;
    const VideoAdsDef* getOffer() const;
    ItemDef drawReward();
    WeakRef<Core> _core;
    std::string _placement;
};
