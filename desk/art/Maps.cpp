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
const Land LANDS[] = {{"home", "#bfe6f5", "#9cc98a", "#7fb75f", "#6aa04a"},
                      {"side", "#ffe2b0", "#e8b877", "#d39a55", "#b97f3e"},
                      {"renewed", "#c9c4ef", "#9a93cc", "#7b74b5", "#625b9a"},
                      {"winter", "#a9c8ee", "#cfe0f5", "#e4eefb", "#f7fbff", {"🌲", "🌲", "⛄", "🧊"}},
                      {"garden", "#f6d9ee", "#b9d9a0", "#8fc47e", "#6fae62", {"🌷", "🌴", "🌻", "mushrooms"}},
                      {"builder", "#8fd0f0", "#4fa3d6", "#3d8fc4", "#e6cf9a", {"🌴", "🪨", "🐚", "🌴"}},
                      {"north", "#8fb3dd", "#b9cfe8", "#d5e3f3", "#eef5fc", {"🌲", "🌲", "🪨", "🧊"}}};

/// Hills behind hills; both ends are at the same height, so that one follows the other.
std::string hills(const Land& land, int width, int height) {
    std::string svg =
        "<rect width=\"" + number(width) + "\" height=\"" + number(height) + "\" fill=\"" + land.sky + "\"/>";
    std::minstd_rand dice(11);
    for (int i = 1; i < 6; ++i) {                          // none at the ends
        double x = i * width / 6.0, y = height * (0.06 + double(dice() % 16) / 100);
        for (double shift : {-60.0, 0.0, 60.0})
            svg += "<ellipse cx=\"" + number(x + shift * width / 1320) + "\" cy=\"" + number(y + (shift ? 10 : 0)) +
                   "\" rx=\"" + number(62.0 * width / 1320) + "\" ry=\"" +
                   number((shift ? 20.0 : 34.0) * width / 1320) + "\" fill=\"#fff\" fill-opacity=\".75\"/>";
    }
    const char* colors[] = {land.far, land.near, land.ground};
    for (int layer = 0; layer < 3; ++layer) {
        double base = height * (0.34 + layer * 0.2), rise = height * 0.09;
        int waves = 4 - layer;
        std::string path = "M0 " + number(base);
        for (int i = 0; i < waves; ++i) {
            double from = double(i) * width / waves, step = double(width) / waves;
            path += " C" + number(from + step * 0.3) + " " + number(base - rise * 2) + " " + number(from + step * 0.7) +
                    " " + number(base + rise) + " " + number(from + step) + " " + number(base);
        }
        svg += "<path d=\"" + path + " V" + number(height) + " H0 z\" fill=\"" + colors[layer] + "\"/>";
    }
    return svg;
}

/// A bronze digger that grows from his feet: so many of his parts stand, and until the last one there is a scaffold around
/// him.
constexpr int PARTS = 8;
const char* const COLOSSUS = R"(<g fill="#d08b45" stroke="#4a2a18" stroke-width="9" stroke-linejoin="round">
<path d="M246 786 v-30 q0 -26 30 -28 v-170 h70 v228 z M354 786 v-228 h70 v170 q30 2 30 28 v30 z"/>
<path d="M428 330 L506 196 L560 226 L458 420 z"/><path d="M272 330 L196 470 L244 500 L300 420 z"/>
<path d="M262 300 q88 -44 176 0 l14 280 q-102 34 -204 0 z"/><path d="M258 480 q92 26 186 0 l2 34 q-94 28 -190 0 z" fill="#a8642c"/>
<circle cx="350" cy="216" r="76"/><path d="M262 196 q0 -92 88 -92 q88 0 88 92 q-88 -34 -176 0 z" fill="#eab062"/><circle cx="350" cy="142" r="22" fill="#fff3b0"/>
<path d="M470 70 q90 20 150 96 q-80 -54 -164 -54 z" fill="#eab062"/><path d="M556 92 L498 262 L520 270 L580 100 z" fill="#a8642c"/></g>
<g fill="#4a2a18"><circle cx="324" cy="224" r="9"/><circle cx="376" cy="224" r="9"/></g><path d="M322 252 q28 22 56 0" fill="none" stroke="#4a2a18" stroke-width="8" stroke-linecap="round"/>)";

