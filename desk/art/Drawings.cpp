/*
 * Draws pictures as SVG text, put together from the helpers in `shapes` on a square 120 units
 * wide. getShapes picks one by its exact name and returns the bare shapes. Later shapes cover
 * earlier ones, so the order of the joined strings decides what lies in front. Ids such as
 * url(#red) have to be defined in the document that takes the shapes in.
 */
#include "desk/art/Drawings.h"
#include "desk/art/puppets/Shapes.h"
#include <utility>

using namespace shapes;

namespace {

constexpr double EDGE = 2.5; // Icons adds the outer line
// Both are translucent, so the same facets lighten or darken whatever base colour an ore or a bar
// is given.
const std::string LIGHT = "rgba(255,255,255,.38)", SHADE = "rgba(43,32,48,.28)";

/// A lump with flat sides, as the pickaxe leaves it.
std::string ore(const std::string& color) {
    return path("M14 78L24 42L52 18L86 24L108 58L98 92L62 106L28 100z", color, EDGE) +
           path("M24 42L52 18L58 48L34 64z", LIGHT, 0) +
           path("M58 48L86 24L108 58L78 70z", "rgba(255,255,255,.16)", 0) +
           path("M34 64L58 48L78 70L62 106L28 100L14 78z", "rgba(43,32,48,.06)", 0) +
           path("M78 70L108 58L98 92L62 106z", SHADE, 0) + stroke("M34 64L58 48L78 70L62 104", SHADE, 3.5);
}

std::string bar(const std::string& color) {
    return path("M10 84L26 52H94L110 84V98H10z", color, EDGE) + path("M26 52H94L102 68H18z", LIGHT, 0) +
           path("M10 84H110V98H10z", SHADE, 0) + path("M34 52L44 26H76L86 52z", color, EDGE) +
           path("M44 26H76L80 36H40z", LIGHT, 0);
}

std::string planks() {
    std::string all;
    // Only the first pair is spelled out: it tells the compiler the type of the list, which the
    // bare braces then take.
    for (auto [y, shift] : {std::pair(78, 4), {50, -4}, {22, 2}})
        all += box(10 + shift, y, 100, 24, 5, "#c98d4e", EDGE) +
               stroke("M" + text(26 + shift) + " " + text(y + 9) + "h46", "#9a6534", 3.5) +
               stroke("M" + text(50 + shift) + " " + text(y + 16) + "h42", "#9a6534", 3.5);
    return all;
}

std::string mushroom(double x, double y, double size) {
    return "<g transform=\"translate(" + text(x) + " " + text(y) + ") scale(" + text(size) + ")\">" +
           path("M-13 2Q-10 22 -16 40Q0 50 16 40Q10 22 13 2z", "#f6e3bd", EDGE) +
           path("M-44 6Q-42 -34 0 -36Q42 -34 44 6Q0 20 -44 6z", "#9c5f34", EDGE) +
           path("M-30 -8Q-24 -26 -4 -28Q-18 -18 -20 -6z", LIGHT, 0) + "</g>";
}

/// Its leaf says no date that could be wrong.
std::string calendar() {
    std::string days;
    // The column is i % 3 and the row i / 3, both whole numbers: i = 4, the red one, lands at 26 +
    // 25 = 51 and 58 + 22 = 80.
    for (int i = 0; i < 6; ++i)
        days += box(26 + i % 3 * 25, 58 + i / 3 * 22, 17, 14, 4, i == 4 ? "#f2644b" : "#d9b67c", 0);
    return box(10, 18, 100, 92, 14, "#fffaf0", EDGE) +
           path("M10 46V32a14 14 0 0 1 14 -14h72a14 14 0 0 1 14 14v14z", "url(#ribbon)", EDGE) + days +
           stroke("M36 10v18M84 10v18", "#2b2030", 9);
}

/// What the story's pass counts. It isn't gold: the star of the player's level is.
std::string passStar() {
    // The pale path follows the left points of the big star, such as its top at 64 - 56 = 8. Move
    // or resize the star, and these numbers have to follow.
    return star(60, 64, 56, "#27b3b0", 4) +
           path("M60 8L43 42L6 47L33 73L27 110L60 92L60 64z", "rgba(255,255,255,.28)", 0) +
           star(60, 64, 27, "#fff4c8", 0);
}

/// A present, whose moving twin stands beside the camp.
std::string offer() {
    return "<g transform=\"translate(60 66) scale(2)\">" + box(-22, -8, 44, 30, 5, "url(#red)") +
           box(-26, -16, 52, 13, 4, "url(#red)") + box(-5, -16, 10, 38, 1, "url(#gold)", 2.2) +
           path("M0 -16q-16 2 -16 -8t16 8q0 -18 16 -8t-16 8z", "url(#gold)", 2.5) + "</g>";
}

/// A viking ship under its striped sail, frozen in.
std::string longship() {
    std::string shields;
    // Centres are 14 apart and the radius is 7, so the shields just touch. They are joined on
    // after the hull, which would otherwise hide them.
    for (int i = 0; i < 5; ++i)
        shields +=
            circle(31 + i * 14, 83, 7, i % 2 ? "#ffd23f" : "#d8443a", 2) + circle(31 + i * 14, 83, 2, "#fffaf0", 1);
    // The sail's outline is drawn a second time without a fill, as the stripes run over the first.
    return stroke("M58 4V84", "#2b2030", 8) + stroke("M58 6V84", "#a8693a", 4) +
           path("M24 16H92Q102 42 90 70H26Q36 42 24 16z", "#fffaf0", EDGE) +
           path("M38 16h13q8 26 0 54h-13q9 -28 0 -54zM65 16h13q9 26 1 54h-13q8 -28 -1 -54z", "#d8443a", 0) +
           path("M24 16H92Q102 42 90 70H26Q36 42 24 16z", "none", EDGE) + stroke("M20 16H96", "#2b2030", 7) +
           stroke("M21 16H95", "#a8693a", 3.5) +
           path("M8 38Q-2 42 4 50Q10 52 11 46Q14 56 10 68Q12 104 36 108H84Q110 104 109 66Q104 54 107 44L117 47Q121 40 "
                "113 34L104 28Q95 32 97 46Q100 62 96 76Q94 82 86 82H32Q22 82 21 70Q24 42 8 38z",
                "#9a5f34", EDGE) +
           stroke("M17 92Q24 98 36 98H84Q96 98 102 88", "#6d4020", 3) + circle(107, 38, 1.8, "#2b2030", 0) + shields +
           path("M0 112L12 100L26 108L42 101L60 109L78 101L94 109L108 99L120 111V118H0z", "#dff3ff", EDGE) +
           path("M12 104L24 112H8zM78 105L92 113H72z", "#ffffff", 0);
}

} // namespace

std::string Drawings::getShapes(const std::string& name, const std::string& color) {
    if (name == "ore") return ore(color);
    if (name == "bar") return bar(color);
    if (name == "planks") return planks();
    // The small one comes first and so stands behind the larger, whose cap reaches from x 2 to 90
    // and overlaps it.
    if (name == "mushrooms") return mushroom(76, 62, 0.72) + mushroom(46, 54, 1);
    if (name == "calendar") return calendar();
    if (name == "pass_star") return passStar();
    if (name == "longship") return longship();
    if (name == "offer") return offer();
    return "";
}
