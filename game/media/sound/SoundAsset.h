#pragma once
#include "game/media/assets/Asset.h"
#include "host/services/IAudioDevice.h"

/// One playing of a sound, from its start until it ends or is stopped. Then it is dead; nobody plays it again.
class SoundChannel : public Object {
public:
    static constexpr int ENDLESS = -1;
    /// 0 and 1 play once, more so many times, ENDLESS until it is stopped.
    SoundChannel(IAudioClip* clip, int loops, double volume);
    void stop();
    void pause(); // its end waits with it
    void resume();
    double getVolume() const { return _source ? _source->getVolume() : 0; }
    void setVolume(double value) {
        if (_source) _source->setVolume(value);
    }
    double getPan() const { return _source ? _source->getPan() : 0; }
    IAudioClip* getClip() const { return _source ? _source->getClip() : nullptr; } // null once stopped
    Signal0 onSoundCompleteSignal;

protected:
    void onDispose() override;

private:
    void play();
    void awaitEnd();
    void onSoundComplete();
    Ref<IAudioSource> _source;
    int _loops, _timeout = -1;
    bool _paused = false;
};

/// One sound or piece of music, shipped with the game or fetched through the file cache. It is loaded when it can be
/// heard.
class SoundAsset : public Asset {
public:
    explicit SoundAsset(const std::string& id, double volumeRatio = 1);
    /// Takes the file from those shipped with the game instead.
    void createFromEmbedded(const std::string& file);
    Ref<SoundChannel> play(double volume = 1, int repeat = 0); // null while there is nothing to hear
    bool isPlayingChannel(const SoundChannel* channel) const { return channel && _clip && channel->getClip() == _clip; }
    double getLength() const { return _clip ? _clip->getLength() * 1000 : 0; } // milliseconds

protected:
    void onResource(const Resource& resource) override;
    void onDispose() override;

private:
    void loadSound(const std::string& path, bool isKept = false);
    Ref<IAudioClip> _clip;
    double _volumeRatio;
};
