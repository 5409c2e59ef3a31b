/*
 * Draws the rock and the dug ground of each cave in CAVES as SVG text, which Picture turns into
 * PNG files. One of boulders, layers and bricks builds a piece of stones, veins adds what lies
 * over it, and rockOf repeats both so far that tiles cut from it meet at their edges. saveCaves
 * cuts eight rock tiles per cave and fills a background of sixteen cells through litter, while
 * drawRock gives the same rock as one picture. Scattered shapes come from dice seeded by a letter
 * of the cave's name, so another run of the same program repeats them.
 */
#include "desk/art/Caves.h"
#include "desk/art/Picture.h"
#include "desk/art/puppets/Shapes.h"
#include <cmath>
#include <random>
#include <stdexcept>
#include <utility>

using namespace shapes;

namespace {

// Side of a cell in drawing units, not pixels; saveCaves scales it down.
constexpr int CELL = 120;

struct Cave {
    const char *name, *floor, *mark; // dug ground and what lies on it
    const char *gap, *stone, *light; // of the rock, which is darker than all that can be dug
};
// The name is more than a label: it goes into the file names, chooses the shapes and seeds the
// dice, so renaming a cave changes its pictures. A name that no branch knows gets boulders, no
// veins and plain cracks on the floor.
constexpr Cave CAVES[] = {{"cave", "#6b4f43", "#5b4237", "#2c232e", "#3d3240", "#4b3f4e"},
                          {"forest", "#55603f", "#485235", "#232b22", "#333d2e", "#435038"},
                          {"sand", "#8a6f45", "#7a613b", "#4a3822", "#57432a", "#665033"},
                          {"ice", "#5b7486", "#4d6576", "#203549", "#2e4a63", "#3f6480"},
                          {"fire", "#5a3733", "#4b2c2a", "#1f1619", "#33242a", "#453036"},
                          {"hall", "#5a5468", "#4b4659", "#292535", "#3b364a", "#4a4459"},
                          {"shore", "#5f7f78", "#50706a", "#14302f", "#1f4543", "#2d5c57"},
                          {"autumn", "#7d5a3a", "#6c4c2f", "#33201d", "#4a2f28", "#634034"},
                          {"salt", "#a39cb0", "#918a9f", "#4d4763", "#605a78", "#7d7696"},
                          {"snow", "#93a7ba", "#8297ab", "#2f3a4d", "#424f66", "#93a8bd"},
                          {"night", "#3f4468", "#353957", "#17162f", "#252447", "#36345f"}};

/// Rocks lie in rows of 80, which fit into cells of 120 without showing them.
std::string boulders(const Cave& cave, int width, int height) {
    // Width and height have to be multiples of STEP, as the divisions below drop the rest: 480 x
    // 240 gives 6 x 3 stones.
    constexpr int STEP = 80, CORNERS = 7;
    // Names with the same first letter get the same boulders in other colours, as forest and fire
    // do.
    std::minstd_rand dice(unsigned(cave.name[0]) * 31 + 7);
    // Gives value plus or minus at most by: for 9 the remainder is 0 to 18, so the shift is -9 to
    // 9. The remainder becomes an int before the subtraction, which would wrap around if unsigned.
    auto about = [&dice](double value, int by) { return value + double(int(dice() % unsigned(2 * by + 1)) - by); };
    std::string svg;
    for (int y = 0; y < height / STEP; ++y)
        for (int x = 0; x < width / STEP; ++x) {
            double left = about(x * STEP + y % 2 * 40, 9), top = about(y * STEP + 40, 9), size = about(37, 6);
            std::string whole, lit;
            for (int i = 0; i < CORNERS; ++i) {
                // Corners are about 0.9 radians apart and move by at most 0.2, so they keep their
                // order and the outline doesn't cross itself.
                double angle = 2 * M_PI * i / CORNERS + about(0, 20) / 100, away = about(size, 4);
                std::string corner =
                    text(left + std::cos(angle) * away * 1.15) + " " + text(top + std::sin(angle) * away) + " ";
                whole += (i ? "L" : "M") + corner;
                // With y pointing down, corners 3 to 5 lie at about 154, 206 and 257 degrees,
                // which is the left and upper side. Light thus falls from the upper left, as it
                // does on pebbles and drops.
                if (i >= 3 && i <= 5) lit += (i > 3 ? "L" : "M") + corner;
            }
            svg += path(whole + "z", cave.stone, 0) + stroke(whole + "z", cave.stone, 9) + stroke(lit, cave.light, 5);
        }
    return svg;
}

// Bands are 60 apart, so four fill the 240 of a piece and the next piece goes on in step.
std::string layers(const Cave& cave) {
    std::string svg;
    for (int i = 0; i < 4; ++i) {
        // Each t mirrors the bend before it, so a wave repeats after 240. That is also how far the
        // pieces below are shifted, so the bands still meet there. Eight parts of 120 reach from
        // -240 to 720, well past both sides of the piece.
        std::string wave = "M-240 " + text(14 + i * 60) + "q60 " + text(i % 2 ? 16 : -14) + " 120 0";
        for (int part = 1; part < 8; ++part) wave += "t120 0";
        svg += stroke(wave, i % 2 ? cave.stone : cave.light, i % 2 ? 34 : 12);
    }
    for (auto [x, y] : {std::pair(70, 50), {190, 96}, {250, 30}, {330, 170}, {410, 76}, {120, 190}})
        svg += oval(x, y, 13, 8, cave.gap, 0) + oval(x - 2, y - 3, 10, 5, cave.light, 0);
    return svg;
}

// Odd rows start half a brick later and stick out on the right by 56, into the space that the next
// piece leaves free at its left. The shift of 240 between pieces is two whole bricks, so the bond
// goes on below.
std::string bricks(const Cave& cave) {
    std::string svg;
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 4; ++x) {
            double left = x * 120 + y % 2 * 60 + 4, top = y * 60 + 4;
            // The remainder picks two of the sixteen bricks to be lighter: x 3 in row 0 (9 % 7)
            // and x 2 in row 2 (16 % 7).
            svg += box(left, top, 112, 52, 7, (x * 3 + y * 5) % 7 == 2 ? cave.light : cave.stone, 0) +
                   stroke("M" + text(left + 10) + " " + text(top + 7) + "h" + text(40 + x * 12),
                          "rgba(255,255,255,.06)", 4);
        }
    return svg;
}

