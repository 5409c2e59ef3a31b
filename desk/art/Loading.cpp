/*
 * Draws a loading screen and a splash picture and packs the pieces of the screen into two sheets,
 * one at full size and one at half. cave(), logo() and barPart() paint single pieces, and
 * drawAll() gives them their names. saveLoading() puts these and the free skins into both sheets
 * under the same names; addShared() then adds further pieces to each, at the same size in both.
 * Within a picture, whatever is drawn later lies on top.
 */
#include "desk/art/Loading.h"
#include "desk/art/Caves.h"
#include "desk/art/Ground.h"
#include "desk/art/Kit.h"
#include "desk/art/Sheet.h"
#include "desk/art/puppets/Cast.h"
#include <cmath>
#include <utility>
#include <vector>

namespace {

// This makes 16 by 8 cells. The SVG strings below repeat 1536, 768 and 96 as plain text, so they
// must change along with these.
constexpr int WIDTH = 1536, HEIGHT = 768, CELL = 96; // wide enough for the longest phones

/// How far from the middle of the cave: below 1 the ground is dug away.
double depthOf(int column, int row) {
    // An ellipse around column 7.5 and row 4.2. Row 4 is dug through to the right edge: column 14
    // would get 6.5 / 5.6 = 1.16 and stay solid, but counts as 0.
    return row == 4 && column > 11 ? 0 : std::hypot((column - 7.5) / 5.6, (row - 4.2) / 2.4);
}
bool isDug(int column, int row) { return depthOf(column, row) < 1; }

Picture cave() {
    // Earth lies around the cave, some stones in it, and the grown rock behind.
    constexpr const char* KINDS[] = {"dirt", "dirt", "clay", "clay", "dirt", "clay", "stone", "moss"};
    // From 1 up to this lies a belt of earth; beyond it the rock painted first stays visible. In
    // column 7, row 2 has 0.92 and is dug, row 1 has 1.34 and is earth, row 0 has 1.75 and is
    // rock.
    constexpr double ROCK = 1.62;
    Picture picture(WIDTH, HEIGHT);
    for (int x = 0; x < WIDTH; x += 4 * CELL)
        for (int y = 0; y < HEIGHT; y += 4 * CELL) picture.picture(drawRock("cave"), x, y, 4 * CELL, 4 * CELL);
    for (int row = 0; row * CELL < HEIGHT; ++row)
        for (int column = 0; column * CELL < WIDTH; ++column) {
            unsigned seed = unsigned(column * 31 + row * 17);
            if (depthOf(column, row) > ROCK) continue;
            // The product wraps at 32 bits and the shift keeps its top 3, an index from 0 to 7 for
            // the 8 KINDS. Column 7, row 7 has seed 336, which gives 5, clay. The seed depends on
            // the cell alone, so each run picks the same kinds.
            picture.svg(isDug(column, row) ? Ground::getFloor(seed)
                                           : Ground::getBlock(KINDS[seed * 2654435761u >> 29], seed),
                        CELL / 120.0, column * CELL, row * CELL);
            if (isDug(column, row) && !isDug(column, row - 1))
                picture.svg("<rect width=\"96\" height=\"24\" fill=\"#2a1a1e\" fill-opacity=\".5\"/>", 1, column * CELL,
                            row * CELL);
        }
    constexpr std::pair<const char*, std::pair<int, int>> THINGS[] = {
        {"💎", {5, 3}}, {"mushrooms", {10, 5}}, {"🏺", {11, 3}}, {"🗝️", {4, 5}},
        {"🪙", {3, 1}}, {"💎", {13, 2}},        {"🪙", {1, 4}}};
    for (const auto& [emoji, cell] : THINGS)
        picture.emoji(emoji, (cell.first + 0.5) * CELL, (cell.second + 0.5) * CELL, 62);
    // The lamp lights the cave; the edges and the place of the bar lie in the dark.
    picture.svg("<defs><radialGradient id=\"lamp\" cx=\".5\" cy=\".5\" r=\".62\"><stop stop-color=\"#ffd98a\" "
                "stop-opacity=\".34\"/><stop offset=\".4\" stop-color=\"#1a1020\" stop-opacity=\".05\"/>"
                "<stop offset=\"1\" stop-color=\"#1a1020\" stop-opacity=\".88\"/></radialGradient><linearGradient "
                "id=\"below\" x2=\"0\" y2=\"1\"><stop offset=\".62\" stop-color=\"#1a1020\" stop-opacity=\"0\"/>"
                "<stop offset=\".86\" stop-color=\"#1a1020\" stop-opacity=\".82\"/></linearGradient></defs>"
                "<rect width=\"1536\" height=\"768\" fill=\"url(#lamp)\"/><rect width=\"1536\" height=\"768\" "
                "fill=\"url(#below)\"/>");
    // Multiplied first, this is 2030 / 10 = 203; 7 / 10 in whole numbers would be 0.
    constexpr int TALL = 290, WIDE = TALL * 7 / 10;
    // The skin follows the dark layers, so they do not dim it, and covers part of the pickaxe.
    // front() needs at least one free skin.
    return picture.emoji("⛏️", WIDTH / 2.0 + 92, 372, 104)
        .picture(drawFreeSkins().front().second, (WIDTH - WIDE) / 2.0, 212, WIDE, TALL);
}

Picture logo() {
    Picture picture(620, 176);
    picture.svg("<path d=\"M14 40 h592 l-34 48 l34 48 h-592 l34 -48 z\" fill=\"url(#ribbon)\" stroke=\"#7c1f1c\" "
                "stroke-width=\"8\" stroke-linejoin=\"round\"/>");
    return picture.text("MURRO", 310, 90, 150, "#ffffff", "#4a2a18", 15);
}

/// Two ends and a middle that is stretched between them; all 40 pixels high, or the game would have to move them.
enum class BarPart { LEFT, MIDDLE, RIGHT };

// The rectangle is longer than the picture, which cuts off the round ends that are not wanted. At
// height 40 the radius is 20: LEFT runs from 0 to 80 and shows only its left end, RIGHT from -40
// to 40 only its right one, MIDDLE from -40 to 80 neither.
std::string barPart(const char* fill, double height, BarPart part) {
    std::string r = std::to_string(height / 2), x = std::to_string(part == BarPart::LEFT ? 0 : -40),
                width = std::to_string(part == BarPart::MIDDLE ? 120 : 80);
    return "<rect x=\"" + x + "\" y=\"" + std::to_string(20 - height / 2) + "\" width=\"" + width + "\" height=\"" +
           std::to_string(height) + "\" rx=\"" + r + "\" fill=\"" + fill + "\"/>";
}

using Pictures = std::vector<std::pair<std::string, Picture>>;

Pictures drawAll() {
    using enum BarPart;
    // The groove of 30 leaves 5 of the frame above and below; at the left end it moves in by 5, so
    // the frame closes there too.
    auto empty = [](BarPart part) {
        return Picture(40, 40)
            .svg(barPart("#f3d9a4", 40, part))
            .svg("<g transform=\"translate(" + std::string(part == LEFT ? "5" : "0") + " 0)\">" +
                 barPart("#2b1a1e", 30, part) + "</g>");
    };
    // The gloss stops 12 before either end, the radius of a bar 24 high.
    auto full = [](BarPart part) {
        return Picture(40, 40).svg(barPart("#6cc02f", 24, part) + "<rect x=\"" + (part == LEFT ? "12" : "0") +
                                   "\" y=\"12\" width=\"" + (part == MIDDLE ? "40" : "28") +
                                   "\" height=\"5\" fill=\"#fff\" fill-opacity=\".35\"/>");
    };
    Picture night(2, HEIGHT);
    night.svg("<defs><linearGradient id=\"night\" x2=\"0\" y2=\"1\"><stop stop-color=\"#4a2f4f\"/><stop offset=\"1\" "
              "stop-color=\"#1a1020\"/></linearGradient></defs>"
              "<rect width=\"2\" height=\"768\" fill=\"url(#night)\"/>");
    return {{"preloader_BG", cave()},
            {"preloader_skinSelect_BG", night},
            {"preloader_logo", logo()},
            {"preloader_bar_bg_l", empty(LEFT)},
            {"preloader_bar_bg_c", empty(MIDDLE)},
            {"preloader_bar_l", full(LEFT)},
            {"preloader_bar_c", full(MIDDLE)},
            {"preloader_bar_r", full(RIGHT)}};
}

/// What the question whether to leave and the error view need: they may come before the shared pictures are loaded.
void addShared(Sheet& sheet) {
    Kit::draw(sheet, {"panel_wood", "btn_green1", "btn_green2", "btn_red1", "btn_red2", "btn_close1", "btn_close2"});
    sheet.add(
        "btn_center1",
        Picture(300, 196).svg("<rect x=\"5\" y=\"21\" width=\"290\" height=\"170\" rx=\"52\" fill=\"#2f6d12\"/><rect "
                              "x=\"5\" y=\"5\" width=\"290\" height=\"170\" rx=\"52\" fill=\"url(#green)\" "
                              "stroke=\"#2f6d12\" stroke-width=\"8\"/><rect x=\"40\" y=\"20\" width=\"220\" "
                              "height=\"22\" rx=\"11\" fill=\"#fff\" fill-opacity=\".4\"/>"));
    sheet.add(
        "shop_limit_reached",
        Picture(110, 110).svg("<path d=\"M84 34 a38 38 0 1 0 9 32\" fill=\"none\" stroke=\"#fff\" stroke-width=\"15\" "
                              "stroke-linecap=\"round\"/><path d=\"M98 12 v34 h-34 z\" fill=\"#fff\" stroke=\"#fff\" "
                              "stroke-width=\"6\" stroke-linejoin=\"round\"/>"));
    sheet.add("error_panel", Picture(760, 330).svg(
                                 "<rect x=\"5\" y=\"5\" width=\"750\" height=\"320\" rx=\"44\" "
                                 "fill=\"url(#wood)\" stroke=\"#4a2a18\" stroke-width=\"8\"/><rect x=\"26\" y=\"26\" "
                                 "width=\"708\" height=\"278\" rx=\"30\" fill=\"#2b1a1e\" fill-opacity=\".55\"/>"));
    sheet.add("no_connection", Picture(256, 256).emoji("📡", 128, 128, 230));
    sheet.add("update_pic", Picture(110, 110).emoji("🎁", 55, 55, 100))
        .add("popup_quest", Picture(180, 180).emoji("✨", 90, 90, 160));
}

} // namespace

// The path must end with a slash, since the names are simply appended.
void saveLoading(const std::string& assets) {
    Picture(640, 640)
        .svg("<circle cx=\"320\" cy=\"320\" r=\"290\" fill=\"url(#wood)\" stroke=\"#4a2a18\" "
             "stroke-width=\"14\"/><circle cx=\"320\" cy=\"320\" r=\"236\" fill=\"url(#paper)\" stroke=\"#d9b67c\" "
             "stroke-width=\"10\"/>")
        .emoji("💎", 320, 330, 190)
        .emoji("⛏️", 320, 300, 330)
        .save(assets + "splash.png");
    Sheet normal, small;
    for (const Pictures& pictures : {drawAll(), drawFreeSkins()})
        for (const auto& [name, picture] : pictures) {
            normal.add(name, picture);
            // Whole division: 620 by 176 becomes 310 by 88, and an odd size is rounded down.
            int width = picture.getWidth() / 2, height = picture.getHeight() / 2;
            small.add(name, Picture(width, height).picture(picture, 0, 0, width, height));
        }
    addShared(normal);
    addShared(small);
    normal.save(assets + "loading_new/loading_new");
    small.save(assets + "loading_new_small/loading_new");
}
