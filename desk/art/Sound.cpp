/*
 * Mixes tones into a buffer of samples and encodes the result as a Vorbis stream. Every voice is
 * added to what is already there, so tones and notes may overlap and come in any order. An echo
 * repeats only what was added before it, and levelling measures the buffer as it stands, so both
 * belong after the tones, with levelling last before saving. Sounds that loop wrap round at their
 * end, while others are cut there.
 */
#include "desk/art/Sound.h"
#include "engine/files/GFileOutput.h"
#include <algorithm>
#include <cmath>
#include <random>
#include <stdexcept>
#include <vorbis/vorbisenc.h>

namespace {
// Twelve half tones double the pitch: 0 gives 440 Hz, 3 about 523 Hz and -9 about 262 Hz.
double hertz(int halfTones) { return 440 * std::pow(2, halfTones / 12.0); }
} // namespace

Sound& Sound::tone(double start, double seconds, double from, double to, double volume, Wave wave, double attack) {
    // The seed comes from the pitch and the start, so the same call makes the same noise on each
    // run.
    std::minstd_rand dice(unsigned(from * 10 + start * 1000) + 1);
    std::uniform_real_distribution<double> noise(-1, 1);
    double phase = 0, hiss = 0, pitch = from;
    size_t first = size_t(start * _rate), count = size_t(seconds * _rate);
    // The pitch is multiplied by this for each sample, so it glides evenly to the ear and reaches
    // `to` after `count` samples.
    const double glide = std::pow(to / from, 1.0 / double(std::max<size_t>(count, 1)));
    std::vector<float> string; // of a plucked one, whose own echo is its sound
    // The length of the string sets the pitch: 440 Hz at 44100 samples a second gives 100 samples.
    // The glide has no effect on a plucked tone.
    if (wave == PLUCK) {
        string.resize(size_t(_rate / from));
        for (float& s : string) s = float(noise(dice));
    }
    for (size_t i = 0; i < count && (_loops || first + i < _samples.size()); ++i, pitch *= glide) {
        double t = double(i) / _rate, part = t / seconds;
        // The phase is summed up in whole turns, since working it out from the time would make a
        // gliding pitch jump.
        phase += pitch / _rate;
        double turn = phase - std::floor(phase), value = 0;
        switch (wave) {
        case SINE: value = std::sin(2 * M_PI * phase); break;
        case TRIANGLE: value = 1 - 4 * std::abs(turn - 0.5); break;
        case SQUARE: value = turn < 0.5 ? 0.6 : -0.6; break;
        case NOISE:
            // A low-pass filter: the noise follows the dice more slowly the lower the pitch is.
            // From a quarter of the sample rate upwards it passes unchanged.
            value = hiss += (noise(dice) - hiss) * std::min(1.0, pitch * 4 / _rate);
            value *= 2;
            break;
        case BELL:
            value = 0.6 * std::sin(2 * M_PI * phase) + 0.25 * std::sin(2 * M_PI * phase * 2.76) * std::exp(-t * 9) +
                    0.2 * std::sin(4 * M_PI * phase) * std::exp(-t * 5);
            break;
        case PLUCK: {
            float &now = string[i % string.size()], next = string[(i + 1) % string.size()];
            value = now;
            // The mean of two neighbours, slightly weakened, goes back into the string. High
            // overtones die first, as on a real string.
            now = 0.497f * (now + next);
            break;
        }
        }
        // The attack ramps up, a bell also decays on its way, and the last third of each tone runs
        // down to zero.
        double fade = std::min(1.0, t / std::max(attack, 1e-4)) *
                      (wave == BELL ? std::exp(-t * 4 / std::max(seconds, 0.05)) : 1) * std::min(1.0, (1 - part) * 3);
        _samples[(first + i) % _samples.size()] += float(value * volume * fade);
    }
    return *this;
}

