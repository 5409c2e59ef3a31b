#pragma once
#include "client/signals/EventSignal.h"
#include "game/backend/BackendManagers.h"
#include <optional>
#include <string>

/// The id under which the server grants the reward of one watched video.
struct VideoRewardGeneratedId {
    int def_id = 0; // of the placement's running definition
    std::string generated_def_id;
};

/// What game actions and popups ask of the rewarded videos.
class IVideoRewardsManager : public IBackendManagerInstance {
public:
    virtual void init(IBackendCore* core) = 0;
    virtual std::optional<VideoRewardGeneratedId> generateVideoRewardID(const std::string& placement,
                                                                        const std::string& seed, bool force) = 0;
    virtual void addDebugLog(const std::string& message, bool warning = false) = 0;
    virtual void parseVideoAdLimit(const Dynamic& taskResult) = 0;
    virtual bool showVideo(const std::string& placement, const Dynamic& trackingData) = 0;
    virtual event::Signal0& getVideoStateChangeSignal() = 0;
    virtual void onAppActivate() {} // was a video under way when the player left?
    virtual void onAppDeactivate() {}
};
