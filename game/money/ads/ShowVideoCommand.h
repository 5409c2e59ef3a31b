#pragma once
#include "base/Dynamic.h"

class Core;

/// Shows one rewarded video for a feature, and calls it back when that has ended in whatever way. The feature keeps the
/// command until then:
///
///     _video = make<ShowVideoCommand>(core, VideoRewardsConstants::PLACEMENT_NO_ENERGY, Dynamic::object({{"location_id", mine}}), bind(this, &NoenergyPopup::videoEnded));
///
/// It also comes, in a later frame, when no video could be started: the feature then frees its button.
class ShowVideoCommand : public Object {
public:
    /// `trackingData`: the ids that the report of the video should carry; its placement is added.
    ShowVideoCommand(Core* core, const std::string& videoPlacement, const Dynamic& trackingData,
                     const Callback<>& checkForRewardCallback);

private:
    void startVideo();
    void startVideoWithDelay();
    void callCallback();
    WeakRef<Core> _core;
    std::string _videoPlacement;
    Dynamic _trackingData;
    Callback<> _checkForRewardCallback;
};
