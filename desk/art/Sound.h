#pragma once
#include <string>
#include <vector>

/// A sound that is worked out from tones and noise, and written as Ogg Vorbis.
class Sound {
public:
    enum Wave { SINE, TRIANGLE, SQUARE, NOISE, BELL, PLUCK };
    explicit Sound(double seconds);
    /// A tone that begins at `start`, glides from one pitch to the other, and fades away.
    Sound& tone(double start, double seconds, double from, double to, double volume, Wave wave = SINE,
                double attack = 0.005);
    /// Notes by their half tones above A (440 Hz), one after the other.
    Sound& notes(double start, double step, const std::vector<int>& halfTones, double volume, Wave wave = BELL,
                 double ring = 2);
    Sound& echo(double delay, double part);
    void save(const std::string& path) const;
    static constexpr int RATE = 44100; // samples a second
    const std::vector<float>& getSamples() const { return _samples; }

private:
    std::vector<float> _samples;
};
