#include "desk/art/Sounds.h"
#include "desk/art/Sound.h"
#include <cmath>
#include <functional>
#include <map>

namespace {

/// A quiet piece that can go round for ever: a bass, a broken chord and a melody over four bars.
Sound music(const std::vector<int>& roots, const std::vector<int>& melody, double beat, Sound::Wave voice) {
    constexpr int BEATS = 8;
    double bar = beat * BEATS / 2;
    size_t bars = roots.size() * 2;
    Sound sound(bar * double(bars));
    for (size_t i = 0; i < bars; ++i) {
        int root = roots[i % roots.size()];
        double start = bar * double(i);
        sound.notes(start, bar / 2, {root - 24, root - 17}, 0.22, Sound::TRIANGLE, 0.95);
        sound.notes(start, beat / 2, {root - 12, root - 5, root, root + 4, root, root - 5, root, root + 4}, 0.1,
                    Sound::PLUCK, 3);
    }
    sound.notes(0, beat, melody, 0.2, voice, 1.8);
    return sound.echo(beat * 0.75, 0.25);
}

enum class Air { DRIPS, WIND, FIRE };

/// What is heard below the ground while the music rests.
void breathe(Sound& sound, Air air, double length) {
    for (double at = 1.3, i = 0; at + 5 < length; ++i) {
        double turn = std::abs(std::sin(i * 12.9));        // the same each time, and never regular
        if (air == Air::DRIPS) sound.tone(at, 0.09, 900 + 700 * turn, 1500 + 900 * turn, 0.1), at += 1.1 + 3 * turn;
        else if (air == Air::WIND)
            sound.tone(at, 3.5 + turn, 260 + 200 * turn, 420 - 150 * turn, 0.12, Sound::NOISE, 1.4), at += 3 + 4 * turn;
        else sound.tone(at, 0.04, 2600, 700 + 900 * turn, 0.09, Sound::NOISE), at += 0.12 + 0.7 * turn;
    }
}

/// Music for a long walk below the ground: a few bars now and then, each time others, with drips, wind or a fire between them.
Sound wander(Air air, const std::vector<int>& roots, const std::vector<std::vector<int>>& phrases, double beat,
             Sound::Wave voice) {
    constexpr double LENGTH = 90, PAUSE = 4.5;
    Sound sound(LENGTH);
    breathe(sound, air, LENGTH);
    double start = 0;
    for (size_t i = 0;; ++i) {
        const std::vector<int>& phrase = phrases[i % phrases.size()];
        double length = beat * double(phrase.size());
        if (start + length + PAUSE > LENGTH) return sound.echo(beat * 0.75, 0.35);
        int root = roots[i % roots.size()];
        sound.notes(start, length / 2, {root - 24, root - 17}, 0.2, Sound::TRIANGLE, 0.7);
        if (i % 2) sound.notes(start, beat * 2, {root - 12, root - 5, root, root - 5}, 0.09, Sound::PLUCK, 2.5);
        sound.notes(start, beat, phrase, 0.2, voice, 1.6);
        start += length + PAUSE * (i % 3 == 2 ? 2 : 1);
    }
}

} // namespace

