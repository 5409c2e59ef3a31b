#include "host/sound/AudioSource.h"
#include "base/Clock.h"
#include <AL/al.h>
#include <algorithm>

namespace {
ALenum formatOf(const AudioClip::Data& data) { return data.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16; }

void give(ALuint buffer, const AudioClip::Data& data, const std::vector<int16_t>& samples) {
    alBufferData(buffer, formatOf(data), samples.data(), ALsizei(samples.size() * sizeof(int16_t)), data.rate);
}

double timeAway = 0;
std::optional<double> leftAt;
double now() { return leftAt.value_or(Clock::sinceStart()) - timeAway; }
} // namespace

void AudioSource::setAway(bool away) {
    if (away == leftAt.has_value()) return;
    if (away) {
        leftAt = Clock::sinceStart();
    } else {
        timeAway += Clock::sinceStart() - *leftAt;
        leftAt = {};
    }
}

AudioSource::AudioSource(AudioClip* clip, bool heard) : _clip(clip) {
    if (!heard) return;
    alGetError();
    alGenSources(1, &_source);
    if (alGetError() != AL_NO_ERROR) { // more sounds at once than the device has voices
        _source = 0;
        return;
    }
    alSourcei(_source, AL_SOURCE_RELATIVE, AL_TRUE);
    if (isStreamed()) {
        _reader = std::make_unique<VorbisReader>(_clip->getData().file);
        alGenBuffers(BUFFERS, _buffers.data());
        return;
    }
    if (!_clip->buffer) {
        alGenBuffers(1, &_clip->buffer);
        give(_clip->buffer, _clip->getData(), _clip->getData().samples);
    }
    alSourcei(_source, AL_BUFFER, ALint(_clip->buffer));
}

void AudioSource::onDispose() {
    if (_source) {
        empty();
        alDeleteSources(1, &_source);
        if (_buffers[0]) alDeleteBuffers(BUFFERS, _buffers.data());
    }
    _source = 0;
    _reader = nullptr;
    _startedAt = {};
    IAudioSource::onDispose();
}

void AudioSource::empty() {
    alSourceStop(_source);
    alSourcei(_source, AL_BUFFER, 0);
}

bool AudioSource::fill(uint32_t buffer) {
    std::vector<int16_t> samples = _reader->read(size_t(BUFFER_SECONDS * _clip->getData().rate));
    if (samples.empty()) return false;
    give(buffer, _clip->getData(), samples);
    alSourceQueueBuffers(_source, 1, &buffer);
    return true;
}

void AudioSource::play(double fromSecond) {
    _position = std::clamp(fromSecond, 0.0, _clip->getLength());
    _startedAt = now() - _position;
    if (!_source) return;
    if (isStreamed()) {
        empty();
        _reader->seek(_position);
        for (uint32_t buffer : _buffers)
            if (!fill(buffer)) break;
    } else {
        alSourceStop(_source);
        alSourcef(_source, AL_SEC_OFFSET, float(_position));
    }
    alSourcePlay(_source);
}

void AudioSource::refill() {
    if (!_source || !_startedAt) return;
    ALint done = 0, state = 0;
    alGetSourcei(_source, AL_BUFFERS_PROCESSED, &done);
    bool more = done > 0;
    for (; done > 0; --done) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(_source, 1, &buffer);
        more = fill(buffer) && more;
    }
    alGetSourcei(_source, AL_SOURCE_STATE, &state);
    if (state == AL_STOPPED && more) alSourcePlay(_source); // a long frame let it run dry
}

double AudioSource::getPosition() const {
    return _startedAt ? std::min(now() - *_startedAt, _clip->getLength()) : _position;
}

void AudioSource::pause() {
    if (!_startedAt) return;
    _position = getPosition();
    _startedAt = {};
    if (_source) alSourcePause(_source);
}

void AudioSource::unpause() {
    if (_startedAt) return;
    _startedAt = now() - _position;
    if (_source) alSourcePlay(_source);
}

void AudioSource::setVolume(double value) {
    _volume = value;
    if (_source) alSourcef(_source, AL_GAIN, float(std::max(0.0, value)));
}
