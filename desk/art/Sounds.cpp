/*
 * Describes each sound effect as a short chain of tones, notes and echoes, brings it to the
 * loudness of its kind and writes it as an Ogg file named after its entry. The first table goes to
 * the shipped assets; voices, music, digging, walking, pushing and switches go to the content
 * folder. Most entries are functions, so a sound is only worked out when its turn comes. Times are
 * in seconds from the start of the sound and pitches in hertz, except for notes, which count half
 * tones.
 */
#include "desk/art/Sounds.h"
#include "desk/art/Music.h"
#include "desk/art/Sound.h"
#include <cmath>
#include <functional>
#include <map>

namespace {

// How loud sounds are, as the mean of their loudest tenth of a second. What is heard all the time is quieter than what
// is heard once in a while. Music lies between steps and blows.
constexpr double STEP = 0.06, TOUCH = 0.11, PUSH = 0.11, VOICE = 0.12, DIG = 0.16, GAIN = 0.17;

// Goes by the beginning of the name, so "ui_button" also covers "ui_button_2". A name that matches
// nothing is as loud as a gain, so a new quiet sound needs an entry here. Only the first table
// asks this; the sounds further down name their loudness themselves.
double loudnessOf(const std::string& name) {
    if (name.starts_with("walk")) return STEP;
    for (const char* touch : {"ui_button", "ui_tab", "ui_pop", "ui_map", "whoosh", "puzzle_pick", "puzzle_slide"})
        if (name.starts_with(touch)) return TOUCH;
    return name.starts_with("tile") ? DIG : GAIN;
}

} // namespace

