/*
 * Draws small effect pictures as SVG or emoji and adds each to the given sheet under a fixed name.
 * Quest bubbles and the tap animation have functions of their own, and the rest are added
 * directly. The names are how pictures are told apart on the sheet, and the frames of the tap are
 * numbered in the order they play.
 */
#include "desk/art/Sparks.h"
#include "desk/art/Sheet.h"
#include <algorithm>
#include <cmath>

/// A light that is brightest in its middle.
static Picture glow(int size, const std::string& color) {
    // Half the size is both the centre and the radius, so the light just touches the edges. It is
    // white in the middle, fully coloured at 35% of the way out and clear at the rim, which leaves
    // no visible edge.
    std::string half = std::to_string(size / 2);
    return Picture(size, size)
        .svg("<defs><radialGradient id=\"g\"><stop stop-color=\"#ffffff\"/><stop offset=\".35\" stop-color=\"" + color +
             "\"/><stop offset=\"1\" stop-color=\"" + color +
             "\" stop-opacity=\"0\"/></radialGradient></defs><circle cx=\"" + half + "\" cy=\"" + half + "\" r=\"" +
             half + "\" fill=\"url(#g)\"/>");
}

/// Where the player has tapped: a ring spreads, and a small arrow drops onto the place.
static void drawTap(Sheet& sheet) {
    constexpr int FRAMES = 11, SIZE = 120;
    for (int i = 0; i < FRAMES; ++i) {
        // `time` runs from 0 to 1 over the frames. The ring waits until 0.2 and then spreads, the
        // bounces shrink to nothing, and the arrow fades only in the last third.
        double time = i / double(FRAMES - 1), ring = std::clamp((time - .2) / .8, 0.0, 1.0),
               bounce = std::abs(std::cos(time * 5)) * (1 - time), alpha = std::min(1.0, (1 - time) * 3);
        Picture frame(SIZE, SIZE);
        std::string fade = "\" opacity=\"" + std::to_string(alpha) + "\"";
        // The radius grows from 8 to 38 while the line fades out, so the ring is gone when it is
        // widest.
        frame.svg("<circle cx=\"60\" cy=\"60\" r=\"" + std::to_string(8 + 30 * ring) +
                  "\" fill=\"none\" stroke=\"#fff4c8\" stroke-width=\"5\" stroke-opacity=\"" +
                  std::to_string(1 - ring) + "\"/>");
        // The tip of the arrow is the origin of its path. It starts 18 above its resting place at
        // 50 and settles there.
        frame.svg("<path transform=\"translate(60 " + std::to_string(50 - 18 * bounce) +
                  ")\" d=\"M0 0 L-17 -18 H-7 V-34 H7 V-18 H17 z\" fill=\"#ffd23f\" stroke=\"#2b1a1e\" "
                  "stroke-width=\"4\" stroke-linejoin=\"round" +
                  fade + "/>");
        // Numbers have four digits, 0001 to 0011, so one zero is dropped from the tenth frame on.
        sheet.add((i < 9 ? "touch_univerzal000" : "touch_univerzal00") + std::to_string(i + 1), frame);
    }
}

/// Bubbles over people's heads, in the colours of their quests. They are smaller than a head: on phones people are
/// large, and the houses behind them have to be seen and tapped.
static void drawQuestMarks(Sheet& sheet) {
    auto bubble = [](const std::string& fill) {
        return Picture(134, 128).svg(
            "<path d=\"M100 14 a76 70 0 0 1 0 140 q-14 0 -26 -4 l-30 26 l4 -44 a76 70 0 0 1 52 -118 z\" fill=\"" +
                fill + "\" stroke=\"#2b2030\" stroke-width=\"11\" stroke-linejoin=\"round\"/>",
            0.67);
    };
    // The first entry spells out the pair, which gives the braces after it their type.
    for (const auto& [name, fill] :
         {std::pair("blue", "#4aa8e8"), {"green", "#7bc043"}, {"gold", "#ffd23e"}, {"red", "#e8543e"}})
        sheet.add(std::string("speech_bubble_quest_exc_") + name,
                  bubble(fill).text("!", 67, 56, 84, "#ffffff", "#2b2030", 8));
    sheet.add("speech_bubble_gem", bubble("#fffaf0").emoji("💎", 67, 56, 60));
    // The two gems lie 16 to each side of 67, where the single one is centred.
    sheet.add("speech_bubble_double_gem", bubble("#fffaf0").emoji("💎", 51, 56, 46).emoji("💎", 83, 56, 46));
    std::string rays;
    // Ten wedges, one every 36 degrees. Each spans about 16 degrees, so the gaps are slightly
    // wider than the rays.
    for (int i = 0; i < 10; ++i)
        rays += "<path d=\"M80 80 L69 4 L91 4 z\" transform=\"rotate(" + std::to_string(i * 36) +
                " 80 80)\" fill=\"#fff4c8\" fill-opacity=\".5\"/>";
    sheet.add("speech_bubble_highlight", Picture(160, 160).svg(rays));
    sheet.add("sipka_quest_mesto",
              Picture(260, 150).svg("<path d=\"M132 24 L216 75 L132 126 z\" fill=\"#ffd23e\" stroke=\"#2b2030\" "
                                    "stroke-width=\"8\" stroke-linejoin=\"round\"/>"));
}

void drawSparks(Sheet& sheet) {
    drawQuestMarks(sheet);
    drawTap(sheet);
    sheet.add("particla_mobily", glow(32, "#ffd23e"));
    sheet.add("particla2_mobily", glow(24, "#ffb52a"));
    sheet.add("particla_mobily_g", glow(40, "#7be04a"));
    sheet.add("particla_mobily_b", glow(40, "#5ab8ff"));
    sheet.add("museum_particle", glow(32, "#e9c93d"));
    sheet.add("iskra_mobily",
              Picture(32, 32).svg(
                  "<path d=\"M16 0q1 15 16 16q-15 1 -16 16q-1 -15 -16 -16q15 -1 16 -16z\" fill=\"#fff4c8\"/>"));
    sheet.add("kruh_mobily",
              Picture(128, 128).svg(
                  "<circle cx=\"64\" cy=\"64\" r=\"56\" fill=\"none\" stroke=\"#fff4c8\" stroke-width=\"9\"/>"));
    // A faint dark ring with a light quarter arc on it. The dark line is 4 wider, so it frames the
    // arc, and only the arc shows that the picture turns.
    sheet.add("loading_asset",
              Picture(96, 96).svg(
                  "<circle cx=\"48\" cy=\"48\" r=\"34\" fill=\"none\" stroke=\"#2b1a1e\" stroke-opacity=\".35\" "
                  "stroke-width=\"14\"/><path d=\"M48 14a34 34 0 0 1 34 34\" fill=\"none\" stroke=\"#f3d9a4\" "
                  "stroke-width=\"10\" stroke-linecap=\"round\"/>"));
}