/// What only this rock has, within a piece of 480 x 240.
std::string veins(const std::string& name) {
    // The wide halo has to come first, or it would lie over the thin core.
    auto glow = [](const std::string& lines, const std::string& halo, const std::string& core) {
        return stroke(lines, halo, 16) + stroke(lines, core, 5);
    };
    auto drops = [](const std::string& color, double size, std::initializer_list<std::pair<double, double>> places) {
        std::string svg;
        for (auto [x, y] : places)
            svg +=
                circle(x, y, size, color, 0) + circle(x - size / 3, y - size / 3, size / 3, "rgba(255,255,255,.5)", 0);
        return svg;
    };
    // Places are fixed here, without dice, so veins recur in each piece. Cave, hall and snow have
    // none and get an empty string.
    if (name == "forest" || name == "autumn") { // roots come down to here
        std::string roots =
            stroke("M60 -10q30 50 4 90t26 90q14 40 -6 70M74 100q40 10 52 46M300 40q-26 40 6 76t-10 90", "#54432f", 11) +
            stroke("M60 -10q30 50 4 90t26 90", "#6d583d", 4);
        if (name == "autumn") return roots + drops("#f09a1a", 8, {{190, 52}, {366, 120}, {236, 190}, {440, 36}});
        return roots + oval(214, 70, 15, 7, "#5d7a3e", 0) + oval(404, 190, 18, 8, "#5d7a3e", 0);
    }
    if (name == "sand") // what once lived here
        return stroke(
            "M150 150q-4 -12 8 -12q16 2 14 18q-4 20 -26 18q-24 -6 -20 -32q8 -28 36 -24M172 120l8 -12M190 140l14 "
            "-4M340 40l60 12M352 34l-4 20M368 38l-4 20M384 40l-4 22M340 40l-10 -10m10 10l-12 6",
            "#35271a", 5);
    if (name == "ice" || name == "salt")
        return path("M40 40l30 -34l14 10l-34 40zM250 150l44 -46l12 10l-44 50zM396 60l26 -28l10 8l-26 30z",
                    name == "ice" ? "rgba(159,212,238,.25)" : "rgba(255,240,250,.3)", 0);
    if (name == "fire")
        return glow("M20 84l44 -14l22 24l60 -10l24 22M86 94l-10 40l20 26M280 200l40 -20l44 14M320 180l6 -42l36 -20M420 "
                    "60l30 18l30 6",
                    "rgba(255,90,31,.2)", "#e0602a");
    if (name == "shore") // weeds sway, shells stick in it
        return stroke("M90 150q-14 -24 2 -44t-2 -40M108 150q12 -22 0 -40M340 236q-14 -26 2 -46t-2 -38M358 236q14 -22 0 "
                      "-42",
                      "#3f8a63", 8) +
               path("M216 60q18 -26 36 0l-18 18zM440 130q14 -20 28 0l-14 14z", "#e8b8a8", 0);
    // A line of .1 has next to no length: the width of the stroke makes the spot.
    if (name == "night") // mushrooms and worms that shine
        return glow("M70 60v.1M190 150v.1M270 40v.1M330 190v.1M430 96v.1", "rgba(120,240,220,.25)", "#9ff5e2") +
               stroke("M120 30v.1M226 206v.1M390 26v.1M20 176v.1", "#ffe08a", 4);
    return "";
}

