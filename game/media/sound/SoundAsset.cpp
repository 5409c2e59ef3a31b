/*
 * Loads a sound file into a clip and plays it through channels. SoundAsset prefers the copy kept
 * in storage to the one in the application's folder, and a successful play makes a new
 * SoundChannel with a source of its own. The channel repeats the clip itself, by a timeout set to
 * the rest of the clip's length. It ends in stop, which disposes the source and dispatches the
 * signal.
 */
#include "game/media/sound/SoundAsset.h"
#include "client/timers/TimeUtils.h"
#include "engine/GDebug.h"
#include "engine/files/GFileSystem.h"
#include "game/backend/storage/LocalStorageService.h"
#include <algorithm>
#include <cmath>

SoundChannel::SoundChannel(IAudioClip* clip, int loops, double volume)
    : _source(IAudioDevice::instance()->createSource(clip)), _loops(loops) {
    // Without a source the channel stays silent for good, and its end is not signalled.
    if (!_source) return;
    _source->setVolume(volume);
    play();
}

void SoundChannel::play() {
    _source->play(0);
    awaitEnd();
}

/// The end is found by the game's own time, which stands still with it.
void SoundChannel::awaitEnd() {
    // After a pause only the rest counts: a clip of 10 seconds resumed at 4 gets a timeout of 6000
    // ms.
    double left = _source->getClip()->getLength() - _source->getPosition();
    _timeout =
        TimeUtils::setTimeout(bind(this, &SoundChannel::onSoundComplete), int(std::floor(std::max(0.0, left) * 1000)));
}

void SoundChannel::onSoundComplete() {
    _timeout = -1;
    if (!_source) return;
    // _loops counts the plays still due, this one included: 3 goes to 2 and 1 with a restart each
    // time, then stops, so the clip is heard three times. ENDLESS is neither counted down nor
    // stopped here.
    if (_loops <= 1 && _loops != ENDLESS) return stop();
    if (_loops != ENDLESS) --_loops;
    play();
}

void SoundChannel::stop() {
    TimeUtils::clearTimeout(std::exchange(_timeout, -1));
    _loops = 0;
    if (!_source) return;
    // The source is cleared before the signal, so a listener that calls stop again finds nothing
    // to do and the end is dispatched only once.
    std::exchange(_source, nullptr)->dispose();
    onSoundCompleteSignal.dispatch();
}

void SoundChannel::pause() {
    if (!_source || _paused) return;
    _paused = true;
    _source->pause();
    // Left running, the timeout would end or restart a sound that stands still. resume sets a new
    // one from the position reached.
    TimeUtils::clearTimeout(std::exchange(_timeout, -1));
}

void SoundChannel::resume() {
    if (!_source || !_paused) return;
    _paused = false;
    _source->unpause();
    awaitEnd();
}

void SoundChannel::onDispose() {
    // Disposing a channel that still has its source thus dispatches the end signal too.
    stop();
    Object::onDispose();
}

SoundAsset::SoundAsset(const std::string& id, double volumeRatio) : Asset(id, id), _volumeRatio(volumeRatio) {
    fileExtension = ".ogg";
    assetPath = "sounds/ogg/";
}

void SoundAsset::createFromEmbedded(const std::string& file) {
    // This way leads straight to loadSound, so the loading has to be marked here.
    _loading = true;
    loadSound(GFileSystem::applicationDirectory + "/" + file);
}

void SoundAsset::onResource(const Resource&) {
    // The resource itself goes unused, because the device reads the file by its path.
    std::string kept = LocalStorageService::assets()->resolvePath(getFilePath());
    bool isKept = GFileSystem::exists(kept);
    loadSound(isKept ? kept : GFileSystem::applicationDirectory + "/" + getFilePath(), isKept);
}

void SoundAsset::loadSound(const std::string& path, bool isKept) {
    IAudioDevice* device = IAudioDevice::instance();
    if (!device) return finish(false);
    device->load(path, bind(this, [this, path, isKept](IAudioClip* clip, const std::string& error) {
                     if (!clip) GDebug::warning("The sound " + getId() + " can't be played, " + path + ": " + error);
                     // Only a kept copy is worth fetching again. If that begins, finish is left to
                     // the new attempt; a shipped file that fails ends the load with no clip.
                     if (!clip && isKept && refetch()) return;
                     _clip = clip;
                     finish(clip);
                 }));
}

Ref<SoundChannel> SoundAsset::play(double volume, int repeat) {
    if (!_clip) return nullptr;
    // The asset's ratio scales what the caller wants: 0.5 at a ratio of 0.8 plays at 0.4.
    return make<SoundChannel>(_clip, repeat, volume * _volumeRatio);
}

void SoundAsset::onDispose() {
    _clip = nullptr;
    Asset::onDispose();
}
