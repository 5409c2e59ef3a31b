/*
 * Paints and saves the pictures of the map: a background for each land, cards for the pages, cards
 * and large pictures for the events, the stages of a statue, and one picture for each place.
 * `saveMaps` drives all of it. `hills` returns the land as SVG text, while `drawPlace` and
 * `colossus` return whole pictures that can be laid over it. What differs from one picture to the
 * next stands mainly in tables. The dice have fixed seeds, so each run gives the same layout.
 * `addMapMarks` stands apart and only adds to the sheet it is handed.
 */
#include "desk/art/Maps.h"
#include "desk/art/Landmarks.h"
#include "desk/art/Sheet.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <random>
#include <tuple>
#include <vector>

namespace {

std::string number(double value) { return std::to_string(value); }

// The colours go from the back to the front: the sky, then the three layers of hills. `name`
// becomes part of the file name, as in map_bg_winter.png.
struct Land {
    const char *name, *sky, *far, *near, *ground;
    // Needs at least four entries. The first two are drawn about two times in three and the last
    // two share the rest, so an entry that is repeated becomes more common.
    std::vector<const char*> things = {"🌲", "🌳", "🌿", "🪨"};
    double mapClouds = 0.13; // where they begin, from its top: the tabs of an event cover its sky
    bool isCoast = false; // its hills are the sea: nothing grows there
};
// `saveMaps` picks the lands of its cards by their index here, such as 3 for winter and 6 for
// north, so a new land belongs at the end. An entry that stops early keeps the defaults of `Land`.
const Land LANDS[] = {{"home", "#bfe6f5", "#9cc98a", "#7fb75f", "#6aa04a"},
                      {"side", "#ffe2b0", "#e8b877", "#d39a55", "#b97f3e"},
                      {"renewed", "#c9c4ef", "#9a93cc", "#7b74b5", "#625b9a"},
                      {"winter", "#a9c8ee", "#cfe0f5", "#e4eefb", "#f7fbff", {"🌲", "🌲", "⛄", "🧊"}, 0},
                      {"garden", "#f6d9ee", "#b9d9a0", "#8fc47e", "#6fae62", {"🌷", "🌴", "🌻", "mushrooms"}, 0},
                      {"builder", "#8fd0f0", "#4fa3d6", "#3d8fc4", "#e6cf9a", {"🌴", "🪨", "🐚", "🌴"}, 0, true},
                      {"north", "#8fb3dd", "#b9cfe8", "#d5e3f3", "#eef5fc", {"🌲", "🌲", "🪨", "🧊"}}};

/// Hills behind hills; both ends are at the same height, so that one follows the other.
std::string hills(const Land& land, int width, int height, double clouds = 0.13) {
    std::string svg =
        "<rect width=\"" + number(width) + "\" height=\"" + number(height) + "\" fill=\"" + land.sky + "\"/>";
    // Seeded anew in each call, so the clouds and hills have the same shapes for each land, in
    // proportion to the picture. Colours and the height of the clouds are what tells the lands
    // apart.
    std::minstd_rand dice(11);
    svg += "<g fill-opacity=\".8\" fill=\"#fff\" opacity=\".8\">";
    for (int i = 1; i < 6; ++i) { // none at the ends
        // Five clouds, at 220 to 1100 in a picture 1320 wide, none of which reaches an edge. In a
        // height of 768 they lie between 100 and 184 if `clouds` is 0.13, and between 0 and 84 if
        // it is 0.
        double x = i * width / 6.0, y = height * (clouds + double(dice() % 12) / 100), unit = width / 1320.0;
        std::string at = number(x) + " " + number(y);
        svg += "<path fill-opacity=\"1\" transform=\"translate(" + at + ") scale(" +
               number(unit * (0.8 + i % 3 * 0.2)) +
               ")\" d=\"M-90 24Q-96 -6 -62 -8Q-50 -40 -12 -30Q22 -54 46 -18Q88 -22 90 24z\"/>";
    }
    svg += "</g>";
    const char* colors[] = {land.far, land.near, land.ground};
    for (int layer = 0; layer < 3; ++layer) { // both ends are alike, so that no edge is seen
        const int waves = 8 - layer * 2;
        // In 1320 by 768 the layers start at 261, 415 and 568, with 8, 6 and 4 waves of 165, 220
        // and 330 pixels. Nearer hills are thus broader, and each layer covers the lower part of
        // the one before.
        const double base = height * (0.34 + layer * 0.2), step = double(width) / waves;
        std::string path = "M0 " + number(base);
        for (int i = 1; i <= waves; ++i) {
            // y grows downward, so an odd wave is a crest, at most 0.07 of the height above the
            // base, and an even one a shallow dip. The last wave returns to the base, where the
            // path began.
            double rise = i == waves ? 0 : height * (i % 2 ? -0.05 : 0.02) * (0.5 + double(dice() % 10) / 10);
            // The first wave is a full C curve; each S after it mirrors the control point before,
            // which keeps the line smooth. A control point lies at the height of its wave's end,
            // so the line is level there. It is level at both edges of the picture too, and two
            // pictures side by side meet without a kink.
            path += (i > 1 ? " S" : " C" + number(step / 2) + " " + number(base) + " ") + number((i - 0.5) * step) +
                    " " + number(base + rise) + " " + number(i * step) + " " + number(base + rise);
        }
        // The closed path is filled, and the same path left open is stroked, so the light edge
        // follows the ridge but not the sides or the bottom.
        svg += "<path d=\"" + path + " V" + number(height) + " H0 z\" fill=\"" + colors[layer] + "\"/><path d=\"" +
               path + "\" fill=\"none\" stroke=\"#fff\" stroke-opacity=\".25\" stroke-width=\"" +
               number(height / 110.0) + "\"/>";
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
    // Multiplies before it divides, since whole numbers would turn 3 / 8 into 0. With 3 parts, 740
    // * 3 / 8 is 277 and the top lies at 513; with all 8 it lies at 50.
    int top = FOOT - SIZE * parts / PARTS;
    // The whole figure is drawn, moved up by `top`, into a picture only as high as the part that
    // stands, so what lies above is cut off. With no parts that height would be 0, hence the
    // condition.
    if (parts > 0) picture.picture(Picture(WIDTH, FOOT - top).svg(COLOSSUS, 1, 0, -top), 0, top, WIDTH, FOOT - top);
    if (parts == PARTS) return picture;
    std::string poles, floors;
    // The scaffold rises 70 above the work. With 3 parts the poles reach up to 443, and the floors
    // lie at 740, 630 and 520.
    for (int x : {170, 290, 410, 530}) poles += "M" + std::to_string(x) + " 786 V" + std::to_string(top - 70) + " ";
    for (int y = 740; y > top - 70; y -= 110) floors += "M140 " + std::to_string(y) + " h420 ";
    return picture.svg("<path d=\"" + poles + "\" stroke=\"#8a5a2e\" stroke-width=\"10\"/><path d=\"" + floors +
                       "\" stroke=\"#e0b070\" stroke-width=\"12\"/>");
}

/// A mine lies on a round piece of its land, with what one remembers it by: a landmark, a drawing or an emoji.
struct Place {
    // `name` becomes part of the file name, so it must be unique in `PLACES`, or a later picture
    // replaces an earlier one. The cards of the pages leave it empty, as they have names of their
    // own.
    const char *name, *ground, *what;
};
constexpr const char *GRASS = "#8fdc6a", *SAND = "#f0cf86", *SNOW = "#eef6fd", *NIGHT = "#5a5fa8", *SEA = "#58b8d8",
                     *LEAVES = "#e0a04a", *ASH = "#8a6258", *PAVED = "#b9b4c6";
constexpr Place PLACES[] = {
    // one for each mine
    {"entrance", GRASS, "entrance"},
    {"toadstool", GRASS, "mushroom"},
    {"giant", GRASS, "sleeper"},
    {"grotto", SNOW, "icicles"},
    {"copper", GRASS, "ore:#c8733a"},
    {"dragon", ASH, "dragon"},
    {"harbour", SEA, "ship"},
    {"tomb", SAND, "pyramid"},
    {"garden", NIGHT, "moonflower"},
    {"cellar", GRASS, "🏰"},
    {"hall", PAVED, "throne"},
    {"herbs", GRASS, "🪴"},
    {"cabinet", PAVED, "🗿"},
    {"salt", SNOW, "salt"},
    {"kiln", SAND, "kiln"},
    {"clockwork", PAVED, "clockwork"},
    {"shafts", SAND, "tower"},
    {"wharf", SEA, "kraken"},
    {"pass", SNOW, "mammoth"},
    {"whale", SEA, "🐋"},
    {"amber", LEAVES, "tree"},
    {"kitchen", SNOW, "cauldron"},
    {"memories", PAVED, "horse"},
    {"lights", NIGHT, "star"},
    {"silver", SNOW, "ore:#cfd6e4"},
    {"smoke", SNOW, "🐟"},
    // those of events
    {"cave", GRASS, "🪨"},
    {"hill", GRASS, "⛰️"},
    {"forest", GRASS, "🌳"},
    {"ice", SNOW, "🧊"},
    {"temple", GRASS, "🛕"},
    {"castle", GRASS, "🏰"},
    {"longship", SNOW, "longship:"},
    {"crystal", GRASS, "💎"},
    {"statue", GRASS, "🗿"},
    {"night", NIGHT, "🌙"}};

/// Shapes in a square of 180, which stand on its lower edge.
const std::map<std::string, const char*> SIGHTS = {
    {"entrance",
     R"svg(<path d="M2 178Q6 70 52 40Q92 4 136 42Q176 74 178 178z" fill="#8f93a3"/><path d="M24 120Q30 74 60 54" stroke="#b9bcc9" stroke-width="9"/><path d="M50 178V88Q90 62 130 88V178z" fill="#1f1419"/><path d="M44 178V84M136 178V84M36 84H144" stroke-width="19"/><path d="M44 178V84M136 178V84M36 84H144" stroke="#a8693a" stroke-width="11"/><path d="M72 178L84 130M108 178L96 130M68 168h44M74 148h32" stroke="#b9bcc9" stroke-width="5"/><circle cx="90" cy="100" r="9" fill="#ffd23f"/><path d="M90 84v7" stroke-width="4"/>)svg"},
    {"pyramid",
     R"svg(<path d="M2 178L98 18L178 178z" fill="#e0b868"/><path d="M98 18L178 178H120z" fill="#b98e46" stroke="none"/><path d="M98 18L178 178H2z"/><path d="M74 60H110M52 96H116M32 132H118" stroke="#a87f3a" stroke-width="4"/><path d="M54 178V138H88V178z" fill="#2b1a1e"/><path d="M48 138H94" stroke-width="12"/><path d="M48 138H94" stroke="#ffcf4a" stroke-width="5"/>)svg"},
};

Picture drawPlace(const Place& place) {
    // The three kinds of drawing stand on one line, at 206: a sight is 180 high and starts at 26,
    // a landmark fills 0 to 206, and an emoji of 160 has its middle at 126. Whoever changes `FOOT`
    // moves all three, but not the ground, whose ellipses have fixed numbers.
    constexpr int SIZE = 260, THING = 180, WIDE = 236, FOOT = 206;
    constexpr double LEFT = (SIZE - THING) / 2.0;
    const std::string what = place.what;
    Picture picture(SIZE, SIZE);
    picture.svg(
        "<ellipse cx=\"130\" cy=\"224\" rx=\"118\" ry=\"34\" fill=\"#2b1a1e\" fill-opacity=\".3\"/><ellipse "
        "cx=\"130\" cy=\"212\" rx=\"120\" ry=\"40\" fill=\"#7a4524\" stroke=\"#4a2a18\" stroke-width=\"5\"/><ellipse "
        "cx=\"130\" cy=\"198\" rx=\"120\" ry=\"40\" fill=\"" +
        std::string(place.ground) +
        "\" stroke=\"#4a2a18\" stroke-width=\"5\"/><path d=\"M28 192q30 -26 100 -26\" fill=\"none\" stroke=\"#fff\" "
        "stroke-opacity=\".4\" stroke-width=\"7\" stroke-linecap=\"round\"/>");
    // `SIGHTS` is asked first, so an entry there wins over a landmark of the same name.
    if (auto sight = SIGHTS.find(what); sight != SIGHTS.end())
        return picture.svg("<g fill=\"none\" stroke=\"#2b1a1e\" stroke-width=\"5\" stroke-linejoin=\"round\" "
                           "stroke-linecap=\"round\">" +
                               std::string(sight->second) + "</g>",
                           1, LEFT, FOOT - THING);
    // A small letter at the start means a landmark, as an emoji starts with a byte outside a to z.
    // A colon sends the text on to `emoji`: that is how "ore:#c8733a" gets there, and why
    // "longship:" ends with one.
    if (what[0] >= 'a' && what[0] <= 'z' && what.find(':') == std::string::npos)
        return picture.picture(drawLandmark(what, WIDE, FOOT), (SIZE - WIDE) / 2.0, 0, WIDE, FOOT);
    // The emoji gets a picture of its own, so that the outline runs around it and not around the
    // ground.
    Picture thing(SIZE, SIZE);
    thing.emoji(what, 130, FOOT - 80, 160).outline("#2b1a1e", 3);
    return picture.picture(thing, 0, 0, SIZE, SIZE);
}

} // namespace

// `content` is given without a slash at its end, as the folder added here begins with one.
void saveMaps(const std::string& content) {
    const std::string folder = content + "/mobile/graphics/map/";
    for (const Land& land : LANDS) {
        Picture picture(1320, 768);
        picture.svg(hills(land, 1320, 768, land.mapClouds));
        // Woods at the lower edge and small ones far away; between them lie the mines and their path.
        std::vector<std::pair<double, double>> places; // y first: the nearer ones cover the others
        // Each land starts from the same seed, so the trees stand at the same spots on each page;
        // only the kinds change, and a coast lacks the far row.
        std::minstd_rand dice(5);
        for (int tries = 0; tries < 400 && places.size() < 54; ++tries) {
            // The first 16 places that are accepted form the far row, at 268 to 301; the others
            // lie at 540 to 739, and the band between stays free. The distance asked for is 34 far
            // away and 58 nearby. As a spot too close to another is dropped, the limit on tries
            // ends the loop, perhaps with fewer than 54 places.
            double y = places.size() < 16 ? 268 + double(dice() % 34) : 540 + double(dice() % 200),
                   x = 30 + double(dice() % 1260), room = y < 400 ? 34 : 58;
            if (std::ranges::none_of(places,
                                     [&](auto& other) { return std::hypot(other.second - x, other.first - y) < room; }))
                places.emplace_back(y, x);
        }
        std::ranges::sort(places);
        if (land.isCoast) std::erase_if(places, [](auto& place) { return place.first < 400; });
        // Things far away are 24 in size. Nearby they grow with y, from 50 at 540 to 83 at 739,
        // which makes the lower edge look closest.
        for (auto [y, x] : places)
            picture.emoji(land.things[dice() % 3 ? dice() % 2 : 2 + dice() % 2], x, y,
                          y < 400 ? 24 : 30 + (y - 420) / 6);
        picture.save(folder + "map_bg_" + land.name + ".png");
    }
    // The number is an index into `LANDS`. The place is scaled from 260 to 250 and centred: 115 on
    // each side of it make up the 480.
    for (const auto& [name, land, place] : {std::tuple("story", 0, Place{"", GRASS, "entrance"}),
                                            {"side", 1, {"", SAND, "kiln"}},
                                            {"school", 1, {"", GRASS, "🎓"}},
                                            {"god", 5, {"", PAVED, "🗿"}},
                                            {"refresh", 2, {"", GRASS, "🌱"}},
                                            {"father", 2, {"", LEAVES, "🏚️"}},
                                            {"north", 6, {"", SNOW, "mammoth"}},
                                            {"north_side", 6, {"", SNOW, "horse"}}})
        Picture(480, 300)
            .svg("<defs><clipPath id=\"card\"><rect width=\"480\" height=\"300\" rx=\"28\"/></clipPath></defs><g "
                 "clip-path=\"url(#card)\">" +
                 hills(LANDS[land], 480, 300) + "</g>")
            .picture(drawPlace(place), 115, 22, 250, 250)
            .save(folder + "map_page_" + name + ".png");
    // Events: a card for the shelf, and a large picture for their popups.
    for (const auto& [name, land, left, middle, right] : {std::tuple("winter", 3, "🎄", "longship", "🔔"),
                                                          {"garden", 4, "🌺", "⛲", "🦜"},
                                                          {"builder", 5, "🏗️", "", "⛵"},
                                                          {"tower", 2, "🪜", "🏰", "👑"},
                                                          {"cooking", 0, "🥕", "🍲", "👩‍🍳"},
                                                          {"crafting", 1, "🎨", "🧸", "🪁"}}) {
        // An empty `middle` stands for the finished colossus. Its factor of 0.78 comes close to
        // its own 700 by 900, and 0.39 is half of that, which centres it on x.
        auto draw = [middle = std::string(middle)](Picture& picture, double x, double y, double size) {
            if (middle.empty()) picture.picture(colossus(PARTS), x - size * 0.39, y - size / 2, size * 0.78, size);
            else picture.emoji(middle, x, y, size);
        };
        // The shelf card has room for the middle and the right emoji only; `left` appears just in
        // the large picture.
        Picture shelf(480, 300), large(900, 420);
        shelf.svg("<defs><clipPath id=\"card\"><rect width=\"480\" height=\"300\" rx=\"28\"/></clipPath></defs><g "
                  "clip-path=\"url(#card)\">" +
                  hills(LANDS[land], 480, 300) + "</g>");
        draw(shelf, 240, 160, 170);
        shelf.emoji(right, 92, 214, 84).save(folder + "event_" + name + ".png");
        large.svg("<defs><clipPath id=\"card\"><rect width=\"900\" height=\"420\" rx=\"36\"/></clipPath></defs><g "
                  "clip-path=\"url(#card)\">" +
                  hills(LANDS[land], 900, 420) + "</g>");
        large.emoji(left, 190, 240, 190);
        draw(large, 450, 225, 280);
        large.emoji(right, 710, 260, 170).save(folder + "story_" + name + ".png");
    }
    // The last number is included: nine files, from the bare base at 0 to the finished figure at
    // 8.
    for (int part = 0; part <= PARTS; ++part)
        colossus(part).save(content + "/mobile/graphics/gui/global_contract/coloss_" + std::to_string(part) + ".png");
    for (const Place& place : PLACES) drawPlace(place).save(folder + "place_" + place.name + ".png");
}

void addMapMarks(Sheet& sheet) {
    sheet.add("map_path_dot",
              Picture(32, 32).svg(
                  "<circle cx=\"16\" cy=\"16\" r=\"12\" fill=\"#fff4dc\" stroke=\"#4a2a18\" stroke-width=\"5\"/>"));
    // As large as the pictures of `drawPlace`, 260 by 260.
    sheet.add(
        "map_fog",
        Picture(260, 260)
            .svg("<g fill=\"#2b1a1e\" fill-opacity=\".55\"><ellipse cx=\"130\" cy=\"184\" rx=\"110\" ry=\"42\"/></g>")
            .emoji("🔒", 130, 130, 120));
}
