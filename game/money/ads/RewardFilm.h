#pragma once
#include "base/Dynamic.h"
#include <string>

class Core;
class ShowVideoCommand;
class VideoRewardsManager;

/// A rewarded film at one place of the game. The feature announces its reward to the server before, and claims it when
/// the film was seen to its end:
///
///     _film->watch(tracking, bind(this, [this](bool isSeen) { if (isSeen) claim(); }));
class RewardFilm : public Object {
public:
    RewardFilm(Core* core, const std::string& placement) : _core(core), _placement(placement) {}
    bool canWatch() const;
    bool isRunning() const { return _command != nullptr; }
    void watch(const Dynamic& trackingData, const Callback<bool>& ended);

protected:
    void onDispose() override;

private:
    VideoRewardsManager* videos() const;
    void videoEnded();
    WeakRef<Core> _core;
    std::string _placement;
    Dynamic _trackingData;
    Callback<bool> _ended;
    Ref<ShowVideoCommand> _command;
};
