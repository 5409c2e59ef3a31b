#include "desk/art/Ground.h"
#include "desk/art/Sheet.h"
#include <array>
#include <cmath>
#include <random>
#include <stdexcept>
#include <vector>

namespace {

struct Kind {
    const char *name, *top, *side;
};
constexpr Kind KINDS[] = {{"dirt", "#b57a4a", "#96603a"},  {"clay", "#d18f5a", "#b07043"},
                          {"stone", "#8f93a3", "#70748a"}, {"basalt", "#5c5f78", "#474a62"},
                          {"moss", "#8fae5d", "#6d8d45"},  {"sand", "#e0c07a", "#c29e57"},
                          {"ice", "#b9dcec", "#8fb6d0"},   {"lava", "#b4523f", "#86372c"},
                          {"coral", "#d98a9c", "#b3677c"}, {"rock", "#564a5e", "#3b3144"}};
constexpr int VARIANTS = 4;

std::string number(double value) { return std::to_string(value); }

std::string ellipse(double x, double y, double rx, double ry, const std::string& fill, double alpha = 1) {
    return "<ellipse cx=\"" + number(x) + "\" cy=\"" + number(y) + "\" rx=\"" + number(rx) + "\" ry=\"" + number(ry) +
           "\" fill=\"" + fill + "\" fill-opacity=\"" + number(alpha) + "\"/>";
}

/// Shapes are those of a cell of 120.
std::string block(const Kind& kind, unsigned seed) {
    std::minstd_rand dice(seed * 7919 + 17);
    auto between = [&dice](int low, int high) { return double(low + int(dice() % unsigned(high - low + 1))); };
    std::string svg = std::string("<rect width=\"120\" height=\"120\" fill=\"") + kind.side +
                      "\"/><rect x=\"3\" y=\"3\" width=\"114\" height=\"102\" rx=\"18\" fill=\"" + kind.top +
                      "\"/><path d=\"M16 14 h70\" stroke=\"#fff\" stroke-opacity=\".28\" stroke-width=\"8\" "
                      "stroke-linecap=\"round\"/>";
    // None touches another, or they read as figures beside the block's cost; that one has the middle.
    std::vector<std::array<double, 3>> pebbles;
    for (int tries = 0; tries < 60 && pebbles.size() < 3; ++tries) {
        double x = between(20, 100), y = between(32, 90), r = between(5, 11);
        bool free = (x < 36 || y < 36 || x > 88) && !(x > 60 && y > 52);
        for (const auto& [otherX, otherY, other] : pebbles)
            if (std::hypot(x - otherX, y - otherY) < r + other + 16) free = false;
        if (!free) continue;
        pebbles.push_back({x, y, r});
        svg += ellipse(x, y, r + 3, r, kind.side) + ellipse(x - 2, y - 3, r, r - 2, "#fff", 0.16);
    }
    return svg;
}

/// What looks out of the earth over a find: a chest, a jug, a crown, a sword. The block's cost has the middle.
constexpr Kind FIND = {"find", "#a9714a", "#85532f"};
constexpr const char* CORNERS[VARIANTS] = {
    R"svg(<path d="M58 60 L44 22 L100 4 L116 48 z" fill="#a8693a"/><path d="M44 22 L100 4 L105 18 L49 36 z" fill="#ffd23f"/><path d="M72 13 L88 54" stroke="#ffd23f" stroke-width="11"/><circle cx="80" cy="34" r="7" fill="#fff4dc"/>)svg",
    R"svg(<path d="M56 58 Q48 34 66 28 L62 14 L104 6 L106 20 Q122 30 112 58 z" fill="#e0763f"/><path d="M59 12 L106 4 L108 15 L62 23 z" fill="#fff4dc"/><path d="M57 44 q28 -12 56 -4" fill="none" stroke="#3aa0a8" stroke-width="9"/>)svg",
    R"svg(<path d="M52 58 L46 16 L66 32 L78 4 L92 30 L114 12 L110 58 z" fill="#ffd23f"/><circle cx="78" cy="8" r="7" fill="#f2644b"/><circle cx="80" cy="42" r="8" fill="#4aa8e8"/>)svg",
    R"svg(<path d="M66 60 L84 30 L98 38 L82 66 z" fill="#dfe6f2"/><path d="M68 20 L112 46" stroke="#ffd23f" stroke-width="12" stroke-linecap="round"/><path d="M91 32 L104 10" stroke="#8a3f2a" stroke-width="11" stroke-linecap="round"/><circle cx="106" cy="8" r="8" fill="#f2644b"/>)svg"};

std::string find(int look) {
    return block(FIND, unsigned(look)) + "<g stroke=\"#2b1a1e\" stroke-width=\"5\" stroke-linejoin=\"round\">" +
           CORNERS[look - 1] +
           R"svg(</g><path d="M40 74 Q48 46 64 54 Q80 40 94 52 Q108 42 117 50 V74 z" fill="#a9714a"/>)svg"
           R"svg(<path d="M42 66 Q50 47 64 54 Q80 40 94 52 Q108 42 116 50" fill="none" stroke="#85532f" stroke-width="5"/>)svg";
}

/// Where somebody has dug: darker than what is still there.
constexpr Kind FLOORS[] = {{"cave", "#6b4f43", "#5d4439"}, {"forest", "#55603f", "#485235"},
                           {"sand", "#8a6f45", "#7a613b"}, {"ice", "#5b7486", "#4d6576"},
                           {"fire", "#5a3733", "#4b2c2a"}, {"hall", "#5a5468", "#4b4659"}};

std::string floor(const Kind& kind, unsigned seed) {
    std::minstd_rand dice(seed * 104729 + 5);
    std::string svg = std::string("<rect width=\"120\" height=\"120\" fill=\"") + kind.top + "\"/>";
    for (int i = 0; i < 3; ++i)
        svg += ellipse(double(15 + dice() % 90), double(15 + dice() % 90), double(4 + dice() % 6), 4, kind.side);
    return svg;
}

std::string shadow(double x, double y, double width, double height, double alpha) {
    return "<rect x=\"" + number(x) + "\" y=\"" + number(y) + "\" width=\"" + number(width) + "\" height=\"" +
           number(height) + "\" fill=\"#2a1a1e\" fill-opacity=\"" + number(alpha) + "\"/>";
}

} // namespace

std::string Ground::getBlock(const std::string& kind, unsigned seed) {
    for (const Kind& known : KINDS)
        if (kind == known.name) return block(known, seed);
    throw std::runtime_error("There is no ground named " + kind);
}

std::string Ground::getFloor(unsigned seed) { return floor(FLOORS[0], seed); }

void Ground::draw(Sheet& sheet) {
    for (int i = 0; i < VARIANTS; ++i) {
        for (const Kind& kind : KINDS)
            sheet.add("ground_" + std::string(kind.name) + "_" + std::to_string(i),
                      Picture(CELL, CELL).svg(block(kind, unsigned(i))));
        sheet.add("ground_floor_" + std::to_string(i), Picture(CELL, CELL).svg(getFloor(unsigned(i))));
    }
    sheet.add("ground_shadow_top", Picture(CELL, CELL).svg(shadow(0, 0, 120, 26, 0.45)));
    sheet.add("ground_shadow_left", Picture(CELL, CELL).svg(shadow(0, 0, 14, 120, 0.3)));
    sheet.add("ground_dark", Picture(CELL, CELL).svg(shadow(0, 0, 120, 120, 0.55)));
    for (const auto& [name, emoji] : {std::pair("gem", "💎"),
                                      {"mushroom", "mushrooms"},
                                      {"key", "🗝️"},
                                      {"log", "🪵"},
                                      {"vase", "🏺"},
                                      {"crystal", "🔮"}})
        sheet.add(std::string("ground_thing_") + name,
                  Picture(CELL, CELL).emoji(emoji, CELL / 2.0, CELL / 2.0, CELL * 0.72));
}

void Ground::saveLoose(const std::string& content) {
    constexpr int FRAME = 62;          // 60 and the margin that belongs to each frame
    std::string folder = content + "/mobile/graphics/all/";
    for (const Kind& kind : KINDS)
        for (int look = 1; look <= VARIANTS; ++look)
            Picture(FRAME, FRAME)
                .svg(block(kind, unsigned(look)), FRAME / 120.0)
                .save(folder + "tile_" + kind.name + "_" + std::to_string(look) + ".png");
    for (int look = 1; look <= VARIANTS; ++look)
        Picture(FRAME, FRAME)
            .svg(find(look), FRAME / 120.0)
            .save(folder + "tile_find_" + std::to_string(look) + ".png");
    // Backgrounds are sheets of 4 x 4 frames, so that the eye finds no pattern.
    for (const Kind& kind : FLOORS) {
        Picture background(FRAME * 4, FRAME * 4);
        for (int i = 0; i < 16; ++i)
            background.svg(floor(kind, unsigned(i)), FRAME / 120.0, double(i % 4 * FRAME), double(i / 4 * FRAME));
        background.save(folder + "background_" + kind.name + ".png");
    }
}
