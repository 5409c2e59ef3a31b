#include "desk/art/Maps.h"
#include "desk/art/Sheet.h"
#include <random>
#include <tuple>
#include <vector>

namespace {

std::string number(double value) { return std::to_string(value); }

struct Land {
    const char *name, *sky, *far, *near, *ground;
    std::vector<const char*> things = {"🌲", "🌳", "🌿", "🪨"};
};
const Land LANDS[] = {{"home", "#bfe6f5", "#9cc98a", "#7fb75f", "#6aa04a"}, {"side", "#ffe2b0", "#e8b877", "#d39a55", "#b97f3e"}, {"renewed", "#c9c4ef", "#9a93cc", "#7b74b5", "#625b9a"},
                     {"winter", "#a9c8ee", "#cfe0f5", "#e4eefb", "#f7fbff", {"🌲", "🌲", "⛄", "🧊"}}, {"garden", "#f6d9ee", "#b9d9a0", "#8fc47e", "#6fae62", {"🌷", "🌴", "🌻", "🍄"}}};

/// Hills behind hills; both ends are at the same height, so that one follows the other.
std::string hills(const Land& land, int width, int height) {
    std::string svg = "<rect width=\"" + number(width) + "\" height=\"" + number(height) + "\" fill=\"" + land.sky + "\"/>";
    std::minstd_rand dice(11);
    for (int i = 1; i < 6; ++i) {                          // none at the ends
        double x = i * width / 6.0, y = height * (0.06 + double(dice() % 16) / 100);
        for (double shift : {-60.0, 0.0, 60.0}) svg += "<ellipse cx=\"" + number(x + shift * width / 1320) + "\" cy=\"" + number(y + (shift ? 10 : 0)) + "\" rx=\"" + number(62.0 * width / 1320) + "\" ry=\"" + number((shift ? 20.0 : 34.0) * width / 1320) + "\" fill=\"#fff\" fill-opacity=\".75\"/>";
    }
    const char* colors[] = {land.far, land.near, land.ground};
    for (int layer = 0; layer < 3; ++layer) {
        double base = height * (0.34 + layer * 0.2), rise = height * 0.09;
        int waves = 4 - layer;
        std::string path = "M0 " + number(base);
        for (int i = 0; i < waves; ++i) {
            double from = double(i) * width / waves, step = double(width) / waves;
            path += " C" + number(from + step * 0.3) + " " + number(base - rise * 2) + " " + number(from + step * 0.7) + " " + number(base + rise) + " " + number(from + step) + " " + number(base);
        }
        svg += "<path d=\"" + path + " V" + number(height) + " H0 z\" fill=\"" + colors[layer] + "\"/>";
    }
    return svg;
}

} // namespace

void saveMaps(const std::string& content) {
    const std::string folder = content + "/mobile/graphics/map/";
    for (const Land& land : LANDS) {
        Picture picture(1320, 768);
        picture.svg(hills(land, 1320, 768));
        std::minstd_rand dice(5);
        for (int i = 0; i < 26; ++i) {
            double y = 420 + double(dice() % 320);
            picture.emoji(land.things[dice() % 4], 40 + double(dice() % 1240), y, 34 + (y - 420) / 10);
        }
        picture.save(folder + "map_bg_" + land.name + ".png");
    }
    for (const auto& [name, land, emoji] : {std::tuple("map_page_story", 0, "⛏️"), {"map_page_side", 1, "🧭"}, {"map_page_refresh", 2, "♻️"}})
        Picture(480, 300).svg("<defs><clipPath id=\"card\"><rect width=\"480\" height=\"300\" rx=\"28\"/></clipPath></defs><g clip-path=\"url(#card)\">" + hills(LANDS[land], 480, 300) + "</g>")
            .emoji(emoji, 240, 160, 170).save(folder + name + ".png");
    // Events: a card for the shelf, and a large picture for their popups.
    for (const auto& [name, land, left, middle, right] : {std::tuple("winter", 3, "🎄", "⛵", "🔔"), {"garden", 4, "🌺", "⛲", "🦜"}}) {
        Picture(480, 300).svg("<defs><clipPath id=\"card\"><rect width=\"480\" height=\"300\" rx=\"28\"/></clipPath></defs><g clip-path=\"url(#card)\">" + hills(LANDS[land], 480, 300) + "</g>")
            .emoji(middle, 240, 160, 170).emoji(right, 380, 210, 90).save(folder + "event_" + name + ".png");
        Picture(900, 420).svg("<defs><clipPath id=\"card\"><rect width=\"900\" height=\"420\" rx=\"36\"/></clipPath></defs><g clip-path=\"url(#card)\">" + hills(LANDS[land], 900, 420) + "</g>")
            .emoji(left, 190, 240, 190).emoji(middle, 450, 225, 280).emoji(right, 710, 260, 170).save(folder + "story_" + name + ".png");
    }
    // A mine is a place on a round piece of land.
    for (const auto& [name, emoji] : {std::pair("cave", "🪨"), {"hill", "⛰️"}, {"forest", "🌳"}, {"volcano", "🌋"}, {"ice", "🧊"}, {"temple", "🛕"}, {"desert", "🏜️"}, {"castle", "🏰"}, {"island", "🏝️"},
                                      {"crystal", "💎"}, {"statue", "🗿"}, {"night", "🌙"}})
        Picture(260, 260).svg("<ellipse cx=\"130\" cy=\"214\" rx=\"112\" ry=\"38\" fill=\"#2b1a1e\" fill-opacity=\".35\"/><ellipse cx=\"130\" cy=\"196\" rx=\"110\" ry=\"42\" fill=\"#7a4524\"/><ellipse cx=\"130\" cy=\"184\" rx=\"110\" "
                              "ry=\"42\" fill=\"#8fdc6a\" stroke=\"#4a2a18\" stroke-width=\"5\"/>")
            .emoji(emoji, 130, 112, 170).save(folder + "mine_" + name + ".png");
}

void addMapMarks(Sheet& sheet) {
    sheet.add("map_path_dot", Picture(32, 32).svg("<circle cx=\"16\" cy=\"16\" r=\"12\" fill=\"#fff4dc\" stroke=\"#4a2a18\" stroke-width=\"5\"/>"));
    sheet.add("map_fog", Picture(260, 260).svg("<g fill=\"#2b1a1e\" fill-opacity=\".55\"><ellipse cx=\"130\" cy=\"184\" rx=\"110\" ry=\"42\"/></g>").emoji("🔒", 130, 130, 120));
}