/// Rock is one mass: its shapes go on from cell to cell. A piece is four cells wide and two high, and the next ones
/// below begin half a piece further.
constexpr int COLUMNS = 4, ROWS = 2;

std::string rockOf(const Cave& cave) {
    // The name is copied into a string because == on two char pointers would compare addresses,
    // not letters.
    const std::string name = cave.name, stones = name == "sand"   ? layers(cave)
                                                 : name == "hall" ? bricks(cave)
                                                                  : boulders(cave, COLUMNS * CELL, ROWS * CELL);
    // Covers -240 to 720 both ways, more than the 480 x 480 that drawRock shows, so the gap colour
    // lies behind all stones.
    std::string all = box(-2 * CELL, -2 * CELL, 8 * CELL, 8 * CELL, 0, cave.gap, 0);
    for (const std::string& piece : {stones, veins(name)}) // stones of the next piece don't cover them
        for (int y = -2; y <= 4; y += 2)
            for (int x = y % 4 ? -2 : -4; x <= 4; x += 4)
                all += "<g transform=\"translate(" + text(x * CELL) + " " + text(y * CELL) + ")\">" + piece + "</g>";
    return all;
}

/// Dug ground is quiet, so that whatever stands on it is seen.
std::string litter(const Cave& cave, std::minstd_rand& dice) {
    // The dice are the caller's and run on from cell to cell; a copy would give each cell the same
    // litter.
    const std::string name = cave.name, mark = cave.mark;
    std::string x = text(18 + dice() % 70), y = text(24 + dice() % 76);
    // Joints are drawn at the left and top only, since the neighbours bring the other two. One
    // flagstone in five is lighter and one in seven is cracked, on average.
    if (name == "hall") // flagstones
        return box(3, 3, 114, 114, 8, dice() % 5 ? "rgba(255,255,255,.035)" : "rgba(255,255,255,.08)", 0) +
               stroke("M2 120V2H120", mark, 4) + (dice() % 7 ? "" : stroke("M" + x + " 30l14 18l-6 16l12 14", mark, 4));
    std::string svg;
    // Centres are 15 to 104 and half widths 4 to 9, so spots stay between 6 and 113, inside their
    // cell.
    for (int i = 0; i < 3; ++i)
        svg += oval(double(15 + dice() % 90), double(15 + dice() % 90), double(4 + dice() % 6), 4, mark, 0);
    // About half of the cells end here with spots alone; the others get one mark that suits the
    // cave.
    if (dice() % 2) return svg;
    const std::string at = "M" + x + " " + y;
    if (name == "forest") return svg + stroke(at + "v-12m0 12l-8 -9m8 9l8 -9", "#6c7a4c", 4);
    if (name == "sand" || name == "shore") return svg + stroke(at + "q12 -8 24 0t24 0", mark, 5);
    if (name == "autumn") return svg + path(at + "q12 -14 22 0q-10 14 -22 0z", dice() % 2 ? "#c9762f" : "#a8502c", 0);
    if (name == "ice" || name == "snow") return svg + stroke(at + "l22 -16m-10 22l14 -10", "rgba(255,255,255,.16)", 4);
    if (name == "salt") return svg + path(at + "l8 -14l8 14l-8 8z", "rgba(255,255,255,.28)", 0);
    if (name == "night") return svg + circle(40, 60, 4, "#7fd8c8", 0);
    if (name == "fire") return svg + stroke(at + "l14 8l4 14", "#7a3b2c", 4);
    // Of the names in CAVES only cave itself comes this far.
    return svg + stroke(at + "l12 6l2 12", mark, 4);
}

} // namespace

