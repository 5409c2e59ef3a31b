#include "desk/art/Camp.h"
#include "desk/art/Ground.h"
#include "desk/art/Sheet.h"
#include "engine/files/GFileOutput.h"
#include <stdexcept>
#include <tuple>
#include <utility>
#include <vector>

namespace {

constexpr int WIDTH = 2428, HEIGHT = 1070, GROUND = 708; // where the buildings' ground begins
constexpr const char* EDGE = "#2b2030";

struct Landmark {
    const char* emoji;
    int x, y, size;
};
struct Region {
    std::string folder, dirt; // some dirt textures kept another region's name
    const char *sky, *horizon, *far, *near, *ground, *path;
    const char *roof, *wall, *block;
    std::string shapes; // on the horizon, over the far hills
    std::vector<Landmark> landmarks;
    bool hasClouds() const { return folder != "atlantis" && folder != "mars"; }
    /// Their caravans are so large that they stand on a place of their own, in front of which there is only a sign.
    bool hasVehicle() const { return folder == "terra" || folder == "mars"; }
};

std::string triangle(int x, int width, int height, const char* lit, const char* dark, int base = GROUND) {
    std::string left = std::to_string(x - width / 2), right = std::to_string(x + width / 2),
                top = std::to_string(x) + " " + std::to_string(base - height), foot = std::to_string(base);
    return "<path d=\"M" + left + " " + foot + " L" + top + " L" + right + " " + foot + " z\" fill=\"" + lit +
           "\"/><path d=\"M" + std::to_string(x + width / 8) + " " + foot + " L" + top + " L" + right + " " + foot +
           " z\" fill=\"" + dark + "\"/>";
}

std::string mountain(int x, int width, int height, const char* lit, const char* dark) {
    std::string peak = std::to_string(x) + " " + std::to_string(GROUND - height), w = std::to_string(width / 9),
                h = std::to_string(height / 4);
    return triangle(x, width, height, lit, dark) + "<path d=\"M" + peak + " l-" + w + " " + h + " l" +
           std::to_string(width / 14) + " -12 l" + std::to_string(width / 20) + " 22 l" + std::to_string(width / 18) +
           " -16 l" + w + " 10 z\" fill=\"#fff\"/>";
}

std::string column(int x, int height) {
    std::string left = std::to_string(x - 22), top = std::to_string(GROUND - height);
    return "<rect x=\"" + left + "\" y=\"" + top + "\" width=\"44\" height=\"" + std::to_string(height) +
           "\" fill=\"#f6efe2\"/><rect x=\"" + std::to_string(x + 6) + "\" y=\"" + top + "\" width=\"16\" height=\"" +
           std::to_string(height) + "\" fill=\"#d6cbb8\"/><rect x=\"" + std::to_string(x - 34) + "\" y=\"" + top +
           "\" width=\"68\" height=\"20\" rx=\"6\" fill=\"#fffaf0\"/>";
}

/// Little flags on a cord that hangs between two points.
std::string pennants(int x1, int y1, int x2, int y2) {
    constexpr const char* COLOURS[] = {"#f2644b", "#ffd23f", "#4aa8e8", "#fff4dc"};
    constexpr int STEP = 29;
    const int count = (x2 - x1) / STEP, sag = 4 + (x2 - x1) / 40;
    auto point = [&](int i) {
        double part = double(i) / count;
        return std::to_string(int(x1 + (x2 - x1) * part)) + " " +
               std::to_string(int(y1 + (y2 - y1) * part + sag * 4 * part * (1 - part)));
    };
    std::string flags, cord = "M" + point(0);
    for (int i = 0; i < count; ++i) {
        flags += "<path d=\"M" + point(i) + " L" + point(i + 1) + " l-14 28 z\" fill=\"" + COLOURS[i % 4] + "\"/>";
        cord += " L" + point(i + 1);
    }
    return flags + "<path d=\"" + cord + "\" fill=\"none\" stroke=\"#6b4a2f\" stroke-width=\"4\"/>";
}

std::vector<Region> regions() {
    return {
        {"egypt",
         "camp_egypt_dirt",
         "#58b7e8",
         "#fbe3b0",
         "#eec583",
         "#dba862",
         "#e9c27c",
         "#d3a45c",
         "url(#red)",
         "#f0dcb4",
         "sand",
         triangle(520, 620, 360, "#f3cf8c", "#d6a55c") + triangle(940, 420, 250, "#f0c880", "#cf9c54") +
             triangle(1880, 520, 300, "#f3cf8c", "#d6a55c"),
         {{"🌴", 1270, 640, 190},
          {"🌴", 1390, 668, 130},
          {"🌴", 2270, 640, 200},
          {"🐪", 1560, 690, 90},
          {"🌴", 130, 640, 190}}},
        {"valhalla",
         "camp_valhalla_dirt",
         "#5d8fc9",
         "#dcecf6",
         "#9db6cf",
         "#6f8fae",
         "#a9c3a0",
         "#86a37d",
         "url(#blue)",
         "#c9a070",
         "stone",
         mountain(430, 760, 430, "#a9bed6", "#7f97b4") + mountain(1130, 620, 340, "#b4c7dc", "#89a1bd") +
             mountain(1900, 820, 460, "#a9bed6", "#7f97b4"),
         {{"🌲", 110, 640, 190},
          {"🌲", 800, 650, 150},
          {"🌲", 1400, 640, 180},
          {"🌲", 1500, 668, 130},
          {"🌲", 2300, 640, 200}}},
        {"china",
         "camp_china_dirt",
         "#8fc6cf",
         "#fbe6d2",
         "#a5c7b4",
         "#7fae8d",
         "#9dc274",
         "#7ea358",
         "url(#red)",
         "#fff4dc",
         "moss",
         mountain(360, 300, 420, "#9cc0b0", "#7ba493") + mountain(640, 240, 300, "#a8cabb", "#86ae9e") +
             mountain(1700, 320, 440, "#9cc0b0", "#7ba493") + mountain(2040, 260, 320, "#a8cabb", "#86ae9e"),
         {{"🏯", 1160, 610, 230},
          {"🎋", 180, 630, 190},
          {"🎋", 860, 650, 150},
          {"🎋", 1460, 640, 170},
          {"🌸", 2260, 640, 140}}},
        {"atlantis",
         "camp_atlantis_dirt",
         "#155e8f",
         "#4fc3d0",
         "#2b86a5",
         "#23718f",
         "#e6cf9c",
         "#c9ab74",
         "url(#blue)",
         "#f4e6d8",
         "coral",
         column(420, 330) + column(560, 250) + column(700, 330) + column(1820, 280) + column(1980, 340),
         {{"🪸", 180, 650, 170},
          {"🪸", 1180, 660, 150},
          {"🐠", 900, 330, 90},
          {"🐟", 1420, 420, 80},
          {"🐙", 1560, 650, 140},
          {"🐚", 1330, 690, 70},
          {"🪸", 2280, 650, 180},
          {"🐠", 2120, 250, 80}}},
        {"greece",
         "camp_greece_dirt",
         "#3f9fe0",
         "#d9f1fb",
         "#8fb7a0",
         "#7aa37a",
         "#b9c878",
         "#96a75a",
         "url(#blue)",
         "#ffffff",
         "dirt",
         column(980, 300) + column(1100, 300) + column(1220, 300) + column(1340, 300) +
             "<path d=\"M930 410 l230 -90 l230 90 z\" fill=\"#fffaf0\"/><rect x=\"930\" y=\"404\" width=\"460\" "
             "height=\"26\" fill=\"#e6dccb\"/>",
         {{"🌿", 300, 670, 120},
          {"🌳", 520, 630, 190},
          {"🌳", 1760, 630, 200},
          {"🏺", 1480, 690, 80},
          {"🌳", 2250, 630, 190}}},
        {"america",
         "camp_greece_dirt",
         "#f0a35e",
         "#fde0a8",
         "#d98a52",
         "#bf6f3f",
         "#e0ab6a",
         "#c08a4c",
         "url(#green)",
         "#d9a066",
         "clay",
         "<path d=\"M260 708 v-300 h260 v300 z M1760 708 v-360 h190 v60 h120 v300 z\" fill=\"#c9743f\"/><path d=\"M440 "
         "708 v-300 h80 v300 z M1990 708 v-300 h80 v300 z\" fill=\"#a95a2f\"/>",
         {{"🌵", 720, 640, 180},
          {"🌵", 1000, 668, 120},
          {"🦬", 1330, 685, 100},
          {"🌵", 1560, 640, 180},
          {"🌵", 2280, 640, 200}}},
        {"terra",
         "camp_greece_dirt",
         "#5fc0a6",
         "#e9f7c6",
         "#6fb07a",
         "#4f9560",
         "#8cc152",
         "#6a9c3a",
         "url(#green)",
         "#e8d0a0",
         "moss",
         mountain(1180, 900, 330, "#8cc9a0", "#6aa983"),
         {{"🌳", 180, 600, 260},
          {"mushrooms", 470, 670, 130},
          {"🌳", 780, 630, 200},
          {"mushrooms", 1540, 660, 150},
          {"🌳", 1800, 610, 240},
          {"🌳", 2260, 600, 260}}},
        {"mars",
         "camp_greece_dirt",
         "#2a1c3f",
         "#c9603f",
         "#a04a38",
         "#85392e",
         "#cf7a52",
         "#ab5c3a",
         "url(#purple)",
         "#e4dfdc",
         "lava",
         "<g fill=\"#fff\"><circle cx=\"300\" cy=\"120\" r=\"4\"/><circle cx=\"700\" cy=\"60\" r=\"3\"/><circle "
         "cx=\"1240\" cy=\"150\" r=\"4\"/><circle cx=\"1500\" cy=\"70\" r=\"3\"/><circle cx=\"2200\" cy=\"200\" "
         "r=\"4\"/></g>" +
             triangle(520, 700, 240, "#b4543c", "#93402f") + triangle(1900, 640, 300, "#b4543c", "#93402f"),
         {{"🪐", 1000, 190, 150}, {"🚀", 1560, 620, 170}, {"🛸", 420, 260, 110}, {"📡", 2260, 650, 140}}},
        {"tutorial2",
         "",
         "#6cc4ee",
         "#e6f6d8",
         "#9fce8a",
         "#7fb768",
         "#a8cf6a",
         "#86ad4c",
         "url(#red)",
         "#f0dcb4",
         "dirt",
         mountain(1700, 760, 300, "#a9cfc0", "#86b3a0") + pennants(1000, 560, 1096, 582) +
             pennants(1216, 586, 1483, 606),
         {{"🎒", 1062, 740, 70},
          {"📦", 1560, 744, 76},
          {"🪕", 1420, 748, 70},
          {"🌳", 260, 620, 220},
          {"🌳", 960, 630, 180},
          {"🌳", 1610, 640, 150},
          {"🌳", 2240, 610, 240},
          {"⛺", 1160, 640, 270},
          {"⛺", 1470, 660, 220},
          {"🪵", 1290, 746, 64},
          {"🪵", 1342, 746, 64},
          {"🔥", 1316, 712, 100}}},
    };
}

Picture background(const Region& region) {
    Picture picture(WIDTH, HEIGHT);
    picture.svg(std::string("<defs><linearGradient id=\"sky\" x2=\"0\" y2=\"1\"><stop stop-color=\"") + region.sky +
                "\"/><stop offset=\"1\" stop-color=\"" + region.horizon +
                "\"/></linearGradient></defs>"
                "<rect width=\"2428\" height=\"720\" fill=\"url(#sky)\"/><g fill=\"#fff\" fill-opacity=\"" +
                (region.hasClouds() ? ".5" : "0") +
                "\"><path d=\"M260 210 q10 -46 62 -40 q26 -44 76 -20 q60 -8 62 60 z\"/>"
                "<path d=\"M1480 150 q8 -40 56 -34 q24 -38 68 -16 q56 -6 56 50 z\"/><path d=\"M2060 290 q8 -34 46 -30 "
                "q20 -32 58 -14 q46 -6 48 44 z\"/></g>"
                "<path d=\"M0 600 q300 -110 640 -20 t700 -10 t640 10 t448 -10 v160 h-2428 z\" fill=\"" +
                region.far + "\"/>" + region.shapes +
                "<path d=\"M0 690 q260 -70 560 -20 t660 -16 t620 10 t588 -4 v80 h-2428 z\" fill=\"" + region.near +
                "\"/>");
    auto place = [&](bool inFront) {
        for (const Landmark& mark : region.landmarks)
            if ((mark.y >= GROUND) == inFront) picture.emoji(mark.emoji, mark.x, mark.y, mark.size);
    };
    place(false);
    std::string stones;
    for (int i = 0; i < 46; ++i) {
        int x = (i * 389 + 61) % WIDTH, y = GROUND + 40 + (i * 173) % 290, r = 8 + i % 5 * 3;
        stones += "<ellipse cx=\"" + std::to_string(x) + "\" cy=\"" + std::to_string(y) + "\" rx=\"" +
                  std::to_string(r * 2) + "\" ry=\"" + std::to_string(r / 2) + "\"/>";
    }
    std::string land = std::string("<defs><linearGradient id=\"land\" x2=\"0\" y2=\"1\"><stop stop-color=\"") +
                       region.ground + "\"/><stop offset=\"1\" stop-color=\"" + region.path +
                       "\"/></linearGradient></defs>";
    picture.svg(
        land +
        "<path d=\"M0 712 q400 -22 900 -6 t900 -4 t628 6 v362 h-2428 z\" fill=\"url(#land)\"/><path d=\"M0 712 q400 "
        "-22 900 -6 t900 -4 t628 6\" fill=\"none\" stroke=\"#fff\" stroke-opacity=\".35\" stroke-width=\"8\"/>"
        "<g fill=\"" +
        std::string(region.path) + "\" fill-opacity=\".55\">" + stones + "</g>");
    place(true);
    return picture;
}

/// The strip that people walk on, with the ground below it. It is repeated over the screen's width.
Picture dirt(const Region& region) {
    constexpr int CELL = 96, COLUMNS = 8, TOP = 62;
    Picture picture(CELL * COLUMNS, TOP + CELL * 3);
    for (int row = 0; row < 3; ++row)
        for (int x = 0; x < COLUMNS; ++x)
            picture.svg(Ground::getBlock(region.block, unsigned(x * 5 + row * 3)), CELL / 120.0, x * CELL,
                        TOP + row * CELL);
    std::string width = std::to_string(CELL * COLUMNS);
    return picture.svg("<rect width=\"" + width + "\" height=\"62\" fill=\"" + region.path + "\"/><rect width=\"" +
                       width + "\" height=\"10\" fill=\"#fff\" fill-opacity=\".3\"/><rect y=\"56\" width=\"" + width +
                       "\" height=\"14\" fill=\"#2a1a1e\" fill-opacity=\".35\"/>");
}

// Buildings are drawn in 420 x 420 and stand on 406

std::string shadow() {
    return "<ellipse cx=\"210\" cy=\"400\" rx=\"196\" ry=\"17\" fill=\"#1a1020\" fill-opacity=\".3\"/>";
}
std::string outlined(const std::string& shapes) {
    return shadow() + "<g stroke=\"" + EDGE + "\" stroke-width=\"7\" stroke-linejoin=\"round\">" + shapes + "</g>";
}

Picture caravan(const Region& region) {
    return Picture(420, 420)
        .svg(outlined(std::string("<rect x=\"52\" y=\"170\" width=\"316\" height=\"232\" rx=\"10\" fill=\"") +
                      region.wall +
                      "\"/><path d=\"M128 402 v-130 q0 -38 82 -38 t82 38 v130 z\" fill=\"#4a2a18\"/>"
                      "<rect x=\"36\" y=\"150\" width=\"24\" height=\"252\" rx=\"6\" fill=\"url(#wood)\"/><rect "
                      "x=\"360\" y=\"150\" width=\"24\" height=\"252\" rx=\"6\" fill=\"url(#wood)\"/>"
                      "<path d=\"M20 172 L70 74 h280 L400 172 q-24 34 -47 0 q-24 34 -48 0 q-24 34 -47 0 q-24 34 -48 0 "
                      "q-24 34 -48 0 q-24 34 -47 0 q-24 34 -48 0 q-24 34 -47 0 z\" fill=\"" +
                      region.roof +
                      "\"/>"
                      "<path d=\"M115 172 L141 74 h46 L163 172 q-24 34 -48 0 z M257 172 L233 74 h46 L305 172 q-24 34 "
                      "-48 0 z\" fill=\"#fff4dc\" stroke-width=\"5\"/>"
                      "<rect x=\"66\" y=\"322\" width=\"84\" height=\"80\" rx=\"6\" fill=\"url(#wood)\"/><path d=\"M66 "
                      "322 l84 80 m0 -80 l-84 80\" stroke-width=\"5\"/><rect x=\"268\" y=\"338\" width=\"70\" "
                      "height=\"64\" rx=\"6\" fill=\"url(#wood)\"/><path d=\"M268 370 h70\" stroke-width=\"5\"/>"))
        .emoji("🧭", 210, 122, 84)
        .emoji("🏺", 108, 296, 62);
}

Picture landingPlace(const Region& region) {
    return Picture(420, 210)
        .svg(std::string("<ellipse cx=\"210\" cy=\"186\" rx=\"204\" ry=\"22\" fill=\"#1a1020\" fill-opacity=\".3\"/><g "
                         "stroke=\"") +
             EDGE +
             "\" stroke-width=\"7\" stroke-linejoin=\"round\"><path d=\"M18 176 l34 -34 h316 l34 34 v18 h-384 z\" "
             "fill=\"" +
             region.wall +
             "\"/><path d=\"M18 176 h384\"/><rect x=\"20\" y=\"20\" width=\"16\" height=\"158\" rx=\"5\" "
             "fill=\"url(#wood)\"/><rect x=\"4\" y=\"8\" width=\"86\" height=\"66\" rx=\"10\" fill=\"" +
             region.roof + "\"/></g>")
        .emoji("🧭", 47, 41, 50);
}

Picture kitchen(const Region& region) {
    return Picture(420, 420)
        .svg("<g fill=\"#fff\" fill-opacity=\".6\"><circle cx=\"322\" cy=\"38\" r=\"20\"/><circle cx=\"350\" cy=\"18\" "
             "r=\"15\"/></g>" +
             outlined(
                 std::string("<rect x=\"296\" y=\"66\" width=\"50\" height=\"110\" rx=\"6\" fill=\"url(#grey)\"/><rect "
                             "x=\"70\" y=\"196\" width=\"280\" height=\"206\" rx=\"12\" fill=\"") +
                 region.wall + "\"/><path d=\"M28 216 Q110 176 130 92 h160 Q310 176 392 216 z\" fill=\"" + region.roof +
                 "\"/><path d=\"M116 150 h188 M80 186 h260\" stroke-opacity=\".3\" stroke-width=\"6\"/>"
                 "<path d=\"M102 402 v-92 q0 -34 38 -34 t38 34 v92 z\" fill=\"url(#wood)\"/><rect x=\"206\" y=\"262\" "
                 "width=\"118\" height=\"72\" rx=\"8\" fill=\"#ffd98a\"/><rect x=\"196\" y=\"330\" width=\"138\" "
                 "height=\"18\" rx=\"6\" fill=\"url(#wood)\"/>"))
        .emoji("🍲", 264, 298, 74)
        .emoji("🥕", 74, 384, 44);
}

Picture foundry(const Region& region) {
    return Picture(420, 420)
        .svg("<g fill=\"#6a6070\" fill-opacity=\".6\"><circle cx=\"118\" cy=\"40\" r=\"22\"/><circle cx=\"150\" "
             "cy=\"18\" r=\"15\"/></g>" +
             outlined(
                 std::string(
                     "<path d=\"M82 190 l14 -122 h50 l14 122 z\" fill=\"url(#grey)\"/><path d=\"M50 402 V226 q0 -56 60 "
                     "-56 h200 q60 0 60 56 V402 z\" fill=\"#8f93a3\"/><path d=\"M50 262 h320 M50 330 h320 M140 172 v90 "
                     "M280 172 v90 M90 262 v68 M330 262 v68\" stroke-opacity=\".3\" stroke-width=\"6\"/>"
                     "<path d=\"M130 402 v-84 q0 -70 80 -70 t80 70 v84 z\" fill=\"#3a1a18\"/><path d=\"M150 402 q-12 "
                     "-60 26 -92 q4 30 18 34 q-6 -50 28 -70 q0 46 26 58 q22 24 14 70 z\" fill=\"url(#gold)\" "
                     "stroke=\"#ec5a44\"/>"
                     "<path d=\"M34 196 h352 l-26 -44 h-300 z\" fill=\"") +
                 region.roof + "\"/>"))
        .emoji("⚒️", 332, 352, 96);
}

Picture museum(const Region& region) {
    std::string columns;
    for (int x : {74, 152, 230, 308})
        columns += "<rect x=\"" + std::to_string(x) + "\" y=\"196\" width=\"38\" height=\"162\" fill=\"#fffaf0\"/>";
    return Picture(420, 420)
        .svg(outlined(std::string("<rect x=\"58\" y=\"190\" width=\"304\" height=\"170\" fill=\"#6b4f43\"/>") +
                      columns +
                      "<rect x=\"34\" y=\"356\" width=\"352\" height=\"24\" rx=\"5\" fill=\"#f5dfb4\"/><rect x=\"18\" "
                      "y=\"378\" width=\"384\" height=\"24\" rx=\"5\" fill=\"#e6c98f\"/>"
                      "<rect x=\"34\" y=\"170\" width=\"352\" height=\"30\" rx=\"5\" fill=\"#f5dfb4\"/><path d=\"M22 "
                      "172 L210 58 L398 172 z\" fill=\"" +
                      region.roof + "\"/>"))
        .emoji("💎", 210, 134, 62)
        .emoji("🗿", 210, 306, 96);
}

/// The lucky cards, fanned out on their table.
Picture cardTable() {
    std::string cards;
    for (auto [angle, color] : {std::pair(-26, "#4aa8e8"), {26, "#7fce35"}, {0, "#ec5a44"}})
        cards += "<g transform=\"rotate(" + std::to_string(angle) +
                 " 120 190)\"><rect x=\"76\" y=\"34\" width=\"88\" height=\"126\" rx=\"14\" fill=\"#fffaf0\"/><rect "
                 "x=\"89\" y=\"47\" width=\"62\" height=\"100\" rx=\"8\" stroke-width=\"0\" fill=\"" +
                 color +
                 "\"/><path d=\"M120 72 l9 17 l19 3 l-13 14 l3 19 l-18 -9 l-18 9 l3 -19 l-13 -14 l19 -3 z\" "
                 "stroke-width=\"0\" fill=\"#ffe27a\"/></g>";
    return Picture(240, 300).svg("<g stroke=\"" + std::string(EDGE) +
                                 "\" stroke-width=\"6\" stroke-linejoin=\"round\">" + cards +
                                 "<path d=\"M52 200 L40 296 h22 L78 200 M188 200 L200 296 h-22 L162 200\" "
                                 "fill=\"url(#wood)\"/><rect x=\"20\" y=\"172\" width=\"200\" height=\"40\" rx=\"12\" "
                                 "fill=\"url(#wood)\"/></g>");
}

Picture balloon(const Region& region) {
    return Picture(300, 400)
        .svg(std::string("<g stroke=\"") + EDGE +
             "\" stroke-width=\"6\" stroke-linejoin=\"round\"><path d=\"M110 270 L122 326 M190 270 L178 326\" "
             "fill=\"none\"/><path d=\"M150 10 C40 10 10 110 40 180 Q70 240 108 272 h84 Q230 240 260 180 C290 110 260 "
             "10 "
             "150 10 z\" fill=\"" +
             region.roof +
             "\"/><path d=\"M150 10 C100 40 90 180 128 272 h44 C210 180 200 40 150 10 z\" fill=\"#fff4dc\"/><rect "
             "x=\"108\" "
             "y=\"322\" width=\"84\" height=\"62\" rx=\"10\" fill=\"url(#wood)\"/></g>")
        .emoji("pass_star", 150, 136, 150);
}

/// The lift to the lower camp.
Picture lift(bool enabled) {
    return Picture(220, 200).svg(
        std::string("<g stroke=\"") + EDGE +
        "\" stroke-width=\"7\" stroke-linejoin=\"round\"><rect x=\"12\" y=\"28\" width=\"196\" height=\"164\" "
        "rx=\"22\" fill=\"url(#wood)\"/><rect x=\"36\" y=\"50\" width=\"148\" height=\"120\" rx=\"14\" "
        "fill=\"#3a2420\"/>"
        "<circle cx=\"110\" cy=\"28\" r=\"20\" fill=\"url(#grey)\"/><path d=\"M110 48 v20\" stroke-width=\"6\"/><path "
        "d=\"M92 72 h36 v38 h28 l-46 48 l-46 -48 h28 z\" fill=\"url(#" +
        (enabled ? "gold" : "grey") + ")\"/></g>");
}

void write(const std::string& path, const std::string& text) {
    Ref<GFileOutput> file = make<GFileOutput>(path);
    file->writeBytes(text);
    if (!file->flush()) throw std::runtime_error("Can't write " + path);
}

std::string skins(const Region& region) {
    std::string xml = "<skins>\n", name = region.folder;
    for (const char* piece : {"cooking", "caravan", "metalurg"})
        xml += "  <textureSkin id=\"camp_" + std::string(piece) + "\" texture=\"@camp_" + name + "_" + piece +
               "\" autoSize=\"false\" usePivot=\"true\" scaleX=\"2\" scaleY=\"2\"/>\n";
    for (const char* piece : {"museum", "wof", "lift", "lift_off"})
        xml += "  <textureSkin id=\"camp_" + std::string(piece) + "\" texture=\"@camp_" + name + "_" + piece +
               "\" autoSize=\"false\"/>\n";
    bool tutorial = region.dirt.empty();
    xml += "  <textureSkin id=\"camp_background\" texture=\"@" + (tutorial ? "camp_bg" : "camp_bg_" + name) +
           "\" autoSize=\"false\"/>\n";
    xml += "  <textureSkin id=\"camp_balloon\" texture=\"@" +
           (tutorial ? "camp_tutorial2_balloon" : "camp_balloon_" + name) + "\" autoSize=\"false\"/>\n";
    xml += "  <textureSkin id=\"camp_ground\" texture=\"@" + (tutorial ? "camp_tutorial2_dirt" : region.dirt) +
           "\" autoSize=\"false\" tiled=\"true\" tiledWidth=\"768\" tiledHeight=\"350\"/>\n";
    return xml + "</skins>\n";
}

} // namespace

