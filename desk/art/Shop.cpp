/*
 * Draws the shop's pictures: heaps of gems that grow from one offer to the next, and wide
 * backdrops for packs. Containers are pieces of SVG, while the gems are emoji laid behind and
 * before them. The heaps go onto one sheet, and the backdrops and a logo are saved as single
 * files.
 */
#include "desk/art/Shop.h"
#include "desk/art/Picture.h"
#include "desk/art/Sheet.h"
#include <vector>

namespace {

constexpr int SIDE = 300;
// Put straight behind an attribute's closing quote, so it needs the space at its start; the text
// that follows it closes the element.
constexpr const char* EDGE = " stroke=\"#2b2030\" stroke-width=\"7\" stroke-linejoin=\"round\"";

// The middle of a gem and its size, in pixels of the square picture.
struct Gem {
    double x, y, size;
};

std::string shadow(double width) {
    return "<ellipse cx=\"150\" cy=\"268\" rx=\"" + std::to_string(int(width)) +
           "\" ry=\"20\" fill=\"#1a1020\" fill-opacity=\".28\"/>";
}

std::string pouch() {
    return std::string("<path d=\"M104 148 q-64 112 46 118 q110 -6 46 -118 z\" fill=\"#a8693a\"") + EDGE +
           "/><path d=\"M100 150 q50 26 100 0\" fill=\"none\" stroke=\"#ffd98a\" stroke-width=\"12\" "
           "stroke-linecap=\"round\"/>";
}

std::string crate() {
    return std::string("<rect x=\"50\" y=\"152\" width=\"200\" height=\"112\" rx=\"12\" fill=\"url(#wood)\"") + EDGE +
           "/><path d=\"M50 190 h200 M50 228 h200\" stroke=\"#4a2a18\" stroke-width=\"6\"/><path d=\"M76 152 v112 M224 "
           "152 v112\" stroke=\"#d9b67c\" stroke-width=\"14\"/>";
}

std::string chest() {
    return std::string("<path d=\"M34 168 h232 v84 q0 14 -14 14 h-204 q-14 0 -14 -14 z\" fill=\"url(#wood)\"") + EDGE +
           "/><path d=\"M34 168 h232 v22 h-232 z\" fill=\"url(#gold)\"" + EDGE +
           "/><rect x=\"126\" y=\"172\" width=\"48\" height=\"52\" rx=\"10\" fill=\"url(#gold)\"" + EDGE +
           "/><circle cx=\"150\" cy=\"196\" r=\"8\" fill=\"#2b2030\"/>";
}

// The layers go from back to front, and within a list later gems cover earlier ones. A gem behind
// the pouch at 118 with a size of 104 reaches down to 170, below the rim at about 150, so it seems
// to stick in it. Without a container the shadow is narrower.
Picture heap(const std::vector<Gem>& behind, const std::string& container, const std::vector<Gem>& before = {}) {
    Picture picture(SIDE, SIDE);
    picture.svg(shadow(container.empty() ? 90 : 120));
    for (const Gem& gem : behind) picture.emoji("💎", gem.x, gem.y, gem.size);
    if (!container.empty()) picture.svg(container);
    for (const Gem& gem : before) picture.emoji("💎", gem.x, gem.y, gem.size);
    return picture;
}

/// A picture behind a pack's content: a warm cave, brighter where the goods lie.
Picture background(const char* from, const char* to, const char* glow) {
    constexpr int WIDTH = 1430, HEIGHT = 900;
    // Eighteen wedges, 20 degrees apart, spread from the middle of the glow. They are 1130 long,
    // while the farthest corner is about 856 away, so their ends stay out of sight.
    std::string rays;
    for (int i = 0; i < 18; ++i)
        rays += "<path d=\"M715 430 L660 -700 L770 -700 z\" transform=\"rotate(" + std::to_string(i * 20) +
                " 715 430)\" fill=\"#ffffff\" fill-opacity=\".09\"/>";
    Picture picture(WIDTH, HEIGHT);
    // The ids g, s and c must differ from those of `Picture::definitions`, which share the
    // document. The clip keeps rays and ground within the rounded corners, outside of which the
    // picture stays clear. Both frames are drawn after it: the outer covers 1 to 15 pixels from
    // the edge, the inner 16 to 24. What is returned is a copy, so the local picture may go.
    return picture.svg(
        std::string("<defs><linearGradient id=\"g\" x2=\"0\" y2=\"1\"><stop stop-color=\"") + from +
        "\"/><stop offset=\"1\" stop-color=\"" + to +
        "\"/></linearGradient><radialGradient id=\"s\"><stop stop-color=\"" + glow +
        "\" stop-opacity=\".9\"/><stop offset=\"1\" stop-color=\"" + glow +
        "\" stop-opacity=\"0\"/></radialGradient><clipPath id=\"c\"><rect x=\"8\" y=\"8\" width=\"1414\" "
        "height=\"884\" rx=\"60\"/></clipPath></defs>"
        "<g clip-path=\"url(#c)\"><rect width=\"1430\" height=\"900\" fill=\"url(#g)\"/>" +
        rays +
        "<ellipse cx=\"715\" cy=\"430\" rx=\"700\" ry=\"420\" fill=\"url(#s)\"/>"
        "<path d=\"M0 800 q360 -70 715 0 t715 -10 v110 h-1430 z\" fill=\"#2b1a1e\" fill-opacity=\".25\"/></g>"
        "<rect x=\"8\" y=\"8\" width=\"1414\" height=\"884\" rx=\"60\" fill=\"none\" stroke=\"#4a2a18\" "
        "stroke-width=\"14\"/>"
        "<rect x=\"20\" y=\"20\" width=\"1390\" height=\"860\" rx=\"50\" fill=\"none\" stroke=\"#f3d9a4\" "
        "stroke-width=\"8\"/>");
}

} // namespace

