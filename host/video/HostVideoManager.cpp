#include "host/video/HostVideoManager.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "client/timers/TimeUtils.h"
#include "engine/files/GFileSystem.h"

HostVideoManager::HostVideoManager(VideoSurroundings surroundings)
    : _surroundings(std::move(surroundings)), _screen(make<VideoScreen>()) {}

std::string HostVideoManager::resolve(const std::string& p_file) {
    return GFileSystem::applicationDirectory + "/assets/" + replaceAll(p_file, "embedded_assets/app_assets/", "");
}

void HostVideoManager::playVideo(const std::string& p_file, bool p_mute, bool p_darkScreen, int p_offset,
                                 const Callback<>& p_callback) {
    stopVideo();
    ++_request; // the unlocking that just began is not for this film
    if (!std::exchange(_locked, true) && _surroundings.lockInput) _surroundings.lockInput(true);
    _file = resolve(p_file);
    _mute = p_mute;
    _dark_screen = p_darkScreen;
    _offset = p_offset;
    _onVideoFinished.removeAll();
    if (p_callback) _onVideoFinished.addOnce(p_callback);
    if (!p_darkScreen || !_surroundings.showDarkScreen) return playVideoScript();
    _surroundings.showDarkScreen(bind(this, [this, request = _request] {
        if (request == _request) playVideoScript();
    }));
}

void HostVideoManager::playVideoScript() {
    _screen->play(_file, _mute, _offset, bind(this, &HostVideoManager::onVideoFinishedCallback));
}

void HostVideoManager::onVideoFinishedCallback() {
    MurroError::info("Video finished");
    int request = _request;
    _onVideoFinished.dispatch();
    if (request != _request) return; // a listener began the next one
    _onVideoFinished.removeAll();
    stopVideo();
}

void HostVideoManager::finishVideo() {
    if (isVideoPlaying()) _screen->stop(true);
}

void HostVideoManager::stopVideo() {
    ++_request;
    _screen->stop(false);
    if (std::exchange(_dark_screen, false) && _surroundings.hideDarkScreen) _surroundings.hideDarkScreen();
    // A frame later: the tap that ended the film must not reach what lies below.
    if (_locked)
        TimeUtils::onNextFrame(bind(this, [this, request = _request] {
            if (request == _request) unlockInput();
        }));
}

void HostVideoManager::unlockInput() {
    if (!std::exchange(_locked, false)) return;
    if (_surroundings.lockInput) _surroundings.lockInput(false);
}

void HostVideoManager::onDispose() {
    stopVideo();
    unlockInput();
    _screen->dispose();
    _onVideoFinished.removeAll();
    IVideoManager::onDispose();
}
