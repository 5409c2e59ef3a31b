#include "engine/tween/GTween.h"
#include "host/services/IVideoManager.h"

namespace {
VideoManagerFactory::Maker chosen = nullptr;
}

Ref<IVideoManager> VideoManagerFactory::createVideoManager(const VideoSurroundings& surroundings) {
    if (chosen) return chosen(surroundings);
    return make<DummyVideoManager>();
}

void VideoManagerFactory::setVideoManagerClass(Maker maker) { chosen = maker; }

void DummyVideoManager::playVideo(const std::string&, bool, bool, int, const Callback<>& p_callback) {
    if (p_callback) _onVideoFinished.addOnce(p_callback);
    GTween::delay(0.01, bind(this, &DummyVideoManager::finished));
}

void DummyVideoManager::finished() {
    _onVideoFinished.dispatch();
    _onVideoFinished.removeAll();
}

void DummyVideoManager::onDispose() {
    _onVideoFinished.removeAll();
    IVideoManager::onDispose();
}
