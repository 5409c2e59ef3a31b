/*
 * Turns tables of numbers into music files. A tune holds its melodies, the roots of its chords and
 * a kind of air; the rest of each chord is worked out from the melodies' own tones, so changing a
 * phrase can change its accompaniment. One way of playing lays six parts of equal length end to
 * end, the other sets single phrases between pauses, and both mix in sounds of the place. Nothing
 * is left to chance: the same tables give the same notes each time.
 */
#include "desk/art/Music.h"
#include "desk/art/Sound.h"
#include <cmath>
#include <stdexcept>
#include <vector>

namespace {

// A rest is a number among the notes, so it has to be told apart before any arithmetic: moved by
// an octave, it would pass for a tone.
constexpr int R = Sound::REST, OCTAVE = 12;
constexpr double LOUDNESS = 0.16;
using Notes = std::vector<int>;

enum class Air { DRIPS, WIND, FIRE, WAVES, CRICKETS, BIRDS };

// Each entry of a phrase, rests included, lasts one beat. The tone of each root has to occur in
// some phrase, in whatever octave, or `rootOf` throws.
struct Tune {
    const char* name;
    Air air;
    Sound::Wave voice;
    double beat; // seconds
    Notes roots; // of its chords
    std::vector<Notes> phrases;
};

// C++ keeps the sign of a remainder, so the octave is added and the remainder taken again: -9
// becomes 3, the same tone as 3 and 15.
int toneOf(int note) { return (note % OCTAVE + OCTAVE) % OCTAVE; }

/// The first of these steps above a chord's root that the melody has, too, so that the two never rub.
int above(const Tune& tune, int root, std::initializer_list<int> steps) {
    // Steps are tried in the order given, so the preferred one comes first. The tones of "camp"
    // are 0, 3, 5, 7 and 10. Its root -5 has the tone 7: a step of 4 gives 11, which is missing,
    // and 3 gives 10, which is there, so the third is -2.
    for (int step : steps)
        for (const Notes& phrase : tune.phrases)
            for (int note : phrase)
                if (note != R && toneOf(note) == toneOf(root + step)) return root + step;
    throw std::runtime_error(std::string("A chord doesn't fit into ") + tune.name);
}
// The step 0 leaves the root as it is and merely checks that the melody has its tone. The index
// may grow without end, as the roots start over.
int rootOf(const Tune& tune, size_t index) { return above(tune, tune.roots[index % tune.roots.size()], {0}); }
// Major third, minor third, fourth, and at last the root itself, which `rootOf` has already found
// in the melody, so that a root from there can't fail here.
int thirdAbove(const Tune& tune, int root) { return above(tune, root, {4, 3, 5, 0}); }
int fifthAbove(const Tune& tune, int root) { return above(tune, root, {7, 8, 5, 0}); }

/// What one hears of a place while the music rests: the same each time, and never regular.
void breathe(Sound& sound, Air air, double from, double until) {
    constexpr double BED = 9; // it is never quite still
    // Each stretch of noise lasts 9 seconds and the next starts after 5.4, so they overlap by 3.6
    // and leave no gap.
    for (double at = from; at < until; at += BED * 0.6) sound.tone(at, BED, 170, 150, 0.05, Sound::NOISE, BED / 3);
    // Each case moves `at` on by itself; one that didn't would keep the loop from ending. A sound
    // that starts just before `until` may last beyond it.
    for (double at = from + 1.3, i = 0; at < until; ++i) {
        // Takes the place of chance: between 0 and 1, jumping about as `i` grows. It is 0 at first
        // and then about 0.33, so drips fall at 1.3, 2.4 and about 4.5 seconds.
        double turn = std::abs(std::sin(i * 12.9));
        switch (air) {
        case Air::DRIPS:
            sound.tone(at, 0.09, 900 + 700 * turn, 1500 + 900 * turn, 0.13);
            at += 1.1 + 3 * turn;
            break;
        case Air::WIND:
            sound.tone(at, 3.5 + turn, 260 + 200 * turn, 420 - 150 * turn, 0.12, Sound::NOISE, 1.4);
            at += 3 + 4 * turn;
            break;
        case Air::FIRE:
            sound.tone(at, 0.04, 2600, 700 + 900 * turn, 0.09, Sound::NOISE);
            at += 0.12 + 0.7 * turn;
            break;
        case Air::WAVES:
            sound.tone(at, 5.5, 500 + 200 * turn, 300, 0.13, Sound::NOISE, 2.2);
            at += 4.6 + 2 * turn;
            break;
        case Air::CRICKETS:
            for (int chirp = 0; chirp < 3; ++chirp) sound.tone(at + chirp * 0.07, 0.045, 3300, 3400, 0.05);
            at += 0.8 + 2.4 * turn;
            break;
        case Air::BIRDS:
            for (int chirp = 0; chirp < 2 + int(turn * 3); ++chirp)
                sound.tone(at + chirp * 0.16, 0.1, 2300 + 500 * turn, 3000 - 300 * turn, 0.055);
            at += 2 + 4 * turn;
            break;
        }
    }
}

/// Below the ground: a few bars now and then, each time others.
Sound wander(const Tune& tune) {
    constexpr double LENGTH = 90, PAUSE = 4.5;
    Sound sound = Sound::music(LENGTH);
    breathe(sound, tune.air, 0, LENGTH);
    double start = 0;
    for (size_t i = 0;; ++i) {
        const Notes& phrase = tune.phrases[i % tune.phrases.size()];
        double length = tune.beat * double(phrase.size());
        // The pause counts, too, so at least 4.5 seconds stay free after the last phrase. Those of
        // "mine" last 16 * 0.5 = 8 seconds and start at 0, 12.5, 25, 42, 54.5 and 67; one more at
        // 84 would need 96.5 and is dropped.
        if (start + length + PAUSE > LENGTH) return sound.echo(tune.beat * 0.75, 0.35);
        // Phrases and roots go round separately: with three phrases and four roots, a pair returns
        // after twelve rounds, so a phrase that comes again lies over another chord.
        int root = rootOf(tune, i), fifth = fifthAbove(tune, root);
        sound.notes(start, length / 2, {root - 24, fifth - 24}, 0.2, Sound::TRIANGLE, 0.7);
        if (i % 2)
            sound.notes(start, tune.beat * 2, {root - 12, fifth - 12, root, fifth - 12}, 0.09, Sound::PLUCK, 2.5);
        sound.notes(start, tune.beat, phrase, 0.2, tune.voice, 1.6);
        start += length + PAUSE * (i % 3 == 2 ? 2 : 1);
    }
}

/// Above it: two melodies over a bass and broken chords, which take turns and leave each other room.
Sound song(const Tune& tune) {
    enum Part { FIRST, SECOND, CHORDS, HIGH, SILENCE };
    constexpr Part PARTS[] = {FIRST, SECOND, CHORDS, HIGH, SECOND, SILENCE};
    constexpr int BEATS = 32, BAR = 4;
    // A phrase needs 32 entries to fill a part. At a beat of 0.42 a part takes 13.44 seconds and
    // all six 80.64.
    const double length = tune.beat * BEATS;
    Sound sound = Sound::music(length * double(std::size(PARTS)));
    double start = 0;
    for (Part part : PARTS) {
        for (int bar = 0; bar < BEATS / BAR && part != SILENCE; ++bar) {
            int root = rootOf(tune, size_t(bar)), third = thirdAbove(tune, root), fifth = fifthAbove(tune, root);
            double at = start + bar * BAR * tune.beat;
            sound.notes(at, tune.beat * BAR / 2, {root - 24, fifth - 24}, 0.22, Sound::TRIANGLE, 0.95);
            // Eight notes of half a beat fill the four beats of a bar. The bass above follows BAR
            // by itself, but this list would have to be changed with it.
            sound.notes(at, tune.beat / 2, {root - 12, fifth - 12, root, third, root, fifth - 12, root, third}, 0.1,
                        Sound::PLUCK, 3);
        }
        if (part == FIRST || part == SECOND)
            sound.notes(start, tune.beat, tune.phrases[part == SECOND], 0.2, tune.voice, 1.8);
        if (part == HIGH) {
            // A copy, as the tune is constant. Its rests must stay as they are, or they would
            // sound.
            Notes high = tune.phrases[0];
            for (int& note : high)
                if (note != R) note += OCTAVE;
            sound.notes(start, tune.beat, high, 0.11, Sound::BELL, 2.4);
        }
        // The place is heard where no melody plays. The last part has nothing else, so a song
        // comes round out of near quiet.
        if (part == CHORDS || part == SILENCE) breathe(sound, tune.air, start, start + length);
        start += length;
    }
    return sound.echo(tune.beat * 0.75, 0.25);
}

const Tune SONGS[] = {
    {"camp",
     Air::BIRDS,
     Sound::BELL,
     0.42,
     {-9, -5, -12, -7},
     {{7, R, 10, R, 12, 10, 7, R, 3, R, 7, R, 5, R, R, R, 7, R, 10, R, 15, 12, 10, R, 12, R, 10, 7, 3, R, R, R},
      {12, R, R, 10, 7, R, 10, R, 15, R, 12, R, 10, R, R, R, 7, 5, 3, R, 5, R, 7, R, 3, R, R, R, R, R, R, R}}},
    {"city",
     Air::BIRDS,
     Sound::PLUCK,
     0.4,
     {-12, -9, -5, -7},
     {{3, 5, 7, R, 10, R, 7, 5, 3, R, 7, R, 12, R, R, R, 10, 12, 15, R, 12, R, 10, 7, 5, R, 3, R, R, R, R, R},
      {15, R, 12, R, 10, R, 12, R, 7, R, 10, 7, 5, R, R, R, 3, R, 5, 7, 10, R, 7, R, 5, R, 3, R, R, R, R, R}}},
    {"coast",
     Air::WAVES,
     Sound::TRIANGLE,
     0.42,
     {-5, -9, -2, -7},
     {{3, R, 7, 10, R, 12, R, 10, 7, R, 5, 7, R, 3, R, R, 2, R, 3, 7, R, 10, R, 7, 5, R, 3, R, 2, R, R, R},
      {10, R, 12, R, 14, R, 12, 10, 7, R, R, R, 5, R, 7, R, 3, R, 5, R, 7, R, 10, R, 7, R, 5, R, 3, R, R, R}}},
    {"desert",
     Air::WIND,
     Sound::PLUCK,
     0.42,
     {-12, -11, -12, -7},
     {{0, 1, R, 4, R, 5, 4, 1, 0, R, R, 7, 8, 7, 5, 4, R, 1, R, 4, 5, R, 4, 1, 0, R, R, R, R, R, R, R},
      {7, R, 8, R, 7, 5, 4, R, 5, R, 4, R, 1, R, R, R, 0, R, 4, R, 5, R, 7, 8, 7, R, 5, 4, 1, 0, R, R}}},
    {"north",
     Air::WIND,
     Sound::BELL,
     0.48,
     {-14, -9, -16, -7},
     {{10, R, R, 8, R, R, 5, R, 3, R, R, R, 5, R, 8, R, 10, R, R, 12, R, R, 10, R, 5, R, R, R, R, R, R, R},
      {15, R, R, 12, R, R, 10, R, 12, R, R, R, 8, R, 10, R, 5, R, R, 8, R, R, 10, R, 5, R, 3, R, R, R, R, R}}},
    {"city_north",
     Air::BIRDS,
     Sound::TRIANGLE,
     0.42,
     {-16, -9, -7, -9},
     {{10, 12, R, 15, R, 12, 10, R, 8, R, 10, R, 5, R, R, R, 3, 5, R, 8, R, 10, 8, R, 5, R, 3, R, R, R, R, R},
      {15, R, 17, R, 15, R, 12, R, 10, 12, R, 10, 8, R, R, R, 10, R, 8, 5, R, 3, R, 5, 8, R, 5, R, 3, R, R, R}}},
};

const Tune MINES[] = {
    {"mine",
     Air::DRIPS,
     Sound::SINE,
     0.5,
     {-14, -18, -11, -16},
     {{-2, R, R, 3, R, R, 1, R, -2, R, R, R, -4, R, R, R},
      {-2, R, R, 3, R, R, 6, R, 5, R, R, R, R, R, R, R},
      {3, R, 1, R, -2, R, R, R, -6, R, -4, R, -2, R, R, R}}},
    {"woods",
     Air::BIRDS,
     Sound::BELL,
     0.44,
     {-9, -5, -12, -7},
     {{3, R, 7, R, 10, 7, 3, R, 5, R, R, R, 3, R, R, R},
      {12, 10, R, 7, R, 10, R, R, 7, 5, 3, R, R, R, R, R},
      {-2, R, 3, 5, 7, R, R, 5, 3, R, -2, R, 3, R, R, R}}},
    {"sands",
     Air::WIND,
     Sound::PLUCK,
     0.4,
     {-12, -11, -12, -7},
     {{0, 1, R, 4, R, 5, 4, 1, 0, R, R, R, 4, 1, 0, R},
      {7, R, 8, 7, 5, R, 4, R, 5, 4, 1, R, 0, R, R, R},
      {0, R, -1, R, 0, R, 4, R, 1, R, 0, R, R, R, R, R}}},
    {"ice",
     Air::WIND,
     Sound::BELL,
     0.52,
     {-14, -9, -16, -7},
     {{22, R, R, 19, R, R, 15, R, R, R, R, R, 17, R, R, R},
      {15, R, R, 17, R, R, 22, R, R, R, 20, R, R, R, R, R},
      {10, R, R, R, 15, R, R, R, 12, R, R, R, R, R, R, R}}},
    {"embers",
     Air::FIRE,
     Sound::TRIANGLE,
     0.46,
     {-19, -18, -19, -14},
     {{-7, R, -7, R, -6, R, R, R, -7, R, -9, R, R, R, R, R},
      {-7, R, R, -2, R, R, -3, R, -6, R, R, R, -7, R, R, R},
      {-14, R, -12, R, -11, R, R, R, -12, R, R, R, R, R, R, R}}},
    {"halls",
     Air::DRIPS,
     Sound::TRIANGLE,
     0.56,
     {-16, -12, -9, -14},
     {{-4, R, 0, R, 3, R, R, R, 8, R, 7, R, 3, R, R, R},
      {3, R, R, 2, 0, R, R, R, -4, R, -2, R, 0, R, R, R},
      {8, R, 7, R, 3, R, 0, R, 2, R, R, R, 3, R, R, R}}},
    {"shore",
     Air::WAVES,
     Sound::PLUCK,
     0.42,
     {-14, -12, -17, -7},
     {{-2, R, 2, R, 5, R, 7, 5, 2, R, 0, R, -2, R, R, R},
      {5, R, 7, R, 10, R, 7, R, 5, R, 2, R, 0, R, R, R},
      {2, 0, R, -2, R, 0, 2, R, 5, R, R, R, 2, R, R, R}}},
    {"autumn",
     Air::BIRDS,
     Sound::TRIANGLE,
     0.5,
     {-17, -14, -12, -10},
     {{7, R, R, 5, 2, R, R, R, 0, R, 2, R, -2, R, R, R},
      {2, R, 5, R, 7, R, 10, R, 7, R, R, R, 5, R, R, R},
      {-5, R, -2, R, 0, R, 2, R, R, R, 0, R, -5, R, R, R}}},
    {"night",
     Air::CRICKETS,
     Sound::SINE,
     0.55,
     {-12, -16, -9, -14},
     {{12, R, R, 8, R, R, 7, R, 3, R, R, R, R, R, R, R},
      {7, R, R, R, 8, R, 10, R, 12, R, R, R, 7, R, R, R},
      {15, R, R, 12, R, R, 10, R, 7, R, R, R, 0, R, R, R}}},
};

} // namespace

// The name is put straight behind `folder`, which therefore has to end with a slash. A tune whose
// chords don't fit ends the run, with the files before it already written.
void saveMusic(const std::string& folder) {
    for (const Tune& tune : SONGS) song(tune).level(LOUDNESS).save(folder + "music_" + tune.name + ".ogg");
    for (const Tune& tune : MINES) wander(tune).level(LOUDNESS).save(folder + "music_" + tune.name + ".ogg");
}
