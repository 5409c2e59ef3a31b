#include "desk/art/Ground.h"
#include "desk/art/Sheet.h"
#include "desk/art/puppets/Shapes.h"
#include <array>
#include <cmath>
#include <random>
#include <stdexcept>
#include <vector>

using namespace shapes;

namespace {

struct Kind {
    const char *name, *top, *side;
};
constexpr Kind KINDS[] = {
    {"dirt", "#b57a4a", "#96603a"},   {"clay", "#d18f5a", "#b07043"}, {"stone", "#8f93a3", "#70748a"},
    {"basalt", "#5c5f78", "#474a62"}, {"moss", "#8fae5d", "#6d8d45"}, {"sand", "#e0c07a", "#c29e57"},
    {"ice", "#b9dcec", "#8fb6d0"},    {"lava", "#7d3a33", "#55262a"}, {"coral", "#d98a9c", "#b3677c"},
    {"planks", "#8f7561", "#5d4a40"}, {"rock", "#564a5e", "#3b3144"}};
constexpr int VARIANTS = 4;

const std::string LIGHT = "rgba(255,255,255,.13)", SHADE = "rgba(26,16,32,.16)";

/// Earth has pebbles. None touches another, or they read as figures beside the block's cost; that one has the middle.
std::string pebbles(const Kind& kind, std::minstd_rand& dice) {
    auto between = [&dice](int low, int high) { return double(low + int(dice() % unsigned(high - low + 1))); };
    std::string svg;
    std::vector<std::array<double, 3>> all;
    for (int tries = 0; tries < 60 && all.size() < 3; ++tries) {
        double x = between(20, 100), y = between(32, 90), r = between(5, 11);
        bool free = (x < 36 || y < 36 || x > 88) && !(x > 60 && y > 52);
        for (const auto& [otherX, otherY, other] : all)
            if (std::hypot(x - otherX, y - otherY) < r + other + 16) free = false;
        if (!free) continue;
        all.push_back({x, y, r});
        svg += oval(x, y, r + 3, r, kind.side, 0) + oval(x - 2, y - 3, r, r - 2, "rgba(255,255,255,.16)", 0);
    }
    return svg;
}

/// What tells one ground from another at a glance, around the block's middle.
std::string grain(const Kind& kind, unsigned seed, std::minstd_rand& dice) {
    const std::string name = kind.name, light = "rgba(255,255,255,.13)", shade = "rgba(26,16,32,.16)";
    bool odd = seed % 2, late = seed / 2 % 2;
    if (name == "stone" || name == "basalt") // flat faces, as they split
        return (odd ? path("M10 22L44 12L34 40L8 52z", light, 0) +
                          path("M84 104L92 74L116 64V92Q114 104 104 104z", shade, 0)
                    : path("M74 10L112 18L108 46L88 34z", light, 0) +
                          path("M4 70L28 80L36 104H18Q5 102 4 92z", shade, 0)) +
               stroke(late ? "M94 22l-8 14l12 10" : "M16 88l12 -8l4 -14", kind.side, 4);
    if (name == "moss") // it grows over the edge
        return path("M3 30V21Q3 3 21 3H99Q117 3 117 21V30Q110 42 102 30Q94 20 86 32Q76 44 67 28Q58 18 48 30Q38 44 30 "
                    "30Q22 20 14 34Q6 40 3 30z",
                    "#a9c96e", 0) +
               stroke(odd ? "M20 96v-14m0 6l-8 -8m8 8l8 -8" : "M98 94v-14m0 6l-8 -8m8 8l8 -8", "#547536", 5) +
               (seed % 4 == 1 ? circle(98, 84, 7, "#fff4dc", 0) + circle(98, 84, 3, "#ffc23c", 0) : "");
    if (name == "sand") // the wind's ripples
        return stroke(odd ? "M14 36q16 -10 32 0t32 0M60 94q12 -9 24 0t24 0M10 84q8 -6 16 0"
                          : "M44 34q16 -10 32 0t32 0M12 92q12 -9 24 0t24 0M92 70q8 -6 16 0",
                      "#cba961", 5);
    if (name == "ice") // light falls through
        return path(odd ? "M18 104L70 3H92L40 104zM54 104L104 6L112 12L64 104z"
                        : "M52 104L104 6L117 22L74 104zM14 80L56 3H68L20 90z",
                    "rgba(255,255,255,.3)", 0) +
               stroke(late ? "M92 66l10 12l-6 12" : "M14 44l12 10l-4 12", "#6f9cba", 3.5);
    if (name == "lava") { // it glows from within
        const std::string veins = odd ? "M4 66L22 56L30 30L52 22L60 4M30 30L12 18M116 76L96 84L88 104"
                                      : "M116 40L94 32L88 14L70 4M94 32L102 56M4 84L24 78L34 92L52 104M24 78L16 58";
        return stroke(veins, "rgba(255,122,42,.35)", 13) + stroke(veins, "#ff9a3c", 6) + stroke(veins, "#ffe08a", 2.5);
    }
    if (name == "coral") // branches and holes
        return stroke(std::string(odd ? "M24 98" : "M96 98") + "v-22m0 10l-11 -11v-8m11 11l11 -13v-6", "#ffd0d6", 8) +
               oval(odd ? 96 : 22, 34, 7, 6, kind.side, 0) + circle(odd ? 82 : 38, 24, 4, kind.side, 0) +
               circle(odd ? 102 : 18, 54, 4, kind.side, 0);
    if (name == "planks") // of a ship, nailed side by side
        return stroke("M5 36h110M5 71h110", kind.side, 6) +
               stroke(odd ? "M78 5v28M34 74v29" : "M36 5v28M84 74v29", kind.side, 5) +
               stroke(late ? "M14 20h16M92 90h14" : "M94 20h14M12 90h16", light, 5) +
               circle(odd ? 90 : 24, 20, 4, "#d8b25a", 0) + circle(odd ? 22 : 98, 88, 4, "#d8b25a", 0) +
               oval(odd ? 18 : 102, 54, 8, 5, kind.side, 0);
    if (name == "clay") // laid down in layers
        return stroke(odd ? "M8 40q28 -8 50 -2t54 -6M8 90q24 6 48 0t56 2"
                          : "M8 30q30 8 54 2t50 4M8 94q30 -6 52 -2t52 -4",
                      "#bd7e4f", 5) +
               oval(odd ? 98 : 20, 60, 8, 6, kind.side, 0) + oval(odd ? 96 : 18, 58, 6, 4, light, 0);
    return pebbles(kind, dice);
}

/// Shapes are those of a cell of 120.
std::string block(const Kind& kind, unsigned seed) {
    std::minstd_rand dice(seed * 7919 + 17);
    return box(0, 0, 120, 120, 0, kind.side, 0) + box(3, 3, 114, 102, 18, kind.top, 0) + grain(kind, seed, dice) +
           stroke("M16 12h" + text(50 + seed % 3 * 14), "rgba(255,255,255,.3)", 7);
}

/// Earth that something looks out of: the corner of it is a picture of its own. The block's cost has the middle.
constexpr Kind FIND = {"find", "#a9714a", "#85532f"};

std::string shadow(double width, double height, const char* shade) { return box(0, 0, width, height, 0, shade, 0); }

} // namespace