void saveSounds(const std::string& shipped, const std::string& content) {
    using S = Sound;
    auto chime = [](std::vector<int> notes, double step = 0.09, double volume = 0.5) {
        return S(step * double(notes.size()) + 0.9).notes(0, step, notes, volume, S::BELL, 6).echo(0.11, 0.2);
    };
    const std::map<std::string, std::function<S()>> sounds = {
        {"ui_button",
         [] { return S(0.14).tone(0, 0.1, 520, 780, 0.5, S::TRIANGLE).tone(0, 0.03, 2200, 900, 0.2, S::NOISE); }},
        {"ui_button_2", [] { return S(0.18).tone(0, 0.12, 660, 990, 0.5, S::TRIANGLE); }},
        {"ui_tab",
         [] { return S(0.12).tone(0, 0.08, 900, 600, 0.4, S::TRIANGLE).tone(0, 0.05, 3000, 1500, 0.15, S::NOISE); }},
        {"ui_pop", [] { return S(0.22).tone(0, 0.16, 260, 620, 0.6); }},
        {"ui_map", [] { return S(0.4).tone(0, 0.35, 1200, 3200, 0.4, S::NOISE, 0.1); }},
        {"ui_level",
         [&] {
             return chime({-9, -5, -2, 3, 7, 10, 15}, 0.11);
         }},
        {"ui_celebrate",
         [&] {
             return chime({3, 7, 10, 15, 10, 15, 19}, 0.1);
         }},
        {"ui_construction",
         [] {
             return S(0.7)
                 .tone(0, 0.12, 900, 300, 0.6, S::NOISE)
                 .tone(0.22, 0.12, 900, 300, 0.6, S::NOISE)
                 .tone(0.44, 0.18, 700, 200, 0.8, S::NOISE)
                 .tone(0.44, 0.2, 160, 90, 0.6);
         }},
        {"ui_buy",
         [&] {
             return chime({15, 22}, 0.07, 0.6);
         }},
        {"ui_buy_gems",
         [&] {
             return chime({12, 19, 24, 31}, 0.07, 0.5);
         }},
        {"ui_claim",
         [&] {
             return chime({10, 15}, 0.07);
         }},
        {"ui_claim_2",
         [&] {
             return chime({12, 17}, 0.07);
         }},
        {"ui_claim_3",
         [&] {
             return chime({8, 15}, 0.07);
         }},
        {"ui_claim_4",
         [&] {
             return chime({10, 17}, 0.07);
         }},
        {"ui_claim_5",
         [&] {
             return chime({12, 19}, 0.07);
         }},
        {"ui_claim_6",
         [&] {
             return chime({7, 14}, 0.07);
         }},
        {"ui_claim_7",
         [&] {
             return chime({14, 19}, 0.07);
         }},
        {"ui_claimItem",
         [&] {
             return chime({7, 12, 19}, 0.08);
         }},
        {"ui_usable_eat",
         [] {
             return S(0.6)
                 .tone(0, 0.09, 1500, 500, 0.6, S::NOISE)
                 .tone(0.16, 0.09, 1400, 450, 0.6, S::NOISE)
                 .tone(0.34, 0.15, 220, 330, 0.4);
         }},
        {"mirror_rotate",
         [] { return S(0.5).tone(0, 0.4, 1400, 1900, 0.3, S::BELL).tone(0, 0.3, 500, 900, 0.3, S::NOISE); }},
        {"tele_in",
         [] {
             return S(0.8)
                 .tone(0, 0.7, 220, 1760, 0.4, S::SINE, 0.1)
                 .tone(0, 0.7, 225, 1800, 0.3, S::TRIANGLE, 0.1)
                 .echo(0.07, 0.4);
         }},
        {"tele_out",
         [] {
             return S(0.8)
                 .tone(0, 0.7, 1760, 220, 0.4, S::SINE, 0.02)
                 .tone(0, 0.7, 1800, 225, 0.3, S::TRIANGLE)
                 .echo(0.07, 0.4);
         }},
        {"tile_basic",
         [] {
             return S(0.35)
                 .tone(0, 0.2, 1800, 250, 0.9, S::NOISE)
                 .tone(0, 0.14, 150, 70, 0.7)
                 .tone(0.08, 0.2, 2600, 900, 0.25, S::NOISE);
         }},
        {"walk_solid",
         [] { return S(0.6).tone(0, 0.07, 700, 200, 0.45, S::NOISE).tone(0.3, 0.07, 620, 180, 0.4, S::NOISE); }},
        {"whoosh", [] { return S(0.45).tone(0, 0.4, 500, 3500, 0.5, S::NOISE, 0.15); }},
        {"puzzle_pick", [] { return S(0.14).tone(0, 0.1, 340, 620, 0.45).tone(0, 0.03, 1800, 900, 0.15, S::NOISE); }},
        {"puzzle_snap",
         [] {
             return S(0.5)
                 .tone(0, 0.05, 2600, 700, 0.7, S::NOISE)
                 .tone(0, 0.07, 300, 140, 0.8)
                 .tone(0.03, 0.4, 1320, 1320, 0.35, S::BELL);
         }},
        {"puzzle_back", [] { return S(0.3).tone(0, 0.18, 520, 240, 0.4).tone(0.16, 0.06, 900, 300, 0.35, S::NOISE); }},
        {"puzzle_slide",
         [] {
             return S(0.3)
                 .tone(0, 0.18, 700, 1500, 0.35, S::NOISE, 0.03)
                 .tone(0.17, 0.07, 240, 120, 0.8)
                 .tone(0.17, 0.04, 2000, 800, 0.4, S::NOISE);
         }},
        {"puzzle_done",
         [&] {
             return chime({3, 10, 15, 19, 22}, 0.09);
         }},
        {"snd_beacon",
         [&] {
             return chime({15, 27}, 0.12);
         }},
        {"enter_location",
         [] {
             return S(1).tone(0, 0.5, 300, 120, 0.5, S::NOISE, 0.05).notes(0.2, 0.14, {-9, -2, 3}, 0.35, S::BELL, 4);
         }},
        {"museum_enter",
         [&] {
             return chime({-9, -2, 3, 7}, 0.13, 0.4);
         }},
        {"museum_done",
         [&] {
             return chime({3, 7, 12, 15}, 0.1);
         }},
        {"kitchen_enter",
         [] { return S(0.7).tone(0, 0.5, 900, 900, 0.35, S::BELL).tone(0.12, 0.5, 1340, 1340, 0.25, S::BELL); }},
        {"kitchen_done",
         [&] {
             return chime({10, 10, 17}, 0.12);
         }},
        {"caravan_enter",
         [] {
             return S(0.9).notes(0, 0.16, {-5, -4, -1, 2}, 0.4, S::PLUCK, 3);
         }},
        {"caravan_done",
         [] {
             return S(1.1).notes(0, 0.13, {-1, 2, 3, 7, 10}, 0.4, S::PLUCK, 4);
         }},
        {"workshop_enter",
         [] { return S(0.7).tone(0, 0.5, 1250, 1240, 0.5, S::BELL).tone(0, 0.05, 4000, 1500, 0.4, S::NOISE); }},
        {"workshop_done",
         [] { return S(1.1).tone(0, 0.4, 1250, 1240, 0.5, S::BELL).tone(0.25, 0.8, 1670, 1660, 0.5, S::BELL); }},
    };
    for (const auto& [name, make] : sounds) make().save(shipped + "/assets/sounds/" + name + ".ogg");

    // People murmur a word or two.
    for (const auto& [name, pitch] : {std::pair("voice_man", 150.0), {"voice_woman", 255.0}, {"voice_child", 380.0}}) {
        S voice(0.8);
        for (int i = 0; i < 4; ++i)
            voice.tone(i * 0.14, 0.12, pitch * (1 + 0.12 * (i % 3)), pitch * (0.92 + 0.1 * (i % 2)), 0.45, S::TRIANGLE,
                       0.03);
        voice.save(content + "/mobile/sounds/ogg/" + name + ".ogg");
    }

    constexpr int R = 99;              // a rest
    music({-9, -5, -12, -7},
          {7, R, 10, R, 12, 10, 7, R, 3, R, 7, R, 5, R, R, R, 7, R, 10, R, 15, 12, 10, R, 12, R, 10, 7, 3, R, R, R},
          0.42, S::BELL)
        .save(content + "/mobile/sounds/ogg/music_camp.ogg");
    music({-12, -9, -5, -7},
          {3, 5, 7, R, 10, R, 7, 5, 3, R, 7, R, 12, R, R, R, 10, 12, 15, R, 12, R, 10, 7, 5, R, 3, R, R, R, R, R}, 0.34,
          S::PLUCK)
        .save(content + "/mobile/sounds/ogg/music_city.ogg");
    // Each kind of mine sounds its own way.
    const std::map<std::string, S> mines = {
        {"music_mine", wander(Air::DRIPS, {-14, -17, -10, -12},
                              {{-2, R, R, 3, R, R, 1, R, -2, R, R, R, -4, R, R, R},
                               {-2, R, R, 3, R, R, 6, R, 5, R, R, R, R, R, R, R},
                               {3, R, 1, R, -2, R, R, R, -6, R, -4, R, -2, R, R, R}},
                              0.5, S::SINE)},
        {"music_woods", wander(Air::DRIPS, {-9, -5, -12, -7},
                               {{3, R, 7, R, 10, 7, 3, R, 5, R, R, R, 3, R, R, R},
                                {12, 10, R, 7, R, 10, R, R, 7, 5, 3, R, R, R, R, R},
                                {-2, R, 3, 5, 7, R, R, 5, 3, R, -2, R, 3, R, R, R}},
                               0.44, S::BELL)},
        {"music_sands", wander(Air::WIND, {-12, -11, -12, -7},
                               {{0, 1, R, 4, R, 5, 4, 1, 0, R, R, R, 4, 1, 0, R},
                                {7, R, 8, 7, 5, R, 4, R, 5, 4, 1, R, 0, R, R, R},
                                {0, R, -1, R, 0, R, 4, R, 1, R, 0, R, R, R, R, R}},
                               0.4, S::PLUCK)},
        {"music_ice", wander(Air::WIND, {-14, -9, -16, -7},
                             {{22, R, R, 19, R, R, 15, R, R, R, R, R, 17, R, R, R},
                              {15, R, R, 17, R, R, 22, R, R, R, 20, R, R, R, R, R},
                              {10, R, R, R, 15, R, R, R, 12, R, R, R, R, R, R, R}},
                             0.52, S::BELL)},
        {"music_embers", wander(Air::FIRE, {-19, -18, -19, -14},
                                {{-7, R, -7, R, -6, R, R, R, -7, R, -9, R, R, R, R, R},
                                 {-7, R, R, -2, R, R, -3, R, -6, R, R, R, -7, R, R, R},
                                 {-14, R, -12, R, -11, R, R, R, -12, R, R, R, R, R, R, R}},
                                0.46, S::TRIANGLE)},
        {"music_halls", wander(Air::DRIPS, {-16, -12, -9, -14},
                               {{-4, R, 0, R, 3, R, R, R, 8, R, 7, R, 3, R, R, R},
                                {3, R, R, 2, 0, R, R, R, -4, R, -2, R, 0, R, R, R},
                                {8, R, 7, R, 3, R, 0, R, 2, R, R, R, 3, R, R, R}},
                               0.56, S::TRIANGLE)},
    };
    for (const auto& [name, piece] : mines) piece.save(content + "/mobile/sounds/ogg/" + name + ".ogg");
    // Each land has its own in the camp.
    music({-5, -9, -2, -7},
          {3, R, 7, 10, R, 12, R, 10, 7, R, 5, 7, R, 3, R, R, 2, R, 3, 7, R, 10, R, 7, 5, R, 3, R, 2, R, R, R}, 0.38,
          S::TRIANGLE)
        .save(content + "/mobile/sounds/ogg/music_coast.ogg");
    music({-12, -11, -12, -7},
          {0, 1, R, 4, R, 5, 4, 1, 0, R, R, 7, 8, 7, 5, 4, R, 1, R, 4, 5, R, 4, 1, 0, R, R, R, R, R, R, R}, 0.36,
          S::PLUCK)
        .save(content + "/mobile/sounds/ogg/music_desert.ogg");
    music({-14, -9, -16, -7},
          {10, R, R, 8, R, R, 5, R, 3, R, R, R, 5, R, 8, R, 10, R, R, 12, R, R, 10, R, 5, R, R, R, R, R, R, R}, 0.48,
          S::BELL)
        .save(content + "/mobile/sounds/ogg/music_north.ogg");

    // What is dug, pushed and walked on
    const std::map<std::string, S> ground = {
        {"dig_stone", S(0.4)
                          .tone(0, 0.05, 3200, 1200, 0.8, S::NOISE)
                          .tone(0, 0.12, 420, 180, 0.6, S::TRIANGLE)
                          .tone(0.1, 0.22, 1500, 300, 0.45, S::NOISE)},
        {"dig_glass",
         S(0.7).tone(0, 0.06, 5000, 2500, 0.6, S::NOISE).notes(0.02, 0.05, {27, 34, 31, 39}, 0.25, S::BELL, 5)},
        {"dig_find", S(1.1) // earth gives way, and something rings
                         .tone(0, 0.09, 1400, 400, 0.6, S::NOISE)
                         .tone(0, 0.14, 300, 140, 0.5, S::TRIANGLE)
                         .notes(0.1, 0.09, {7, 12, 16, 24}, 0.32, S::BELL, 4)},
        {"push_thing", S(0.5).tone(0, 0.4, 260, 180, 0.6, S::NOISE, 0.06).tone(0.05, 0.3, 95, 80, 0.4, S::TRIANGLE)},
        {"walk_soft",
         S(0.6).tone(0, 0.1, 380, 160, 0.35, S::NOISE, 0.02).tone(0.3, 0.1, 340, 140, 0.3, S::NOISE, 0.02)},
        {"walk_snow",
         S(0.6).tone(0, 0.12, 2600, 1400, 0.2, S::NOISE, 0.03).tone(0.3, 0.12, 2400, 1300, 0.18, S::NOISE, 0.03)},
    };
    for (const auto& [name, sound] : ground) sound.save(content + "/mobile/sounds/ogg/" + name + ".ogg");
}
