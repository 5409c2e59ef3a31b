/*
 * Keeps one track of the active theme playing without end. When the current track belongs to the
 * theme, play resumes its channel or starts a new one; otherwise loadMusic picks an id, and
 * onMusicLoaded leads back to play once the asset is there. setTheme only stops and switches, so
 * play has to be called after it.
 */
#include "game/media/sound/MusicController.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "engine/GDebug.h"
#include "game/media/sound/SoundManager.h"
#include <algorithm>

MusicController::MusicController(SoundManager* soundManager) : _soundManager(soundManager) {}

void MusicController::play() {
    if (isDisposed()) return;
    if (!checkActiveTrackTheme()) return loadMusic();
    // resume continues a paused channel and does nothing to one that is sounding, so a repeated
    // play doesn't lay the music over itself.
    if (_activeTrack->isPlayingChannel(_activeChannel)) return resume();
    _activeChannel = _activeTrack->play(1, SoundChannel::ENDLESS);
    // The track gives no channel when it has no clip.
    if (!_activeChannel) GDebug::warning("musicController.play failed [" + _activeTrack->getId() + "]");
}

bool MusicController::checkActiveTrackTheme() const {
    auto theme = _musicTheme.find(_activeTheme);
    if (!_activeTrack || theme == _musicTheme.end()) return false;
    return contains(theme->second, _activeTrack->getId());
}

std::string MusicController::getRandomMusicId() const {
    auto theme = _musicTheme.find(_activeTheme);
    // An empty list has to leave here, since size() - 1 would wrap round to a huge number.
    if (theme == _musicTheme.end() || theme->second.empty()) return "";
    // With three ids the factor is 2: a random 0.2 gives 0.4 and index 0, 0.5 gives index 1, 0.9
    // gives 1.8 and index 2.
    return theme->second[size_t(roundHalfUp(Random::next() * double(theme->second.size() - 1)))];
}

void MusicController::loadMusic() {
    std::string id = getRandomMusicId();
    if (id.empty() || !_soundManager) return;
    SoundAsset* asset = _soundManager->getMusicAsset(id);
    if (!asset) asset = _soundManager->createMusicAsset(id);
    if (!asset) return;
    if (asset->isLoaded()) return onMusicLoaded(asset);
    // Registered before load, so that a load which finishes at once is heard too.
    asset->onLoaded.addOnce(bind(this, &MusicController::onMusicLoaded));
    asset->load();
}

void MusicController::onMusicLoaded(Asset* asset) {
    auto* track = dynamic_cast<SoundAsset*>(asset);
    if (isDisposed() || !track || !track->isLoaded()) return;
    auto theme = _musicTheme.find(_activeTheme);
    if (theme == _musicTheme.end() || !contains(theme->second, track->getId()))
        return; // it took so long that other music is wanted by now
    // The old channel has to end before the new track replaces the old one, or both would sound.
    stop();
    _activeTrack = track;
    // Music may have been switched off during the load. The track is kept all the same, and a
    // later play starts it without loading.
    if (_soundManager && _soundManager->isMusicWanted()) play();
}

void MusicController::stop() {
    // The stopped channel stays referenced. It has no source any more, so pause and resume do
    // nothing to it.
    if (_activeChannel) _activeChannel->stop();
}
void MusicController::pause() {
    if (_activeChannel) _activeChannel->pause();
}
void MusicController::resume() {
    if (_activeChannel) _activeChannel->resume();
}

void MusicController::reset() {
    stop();
    // Without a track checkActiveTrackTheme fails, which sends the next play to loadMusic for a
    // new pick.
    _activeTrack = nullptr;
}

void MusicController::setTheme(int key) {
    // Setting the active theme again lets its music go on undisturbed.
    if (isDisposed() || key == _activeTheme) return;
    reset();
    _activeTheme = key;
}

void MusicController::addTheme(int key, const std::vector<std::string>& musicIds) {
    if (!isDisposed()) _musicTheme[key] = musicIds;
}

bool MusicController::hasSameThemesAtTrack(int key, const std::vector<std::string>& musicIds) const {
    auto theme = _musicTheme.find(key);
    // Equal length and every given id found mean the same music, provided that the given list
    // repeats no id.
    if (theme == _musicTheme.end() || theme->second.size() != musicIds.size()) return false;
    return std::all_of(musicIds.begin(), musicIds.end(),
                       [&](const std::string& id) { return contains(theme->second, id); });
}

bool MusicController::isPlayingTrack(int key) const {
    auto theme = _musicTheme.find(key);
    return key == _activeTheme && theme != _musicTheme.end() && !theme->second.empty();
}

void MusicController::dispose_protected() {
    // Needs the channel, so it comes before the references are dropped.
    stop();
    _activeTheme = -1;
    _activeTrack = nullptr;
    _activeChannel = nullptr;
    AbstractGameObject::dispose_protected();
}