void saveSounds(const std::string& shipped, const std::string& content) {
    using S = Sound;
    // Bells that ring into each other, with a faint echo. A note lasts six steps, so the last one
    // ends five steps after the time counted for the notes. The extra 0.9 seconds hold that as
    // long as a step is no longer than 0.18.
    auto chime = [](std::vector<int> notes, double step = 0.09, double volume = 0.5) {
        return S(step * double(notes.size()) + 0.9).notes(0, step, notes, volume, S::BELL, 6).echo(0.11, 0.2);
    };
    // The keys become file names, so renaming one renames the file.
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
             // A major chord climbing over two octaves, from about 262 Hz to 1047 Hz.
             return chime({-9, -5, -2, 3, 7, 10, 15}, 0.11);
         }},
        {"ui_celebrate",
         [&] {
             // It climbs, falls back a step and then goes higher than before.
             return chime({3, 7, 10, 15, 10, 15, 19}, 0.1);
         }},
        {"ui_construction",
         [] {
             // Three knocks 0.22 seconds apart. The last is longer and louder, with a deep tone
             // under it to give it weight.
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
             // This and the next six are pairs that rise by 5 or 7 half tones. They start at
             // different heights, so they vary but are heard as one family.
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
             // Two voices slightly out of tune climb three octaves together. They beat against
             // each other, 5 times a second at the start and 40 times at the end, which makes the
             // sound shimmer.
             return S(0.8)
                 .tone(0, 0.7, 220, 1760, 0.4, S::SINE, 0.1)
                 .tone(0, 0.7, 225, 1800, 0.3, S::TRIANGLE, 0.1)
                 .echo(0.07, 0.4);
         }},
        {"tele_out",
         [] {
             // The same two voices, gliding down instead of up.
             return S(0.8)
                 .tone(0, 0.7, 1760, 220, 0.4, S::SINE, 0.02)
                 .tone(0, 0.7, 1800, 225, 0.3, S::TRIANGLE)
                 .echo(0.07, 0.4);
         }},
        {"tile_basic",
         [] {
             // A burst of noise that darkens, a thump below it, and a lighter trickle that starts
             // a little later.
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
             // A click and a thud at once, then a bell that lasts far longer than both.
             return S(0.5)
                 .tone(0, 0.05, 2600, 700, 0.7, S::NOISE)
                 .tone(0, 0.07, 300, 140, 0.8)
                 .tone(0.03, 0.4, 1320, 1320, 0.35, S::BELL);
         }},
        {"puzzle_back", [] { return S(0.3).tone(0, 0.18, 520, 240, 0.4).tone(0.16, 0.06, 900, 300, 0.35, S::NOISE); }},
        {"puzzle_slide",
         [] {
             // The noise rises while the piece slides, and the knock at 0.17 falls just before the
             // slide ends at 0.18.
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
             // The last bell starts at 0.48 and would ring for 0.56 seconds, past the end at 1. It
             // is cut there, and the short fade on saving keeps that from clicking.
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
             // The same note twice, then one 7 half tones higher.
             return chime({10, 10, 17}, 0.12);
         }},
        {"caravan_enter",
         [] {
             // Each string sounds for three steps, so up to three ring at once.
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
    // Levelling comes after the whole chain, echo included, so the volumes inside a chain only set
    // how its parts compare with each other.
    for (const auto& [name, make] : sounds)
        make().level(loudnessOf(name)).save(shipped + "/assets/sounds/" + name + ".ogg");

    // People murmur a word or two.
    struct Voice {
        const char* name;
        double pitch, echo = 0;
    };
    // The pitch in hertz tells the voices apart. Only the ghost has an echo.
    for (const auto& [name, pitch, echo] : {Voice{"voice_man", 150},
                                            {"voice_woman", 255},
                                            {"voice_child", 380},
                                            {"voice_old_man", 118},
                                            {"voice_old_woman", 215},
                                            {"voice_giant", 74},
                                            {"voice_ghost", 310, 0.55}}) {
        // Four syllables take 0.54 seconds. The echo needs room behind them: the ghost gets 1.625
        // seconds, and its last repeat ends at 1.3.
        S voice(0.8 + echo * 1.5);
        // The syllables start at 1, 1.12, 1.24 and 1 times the pitch and end at 0.92 or 1.02
        // times. For 150 Hz they go 150 to 138, 168 to 153, 186 to 138 and 150 to 153, so all fall
        // but the last, which lifts a little.
        for (int i = 0; i < 4; ++i)
            voice.tone(i * 0.14, 0.12, pitch * (1 + 0.12 * (i % 3)), pitch * (0.92 + 0.1 * (i % 2)), 0.45, S::TRIANGLE,
                       0.03);
        // An echo of 0 adds nothing, so the other voices go through the same chain unchanged.
        voice.echo(0.19, echo).level(VOICE).save(content + "/mobile/sounds/ogg/" + name + ".ogg");
    }

    saveMusic(content + "/mobile/sounds/ogg/");

    // What is dug, each in two ways, so that no two blows are quite the same; what is pushed and walked on
    using Make = std::function<S(double)>;
    // `high` scales the pitches of a blow. Those without it stay where they are, so the second way
    // differs in colour as well as in height.
    const std::map<std::string, Make> ground = {
        {"dig_stone",
         [](double high) {
             // A sharp crack and a knock at once, then rubble from 0.1 seconds on.
             return S(0.4)
                 .tone(0, 0.05, 3200 * high, 1200, 0.8, S::NOISE)
                 .tone(0, 0.12, 420 * high, 180 * high, 0.6, S::TRIANGLE)
                 .tone(0.1, 0.22, 1500 * high, 300, 0.45, S::NOISE);
         }},
        {"dig_clay", // a plop
         [](double high) {
             // A deep tone drops quickly under a dull splash, and a small bubble rounds it off.
             return S(0.4)
                 .tone(0, 0.16, 330 * high, 90 * high, 0.8)
                 .tone(0, 0.1, 700 * high, 200, 0.8, S::NOISE)
                 .tone(0.15, 0.08, 240 * high, 130 * high, 0.35);
         }},
        {"dig_moss", // soft, and it tears
         [](double high) {
             return S(0.45)
                 .tone(0, 0.22, 520 * high, 150, 0.9, S::NOISE, 0.03)
                 .tone(0, 0.12, 130 * high, 70, 0.5)
                 .tone(0.08, 0.05, 1500 * high, 900, 0.25, S::NOISE)
                 .tone(0.17, 0.05, 1700 * high, 900, 0.2, S::NOISE);
         }},
        {"dig_sand", // it runs away
         [](double high) { return S(0.6).tone(0, 0.5, 2600 * high, 1100 * high, 0.6, S::NOISE, 0.05); }},
        {"dig_ice", // a crack, and it rings
         [](double high) {
             return S(0.9)
                 .tone(0, 0.04, 5200 * high, 2600, 0.7, S::NOISE)
                 .tone(0.01, 0.8, 1870 * high, 1860 * high, 0.4, S::BELL)
                 .tone(0.05, 0.6, 2810 * high, 2800 * high, 0.25, S::BELL);
         }},
        {"dig_lava", // it hisses and bubbles
         [](double high) {
             // Noise hisses through most of it, while three low tones glide upwards like bubbles,
             // each at its own height.
             return S(0.9)
                 .tone(0, 0.75, 5200 * high, 2200 * high, 0.5, S::NOISE, 0.03)
                 .tone(0.05, 0.1, 90 * high, 190 * high, 0.5)
                 .tone(0.22, 0.1, 110 * high, 230 * high, 0.4)
                 .tone(0.4, 0.1, 80 * high, 170 * high, 0.3);
         }},
        {"dig_coral", // brittle
         [](double high) {
             S crumbs(0.4);
             // Five crumbs break off 0.045 seconds apart. Their noise starts lower each time, from
             // 2400 down to 1360, and gets weaker, from 0.7 to 0.3, while the tone beneath
             // switches between 900 and 1200.
             for (int i = 0; i < 5; ++i) {
                 crumbs.tone(i * 0.045, 0.03, (2400 - i * 260) * high, 900, 0.7 - i * 0.1, S::NOISE);
                 crumbs.tone(i * 0.045, 0.04, (900 + i % 2 * 300) * high, 700 * high, 0.25, S::TRIANGLE);
             }
             return crumbs;
         }},
        {"dig_glass",
         [](double high) {
             // Notes are half tones and can't be multiplied by `high`, so the lower blow has its
             // own list. It lies 3 half tones deeper, which is a factor of about 0.84, the same as
             // for the noise.
             return S(0.7)
                 .tone(0, 0.06, 5000 * high, 2500, 0.6, S::NOISE)
                 .notes(0.02, 0.05, high < 1 ? std::vector{24, 31, 28, 36} : std::vector{27, 34, 31, 39}, 0.25, S::BELL,
                        5);
         }},
        {"dig_find", // earth gives way, and something rings
         [](double high) {
             // Only the earth changes with `high`: the bells stay the same, so a find is
             // recognised either way.
             return S(1.1)
                 .tone(0, 0.09, 1400 * high, 400, 0.6, S::NOISE)
                 .tone(0, 0.14, 300 * high, 140, 0.5, S::TRIANGLE)
                 .notes(0.1, 0.09, {7, 12, 16, 24}, 0.32, S::BELL, 4);
         }},
    };
    // Each is written twice, as "dig_stone.ogg" at full pitch and "dig_stone_2.ogg" at 0.84 of it.
    // Sand and lava, which are mostly one long hiss, are held to 0.7 of the usual loudness.
    for (const auto& [name, make] : ground)
        for (auto [again, high] : {std::pair("", 1.0), {"_2", 0.84}})
            make(high)
                .level(name == "dig_sand" || name == "dig_lava" ? DIG * 0.7 : DIG)
                .save(content + "/mobile/sounds/ogg/" + name + again + ".ogg");
    // Two footfalls, the second a little lower and softer. They lie 0.3 seconds apart in a sound
    // of 0.6, so the pace stays even when it is repeated.
    auto step = [](double low, double high, double seconds) {
        return S(0.6)
            .tone(0, seconds, high, low, 0.4, S::NOISE, 0.02)
            .tone(0.3, seconds, high * 0.9, low * 0.9, 0.35, S::NOISE, 0.02);
    };
    // Soft ground is low and dull; snow, below, is much brighter and slightly longer.
    step(160, 420, 0.1).level(STEP).save(content + "/mobile/sounds/ogg/walk_soft.ogg");
    step(1300, 2600, 0.12).level(STEP).save(content + "/mobile/sounds/ogg/walk_snow.ogg");
    // A dull scrape with a low rumble under it. Both begin gently, as a push has no blow in it.
    S(0.5)
        .tone(0, 0.4, 260, 180, 0.6, S::NOISE, 0.06)
        .tone(0.05, 0.3, 95, 80, 0.4, S::TRIANGLE)
        .level(PUSH)
        .save(content + "/mobile/sounds/ogg/push_thing.ogg");

    // What he pulls and opens
    const std::pair<const char*, S> switches[] = {
        {"pull_lever", S(0.5) // it catches on a tooth, and clacks
                           .tone(0, 0.04, 1600, 700, 0.5, S::NOISE)
                           .tone(0.09, 0.04, 1700, 800, 0.4, S::NOISE)
                           .tone(0.2, 0.07, 2400, 500, 0.9, S::NOISE)
                           .tone(0.2, 0.12, 210, 110, 0.8)},
        {"move_gate",
         [] { // bars rattle, and come to rest
             // Seven bars 0.07 seconds apart. Noise alternates between 2600 and 1900 and the ring
             // goes through three pitches, so the rattle doesn't sound mechanical. The thud at
             // 0.52 comes as the last bar dies away.
             S bars(1);
             for (int i = 0; i < 7; ++i)
                 bars.tone(i * 0.07, 0.05, 2600 - i % 2 * 700, 900, 0.5, S::NOISE)
                     .tone(i * 0.07, 0.12, 640 + i % 3 * 90, 620 + i % 3 * 90, 0.3, S::BELL);
             return bars.tone(0.52, 0.14, 170, 80, 0.9).tone(0.52, 0.06, 1400, 300, 0.7, S::NOISE);
         }()},
        {"unlock_door", S(1.1) // a key turns, then old hinges
                            .tone(0, 0.03, 3400, 2200, 0.5, S::NOISE)
                            .tone(0.12, 0.03, 3000, 1800, 0.5, S::NOISE)
                            .tone(0.22, 0.08, 330, 190, 0.7, S::TRIANGLE)
                            .tone(0.4, 0.5, 240, 390, 0.25, S::SQUARE, 0.1)},
    };
    // The sound is taken as a copy, because levelling changes it in place and the array is
    // constant.
    for (auto [name, sound] : switches) sound.level(DIG).save(content + "/mobile/sounds/ogg/" + name + ".ogg");
}