std::string Ground::getBlock(const std::string& kind, unsigned seed) {
    for (const Kind& known : KINDS)
        if (kind == known.name) return block(known, seed);
    throw std::runtime_error("There is no ground named " + kind);
}

std::string Ground::getFloor(unsigned seed) {
    std::minstd_rand dice(seed * 104729 + 5);
    std::string svg = box(0, 0, 120, 120, 0, "#6b4f43", 0);
    for (int i = 0; i < 3; ++i)
        svg += oval(double(15 + dice() % 90), double(15 + dice() % 90), double(4 + dice() % 6), 4, "#5d4439", 0);
    return svg;
}

void Ground::draw(Sheet& sheet) {
    for (int i = 0; i < VARIANTS; ++i) {
        for (const Kind& kind : KINDS)
            sheet.add("ground_" + std::string(kind.name) + "_" + std::to_string(i),
                      Picture(CELL, CELL).svg(block(kind, unsigned(i))));
        sheet.add("ground_floor_" + std::to_string(i), Picture(CELL, CELL).svg(getFloor(unsigned(i))));
    }
    sheet.add("ground_shadow_top", Picture(CELL, CELL).svg(shadow(120, 26, "rgba(42,26,30,.45)")));
    sheet.add("ground_shadow_left", Picture(CELL, CELL).svg(shadow(14, 120, "rgba(42,26,30,.3)")));
    sheet.add("ground_dark", Picture(CELL, CELL).svg(shadow(120, 120, "rgba(42,26,30,.55)")));
    for (const auto& [name, emoji] : {std::pair("gem", "💎"),
                                      {"mushroom", "mushrooms"},
                                      {"key", "🗝️"},
                                      {"log", "🪵"},
                                      {"vase", "🏺"},
                                      {"crystal", "🔮"}})
        sheet.add(std::string("ground_thing_") + name,
                  Picture(CELL, CELL).emoji(emoji, CELL / 2.0, CELL / 2.0, CELL * 0.72));
}

std::string Ground::getMound() {
    return R"svg(<path d="M40 88 V74 Q48 46 64 54 Q80 40 94 52 Q108 42 117 50 V88 H40 z" fill="#a9714a"/>)svg"
           R"svg(<path d="M42 66 Q50 47 64 54 Q80 40 94 52 Q108 42 116 50" fill="none" stroke="#85532f" stroke-width="5"/>)svg";
}

void Ground::saveLoose(const std::string& content) {
    constexpr int FRAME = 62; // 60 and the margin that belongs to each frame
    std::string folder = content + "/mobile/graphics/all/";
    for (const Kind& kind : KINDS)
        for (int look = 1; look <= VARIANTS; ++look)
            Picture(FRAME, FRAME)
                .svg(block(kind, unsigned(look)), FRAME / 120.0)
                .save(folder + "tile_" + kind.name + "_" + std::to_string(look) + ".png");
    for (int look = 1; look <= VARIANTS; ++look)
        Picture(FRAME, FRAME)
            .svg(block(FIND, unsigned(look)), FRAME / 120.0)
            .save(folder + "tile_find_" + std::to_string(look) + ".png");
}
