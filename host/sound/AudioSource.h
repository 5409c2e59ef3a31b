#pragma once
#include "host/services/IAudioDevice.h"
#include "host/sound/AudioClip.h"
#include <array>
#include <optional>

/// Plays one clip once. A streamed one is decoded a little ahead of what is heard.
class AudioSource : public IAudioSource {
public:
    AudioSource(AudioClip* clip, bool heard);
    IAudioClip* getClip() const override { return _clip.get(); }
    void play(double fromSecond) override;
    void pause() override;
    void unpause() override;
    bool isPlaying() const override { return _startedAt.has_value() && getPosition() < _clip->getLength(); }
    double getPosition() const override;
    double getVolume() const override { return _volume; }
    void setVolume(double value) override;
    double getPan() const override { return 0; }

    bool isStreamed() const { return _clip->getData().file != nullptr; }
    void refill(); // once a frame
    static void setAway(bool away); // time of all sources stands still meanwhile

protected:
    void onDispose() override;

private:
    static constexpr int BUFFERS = 4;
    static constexpr double BUFFER_SECONDS = 0.5;
    bool fill(uint32_t buffer); // false at the end
    void empty();

    Ref<AudioClip> _clip;
    std::unique_ptr<VorbisReader> _reader;
    std::array<uint32_t, BUFFERS> _buffers{};
    uint32_t _source = 0; // 0: not heard
    double _volume = 1, _position = 0; // the position while it rests
    std::optional<double> _startedAt; // when it would have been at 0; nothing: it rests
};
