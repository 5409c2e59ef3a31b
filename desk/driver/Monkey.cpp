#include "base/Numbers.h"
#include "base/Text.h"
#include "desk/driver/Driver.h"
#include "desk/driver/SceneFinder.h"
#include <iostream>
#include <random>
#include <stdexcept>

namespace {

/// What somebody does who knows no rule: taps here and there, twice and in the middle of things, goes back, turns the
/// phone, and leaves for a moment.
Driver::Words choose(std::minstd_rand& dice) {
    auto below = [&dice](size_t count) { return size_t(dice() % count); };
    auto point = [&](int width, int height) {
        return std::to_string(below(size_t(width))) + "," + std::to_string(below(size_t(height)));
    };
    size_t kind = below(100);
    if (kind < 62)
        if (auto all = SceneFinder::touchables(); !all.empty()) {
            auto& [name, place] = all[below(all.size())];
            return {"tap", std::to_string(roundHalfUp(place.x)) + "," + std::to_string(roundHalfUp(place.y)), "#",
                    name};
        }
    if (kind < 80) return {"tap", point(1920, 1080)};
    if (kind < 87) return {"key", "escape"};
    if (kind < 91)
        return {"drag", point(1920, 1080),
                std::to_string(int(below(800)) - 400) + "," + std::to_string(int(below(400)) - 200), "0.2"};
    if (kind < 93) return {"pinch", "960,540", std::to_string(100 + below(400)), std::to_string(100 + below(400))};
    if (kind < 95) return {"leave", std::to_string(below(4000))};
    if (kind < 96)
        return below(2) ? Driver::Words{"screen", "1920", "1080"}
                        : Driver::Words{"screen", "2048", "1536", "dpi", "264"};
    return {"wait", std::to_string(1 + below(4))};
}

void play(Driver& driver, int steps, unsigned seed) {
    std::minstd_rand dice(seed * 7919 + 1);
    for (int i = 0; i < steps; ++i) {
        Driver::Words words = choose(dice);
        std::string pause = dice() % 3 ? "0.05" : "0.7";
        std::cout << join(words, " ") << "\nwait " << pause << std::endl; // a script that does the same
        driver.runWords(words);
        driver.runWords({"wait", pause});
        if (SceneFinder::find("\"One moment!\"")) throw std::runtime_error("the game gave up");
    }
}

/// `monkey 300 7` does 300 things at random, the same ones for the same seed as long as the game is the same.
const bool worded = [] {
    Driver::addWord("monkey", [](Driver& driver, const Driver::Words& w) {
        play(driver, w.size() > 1 ? std::stoi(w[1]) : 100, w.size() > 2 ? unsigned(std::stoi(w[2])) : 1);
    });
    return true;
}();

} // namespace
