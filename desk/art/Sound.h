#pragma once
#include <string>
#include <vector>

/// A sound that is worked out from tones and noise, and written as Ogg Vorbis.
class Sound {
public:
    enum Wave { SINE, TRIANGLE, SQUARE, NOISE, BELL, PLUCK };
    static constexpr int REST = 99; // instead of a note
    static constexpr int RATE = 44100; // samples a second
    explicit Sound(double seconds) : Sound(seconds, RATE, false) {}
    /// It goes round for ever: what rings on at its end is heard at its beginning. Soft voices need fewer samples.
    static Sound music(double seconds) { return Sound(seconds, RATE / 2, true); }

    /// A tone that begins at `start`, glides from one pitch to the other, and fades away.
    Sound& tone(double start, double seconds, double from, double to, double volume, Wave wave = SINE,
                double attack = 0.005);
    /// Notes by their half tones above A (440 Hz), one after the other.
    Sound& notes(double start, double step, const std::vector<int>& halfTones, double volume, Wave wave = BELL,
                 double ring = 2);
    Sound& echo(double delay, double part);
    /// The mean of its loudest tenth of a second: all sounds of a kind are as loud as each other.
    Sound& level(double loudness);
    void save(const std::string& path) const;
    const std::vector<float>& getSamples() const { return _samples; }

private:
    Sound(double seconds, int rate, bool loops) : _rate(rate), _loops(loops), _samples(size_t(seconds * rate)) {}
    int _rate;
    bool _loops;
    std::vector<float> _samples;
};
