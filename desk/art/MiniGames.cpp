/*
 * Builds the pictures of the mini-games as SVG text and saves them as PNG files. Small helpers
 * return fragments of markup, the scene functions join these from back to front, and a Picture
 * takes the markup together with the emojis. saveMiniGames runs the scenes and writes the files
 * beneath the two folders it is given, while drawClaimShine stands apart and adds one picture to
 * the caller's sheet. The scenes share no state: where one needs chance, it seeds a generator of
 * its own with a fixed number.
 */
#include "desk/art/MiniGames.h"
#include "desk/art/Sheet.h"
#include <cmath>
#include <random>

namespace {

// The markup spells this size out again as 1000 in its widths and paths, so a new value here needs
// those changed too.
constexpr int SIDE = 1000; // of a picture
// Goes inside a tag that is still open: the leading space parts it from the attribute before, and
// the caller closes the tag. It is a plain pointer, and two pointers can't be added, so a chain
// that begins with a literal and EDGE wraps one of them in std::string.
constexpr const char* EDGE = " stroke=\"#2b2030\" stroke-width=\"8\" stroke-linejoin=\"round\"";

// Writes whole numbers, with halves rounded away from zero: 312.5 becomes 313. A value that needs
// its fraction, such as a scale, must not pass through here.
std::string n(double value) { return std::to_string(int(std::round(value))); }

// Runs from the top of the shape to its bottom, since x2 is 0 and y2 is 1. The first stop has no
// offset, which SVG reads as 0. The id has to be unique within a picture, or url(#id) could find
// the wrong gradient.
std::string gradient(const char* id, const char* from, const char* to) {
    return std::string("<defs><linearGradient id=\"") + id + "\" x2=\"0\" y2=\"1\"><stop stop-color=\"" + from +
           "\"/><stop offset=\"1\" stop-color=\"" + to + "\"/></linearGradient></defs>";
}

// Fills the whole canvas, so it must come first in the markup or it would hide what was drawn
// before it. It takes the id "sky", which allows one call for a picture.
std::string sky(const char* from, const char* to) {
    return gradient("sky", from, to) + "<rect width=\"1000\" height=\"1000\" fill=\"url(#sky)\"/>";
}

// Centres fall from 0 to 999 across and from 0 to height - 1 down, with radii from 2 to 5. The
// fixed seed gives the same stars on each run of a build. `height` must be above zero, as it is a
// divisor.
std::string stars(int count, int height) {
    std::minstd_rand dice(11);
    std::string svg;
    for (int i = 0; i < count; ++i)
        svg += "<circle cx=\"" + n(dice() % 1000) + "\" cy=\"" + n(dice() % unsigned(height)) + "\" r=\"" +
               n(2 + dice() % 4) + "\" fill=\"#fff6d8\" fill-opacity=\".8\"/>";
    return svg;
}

// x and y are the middle of the base, and y grows downwards, so the top is at y - height. The
// shaded side starts a quarter of `half` to the right of the middle: for x 250 and half 250 the
// base runs from 0 to 500 and the shade from 313 to 500.
std::string pyramid(double x, double y, double half, double height) {
    std::string top = n(x) + " " + n(y - height);
    return "<path d=\"M" + n(x - half) + " " + n(y) + " L" + top + " L" + n(x + half) + " " + n(y) +
           " z\" fill=\"#e9b862\"" + EDGE + "/><path d=\"M" + n(x + half * 0.25) + " " + n(y) + " L" + top + " L" +
           n(x + half) + " " + n(y) + " z\" fill=\"#b8803a\" fill-opacity=\".75\"/>";
}

// y is the top of the body: the helmet reaches 72 units above it and the body 58 below, both times
// the scale. At y 690 and scale 1.9 he stands from about 553 to 800. The scale goes through
// std::to_string because n would turn 1.9 into 2. The outline grows with him, from 5 to 9.5, which
// keeps it close to the 8 of EDGE.
std::string hero(double x, double y, double scale) {
    return "<g transform=\"translate(" + n(x) + " " + n(y) + ") scale(" + std::to_string(scale) +
           ")\" stroke=\"#2b2030\" stroke-width=\"5\" stroke-linejoin=\"round\">"
           "<rect x=\"-32\" y=\"0\" width=\"64\" height=\"58\" rx=\"22\" fill=\"#3f7fc4\"/><circle cx=\"0\" cy=\"-24\" "
           "r=\"36\" fill=\"#f6c79c\"/>"
           "<path d=\"M-44 -28 a44 44 0 0 1 88 0 z\" fill=\"url(#gold)\"/><path d=\"M-50 -28 h100\" stroke-width=\"9\" "
           "stroke-linecap=\"round\"/><circle cx=\"0\" cy=\"-52\" r=\"12\" fill=\"#fff\"/>"
           "<path d=\"M-10 2 q10 8 20 0\" fill=\"none\" stroke-width=\"4\" stroke-linecap=\"round\"/><circle "
           "cx=\"-12\" cy=\"-12\" r=\"3\" fill=\"#2b2030\"/><circle cx=\"12\" cy=\"-12\" r=\"3\" "
           "fill=\"#2b2030\"/></g>";
}

/// A golden key before the pyramids.
Picture egypt() {
    // Sixteen steps of 22.5 degrees close the circle. n rounds the angles, so they go 0, 23, 45,
    // 68 and so on. The tips meet at 740 230, where the disc of the sun is drawn over them later.
    std::string rays;
    for (int i = 0; i < 16; ++i)
        rays += "<path d=\"M740 230 L712 -420 L768 -420 z\" transform=\"rotate(" + n(i * 22.5) +
                " 740 230)\" fill=\"#fff1b0\" fill-opacity=\".28\"/>";
    // The key is drawn level around its own origin, and the group then moves and tilts it as a
    // whole. EDGE on the group is inherited by the parts; the streak of light sets its own stroke
    // instead.
    std::string key = "<g transform=\"translate(500 690) rotate(-28)\"" + std::string(EDGE) +
                      "><circle cx=\"-230\" cy=\"0\" r=\"128\" fill=\"url(#gold)\"/><circle cx=\"-230\" cy=\"0\" "
                      "r=\"62\" fill=\"#c9543a\"/>"
                      "<circle cx=\"-230\" cy=\"0\" r=\"30\" fill=\"#4aa8e8\"/><rect x=\"-108\" y=\"-32\" "
                      "width=\"440\" height=\"64\" rx=\"18\" fill=\"url(#gold)\"/>"
                      "<path d=\"M190 28 h44 v78 h-44 z M266 28 h52 v110 h-52 z\" fill=\"url(#gold)\"/><path d=\"M-80 "
                      "-14 h370\" stroke=\"#fff6c9\" stroke-width=\"12\" stroke-linecap=\"round\"/></g>";
    Picture picture(SIDE, SIDE);
    picture.svg(sky("#4fb2e6", "#ffe2a0") + rays + "<circle cx=\"740\" cy=\"230\" r=\"92\" fill=\"#ffd23f\"" + EDGE +
                "/>" + pyramid(250, 560, 250, 330) + pyramid(610, 560, 180, 220) +
                "<path d=\"M0 540 q260 -70 520 0 t480 -10 v470 h-1000 z\" fill=\"#f0cd80\"" + EDGE +
                "/><path d=\"M0 660 q300 -60 560 10 t440 0 v330 h-1000 z\" fill=\"#dda95a\"/>"
                "<path d=\"M0 880 q240 -50 500 0 t500 -10 v130 h-1000 z\" fill=\"#3fa3d8\"" +
                EDGE + "/>");
    picture.emoji("🌴", 900, 560, 200).emoji("🐪", 840, 690, 130).emoji("🌴", 70, 640, 170);
    // A second call of svg, so that the key comes after the palms and the camel and lies over
    // them. Its shadow goes before it, the crocodile after it.
    return picture
        .svg("<ellipse cx=\"500\" cy=\"820\" rx=\"330\" ry=\"40\" fill=\"#7a4a1e\" fill-opacity=\".35\"/>" + key)
        .emoji("🐊", 170, 930, 110);
}

/// The camp at night.
Picture camp() {
    std::string fire =
        "<path d=\"M560 770 q-60 -80 10 -170 q10 50 40 60 q0 -70 -10 -120 q110 90 70 230 z\" fill=\"#f2644b\"" +
        std::string(EDGE) +
        "/><path d=\"M585 770 q-20 -60 20 -100 q40 50 25 100 z\" fill=\"#ffe27a\"/>"
        "<path d=\"M500 790 l230 -34 M500 756 l230 34\" stroke=\"#4a2a18\" stroke-width=\"32\" "
        "stroke-linecap=\"round\"/>";
    std::string tent = "<path d=\"M70 790 L290 400 L510 790 z\" fill=\"#e8664f\"" + std::string(EDGE) +
                       "/><path d=\"M225 790 L290 400 L355 790 z\" fill=\"#4a2030\"" + EDGE +
                       "/><path d=\"M130 685 h90 M360 685 h90 M185 590 h60 M335 590 h60\" stroke=\"#ffd98a\" "
                       "stroke-width=\"14\" stroke-linecap=\"round\"/>";
    Picture picture(SIDE, SIDE);
    // The second circle of the moon has nearly the colour of the sky and sits 35 to the left and
    // 20 higher, which leaves a crescent. The glow of the fire comes before tent, fire and hero,
    // so it lights the ground behind them without tinting them.
    picture.svg(
        sky("#1d2456", "#8a5a9c") + stars(60, 480) +
        "<circle cx=\"800\" cy=\"180\" r=\"90\" fill=\"#fff1c4\"/><circle cx=\"765\" cy=\"160\" r=\"80\" "
        "fill=\"#2c2f63\" fill-opacity=\".92\"/>"
        "<path d=\"M0 600 L180 380 L330 560 L520 300 L760 580 L880 450 L1000 580 v420 h-1000 z\" fill=\"#4b4580\"" +
        EDGE +
        "/><path d=\"M520 300 l-58 82 l40 -14 l26 26 l30 -30 l42 12 z\" fill=\"#e8ecff\"/>"
        "<path d=\"M0 690 q250 -70 520 -10 t480 -20 v340 h-1000 z\" fill=\"#3e7a4a\"" +
        EDGE +
        "/><path d=\"M0 840 q300 -40 560 0 t440 0 v160 h-1000 z\" fill=\"#2f5f3a\"/>"
        "<circle cx=\"615\" cy=\"720\" r=\"230\" fill=\"#ffb84a\" fill-opacity=\".22\"/>" +
        tent + fire + hero(830, 690, 1.9));
    return picture.emoji("🌲", 930, 560, 170)
        .emoji("🌲", 40, 610, 170)
        .emoji("🦉", 935, 420, 90)
        .emoji("⛏️", 740, 880, 120)
        .emoji("mushrooms", 120, 900, 100)
        .emoji("🎸", 380, 870, 130)
        .emoji("🦇", 120, 130, 110)
        .emoji("☄️", 390, 130, 120)
        .emoji("🛸", 620, 120, 100);
}

/// A chamber full of crystals, far below.
Picture crystals() {
    // Both rows of crystals draw from this one generator, so another count or one more draw in the
    // first row changes the second row as well.
    std::minstd_rand dice(5);
    const char* colors[][2] = {
        {"#8fd4ff", "#2c76c4"}, {"#d2a8ff", "#6d3fb4"}, {"#b6ec5b", "#4fa31f"}, {"#ffb3d0", "#c2457e"}};
    // Stands on x, y and tilts around that foot. The numbers become text first and get their minus
    // sign as a character, so `size` must not be negative. Size 200 gives a half width of 56,
    // shoulders at 144 and the tip at 200; the darker face covers the right side from 20 to 56.
    auto crystal = [&](double x, double y, double size, double angle, int color) {
        std::string w = n(size * 0.28), h = n(size), shoulder = n(size * 0.72), half = n(size * 0.1);
        return "<g transform=\"translate(" + n(x) + " " + n(y) + ") rotate(" + n(angle) + ")\"><path d=\"M-" + w +
               " 0 L-" + w + " -" + shoulder + " L0 -" + h + " L" + w + " -" + shoulder + " L" + w + " 0 z\" fill=\"" +
               colors[color][0] + "\"" + EDGE + "/><path d=\"M" + half + " 0 L" + half + " -" + shoulder + " L0 -" + h +
               " L" + w + " -" + shoulder + " L" + w + " 0 z\" fill=\"" + colors[color][1] +
               "\" fill-opacity=\".7\"/></g>";
    };
    std::string svg = sky("#2a2348", "#5a3f78") +
                      "<path d=\"M0 0 h1000 v330 L900 250 L820 360 L700 210 L560 300 L430 190 L300 320 L180 230 L80 "
                      "380 L0 300 z\" fill=\"#3b3144\"" +
                      EDGE +
                      "/>"
                      "<circle cx=\"500\" cy=\"560\" r=\"380\" fill=\"#b9a4ff\" fill-opacity=\".16\"/>";
    // The back row stands at 60 to 956 across, 210 to 409 tall. The remainder is made a double
    // before 20 is taken off, because an unsigned value would wrap below zero; the tilt is -20 to
    // 19 degrees. The last draw picks one of the four rows of `colors`.
    for (int i = 0; i < 9; ++i)
        svg += crystal(60 + i * 112, 720, 210 + dice() % 200, double(dice() % 40) - 20, int(dice() % 4));
    // Drawn between the two rows, so that the ground covers the feet of the back row and the front
    // row stands before it.
    svg += "<path d=\"M0 690 q240 -60 500 0 t500 -10 v320 h-1000 z\" fill=\"#564a5e\"" + std::string(EDGE) + "/>";
    for (int i = 0; i < 5; ++i)
        svg += crystal(100 + i * 205, 990, 130 + dice() % 90, double(dice() % 50) - 25, int(dice() % 4));
    // A cart on its rails
    svg += "<path d=\"M0 870 h1000\" stroke=\"#b9bcc9\" stroke-width=\"16\"/><path d=\"M330 660 h300 l-36 160 h-228 "
           "z\" fill=\"url(#wood)\"" +
           std::string(EDGE) + "/><circle cx=\"410\" cy=\"838\" r=\"38\" fill=\"#8f93a3\"" + EDGE +
           "/><circle cx=\"552\" cy=\"838\" r=\"38\" fill=\"#8f93a3\"" + EDGE + "/>" + hero(760, 740, 1.9);
    return Picture(SIDE, SIDE)
        .svg(svg)
        .emoji("💎", 400, 620, 120)
        .emoji("💎", 480, 600, 140)
        .emoji("💎", 560, 625, 120)
        .emoji("🦇", 250, 400, 110)
        .emoji("🦇", 800, 430, 90)
        .emoji("🏮", 890, 560, 120);
}

/// An island with a volcano, and a ship that has come for its treasure.
Picture island() {
    Picture picture(SIDE, SIDE);
    // The order does the hiding: the volcano covers the foot of the smoke, the sea covers the
    // lower edge of the beach, and the ship comes after both bands of water. A wave is 250 wide,
    // and each "t" mirrors the curve before it, so four pieces cross the canvas with crests and
    // troughs in turn.
    picture.svg(
        sky("#ff9a6a", "#ffe2a0") +
        "<path d=\"M470 200 q-90 -130 40 -170 q60 -60 130 10 q110 10 60 110 q-20 60 -90 50 z\" fill=\"#8a7f8c\"" +
        EDGE +
        "/>"
        "<path d=\"M240 640 L470 210 h130 L860 640 z\" fill=\"#7a5a58\"" +
        EDGE +
        "/><path d=\"M470 210 h130 l40 90 l-30 -10 l-16 110 l-44 -120 l-30 60 l-30 -70 l-46 14 z\" fill=\"#f2644b\"" +
        EDGE +
        "/>"
        "<path d=\"M120 690 q380 -160 800 0 z\" fill=\"#8fae5d\"" +
        EDGE + "/><path d=\"M80 720 q420 -90 860 0 z\" fill=\"#f0cd80\"" + EDGE +
        "/>"
        "<path d=\"M0 710 q125 -36 250 0 t250 0 t250 0 t250 0 v290 h-1000 z\" fill=\"#3fa3d8\"" +
        EDGE +
        "/><path d=\"M0 860 q125 -36 250 0 t250 0 t250 0 t250 0 v140 h-1000 z\" fill=\"#2c76c4\"/>"
        "<path d=\"M180 800 h320 l-50 100 h-220 z\" fill=\"url(#wood)\"" +
        EDGE +
        "/><path d=\"M340 800 v-260\" stroke=\"#4a2a18\" stroke-width=\"18\"/><path d=\"M352 550 q130 90 0 200 z\" "
        "fill=\"#fffaf0\"" +
        EDGE + "/><path d=\"M328 590 q-90 70 0 160 z\" fill=\"#e8664f\"" + EDGE + "/>");
    return picture.emoji("🌴", 230, 600, 170)
        .emoji("🌴", 830, 600, 190)
        .emoji("🦜", 700, 560, 100)
        .emoji("🐬", 720, 840, 170)
        .emoji("🐙", 130, 930, 110)
        .emoji("🦀", 610, 690, 80)
        .emoji("🐠", 900, 940, 100)
        .emoji("☁️", 150, 150, 210)
        .emoji("🐦", 130, 420, 90)
        .emoji("🪁", 850, 180, 150)
        .emoji("☁️", 900, 430, 130);
}

/// Below the ice: a whale, and somebody who knocks at the ceiling.
Picture bay() {
    // The hole in the ice has the colour of the top of the water and reaches down to 170. The hero
    // at y 250 has the top of his helmet at about 113, which puts it inside the hole.
    std::string svg =
        sky("#9fd8f0", "#14406e") +
        "<path d=\"M0 0 h1000 v150 q-90 40 -170 0 t-200 20 t-220 -10 t-210 20 t-200 -20 z\" fill=\"#eef9ff\"" +
        std::string(EDGE) + "/><path d=\"M430 0 h150 l-30 170 h-90 z\" fill=\"#9fd8f0\"" + EDGE +
        "/><path d=\"M0 860 q250 -80 500 -10 t500 -20 v170 h-1000 z\" fill=\"#d9b67c\"" + EDGE + "/>";
    // Beams start as a point at 160 and are 90 wide at 860. They stand 140 apart, so they never
    // overlap and their faint white doesn't add up.
    for (int i = 0; i < 7; ++i)
        svg += "<path d=\"M" + n(80 + i * 140) + " 160 l60 700 h-90 z\" fill=\"#fff\" fill-opacity=\".07\"/>";
    return Picture(SIDE, SIDE)
        .svg(svg + hero(505, 250, 1.9))
        .emoji("🐋", 560, 560, 470)
        .emoji("🐟", 170, 380, 110)
        .emoji("🐠", 880, 300, 110)
        .emoji("🦭", 140, 740, 190)
        .emoji("⚓", 830, 850, 170)
        .emoji("🐚", 420, 910, 90)
        .emoji("🦀", 620, 900, 90)
        .emoji("🐡", 260, 560, 110)
        .emoji("🐧", 250, 60, 100)
        .emoji("🐧", 760, 60, 100);
}

/// A castle on a hill, and what its cellar is for.
Picture castle() {
    // Stones of 180 by 74 lie on a grid of 190 by 84, which leaves joints of 10 where the dark
    // rectangle shows through. Odd rows shift left by 90. Six stones are needed: five would end at
    // 940 in an even row. One stone in three is light, and that place moves with the row: 0 and 3
    // in the first, 2 and 5 in the second.
    std::string stones;
    for (int row = 0; row < 5; ++row)
        for (int i = 0; i < 6; ++i)
            stones += "<rect x=\"" + n(i * 190 - (row % 2 ? 90 : 0)) + "\" y=\"" + n(600 + row * 84) +
                      "\" width=\"180\" height=\"74\" rx=\"14\" fill=\"" + ((row + i) % 3 ? "#70748a" : "#8f93a3") +
                      "\"/>";
    return Picture(SIDE, SIDE)
        .svg(sky("#5fb2e0", "#ffe9b8") + "<path d=\"M0 560 q260 -150 520 -60 t480 0 v500 h-1000 z\" fill=\"#7fb75f\"" +
             EDGE + "/><rect y=\"592\" width=\"1000\" height=\"408\" fill=\"#4a4658\"/>" + stones +
             "<path d=\"M300 1000 v-210 q0 -140 200 -140 q200 0 200 140 v210 z\" fill=\"#2b1a1e\"" + EDGE + "/>" +
             hero(500, 890, 1.8))
        .emoji("🏰", 500, 330, 470)
        .emoji("🐉", 840, 170, 190)
        .emoji("☁️", 150, 130, 190)
        .emoji("🌳", 110, 480, 170)
        .emoji("🐑", 830, 530, 100)
        .emoji("🔥", 240, 740, 110)
        .emoji("🔥", 760, 740, 110)
        .emoji("🗝️", 370, 940, 80)
        .emoji("🕸️", 620, 720, 90)
        .emoji("🐀", 650, 950, 90);
}

/// The light of the north over a snowy wood.
Picture lights() {
    std::string svg = sky("#0d1b3e", "#31558a") + stars(90, 560);
    // The first entry names std::pair because the type of the list is deduced from it; the bare
    // braces then convert to that type. The bands come after the stars and before the mountains,
    // which hide part of their lower ends.
    for (const auto& [x, color] : {std::pair(60, "#7dffb0"), {250, "#6fe0ff"}, {470, "#b6ec5b"}, {690, "#d2a8ff"}})
        svg += "<path d=\"M" + n(x) + " 60 q120 90 60 210 t90 220 h90 q-70 -110 0 -220 t-50 -210 z\" fill=\"" + color +
               "\" fill-opacity=\".42\"/>";
    svg += "<path d=\"M0 640 L190 430 L380 620 L600 400 L830 620 L1000 500 v500 h-1000 z\" fill=\"#8fa9cc\"" +
           std::string(EDGE) + "/><path d=\"M0 700 q250 -70 520 0 t480 -20 v320 h-1000 z\" fill=\"#eef5fc\"" + EDGE +
           "/>";
    return Picture(SIDE, SIDE)
        .svg(svg + hero(420, 800, 1.9))
        .emoji("🌲", 90, 620, 230)
        .emoji("🌲", 230, 650, 170)
        .emoji("🌲", 900, 620, 240)
        .emoji("🦌", 680, 720, 210)
        .emoji("⛄", 200, 860, 160)
        .emoji("🛷", 560, 900, 150)
        .emoji("🦊", 860, 880, 130)
        .emoji("🦉", 770, 560, 80)
        .emoji("🌙", 880, 130, 130);
}

/// Boards, half as large as they are shown; the light falls on the middle.
Picture table() {
    // These sizes are also written as 1792, 768 and 96 in the markup below, and both places must
    // agree.
    constexpr int WIDTH = 1792, HEIGHT = 768, BOARD = 96;
    std::minstd_rand dice(3);
    const char* tones[] = {"#7d5237", "#744a31", "#845a3c", "#6e462e"};
    std::string svg;
    // 768 / 96 gives eight boards, so each of the four tones comes twice.
    for (int row = 0; row * BOARD < HEIGHT; ++row) {
        svg += "<rect y=\"" + n(row * BOARD) + "\" width=\"1792\" height=\"96\" fill=\"" + tones[row % 4] + "\"/>";
        for (int i = 0; i < 7; ++i) {
            // The grain starts 14 to 83 below the top of its board, clear of the seam. It ends
            // level with its start and bends by at most 5 between; where it runs past the right
            // edge, it is cut off there.
            double x = double(dice() % 1700), y = row * BOARD + 14 + double(dice() % 70);
            svg += "<path d=\"M" + n(x) + " " + n(y) + " q" + n(60 + dice() % 90) + " " + n(double(dice() % 10) - 5) +
                   " " + n(180 + dice() % 160) +
                   " 0\" fill=\"none\" stroke=\"#4a2a18\" stroke-opacity=\".28\" stroke-width=\"3\"/>";
        }
        // A dark line with a pale one just beneath it makes the edge of the board look raised.
        // Both come after the grain and stay on top.
        svg += "<path d=\"M0 " + n(row * BOARD + 2) + " h1792\" stroke=\"#3a2014\" stroke-width=\"5\"/><path d=\"M0 " +
               n(row * BOARD + 6) + " h1792\" stroke=\"#c08a5c\" stroke-opacity=\".35\" stroke-width=\"2\"/>";
        // From 200 to 1599, so no board gets a very short piece at either end.
        double joint = double(200 + dice() % 1400);
        svg += "<path d=\"M" + n(joint) + " " + n(row * BOARD) + " v96\" stroke=\"#3a2014\" stroke-width=\"4\"/>";
    }
    // Has to be last, as it lights and darkens the finished boards. The gradient is measured in
    // parts of the rectangle, so it becomes an ellipse: the middle of a side lies at .5 / .6,
    // about 83 percent of the way out, with an opacity near .51, while the corners are past the
    // end and get the full .72.
    svg += "<defs><radialGradient id=\"lamp\" cx=\".5\" cy=\".5\" r=\".6\"><stop stop-color=\"#ffe2a0\" "
           "stop-opacity=\".22\"/><stop offset=\".5\" stop-color=\"#1a1020\" stop-opacity=\".08\"/>"
           "<stop offset=\"1\" stop-color=\"#1a1020\" stop-opacity=\".72\"/></radialGradient></defs><rect "
           "width=\"1792\" height=\"768\" fill=\"url(#lamp)\"/>";
    return Picture(WIDTH, HEIGHT).svg(svg);
}

/// The pages that explain how pairs are found.
void savePairPages(const std::string& folder) {
    // x and y are the centre of a card of 160 by 200. An open card has an empty face, and the
    // caller puts an emoji at the same centre afterwards; that emoji doesn't turn with the card.
    // `folder` must end with a slash, since the file names are appended directly.
    auto card = [](double x, double y, double angle, bool open) {
        std::string inside = open
                                 ? "<rect x=\"-62\" y=\"-82\" width=\"124\" height=\"164\" rx=\"14\" fill=\"#fffaf0\"/>"
                                 : "<rect x=\"-62\" y=\"-82\" width=\"124\" height=\"164\" rx=\"14\" fill=\"none\" "
                                   "stroke=\"#2b2030\" stroke-width=\"5\"/>"
                                   "<path d=\"M0 -40 l12 26 l28 3 l-21 19 l6 28 l-25 -15 l-25 15 l6 -28 l-21 -19 l28 "
                                   "-3 z\" fill=\"url(#gold)\" stroke=\"#2b2030\" stroke-width=\"5\"/>";
        return "<g transform=\"translate(" + n(x) + " " + n(y) + ") rotate(" + n(angle) +
               ")\"><rect x=\"-80\" y=\"-100\" width=\"160\" height=\"200\" rx=\"24\" fill=\"url(#" +
               (open ? "paper" : "purple") + ")\"" + EDGE + "/>" + inside + "</g>";
    };
    std::string table = "<rect width=\"900\" height=\"500\" rx=\"40\" fill=\"#e8cfa0\"/>";
    Picture(900, 500)
        .svg(table + card(200, 250, -6, false) + card(450, 250, 0, true) + card(700, 250, 6, false))
        .emoji("💎", 450, 250, 100)
        .emoji("👆", 520, 400, 150)
        .save(folder + "ftp_info_1.png");
    // The glow goes between the table and the cards, so that it shines out from behind the pair.
    Picture(900, 500)
        .svg(table + "<circle cx=\"450\" cy=\"250\" r=\"230\" fill=\"#ffe27a\" fill-opacity=\".6\"/>" +
             card(330, 250, -6, true) + card(570, 250, 6, true))
        .emoji("💎", 330, 250, 100)
        .emoji("💎", 570, 250, 100)
        .emoji("✨", 450, 90, 90)
        .save(folder + "ftp_info_2.png");
    Picture(900, 500)
        .svg(table + card(200, 220, -4, false) + card(450, 220, 0, false) + card(700, 220, 4, false))
        .emoji("💎", 700, 400, 90)
        .save(folder + "ftp_info_3.png");
}

} // namespace