void saveCaves(const std::string& content) {
    constexpr int FRAME = 62, SIDE = 4; // frames are 60 pixels and the margin that belongs to each
    const std::string folder = content + "/mobile/graphics/all/";
    for (const Cave& cave : CAVES) {
        const std::string rock = rockOf(cave);
        // A cell of 120 at scale 0.5 is 60 pixels, and the 1 moves it behind the margin, which so
        // shows a pixel of the neighbouring rock. For i = 5, column 1 and row 1, both offsets are
        // -59, and the file is number 6.
        for (int i = 0; i < COLUMNS * ROWS; ++i)
            Picture(FRAME, FRAME)
                .svg(rock, 0.5, 1 - i % COLUMNS * 60, 1 - i / COLUMNS * 60)
                .save(folder + "tile_rock_" + cave.name + "_" + text(i + 1) + ".png");
        Picture floor(FRAME * SIDE, FRAME * SIDE); // 4 x 4 cells, so that the eye finds no pattern
        // The second letter seeds the floor, so cave, sand, hall and salt start with the same
        // dice.
        std::minstd_rand dice(unsigned(cave.name[1]) * 104729 + 5);
        // Cells are 62 pixels here and touch without a margin, as the background is saved whole.
        // Each paints its own ground first and so covers what a mark from an earlier cell spilled
        // into it.
        for (int i = 0; i < SIDE * SIDE; ++i)
            floor.svg(box(0, 0, CELL, CELL, 0, cave.floor, 0) + litter(cave, dice), double(FRAME) / CELL,
                      double(i % SIDE * FRAME), double(i / SIDE * FRAME));
        floor.save(folder + "background_" + cave.name + ".png");
    }
}

// The square of four by four cells is two pieces high, so the shift between rows of pieces can be
// seen. The name must match one in CAVES exactly, otherwise this throws.
Picture drawRock(const std::string& name) {
    for (const Cave& cave : CAVES)
        if (name == cave.name) return Picture(COLUMNS * CELL, COLUMNS * CELL).svg(rockOf(cave));
    throw std::runtime_error("There is no rock named " + name);
}