Picture colossus(int parts) {
    constexpr int WIDTH = 700, HEIGHT = 900, FOOT = 790, SIZE = 740;
    Picture picture(WIDTH, HEIGHT);
    picture.svg("<path d=\"M130 780 h440 l40 100 h-520 z\" fill=\"#cdb892\" stroke=\"#4a2a18\" "
                "stroke-width=\"8\"/><path d=\"M112 826 h476\" stroke=\"#4a2a18\" stroke-width=\"5\"/>");
    int top = FOOT - SIZE * parts / PARTS;
    if (parts > 0) picture.picture(Picture(WIDTH, FOOT - top).svg(COLOSSUS, 1, 0, -top), 0, top, WIDTH, FOOT - top);
    if (parts == PARTS) return picture;
    std::string poles, floors;
    for (int x : {170, 290, 410, 530}) poles += "M" + std::to_string(x) + " 786 V" + std::to_string(top - 70) + " ";
    for (int y = 740; y > top - 70; y -= 110) floors += "M140 " + std::to_string(y) + " h420 ";
    return picture.svg("<path d=\"" + poles + "\" stroke=\"#8a5a2e\" stroke-width=\"10\"/><path d=\"" + floors +
                       "\" stroke=\"#e0b070\" stroke-width=\"12\"/>");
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
    for (const auto& [name, land, emoji] : {std::tuple("map_page_story", 0, "⛏️"),
                                            {"map_page_side", 1, "🧭"},
                                            {"map_page_school", 1, "🎓"},
                                            {"map_page_refresh", 2, "🌱"},
                                            {"map_page_north", 6, "🏔️"},
                                            {"map_page_north_side", 6, "🐋"}})
        Picture(480, 300)
            .svg("<defs><clipPath id=\"card\"><rect width=\"480\" height=\"300\" rx=\"28\"/></clipPath></defs><g "
                 "clip-path=\"url(#card)\">" +
                 hills(LANDS[land], 480, 300) + "</g>")
            .emoji(emoji, 240, 160, 170)
            .save(folder + name + ".png");
    // Events: a card for the shelf, and a large picture for their popups.
    for (const auto& [name, land, left, middle, right] : {std::tuple("winter", 3, "🎄", "⛵", "🔔"),
                                                          {"garden", 4, "🌺", "⛲", "🦜"},
                                                          {"builder", 5, "🏗️", "", "⛵"},
                                                          {"tower", 2, "🪜", "🏰", "👑"},
                                                          {"cooking", 0, "🥕", "🍲", "👩‍🍳"},
                                                          {"crafting", 1, "🎨", "🧸", "🪁"}}) {
        auto draw = [middle = std::string(middle)](Picture& picture, double x, double y, double size) {
            if (middle.empty()) picture.picture(colossus(PARTS), x - size * 0.39, y - size / 2, size * 0.78, size);
            else picture.emoji(middle, x, y, size);
        };
        Picture shelf(480, 300), large(900, 420);
        shelf.svg("<defs><clipPath id=\"card\"><rect width=\"480\" height=\"300\" rx=\"28\"/></clipPath></defs><g "
                  "clip-path=\"url(#card)\">" +
                  hills(LANDS[land], 480, 300) + "</g>");
        draw(shelf, 240, 160, 170);
        shelf.emoji(right, 380, 210, 90).save(folder + "event_" + name + ".png");
        large.svg("<defs><clipPath id=\"card\"><rect width=\"900\" height=\"420\" rx=\"36\"/></clipPath></defs><g "
                  "clip-path=\"url(#card)\">" +
                  hills(LANDS[land], 900, 420) + "</g>");
        large.emoji(left, 190, 240, 190);
        draw(large, 450, 225, 280);
        large.emoji(right, 710, 260, 170).save(folder + "story_" + name + ".png");
    }
    for (int part = 0; part <= PARTS; ++part)
        colossus(part).save(content + "/mobile/graphics/gui/global_contract/coloss_" + std::to_string(part) + ".png");
    // A mine is a place on a round piece of land.
    for (const auto& [name, emoji] : {std::pair("cave", "🪨"),
                                      {"hill", "⛰️"},
                                      {"forest", "🌳"},
                                      {"volcano", "🌋"},
                                      {"ice", "🧊"},
                                      {"temple", "🛕"},
                                      {"desert", "🏜️"},
                                      {"castle", "🏰"},
                                      {"island", "🏝️"},
                                      {"crystal", "💎"},
                                      {"statue", "🗿"},
                                      {"night", "🌙"}})
        Picture(260, 260)
            .svg("<ellipse cx=\"130\" cy=\"214\" rx=\"112\" ry=\"38\" fill=\"#2b1a1e\" fill-opacity=\".35\"/><ellipse "
                 "cx=\"130\" cy=\"196\" rx=\"110\" ry=\"42\" fill=\"#7a4524\"/><ellipse cx=\"130\" cy=\"184\" "
                 "rx=\"110\" "
                 "ry=\"42\" fill=\"#8fdc6a\" stroke=\"#4a2a18\" stroke-width=\"5\"/>")
            .emoji(emoji, 130, 112, 170)
            .save(folder + "mine_" + name + ".png");
}

void addMapMarks(Sheet& sheet) {
    sheet.add("map_path_dot",
              Picture(32, 32).svg(
                  "<circle cx=\"16\" cy=\"16\" r=\"12\" fill=\"#fff4dc\" stroke=\"#4a2a18\" stroke-width=\"5\"/>"));
    sheet.add(
        "map_fog",
        Picture(260, 260)
            .svg("<g fill=\"#2b1a1e\" fill-opacity=\".55\"><ellipse cx=\"130\" cy=\"184\" rx=\"110\" ry=\"42\"/></g>")
            .emoji("🔒", 130, 130, 120));
}