void saveCamps(const std::string& assets) {
    for (const Region& region : regions()) {
        std::string folder = assets + "camp_upper/" + region.folder + "/", name = "camp_" + region.folder;
        Sheet sheet;
        sheet.add(name + "_caravan", region.hasVehicle() ? landingPlace(region) : caravan(region))
            .add(name + "_cooking", kitchen(region))
            .add(name + "_metalurg", foundry(region))
            .add(name + "_museum", museum(region))
            .add(name + "_wof", cardTable());
        sheet.add(name + "_lift", lift(true)).add(name + "_lift_off", lift(false));
        if (region.dirt.empty()) {
            Picture half(WIDTH / 2, HEIGHT / 2); // it lies in the atlas, where there is less room
            sheet.add("camp_bg", half.picture(background(region), 0, 0, WIDTH / 2.0, HEIGHT / 2.0))
                .add(name + "_dirt", dirt(region))
                .add(name + "_balloon", balloon(region));
        } else {
            background(region).save(folder + "camp_bg.png");
            dirt(region).save(folder + region.dirt + ".png");
            balloon(region).save(folder + "camp_balloon_" + region.folder + ".png");
        }
        sheet.save(folder + name);
        write(folder + name + "_skins.xml", skins(region));
    }
}

void saveProductionHeaders(const std::string& content) {
    constexpr int WIDTH = 620, HEIGHT = 66, FOOT = 56; // shown twice as large
    struct Kind {
        const char *name, *reward, *thing;
        Picture (*draw)(const Region&);
    };
    constexpr Kind KINDS[] = {{"caravan", "reward_caravan", "📦", caravan},
                              {"cooking", "reward_kitchen", "🍲", kitchen},
                              {"metalurg", "reward_metalurg", "⚒️", foundry}};
    for (const Kind& kind : KINDS) // whoever gets one sees the house
        Picture(160, 160)
            .picture(kind.draw(regions().front()), 0, 0, 160, 160)
            .save(content + "/mobile/graphics/all/" + kind.reward + ".png");
    for (const Region& region : regions()) {
        if (region.dirt.empty()) continue;
        // as the table of regions calls it
        std::string name = region.folder == "egypt" ? "home" : region.folder, far;
        for (int x : {0, 312}) // the camp's own horizon, twice
            far += "<g transform=\"translate(" + std::to_string(x) + " " + std::to_string(FOOT - GROUND * 0.13) +
                   ") scale(.13)\">" + region.shapes + "</g>";
        for (const auto& [kind, reward, thing, building] : KINDS) {
            Picture picture(WIDTH, HEIGHT);
            picture.svg(std::string("<defs><linearGradient id=\"sky\" x2=\"0\" y2=\"1\"><stop stop-color=\"") +
                        region.sky + "\"/><stop offset=\"1\" stop-color=\"" + region.horizon +
                        "\"/></linearGradient><clipPath id=\"card\"><rect x=\"2\" y=\"2\" width=\"616\" height=\"62\" "
                        "rx=\"18\"/></clipPath></defs><g clip-path=\"url(#card)\"><rect width=\"620\" height=\"66\" "
                        "fill=\"url(#sky)\"/>" +
                        far + "<path d=\"M0 48 q150 -12 310 -3 t310 1 v30 h-620 z\" fill=\"" + region.ground +
                        "\"/></g><rect x=\"2\" y=\"2\" width=\"616\" height=\"62\" rx=\"18\" fill=\"none\" "
                        "stroke=\"#4a2a18\" stroke-width=\"4\"/>");
            for (int i = 0; i < 6; ++i) {
                double x = i < 3 ? 46 + i * 92 : WIDTH - 46 - (5 - i) * 92;
                picture.emoji(region.landmarks[size_t(i) % region.landmarks.size()].emoji, x, 36, 34);
                picture.emoji(thing, i < 3 ? x + 32 : x - 32, 46, 26);
            }
            picture.picture(building(region), WIDTH / 2.0 - 32, -1, 64, 64);
            picture.save(content + "/mobile/graphics/gui/production_" + kind + "_top1_" + name + ".png");
        }
    }
}

