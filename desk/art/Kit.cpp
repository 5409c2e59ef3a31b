#include "desk/art/Kit.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "desk/art/FontPage.h"
#include "desk/art/Sheet.h"
#include <algorithm>
#include <cmath>

namespace {

/// A picture whose middle is stretched; the rims keep their size.
struct Slices {
    double left, top, right, bottom; // rims, in units of the look
};

struct Piece {
    std::string name;
    double width, height;
    std::string svg;
    Slices slices{0, 0, 0, 0};
};

struct Color {
    const char *name, *fill, *edge;
};
constexpr Color COLORS[] = {{"green", "url(#green)", "#2f6d12"}, {"gold", "url(#gold)", "#a85f10"},
                            {"red", "url(#red)", "#7c1f1c"},     {"grey", "url(#grey)", "#5f5757"},
                            {"blue", "url(#blue)", "#1d4f87"},   {"purple", "url(#purple)", "#48247c"}};

std::string number(double value) { return formatNumber(std::round(value * 100) / 100); }

std::string box(double x, double y, double width, double height, double radius, const std::string& fill,
                const std::string& edge = "", double line = 0, double alpha = 1) {
    return "<rect x=\"" + number(x) + "\" y=\"" + number(y) + "\" width=\"" + number(width) + "\" height=\"" +
           number(height) + "\" rx=\"" + number(radius) + "\" fill=\"" + fill + "\" fill-opacity=\"" + number(alpha) +
           "\"" + (edge.empty() ? "" : " stroke=\"" + edge + "\" stroke-width=\"" + number(line) + "\"") + "/>";
}

/// Pressed, it sinks by 6 and has no lip to stand on.
Piece button(const std::string& name, const Color& color, bool pressed, double width, double height, double radius) {
    double down = pressed ? 6 : 0;
    std::string svg = pressed ? "" : box(3, 13, width - 6, height - 16, radius, color.edge);
    svg += box(3, 3 + down, width - 6, height - 16, radius, color.fill, color.edge, 6);
    svg += box(radius * 0.65, 14 + down, width - radius * 1.3, std::min(20.0, height / 7), 10, "#fff", "", 0,
               pressed ? 0.2 : 0.38);
    return {name, width, height, svg, {radius + 6, radius + 8, radius + 6, radius + 14}};
}

std::vector<Piece> pieces() {
    std::vector<Piece> all;
    for (const Color& color : COLORS)
        for (bool pressed : {false, true}) {
            std::string state = pressed ? "2" : "1", name = color.name;
            all.push_back(button("btn_" + name + state, color, pressed, 120, 128, 34));
            all.push_back(button("btn_" + name + "_narrow" + state, color, pressed, 90, 92, 26));
            Piece round = button("btn_" + name + "_round" + state, color, pressed, 96, 106, 45);
            round.slices = {};
            all.push_back(round);
        }
    for (bool pressed : {false, true}) {
        std::string cross = "<path d=\"M34 34 l28 28 m0 -28 l-28 28\" transform=\"translate(0 " +
                            number(pressed ? 6 : 0) +
                            ")\" stroke=\"#fff\" stroke-width=\"11\" stroke-linecap=\"round\"/>";
        Piece close = button(std::string("btn_close") + (pressed ? "2" : "1"), COLORS[2], pressed, 96, 106, 45);
        close.svg += cross;
        close.slices = {};
        all.push_back(close);
        for (const auto& [name, path] :
             {std::pair("btn_back", "M56 28 l-22 20 l22 20"), {"btn_next", "M40 28 l22 20 l-22 20"}}) {
            Piece arrow = button(std::string(name) + (pressed ? "2" : "1"), COLORS[1], pressed, 96, 106, 45);
            arrow.svg += std::string("<path d=\"") + path + "\" transform=\"translate(0 " + number(pressed ? 6 : 0) +
                         ")\" fill=\"none\" stroke=\"#fff\" stroke-width=\"11\" stroke-linecap=\"round\" "
                         "stroke-linejoin=\"round\"/>";
            arrow.slices = {};
            all.push_back(arrow);
        }
        // 2 is the open one
        std::string fill = pressed ? "url(#paper)" : "#d9b67c", name = std::string("tab") + (pressed ? "2" : "1");
        all.push_back({name,
                       120,
                       96,
                       "<path d=\"M4 96 v-58 a34 34 0 0 1 34 -34 h44 a34 34 0 0 1 34 34 v58 z\" fill=\"" + fill +
                           "\" stroke=\"#7a4524\" stroke-width=\"6\"/>",
                       {44, 44, 44, 20}});
    }
    all.push_back({"panel_wood",
                   160,
                   172,
                   box(2, 14, 156, 156, 46, "#1a1020", "", 0, 0.45) +
                       box(3, 3, 154, 154, 46, "url(#wood)", "#4a2a18", 6) +
                       box(24, 24, 112, 112, 30, "url(#paper)", "#d9b67c", 5),
                   {62, 62, 62, 74}});
    all.push_back({"panel_paper", 100, 100, box(3, 3, 94, 94, 30, "url(#paper)", "#d9b67c", 5), {38, 38, 38, 38}});
    all.push_back({"panel_card", 90, 90, box(3, 3, 84, 84, 28, "#fffaf0", "#d9b67c", 5), {36, 36, 36, 36}});
    all.push_back({"panel_card_active", 90, 90, box(4, 4, 82, 82, 28, "#fff6c9", "#f09a1a", 8), {36, 36, 36, 36}});
    all.push_back({"panel_card_dark", 90, 90, box(3, 3, 84, 84, 28, "#e2c28c", "#b98d52", 5), {36, 36, 36, 36}});
    for (const auto& [name, fill, rim] : {std::tuple("shop_card_blue", "#e6f1fb", "#6fa3d0"),
                                          {"shop_card_brown", "#f3e3cc", "#b98d52"},
                                          {"shop_card_yellow", "#fff6d2", "#d9b04c"},
                                          {"shop_card_green", "#e9f6dc", "#84b55c"},
                                          {"shop_card_purple", "#f1e6fa", "#a680c9"}})
        all.push_back({name, 90, 90, box(3, 3, 84, 84, 28, fill, rim, 5), {36, 36, 36, 36}});
    all.push_back({"shop_filter_on", 90, 90, box(4, 4, 82, 82, 28, "#fff6c9", "#4fa31f", 8), {36, 36, 36, 36}});
    all.push_back({"shop_filter_off", 90, 90, box(3, 3, 84, 84, 28, "#e2c28c", "#b98d52", 5), {36, 36, 36, 36}});
    all.push_back({"price_short", 44, 44, box(2, 2, 40, 40, 16, "#ffd6cc", "#e0402f", 4), {20, 20, 20, 20}});
    all.push_back({"ring_red", 90, 90, box(6, 6, 78, 78, 30, "none", "#e0402f", 10), {38, 38, 38, 38}});
    all.push_back({"arrow_next", 44, 60,
                   "<path d=\"M14 12 l18 18 l-18 18\" fill=\"none\" stroke=\"#7a4524\" stroke-width=\"18\" "
                   "stroke-linecap=\"round\" stroke-linejoin=\"round\"/><path d=\"M14 12 l18 18 l-18 18\" "
                   "fill=\"none\" stroke=\"#ffc53a\" stroke-width=\"10\" stroke-linecap=\"round\" "
                   "stroke-linejoin=\"round\"/>"});
    all.push_back({"panel_night", 100, 100, box(4, 4, 92, 92, 30, "#2f1f4a", "#e0a83c", 6), {38, 38, 38, 38}});
    all.push_back({"panel_glass", 90, 90, box(4, 4, 82, 82, 30, "#2b1a1e", "#f3d9a4", 5, 0.82), {38, 38, 38, 38}});
    // What a tap on a counter shows lies over other words.
    all.push_back({"panel_tip", 90, 90, box(4, 4, 82, 82, 30, "#2b1a1e", "#f3d9a4", 5), {38, 38, 38, 38}});
    all.push_back({"ribbon_red",
                   220,
                   116,
                   "<path d=\"M8 8 h204 l-28 50 l28 50 h-204 l28 -50 z\" fill=\"url(#ribbon)\" stroke=\"#7c1f1c\" "
                   "stroke-width=\"6\" stroke-linejoin=\"round\"/>",
                   {60, 20, 60, 20}});
    all.push_back({"map_manager_shelf",
                   80,
                   56,
                   "<rect width=\"80\" height=\"56\" fill=\"#4a2a18\"/><rect y=\"4\" width=\"80\" height=\"30\" "
                   "fill=\"#a8693a\"/><rect y=\"4\" width=\"80\" height=\"7\" fill=\"#c98d4e\"/><rect y=\"34\" "
                   "width=\"80\" height=\"18\" fill=\"#7a4524\"/>",
                   {10, 10, 10, 10}});
    // The tower
    std::string bricks = box(0, 0, 600, 160, 0, "#8f7d78"), windows;
    for (int row = 0; row < 4; ++row)
        for (int i = -1; i < 8; ++i)
            bricks += box(i * 80 + (row % 2) * 40 + 2, row * 34 + 2, 76, 30, 5, (i + row) % 3 ? "#a08e88" : "#ac9a92");
    bricks += box(0, 138, 600, 22, 0, "#5c4038") + box(0, 138, 600, 6, 0, "#7a5a4e");
    for (int x : {115, 400}) windows += box(x - 26, 26, 52, 80, 26, "#40323a", "#5c4a50", 5);
    all.push_back({"tower_floor", 600, 160, bricks + windows});
    all.push_back({"tower_ladder", 60, 150, box(4, 0, 9, 150, 3, "#7a4524") + box(47, 0, 9, 150, 3, "#7a4524") + [] {
                       std::string rungs;
                       for (int y = 12; y < 150; y += 24) rungs += box(6, y, 48, 8, 3, "#a8673a");
                       return rungs;
                   }()});
    all.push_back({"tower_hills", 600, 160,
                   "<path d=\"M0 160 V90 Q80 20 190 80 Q290 0 400 70 Q500 30 600 90 V160 z\" fill=\"#7fb069\"/><path "
                   "d=\"M0 160 V125 Q120 70 260 120 Q420 70 600 130 V160 z\" fill=\"#5f9150\"/>"});
    all.push_back({"tower_cloud", 210, 95,
                   "<path d=\"M30 90 a28 28 0 0 1 4 -54 a36 36 0 0 1 62 -18 a32 32 0 0 1 56 14 a28 28 0 0 1 28 58 z\" "
                   "fill=\"#fff\"/><path d=\"M30 90 a28 28 0 0 1 -22 -20 q90 16 194 0 a28 28 0 0 1 -22 20 z\" "
                   "fill=\"#d5e6f3\"/>"});
    all.push_back({"tower_header_badge_bg", 64, 70,
                   "<path d=\"M8 8 h48 v30 q0 20 -24 28 q-24 -8 -24 -28 z\" fill=\"#cfc4bf\" stroke=\"#5f5757\" "
                   "stroke-width=\"5\" stroke-linejoin=\"round\"/>"});
    all.push_back({"tooltip_body", 80, 80, box(4, 4, 72, 72, 24, "#fffaf0", "#4a2a18", 6), {34, 34, 34, 34}});
    // What people and signs say hangs low in it.
    all.push_back({"speech_body", 56, 66, box(4, 14, 48, 48, 16, "#fffaf0", "#4a2a18", 5), {21, 31, 21, 21}});
    all.push_back({"tooltip_down", 48, 30,
                   "<path d=\"M4 0 L24 25 L44 0\" fill=\"#fffaf0\" stroke=\"#4a2a18\" stroke-width=\"6\" "
                   "stroke-linejoin=\"round\"/>"});
    all.push_back({"bar_bg", 64, 46, box(0, 0, 64, 46, 23, "#e2c28c"), {28, 20, 28, 20}});
    all.push_back({"hud_bar_bg", 80, 70, box(3, 3, 74, 64, 32, "#2b1a1e", "#f3d9a4", 5, 0.82), {38, 34, 38, 34}});
    all.push_back({"bar_dark", 64, 46, box(2, 2, 60, 42, 21, "#2b1a1e", "#f3d9a4", 4, 0.82), {28, 20, 28, 20}});
    for (const Color& color : COLORS)
        all.push_back({std::string("bar_") + color.name,
                       48,
                       34,
                       box(0, 0, 48, 34, 17, color.fill) + box(10, 6, 28, 8, 4, "#fff", "", 0, 0.35),
                       {20, 16, 20, 16}});
    all.push_back({"badge_red", 52, 52, box(3, 3, 46, 46, 23, "url(#red)", "#7c1f1c", 5), {25, 25, 25, 25}});
    all.push_back({"badge_green", 52, 52, box(3, 3, 46, 46, 23, "url(#green)", "#2f6d12", 5), {25, 25, 25, 25}});
    all.push_back(
        {"btn_plus", 64, 64,
         "<circle cx=\"32\" cy=\"32\" r=\"28\" fill=\"url(#green)\" stroke=\"#2f6d12\" stroke-width=\"5\"/>"
         "<path d=\"M32 18 v28 M18 32 h28\" stroke=\"#ffffff\" stroke-width=\"9\" stroke-linecap=\"round\"/>"});
    all.push_back(
        {"icon_check_green", 64, 64,
         "<path d=\"M10 34 l16 16 l28 -34\" fill=\"none\" stroke=\"#2f6d12\" stroke-width=\"20\" "
         "stroke-linecap=\"round\" stroke-linejoin=\"round\"/><path d=\"M10 34 l16 16 l28 -34\" fill=\"none\" "
         "stroke=\"#8fd93f\" stroke-width=\"11\" stroke-linecap=\"round\" stroke-linejoin=\"round\"/>"});
    all.push_back(
        {"icon_lock", 64, 72,
         "<path d=\"M18 34 v-12 a14 14 0 0 1 28 0 v12\" fill=\"none\" stroke=\"#5f5757\" stroke-width=\"9\"/>" +
             box(9, 32, 46, 36, 9, "url(#gold)", "#a85f10", 5) +
             "<circle cx=\"32\" cy=\"48\" r=\"6\" fill=\"#7a4524\"/>"});
    all.push_back({"shine", 200, 200, [] {
                       std::string rays;
                       for (int i = 0; i < 12; ++i)
                           rays += "<path d=\"M100 100 L88 4 L112 4 z\" transform=\"rotate(" + std::to_string(i * 30) +
                                   " 100 100)\" fill=\"#ffe9a0\" fill-opacity=\".55\"/>";
                       return rays;
                   }()});
    all.push_back({"reward_glow", 300, 300, [] { // behind what he gets: soft, so that it lies on any dark ground
                       std::string rays =
                           "<defs><radialGradient id=\"halo\"><stop offset=\"0\" stop-color=\"#fff3b8\" "
                           "stop-opacity=\".95\"/><stop offset=\".45\" stop-color=\"#ffc845\" "
                           "stop-opacity=\".5\"/><stop offset=\"1\" stop-color=\"#ff9a2e\" "
                           "stop-opacity=\"0\"/></radialGradient><radialGradient id=\"beam\" "
                           "gradientUnits=\"userSpaceOnUse\" cx=\"150\" cy=\"150\" r=\"148\"><stop "
                           "offset=\".2\" stop-color=\"#ffe9a0\" stop-opacity=\".6\"/><stop offset=\"1\" "
                           "stop-color=\"#ffe9a0\" stop-opacity=\"0\"/></radialGradient></defs>";
                       for (int i = 0; i < 12; ++i)
                           rays += "<path d=\"M150 150 L132 2 L168 2 z\" transform=\"rotate(" + std::to_string(i * 30) +
                                   " 150 150)\" fill=\"url(#beam)\"/>";
                       return rays + "<circle cx=\"150\" cy=\"150\" r=\"120\" fill=\"url(#halo)\"/>";
                   }()});
    // The corners of a hole in `shade_black`, round as a button's. Past its edges, or a light line stays there.
    all.push_back(
        {"shade_hole",
         80,
         80,
         "<path d=\"M-2 -2 h84 v84 h-84 z M34 0 a34 34 0 0 0 -34 34 v12 a34 34 0 0 0 34 34 h12 a34 34 0 0 0 34 -34 "
         "v-12 a34 34 0 0 0 -34 -34 z\" fill=\"#1a1020\" fill-opacity=\".7\" fill-rule=\"evenodd\"/>",
         {36, 36, 36, 36}});
    all.push_back({"disc_white", 180, 180,
                   "<circle cx=\"90\" cy=\"90\" r=\"84\" fill=\"#fff\" stroke=\"#4a2a18\" stroke-width=\"9\"/>"});
    all.push_back({"dot_on", 28, 28,
                   "<circle cx=\"14\" cy=\"14\" r=\"11\" fill=\"#f09a1a\" stroke=\"#7a4524\" stroke-width=\"4\"/>"});
    all.push_back({"dot_off", 28, 28,
                   "<circle cx=\"14\" cy=\"14\" r=\"10\" fill=\"#d9b67c\" stroke=\"#7a4524\" stroke-width=\"3\"/>"});
    all.push_back({"slider_knob", 60, 66, button("", COLORS[1], false, 60, 66, 27).svg});
    return all;
}

struct Letters {
    const char *name, *font;
};
struct Ink {
    const char *name, *color;
};

std::string fontSkin(const std::string& id, const std::string& font, double size, const std::string& color,
                     const std::string& horizontal, const std::string& vertical, const std::string& more = "") {
    return "  <fontSkin id=\"" + id + "\" font=\"" + font + "\" fontScale=\"" + number(FontPage::scaleOf(size)) +
           "\" color=\"" + color + "\" hAlign=\"" + toUpperCase(horizontal) + "\" vAlign=\"" + toUpperCase(vertical) +
           "\"" + more + "/>\n";
}

/// Letters of every size, colour and place: oswald_40_black_center_middle, typeface_54_white_left_middle ..
std::string fontSkins() {
    constexpr Letters FONTS[] = {{"oswald", "oswald_bold"}, {"typeface", "murro_typeface"}};
    constexpr Ink INKS[] = {{"white", "0xffffff"}, {"black", "0x2b2030"}, {"brown", "0x6b4326"},
                            {"green", "0x3f8a18"}, {"red", "0xc93a2e"},   {"grey", "0x8a7f7c"}};
    std::string xml;
    for (const Letters& font : FONTS)
        for (int size : {32, 36, 40, 48, 54, 60, 72, 90})
            for (const Ink& ink : INKS) {
                // its outline takes no other
                if (std::string(font.name) == "typeface" && std::string(ink.name) != "white") continue;
                for (const char* horizontal : {"left", "center", "right"})
                    xml += fontSkin(std::string(font.name) + "_" + std::to_string(size) + "_" + ink.name + "_" +
                                        horizontal + "_middle",
                                    font.font, size, ink.color, horizontal, "middle",
                                    " autoSize=\"false\" wordWrap=\"true\"");
            }
    // Names that the game's own code uses
    std::string wrapped = " autoSize=\"false\" wordWrap=\"true\"";
    xml += fontSkin("oswald_54_white_at", "oswald_bold", 54, "0xffffff", "center", "middle");
    xml += fontSkin("dialog_font", "oswald_bold", 54, "0x2b2030", "center", "middle");
    xml += fontSkin("oswald_bold_42_align_left_middle", "oswald_bold", 42, "0x6b4326", "left", "middle", wrapped);
    xml += fontSkin("white_bold_1_as_wrap", "oswald_bold", 40, "0xffffff", "center", "middle", wrapped);
    xml += fontSkin("white_bold_15_as_wrap", "oswald_bold", 60, "0xffffff", "center", "middle", wrapped);
    xml += fontSkin("brown_bold_1_as_wrap", "oswald_bold", 40, "0x6b4326", "center", "middle", wrapped);
    xml += fontSkin("brown_bold_1_as_wrap_right", "oswald_bold", 40, "0x6b4326", "right", "middle", wrapped);
    xml += fontSkin("price_font", "oswald_bold", 48, "0x6b4326", "left", "middle");
    xml += fontSkin("price_font_large", "oswald_bold", 60, "0x6b4326", "left", "middle");
    xml += fontSkin("price_have_font", "oswald_bold", 48, "0xc93a2e", "left", "middle");
    for (int size : {48, 60, 72}) // beside a picture on a button
        xml += fontSkin("button_" + std::to_string(size), "murro_typeface", size, "0xffffff", "left", "middle");
    xml += fontSkin("reward_doubled", "oswald_bold", 60, "0xa6e35a", "center", "middle", wrapped); // on a dark stage
    xml += fontSkin("value_font", "oswald_bold", 72, "0x3f8a18", "left", "middle");
    xml += fontSkin("speaker_hint_font", "oswald_bold", 44, "0x2b2030", "left", "middle", wrapped);
    return xml;
}

} // namespace