Sound& Sound::notes(double start, double step, const std::vector<int>& halfTones, double volume, Wave wave,
                    double ring) {
    // A rest takes up its step in silence. With a `ring` above 1 notes sound on over the next
    // ones: a step of 0.09 and a ring of 6 give 0.54 seconds each.
    for (size_t i = 0; i < halfTones.size(); ++i)
        if (halfTones[i] != REST)
            tone(start + double(i) * step, step * ring, hertz(halfTones[i]), hertz(halfTones[i]), volume, wave);
    return *this;
}

Sound& Sound::echo(double delay, double part) {
    constexpr int TIMES = 4;
    // Echoes read from this copy, so that they don't echo themselves. A `part` of 0.2 gives 0.2,
    // 0.04, 0.008 and 0.0016.
    const std::vector<float> dry = _samples;
    for (int n = 1; n <= TIMES; ++n) {
        size_t distance = size_t(delay * n * _rate) % dry.size();
        float volume = float(std::pow(part, n));
        for (size_t i = _loops ? 0 : distance; i < dry.size(); ++i)
            _samples[i] += volume * dry[(i + dry.size() - distance) % dry.size()];
    }
    return *this;
}

Sound& Sound::level(double loudness) {
    // Not zero, so that silence can be divided by it.
    double loudest = 1e-9;
    size_t part = std::min(_samples.size(), size_t(_rate / 10));
    // The windows overlap by half, so that a short blow is not split between two of them and
    // measured too low.
    for (size_t start = 0; start + part <= _samples.size(); start += part / 2) {
        double sum = 0;
        for (size_t i = start; i < start + part; ++i) sum += double(_samples[i]) * double(_samples[i]);
        loudest = std::max(loudest, std::sqrt(sum / double(part)));
    }
    for (float& sample : _samples) sample *= float(loudness / loudest);
    return *this;
}

void Sound::save(const std::string& path) const {
    float loudest = 0.01f;
    for (float sample : _samples) loudest = std::max(loudest, std::abs(sample));
    // This only turns down: a peak of 1.8 is halved to 0.9, while a quiet sound stays as it was
    // levelled.
    const float gain = std::min(1.0f, 0.9f / loudest);
    const size_t fade = _loops ? 0 : size_t(_rate / 50); // none ends with a click
    auto at = [&](size_t i) {
        return _samples[i] * gain * (i + fade < _samples.size() ? 1 : float(_samples.size() - 1 - i) / float(fade));
    };

    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 1, _rate, _loops ? 0.1f : 0.3f)) throw std::runtime_error("Can't encode sounds");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_block block;
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1); // the same number each time, so that an unchanged sound stays the same file
    std::string bytes;
    ogg_packet packets[3];
    ogg_page page;
    // A page points into memory of the stream that the next call may reuse, so its bytes are
    // copied at once.
    auto take = [&] {
        bytes.append(reinterpret_cast<char*>(page.header), size_t(page.header_len))
            .append(reinterpret_cast<char*>(page.body), size_t(page.body_len));
    };
    // The three headers are flushed onto pages of their own, as Vorbis wants the audio to begin on
    // a fresh page.
    vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
    for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
    while (ogg_stream_flush(&stream, &page)) take();
    // `count` begins at 1 just to enter the loop. 2000 samples go in as 1024, 976 and 0, and that
    // last round drains the encoder.
    for (size_t i = 0, count = 1; count; i += count) {
        count = std::min<size_t>(1024, _samples.size() - i);
        if (count) {
            float* buffer = vorbis_analysis_buffer(&state, int(count))[0];
            for (size_t n = 0; n < count; ++n) buffer[n] = at(i + n);
        }
        vorbis_analysis_wrote(&state, int(count)); // 0 tells that this was all
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) take();
            }
        }
    }
    while (ogg_stream_flush(&stream, &page)) take();
    // The info goes last, since the encoder state refers to it.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    Ref<GFileOutput> file = make<GFileOutput>(path);
    file->writeBytes(bytes);
    if (!file->flush()) throw std::runtime_error("Can't write " + path);
}
