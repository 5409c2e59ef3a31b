#include "game/money/ads/ShowVideoCommand.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/login/AppTrackingTransparencyPopupManager.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "host/services/INativeStage.h"

static constexpr double AFTER_RETURN = 0.5; // seconds

ShowVideoCommand::ShowVideoCommand(Core* core, const std::string& videoPlacement, const Dynamic& trackingData,
                                   const Callback<>& checkForRewardCallback)
    : _core(core), _videoPlacement(videoPlacement),
      _trackingData(trackingData.isObject() ? trackingData.copy() : Dynamic::object()),
      _checkForRewardCallback(checkForRewardCallback) {
    _trackingData.set("type", videoPlacement);
    // The constructor has no counted reference yet that a callback could hold on to.
    GTween::delay(0, bind(this, [this] {
                      if (_core && !_core->isDisposed())
                          _core->getGameManagers()->getAppTrackingTransparencyPopupManager()->displayPreVideo(
                              bind(this, &ShowVideoCommand::startVideo));
                  }));
}

void ShowVideoCommand::startVideo() {
    if (!_core || _core->isDisposed()) return;
    if (!_core->isAppActive()) {
        MurroError::info("VideoShowCommand.startVideo - postponed, app in background");
        if (INativeStage* stage = NativeStageWrapper::instance())
            stage->onActivateSignal.addOnce(bind(this, &ShowVideoCommand::startVideoWithDelay));
        return;
    }
    _core->getGameManagers()->getAppTrackingTransparencyPopupManager()->displayPostVideo();
    VideoRewardsManager& videos = *VideoRewardsManager::of(_core);
    bool hasStarted = _core->getBackendManagers()->showVideo(_videoPlacement, _trackingData);
    if (hasStarted && videos.isLastShownVideoInProgress()) // some networks refuse at once
        videos.getVideoStateChangeSignal().add(bind(this, &ShowVideoCommand::callCallback), true);
    else GTween::delay(0, bind(this, &ShowVideoCommand::callCallback));
}

void ShowVideoCommand::startVideoWithDelay() { GTween::delay(AFTER_RETURN, bind(this, &ShowVideoCommand::startVideo)); }
void ShowVideoCommand::callCallback() { std::exchange(_checkForRewardCallback, {})(); }