void Kit::draw(Sheet& sheet, const std::vector<std::string>& only) {
    for (const Piece& piece : pieces()) {
        if (!only.empty() && std::find(only.begin(), only.end(), piece.name) == only.end()) continue;
        Picture picture(int(std::ceil(piece.width * SCALE)), int(std::ceil(piece.height * SCALE)));
        sheet.add(piece.name, picture.svg(piece.svg, SCALE));
    }
}

bool Kit::getRims(const std::string& name, Rims& rims) {
    for (const Piece& piece : pieces()) {
        if (piece.name != name || piece.slices.left <= 0) continue;
        const Slices& s = piece.slices;
        rims = {std::ceil(piece.width * SCALE), std::ceil(piece.height * SCALE), std::round(s.left * SCALE),
                std::round(s.top * SCALE),      std::round(s.right * SCALE),     std::round(s.bottom * SCALE)};
        return true;
    }
    return false;
}

std::string Kit::getSkins() {
    std::string xml;
    for (const Piece& piece : pieces()) {
        xml += "  <textureSkin id=\"" + piece.name + "\" texture=\"@" + piece.name + "\"";
        double width = std::ceil(piece.width * SCALE), height = std::ceil(piece.height * SCALE);
        const Slices& rims = piece.slices;
        if (rims.left > 0)
            xml += " sliceLeft=\"" + number(std::round(rims.left * SCALE)) + "\" sliceTop=\"" +
                   number(std::round(rims.top * SCALE)) + "\" sliceRight=\"" +
                   number(width - std::round(rims.right * SCALE)) + "\" sliceBottom=\"" +
                   number(height - std::round(rims.bottom * SCALE)) + "\"";
        xml += "/>\n";
    }
    for (const auto& [id, color, alpha] : {std::tuple("solid_black", "0x000000", "1"),
                                           {"solid_white", "0xffffff", "1"},
                                           {"black", "0x000000", "1"},
                                           {"map_ground", "0xdcc48e", "1"},
                                           {"shade_black", "0x1a1020", "0.7"},
                                           {"invisible", "0xffffff", "0"}})
        xml += std::string("  <textureSkin id=\"") + id + "\" texture=\"@g2d_white\" autoSize=\"false\" color=\"" +
               color + "\" alpha=\"" + alpha + "\"/>\n";
    xml += "  <textureSkin id=\"slider_bar\" texture=\"@bar_bg\" autoSize=\"false\"/>\n  <textureSkin "
           "id=\"slider_bar_vertical\" texture=\"@bar_bg\" autoSize=\"false\"/>\n";
    return xml + fontSkins();
}