// Cities: a street with houses behind it, in units of which 768 are as high as the screen

namespace {

// As wide as the longest screens see, and higher than most: square ones see more sky and more ground.
constexpr int CITY_WIDTH = 2100, SCREEN = 768, MORE = 132, CITY_HEIGHT = SCREEN + 2 * MORE, HORIZON = 400 + MORE,
              CITY_CELL = 60, STREET = 420; // where cells begin, from the screen's top
constexpr double CITY_PIXELS = 1.3; // a unit

/// In 420 x 420 like the camp's buildings. There are three kinds, each in some colours.
Picture house(const Region& region, int kind) {
    constexpr const char* ROOFS[] = {"url(#red)", "url(#blue)", "url(#green)", "url(#purple)"};
    std::string roof = kind % 2 ? ROOFS[kind % 4] : region.roof, wall = kind % 3 == 1 ? "#fff4dc" : region.wall, shapes;
    auto window = [](int x, int y) {
        std::string left = std::to_string(x), top = std::to_string(y);
        return "<path d=\"M" + left + " " + top + " v-30 q0 -24 24 -24 t24 24 v30 z\" fill=\"#ffd98a\"/><path d=\"M" +
               std::to_string(x - 8) + " " + top + " h64\" stroke-width=\"10\"/>";
    };
    std::string door = "<path d=\"M176 402 v-76 q0 -34 34 -34 t34 34 v76 z\" fill=\"url(#wood)\"/>";
    if (kind % 3 == 0) // a gable over two floors
        shapes = "<rect x=\"80\" y=\"170\" width=\"260\" height=\"232\" rx=\"8\" fill=\"" + wall +
                 "\"/><path d=\"M50 186 L210 50 L370 186 z\" fill=\"" + roof + "\"/>" + window(110, 260) +
                 window(262, 260) + window(186, 170) + door;
    else if (kind % 3 == 1) // low and wide, with an awning
        shapes = "<rect x=\"46\" y=\"222\" width=\"328\" height=\"180\" rx=\"8\" fill=\"" + wall +
                 "\"/><path d=\"M28 236 l40 -70 h284 l40 70 z\" fill=\"" + roof + "\"/>" + window(80, 350) +
                 window(292, 350) + door;
    else // a tower
        shapes = "<rect x=\"120\" y=\"130\" width=\"180\" height=\"272\" rx=\"8\" fill=\"" + wall +
                 "\"/><path d=\"M96 146 Q210 -90 324 146 z\" fill=\"" + roof + "\"/>" + window(186, 230) + door;
    return Picture(420, 420).svg(outlined(shapes));
}

Picture city(const Region& region) {
    Picture picture(int(CITY_WIDTH * CITY_PIXELS), int(CITY_HEIGHT * CITY_PIXELS));
    double width = picture.getWidth(), scale = width / WIDTH;
    std::string high = std::to_string(CITY_HEIGHT), wide = std::to_string(CITY_WIDTH);
    picture.svg("<rect width=\"" + wide + "\" height=\"" + high + "\" fill=\"" + region.path + "\"/>", CITY_PIXELS);
    picture.picture(background(region), 0, HORIZON * CITY_PIXELS - GROUND * scale, width, HEIGHT * scale);
    auto place = [&](const Picture& building, double x, double size, double foot) {
        picture.picture(building, (x - size / 2) * CITY_PIXELS, (foot - size * 406 / 420) * CITY_PIXELS,
                        size * CITY_PIXELS, size * CITY_PIXELS);
    };
    for (int i = 0; i < 11; ++i) place(house(region, i + 2), 70 + i * 205, 190, HORIZON - 4);
    place(museum(region), 872, 300, HORIZON + 16);
    for (int i = 0; i < 8; ++i) place(house(region, i), (i < 3 ? 130 : 400) + i * 245, 250, HORIZON + 14);
    // The street's stones, a row for each row of cells
    std::string stones;
    for (int row = 0; row < 7; ++row)
        for (int i = -1; i < CITY_WIDTH / 80 + 1; ++i)
            stones += "<rect x=\"" + std::to_string(i * 80 + row % 2 * 40 + 3) + "\" y=\"" +
                      std::to_string(HORIZON + 26 + row * 50) +
                      "\" width=\"74\" height=\"44\" rx=\"12\" fill=\"#fff\" fill-opacity=\"" +
                      ((i * 7 + row * 3) % 4 ? ".16" : ".26") + "\"/>";
    picture.svg("<rect y=\"" + std::to_string(HORIZON + 18) + "\" width=\"" + wide + "\" height=\"360\" fill=\"" +
                    region.path + "\"/><rect y=\"" + std::to_string(HORIZON + 14) + "\" width=\"" + wide +
                    "\" height=\"10\" fill=\"#fff4dc\"/>" + stones,
                CITY_PIXELS);
    for (int i : {0, 1, 3, 4, 5, 6}) // the third would hide the museum's door
        picture.emoji(region.landmarks[size_t(i) % region.landmarks.size()].emoji, (255 + i * 310) * CITY_PIXELS,
                      (HORIZON - 26) * CITY_PIXELS, 100 * CITY_PIXELS);
    // Where nobody walks any more, a low wall ends the square, with what grows there behind it.
    constexpr int WALL = 650 + MORE;
    std::string blocks;
    for (int i = 0; i * 58 < CITY_WIDTH; ++i)
        blocks += "<rect x=\"" + std::to_string(i * 58 + 3) + "\" y=\"" + std::to_string(WALL + 4) +
                  "\" width=\"52\" height=\"24\" rx=\"6\" fill=\"#fff\" fill-opacity=\"" + (i % 3 ? ".12" : ".24") +
                  "\"/>";
    picture.svg("<rect y=\"" + std::to_string(WALL + 30) + "\" width=\"" + wide + "\" height=\"" +
                    std::to_string(CITY_HEIGHT - WALL) + "\" fill=\"" + region.ground + "\"/><rect y=\"" +
                    std::to_string(WALL - 10) + "\" width=\"" + wide +
                    "\" height=\"10\" fill=\"#2b1a1e\" fill-opacity=\".15\"/><rect y=\"" + std::to_string(WALL) +
                    "\" width=\"" + wide + "\" height=\"32\" fill=\"" + region.far + "\"/>" + blocks,
                CITY_PIXELS);
    for (int row = 0; row < 3; ++row) // the first one is all that most screens see
        for (int i = 0; i < 20; ++i) {
            bool isHigh = (i + row) % 3 == 0;
            picture.emoji(isHigh ? region.landmarks[1].emoji : "🌿", (50 + i * 110 + (i + row) % 2 * 22) * CITY_PIXELS,
                          (WALL + 62 + row * 70 + i % 3 * 8) * CITY_PIXELS, (isHigh ? 88 : 52) * CITY_PIXELS);
        }
    return picture;
}

} // namespace