// `assets` has to end with a slash, while `content` gets one here.
void saveShop(const std::string& assets, const std::string& content) {
    Sheet sheet;
    sheet.add("gem_gem0", Picture(SIDE, SIDE).emoji("🎁", 150, 160, 230));
    sheet.add("gem_gem1", heap({{106, 206, 130}, {196, 210, 120}, {150, 140, 140}}, ""));
    sheet.add("gem_gem2", heap({{112, 118, 104}, {190, 122, 100}, {150, 84, 108}}, pouch(), {{62, 242, 70}}));
    sheet.add("gem_gem3", heap({{90, 130, 104}, {150, 108, 116}, {212, 130, 104}}, crate(), {{40, 250, 72}}));
    sheet.add("gem_gem4", heap({{76, 140, 96}, {224, 140, 96}, {112, 96, 110}, {188, 96, 110}, {150, 60, 108}}, crate(),
                               {{40, 250, 74}, {262, 252, 70}}));
    sheet.add("gem_gem5",
              heap({{70, 146, 104}, {230, 146, 104}, {110, 96, 116}, {190, 96, 116}, {150, 128, 120}, {150, 50, 112}},
                   chest(), {{30, 252, 76}, {268, 250, 78}, {92, 262, 56}}));
    sheet.add("gem_gem6",
              heap({{70, 146, 104}, {230, 146, 104}, {110, 86, 116}, {190, 86, 116}, {150, 128, 120}, {150, 42, 112}},
                   chest(), {{30, 252, 80}, {268, 250, 80}, {92, 262, 60}, {206, 262, 60}}));
    // Becomes gem_popup.png and gem_popup.xml. All heaps have to be added before this, as the page
    // is laid out here.
    sheet.save(assets + "gem_popup/gem_popup");
    std::string packs = content + "/mobile/graphics/gui/packs/";
    background("#7b3fa0", "#2d1a52", "#ffb35c").save(packs + "pack_bg_purple.png");
    background("#d7742a", "#6b2618", "#ffe27a").save(packs + "pack_bg_orange.png");
    background("#3f9d5b", "#123f2c", "#d8ff8a").save(packs + "pack_bg_green.png");
    Picture(200, 200).emoji("🌳", 100, 100, 180).save(packs + "trees_logo.png");
}
