#pragma once
#include "base/Dynamic.h"

class Core;

/// Shows one rewarded film, and calls back when it has ended in whatever way; also, in a later frame, when none could be
/// started. Who shows it keeps the command until then. It pays nothing: a feature takes `RewardFilm`.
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
