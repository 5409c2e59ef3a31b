#include "desk/art/Drawings.h"
#include "desk/art/puppets/Shapes.h"
#include <utility>

using namespace shapes;

namespace {

constexpr double EDGE = 2.5; // Icons adds the outer line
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
    for (int i = 0; i < 6; ++i)
        days += box(26 + i % 3 * 25, 58 + i / 3 * 22, 17, 14, 4, i == 4 ? "#f2644b" : "#d9b67c", 0);
    return box(10, 18, 100, 92, 14, "#fffaf0", EDGE) +
           path("M10 46V32a14 14 0 0 1 14 -14h72a14 14 0 0 1 14 14v14z", "url(#ribbon)", EDGE) + days +
           stroke("M36 10v18M84 10v18", "#2b2030", 9);
}

} // namespace

std::string Drawings::getShapes(const std::string& name, const std::string& color) {
    if (name == "ore") return ore(color);
    if (name == "bar") return bar(color);
    if (name == "planks") return planks();
    if (name == "mushrooms") return mushroom(76, 62, 0.72) + mushroom(46, 54, 1);
    if (name == "calendar") return calendar();
    return "";
}