void drawClaimShine(Sheet& sheet) {
    // userSpaceOnUse ties the gradient to the point 250 250 instead of the box of each ray. The
    // rays turn around that same point, so each one is bright at the centre and fades to nothing
    // at 250, just past its end.
    std::string rays = "<defs><radialGradient id=\"ray\" gradientUnits=\"userSpaceOnUse\" cx=\"250\" cy=\"250\" "
                       "r=\"250\"><stop stop-color=\"#fff6c9\"/><stop offset=\"1\" stop-color=\"#ffd23f\" "
                       "stop-opacity=\"0\"/></radialGradient></defs>";
    // Twelve steps of 30 degrees close the circle. A ray is about 18 degrees wide, which leaves
    // gaps of about 12.
    for (int i = 0; i < 12; ++i)
        rays +=
            "<path d=\"M250 250 L212 4 L288 4 z\" transform=\"rotate(" + n(i * 30) + " 250 250)\" fill=\"url(#ray)\"/>";
    sheet.add("claim_reward_shine", Picture(500, 500).svg(rays));
}

// Both folders come without a closing slash. The puzzles and the table go beneath `shipped`, the
// pages about pairs and the solved puzzle beneath `content`.
void saveMiniGames(const std::string& shipped, const std::string& content) {
    const std::string folder = shipped + "/Assets/Minigames/";
    egypt().save(folder + "puzzle_obrazok_egypt_kluc.png");
    camp().save(folder + "puzzle_camp.png");
    crystals().save(folder + "puzzle_crystals.png");
    island().save(folder + "puzzle_island.png");
    bay().save(folder + "puzzle_bay.png");
    castle().save(folder + "puzzle_castle.png");
    lights().save(folder + "puzzle_lights.png");
    table().save(folder + "Table.png");
    savePairPages(content + "/mobile/graphics/gui/find_the_pair/");
    // The hero is glad.
    std::string arms = "<path d=\"M92 160 L40 96 M168 160 L220 96\" stroke=\"#2b2030\" stroke-width=\"34\" "
                       "stroke-linecap=\"round\"/><path d=\"M92 160 L40 96 M168 160 L220 96\" stroke=\"#f6c79c\" "
                       "stroke-width=\"22\" stroke-linecap=\"round\"/>";
    // The arms are stroked twice, 34 wide in dark and 22 wide in skin colour, which leaves an
    // outline of 6 on either side. They come before the hero so that his body covers the
    // shoulders.
    Picture(260, 240)
        .svg(arms + hero(130, 145, 1.5))
        .emoji("🧩", 40, 60, 70)
        .emoji("✨", 220, 60, 60)
        .save(content + "/mobile/graphics/gui/minigames/murro_solved_puzzle.png");
}