/// It snows in some weeks.
void saveWeather(const std::string& content) {
    const std::string folder = content + "/mobile/graphics/particles/";
    Picture(48, 48)
        .svg("<circle cx=\"24\" cy=\"24\" r=\"14\" fill=\"#ffffff\" fill-opacity=\"0.55\"/>"
             "<circle cx=\"24\" cy=\"24\" r=\"9\" fill=\"#ffffff\"/>")
        .save(folder + "flake");
    write(
        folder + "snow",
        "<particle_system texture=\"@flake\" emission=\"14\" energy=\"16\" energyVariance=\"6\" emit=\"true\" "
        "dispersionAngle=\"1.4\" dispersionAngleVariance=\"0.35\" "
        "initialVelocity=\"60\" initialVelocityVariance=\"40\" initialScale=\"0.4\" initialScaleVariance=\"0.6\"/>\n");
}

/// Its museum and what grows there, for the list of cities; paler under the finger.
static void saveCityButton(const Region& region, const std::string& path) {
    Picture button(116, 116);
    button.picture(museum(region), 4, 0, 108, 108)
        .emoji(region.landmarks.front().emoji, 90, 86, 50)
        .save(path + ".png");
    button.fade(0.7).save(path + "p.png");
}

void saveCities(const std::string& assets, const std::string& content) {
    saveWeather(content);
    Picture(90, 120)
        .svg(
            "<path d=\"M38 60 h14 v50 h14 v8 h-42 v-8 h14 z\" fill=\"#8b6b4a\" stroke=\"#2b1a1e\" stroke-width=\"4\"/>")
        .emoji("🏮", 45, 38, 68)
        .save(content + "/mobile/graphics/cities/decorations/tea_lantern.png");
    // What a town puts up when somebody has done much for it: a stone base, and on it what he is known for.
    for (const auto& [name, thing] : {std::pair("golden_pickaxe", "⛏️"), std::pair("ice_star", "🌟")})
        Picture(90, 120)
            .svg("<path d=\"M16 84 h58 v12 h6 v20 h-70 v-20 h6 z\" fill=\"#a9a4b8\" stroke=\"#2b1a1e\" "
                 "stroke-width=\"4\"/><path d=\"M30 102 h30\" stroke=\"#ffd23f\" stroke-width=\"6\"/>")
            .emoji(thing, 45, 46, 76)
            .save(content + "/mobile/graphics/cities/decorations/" + name + ".png");
    constexpr std::pair<const char*, const char*> CITIES[] = {
        // a camp's folder, its town
        {"egypt", "egypt"},   {"valhalla", "scandinavia"}, {"china", "china"}, {"atlantis", "atlantis"},
        {"greece", "greece"}, {"america", "amazon"},       {"terra", "terra"}, {"mars", "mars"}};
    constexpr int COLUMNS = CITY_WIDTH / CITY_CELL, ROWS = 3, HALVES = 2;
    int id = 0;
    for (const Region& region : regions())
        for (const auto& [camp, name] : CITIES) {
            if (region.folder != camp) continue;
            Picture whole = city(region);
            saveCityButton(region, content + "/mobile/graphics/gui/bottom_city_" + std::to_string(++id));
            std::string path, pictures, folder = "graphics/cities/" + std::string(name) + "/";
            for (int i = 0; i < HALVES; ++i) {
                Picture half(whole.getWidth() / HALVES, whole.getHeight());
                // they overlap a little
                std::string id = "city_" + std::string(name) + "_" + std::to_string(i + 1),
                            scale = std::to_string((CITY_WIDTH / HALVES + 2.0) / half.getWidth());
                half.picture(whole, -i * half.getWidth(), 0, whole.getWidth(), whole.getHeight())
                    .save(content + "/mobile/" + folder + id + ".png");
                pictures += "  <element texture=\"" + id + "\" x=\"" +
                            std::to_string(CITY_WIDTH / HALVES * i + CITY_WIDTH / HALVES / 2) +
                            "\" y=\"384\" scaleX=\"" + scale + "\" scaleY=\"" + scale + "\"/>\n";
            }
            for (int i = 0; i < COLUMNS * ROWS; ++i) path += (i ? "," : "") + std::string(i == COLUMNS + 2 ? "2" : "0");
            write(assets + "city/city_" + name + ".xml",
                  "<city url=\"" + folder + "\" cols=\"" + std::to_string(COLUMNS) + "\" rows=\"" +
                      std::to_string(ROWS) + "\" offsetX=\"0\" offsetY=\"" + std::to_string(STREET) + "\" width=\"" +
                      std::to_string(CITY_WIDTH - 1024) + "\" path=\"" + path + "\">\n" + pictures + "</city>\n");
        }
}
