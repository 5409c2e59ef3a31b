/*
 * Paints the marks, shadows, digging steps, beams of light and things of a mine. `saveMine` and
 * `addHeroPointer` put their pictures on sheets, where each has a name, while `saveMineThings`
 * writes a strip for each thing, with its frames side by side and told apart only by their place.
 * The small helpers return either SVG text, to be joined further, or a whole picture. Drawings are
 * laid out in a cell of 60 pixels, apart from a few with a size of their own. No state is shared
 * between the functions.
 */
#include "desk/art/Mine.h"
#include "desk/art/Drawings.h"
#include "desk/art/Icons.h"
#include "desk/art/Sheet.h"
#include "desk/art/puppets/Miner.h"
#include "game/world/mine/ShadowType.h"
#include <algorithm>
#include <tuple>
#include <vector>

namespace {

// Side of a mine's cell. The numbers within the drawings assume 60 and do not follow this
// constant.
constexpr int CELL = 60;

Picture cell(const std::string& svg) { return Picture(CELL, CELL).svg(svg); }

/// The neighbours darken the cell from their sides and corners.
Picture shadow(int neighbours) {
    // `neighbours` is a set of bits, and each one that is set adds a piece; with none set the
    // picture stays empty. Both gradients are defined even if unused, which keeps the text below
    // simple.
    std::string svg = "<defs><linearGradient id=\"l\"><stop stop-color=\"#1a1020\" stop-opacity=\".62\"/><stop "
                      "offset=\"1\" stop-color=\"#1a1020\" stop-opacity=\"0\"/></linearGradient>"
                      "<radialGradient id=\"r\"><stop stop-color=\"#1a1020\" stop-opacity=\".62\"/><stop offset=\"1\" "
                      "stop-color=\"#1a1020\" stop-opacity=\"0\"/></radialGradient></defs>";
    // There is one strip, dark at the left side and gone after 20 pixels, and it is turned around
    // the middle of the cell. As y grows downward, SVG turns clockwise: 90 degrees bring the left
    // side to the top, 180 to the right, 270 to the bottom.
    for (auto [side, angle] :
         {std::pair(ShadowType::W, 0), {ShadowType::N, 90}, {ShadowType::E, 180}, {ShadowType::S, 270}})
        if (neighbours & side)
            svg += "<rect width=\"20\" height=\"60\" fill=\"url(#l)\" transform=\"rotate(" + std::to_string(angle) +
                   " 30 30)\"/>";
    // The circle has its centre right on the corner, so only a quarter of it falls inside the
    // cell.
    for (auto [corner, x, y] :
         {std::tuple(ShadowType::NW, 0, 0), {ShadowType::NE, 60, 0}, {ShadowType::SW, 0, 60}, {ShadowType::SE, 60, 60}})
        if (neighbours & corner)
            svg +=
                "<circle cx=\"" + std::to_string(x) + "\" cy=\"" + std::to_string(y) + "\" r=\"20\" fill=\"url(#r)\"/>";
    return cell(svg);
}

/// Four corners around the cell.
std::string frame(const char* color) {
    // The tag stays open at its end, so that each use can add its own stroke. The dark one of 9
    // goes below the coloured one of 5, which leaves a rim of 2 on each side.
    std::string path = "<path d=\"M6 20 v-8 q0 -6 6 -6 h8 M40 6 h8 q6 0 6 6 v8 M54 40 v8 q0 6 -6 6 h-8 M20 54 h-8 q-6 "
                       "0 -6 -6 v-8\" fill=\"none\" stroke-linecap=\"round\" ";
    return path + "stroke=\"#2b1a1e\" stroke-width=\"9\"/>" + path + "stroke=\"" + color + "\" stroke-width=\"5\"/>";
}

// `path` is the bent line and `head` the closed shape at its end; they are separate so that one
// line can take a head at either end.
std::string arrow(const char* path, const char* head) {
    return std::string("<circle cx=\"30\" cy=\"30\" r=\"27\" fill=\"#2b1a1e\" fill-opacity=\".7\"/><path d=\"") + path +
           "\" fill=\"none\" stroke=\"#ffd23f\" stroke-width=\"7\" stroke-linecap=\"round\"/><path d=\"" + head +
           "\" fill=\"#ffd23f\"/>";
}

/// What digging does to a block, over it and around it, in half units of the mine. It holds while the pickaxe is raised;
/// the blow (`BLOW` in Miner.cpp) tears it from side to side and raises dust. The game lets pieces of the block fly.
Picture crack(int step) {
    // Steps run from 1 to `LAST`. `BLOW` must stay equal to the one in Miner.cpp, or the cracks
    // open before or after the pickaxe lands, and `LAST` must agree with the loop in `drawMarks`
    // that asks for the steps.
    constexpr int BLOW = 8, LAST = 14, SIDE = 240;
    constexpr double MIDDLE = SIDE / 2.0;
    // Until the blow the picture is 120 wide, the block alone; from then on it is 240 and reaches
    // half a block beyond it on each side. Steps 1 and 2 are empty but still exist, so that the
    // numbering has no gap.
    if (step < BLOW) // a chip, where he aims
        return Picture(CELL * 2, CELL * 2)
            .svg(step < 3 ? ""
                          : "<path d=\"M50 52 l10 8 l-3 9 M60 60 l10 -5\" fill=\"none\" stroke=\"#2b1a1e\" "
                            "stroke-opacity=\".55\" stroke-width=\"4\" stroke-linecap=\"round\"/>");
    // The first four tears start together near the middle. The last two branch off from bends of
    // the first and the third, at 104 104 and 136 132, so moving such a bend means moving the
    // branch as well.
    constexpr const char* TEARS[] = {"M120 118 L104 104 L106 88 L88 74 L84 62",
                                     "M120 118 L138 108 L146 92 L164 86 L178 70",
                                     "M120 118 L136 132 L134 148 L152 160 L156 178",
                                     "M120 118 L102 130 L92 128 L78 146 L64 150",
                                     "M104 104 L84 104 L64 96",
                                     "M136 132 L158 130 L177 138"};
    // `flight` goes from 0 at step 8 over 0.5 at step 11 to 1 at step 14. The tears stay fully
    // opaque up to step 10, as 1.6 times `left` is still above 1, and have 0.8 at step 11. The
    // dust drifts from 0.7 to 1.7 of its offset while it grows from 0.7 to 1.6 of its size. At the
    // last step both are fully transparent.
    double flight = double(step - BLOW) / (LAST - BLOW), left = 1 - flight;
    // Clamped because callers may pass more than 1, as the tears do with 1.6 at the blow.
    auto opacity = [](const char* kind, double value) {
        return std::string(" ") + kind + "=\"" + std::to_string(std::clamp(value, 0.0, 1.0)) + "\"";
    };
    std::string svg, tears;
    // Collected once and drawn twice: a light copy moved by 3 and 4, then the dark one over it.
    for (const char* tear : TEARS) tears += std::string("<path d=\"") + tear + "\"/>";
    // Each has a light edge, as if one saw into it.
    svg += "<g fill=\"none\" stroke-linecap=\"round\" stroke-linejoin=\"round\"" + opacity("opacity", left * 1.6) +
           "><g stroke=\"#fff4dc\" stroke-opacity=\".6\" stroke-width=\"5\" transform=\"translate(3 4)\">" + tears +
           "</g><g stroke=\"#2b1a1e\" stroke-width=\"7\">" + tears + "</g></g>";
    // Dust swells and thins.
    for (auto [x, y, size] : {std::tuple(-34, 18, 17), {30, 22, 20}, {-4, -16, 22}, {2, 30, 16}})
        svg += "<circle cx=\"" + std::to_string(MIDDLE + x * (0.7 + flight)) + "\" cy=\"" +
               std::to_string(MIDDLE + y * (0.7 + flight)) + "\" r=\"" + std::to_string(size * (0.7 + flight * 0.9)) +
               "\" fill=\"#f0e2cc\"" + opacity("fill-opacity", 0.62 * left) + "/>";
    return Picture(SIDE, SIDE).svg(svg);
}

/// Light that is brightest in its middle and fades to its sides. Nearly white, since each has its own colour.
Picture beam(const char* path, bool ends = false) {
    std::string svg;
    // Eleven strokes lie on top of one another, from 34 wide down to 4. The nine broad ones are
    // faint and the last two, 7 and 4, strong. At the rim one stroke gives 6 percent, while in the
    // middle all of them add up to about 79 percent.
    for (int width = 34; width >= 4; width -= 3)
        svg += std::string("<path d=\"") + path + "\" fill=\"none\" stroke=\"#ffe2ff\" stroke-opacity=\"" +
               (width > 8 ? ".06" : ".4") + "\" stroke-width=\"" + std::to_string(width) + "\"/>";
    // The end of a beam gets a glow in the same way: six circles, from 24 down to 4, that add up
    // towards their common centre.
    if (ends)
        for (int radius = 24; radius >= 4; radius -= 4)
            svg +=
                "<circle cx=\"52\" cy=\"30\" r=\"" + std::to_string(radius) + "\" fill=\"#fff\" fill-opacity=\".14\"/>";
    return cell(svg);
}

void drawMarks(Sheet& sheet) {
    // The first four carry their number on a dark disc; the fifth, below, is the bare frame.
    for (int i = 1; i <= 4; ++i)
        sheet.add("selected_" + std::to_string(i),
                  cell(frame("#ffd23f") + "<circle cx=\"30\" cy=\"30\" r=\"15\" fill=\"#2b1a1e\" fill-opacity=\".8\"/>")
                      .text(std::to_string(i), 30, 31, 24, "#ffd23f"));
    sheet.add("selected_5", cell(frame("#ffd23f")));
    sheet.add("mine_door", cell(frame("#f09a1a")).emoji("🗝️", 46, 46, 24));
    sheet.add("mine_draggable", cell(frame("#4aa8e8")));
    sheet.add("mine_beacon", cell(frame("#ffffff")));
    sheet.add("mine_entrance", cell(frame("#8fdc4a")));
    sheet.add("not_in_queue", cell("<path d=\"M16 16 l28 28 M44 16 l-28 28\" stroke=\"#2b1a1e\" stroke-width=\"15\" "
                                   "stroke-linecap=\"round\"/><path d=\"M16 16 l28 28 M44 16 l-28 28\" "
                                   "stroke=\"#e8493f\" stroke-width=\"9\" stroke-linecap=\"round\"/>"));
    sheet.add("mine_drag_place",
              cell("<rect x=\"4\" y=\"4\" width=\"52\" height=\"52\" rx=\"12\" fill=\"#8fdc4a\" fill-opacity=\".35\" "
                   "stroke=\"#8fdc4a\" stroke-width=\"4\" stroke-dasharray=\"10 6\"/>"));
    sheet.add("mine_drag_cancel",
              cell("<circle cx=\"30\" cy=\"30\" r=\"24\" fill=\"#2b1a1e\" fill-opacity=\".7\"/><path d=\"M20 20 l20 20 "
                   "M40 20 l-20 20\" stroke=\"#e8493f\" stroke-width=\"8\" stroke-linecap=\"round\"/>"));
    sheet.add("sipka_na_draggable", cell("<path d=\"M20 14 l22 16 l-22 16 z\" fill=\"#ffd23f\" stroke=\"#2b1a1e\" "
                                         "stroke-width=\"4\" stroke-linejoin=\"round\"/>"));
    // Both directions use the same arc, which is open at the bottom; only the head moves, from its
    // left end to its right one.
    const char *left = "M18 38 a15 15 0 1 1 24 0", *leftHead = "M8 34 l20 2 l-12 14 z",
               *rightHead = "M52 34 l-20 2 l12 14 z";
    for (const char* name : {"drag_rotateLeftSide", "drag_rotateLeftTop"}) sheet.add(name, cell(arrow(left, leftHead)));
    for (const char* name : {"drag_rotateRightSide", "drag_rotateRightBottom"})
        sheet.add(name, cell(arrow(left, rightHead)));
    // Includes 14, the `LAST` of `crack`.
    for (int i = 1; i <= 14; ++i) sheet.add("break_" + std::to_string(i), crack(i));
    sheet.add("clod_edge", cell("<rect width=\"60\" height=\"60\" rx=\"15\" fill=\"#2b1a1e\"/>"));
    // Start and middle are the same picture under two names. The end stops at 54, inside the cell,
    // and has the glow there.
    sheet.add("laser_yellow_start", beam("M0 30 h60"))
        .add("laser_yellow_simple", beam("M0 30 h60"))
        .add("laser_yellow_end", beam("M0 30 h54", true));
    // Comes in from the right, turns in the middle and leaves at the top.
    sheet.add("laser_yellow_corner", beam("M60 30 h-30 v-30"));
    // Whatever its colour, light is white within.
    for (const auto& [name, path] : {std::pair("laser_core", "M0 30 h60"), {"laser_core_corner", "M60 30 h-30 v-30"}})
        sheet.add(name, cell(std::string("<path d=\"") + path +
                             "\" fill=\"none\" stroke=\"#fff\" stroke-opacity=\".35\" stroke-width=\"5\"/><path d=\"" +
                             path + "\" fill=\"none\" stroke=\"#fff\" stroke-opacity=\".75\" stroke-width=\"2.5\"/>"));
    // One picture for each digit, so that a number of any length can be put together from them.
    for (int i = 0; i < 10; ++i)
        sheet.add("tiles_mine_energy" + std::to_string(i),
                  Picture(24, 44).text(std::to_string(i), 12, 23, 40, "#ffffff", "#2b1a1e", 7));
    sheet.add("tile_energy_otazniky", Picture(30, 30).text("?", 15, 15, 26, "#ffffff", "#2b1a1e", 5));
}

} // namespace

// `assets` must end with a slash, as the paths of both sheets are appended to it directly.
void saveMine(const std::string& assets, const Icons& icons) {
    Sheet marks, shadows;
    // The icons of the group "mine" share the sheet with the marks, so their names must not
    // collide with those in `drawMarks`.
    icons.addTo(marks, "mine");
    drawMarks(marks);
    marks.save(assets + "mine/mine_ui");
    // The table decides which combinations of neighbours get a picture. A new combination is added
    // there, with its name, and needs no change here.
    for (const ShadowType::Picture& picture : ShadowType::PICTURES)
        shadows.add(picture.name, shadow(picture.neighbours));
    shadows.save(assets + "shadows/shadows");
}

void addHeroPointer(Sheet& sheet) {
    sheet.add("murro_image", drawMinerFace(96));
    // A speech bubble of sorts: a disc with a tip that points down. The tip is drawn first, from
    // 116 to 146, so that the disc covers its broad end.
    sheet.add("murro_image_bg",
              Picture(148, 148).svg(
                  "<path d=\"M74 146 l-30 -30 h60 z\" fill=\"#f3d9a4\"/><circle cx=\"74\" cy=\"70\" r=\"60\" "
                  "fill=\"#2b1a1e\" fill-opacity=\".85\" stroke=\"#f3d9a4\" stroke-width=\"8\"/>"));
}

// Here `content` is given without a slash at its end, unlike the folder of `saveMine`.
void saveMineThings(const std::string& content) {
    constexpr int FRAME = 62; // 60 and the margin that belongs to each frame
    // `edge` is a run of attributes and no element. It starts with a space, so it can follow a
    // closing quote, and the text after it still has to close the tag.
    const std::string folder = content + "/mobile/graphics/all/",
                      edge = " stroke=\"#2b1a1e\" stroke-width=\"3\" stroke-linejoin=\"round\"";
    // Writes one strip, as many frames wide as there are entries: four frames make 248 by 62. The
    // optional emoji is repeated over each frame. A thing that is nothing but an emoji passes one
    // empty frame, since without an entry there would be no frame to put it on.
    auto save = [&](const std::string& name, const std::vector<std::string>& frames, const char* emoji = "",
                    double size = 46) {
        Picture strip(FRAME * int(frames.size()), FRAME);
        for (size_t i = 0; i < frames.size(); ++i) {
            // Moved by 1 both ways, which puts the drawing of 60 in the middle of its 62. Frame 2
            // thus starts at 124 and its drawing at 125.
            strip.svg(frames[i], 1, double(i) * FRAME + 1, 1);
            if (!*emoji) continue;
            // The outline is made on a picture of its own, so that it runs around the emoji and
            // not around the frame's drawing. The middle is 31 here, as the margin counts.
            Picture thing(FRAME, FRAME);
            thing.emoji(emoji, 31, 31, size).outline("#2b1a1e", 1.6);
            strip.picture(thing, double(i) * FRAME, 0, FRAME, FRAME);
        }
        strip.save(folder + name + ".png");
    };
    // Index 0 leads up and index 1 down. Both are built from the same four steps in one loop.
    std::string steps[2];
    for (int i = 0; i < 4; ++i) {
        // Each step is 8 narrower than the one before and starts 4 further right, so all are
        // centred on 30: 6 to 54, 10 to 50, 14 to 46, 18 to 42.
        std::string rest = std::to_string(8 + i * 11), width = std::to_string(48 - i * 8),
                    x = std::to_string(6 + i * 4);
        const char *light[] = {"#d9b67c", "#b8935c", "#94703f", "#6d4f2a"},
                   *dark[] = {"#94703f", "#6d4f2a", "#4a3220", "#2b1a1e"};
        // Stacked from the bottom at 41 to the top at 8, and lighter the higher they are, hence
        // the index counted from the end.
        steps[0] += "<rect x=\"" + x + "\" y=\"" + std::to_string(41 - i * 11) + "\" width=\"" + width +
                    "\" height=\"11\" fill=\"" + light[3 - i] + "\"" + edge + "/>";
        // Stacked the other way, from 8 down to 41, narrower and darker with each step, so that
        // they seem to sink into the ground.
        steps[1] += "<rect x=\"" + x + "\" y=\"" + rest + "\" width=\"" + width + "\" height=\"11\" fill=\"" + dark[i] +
                    "\"" + edge + "/>";
    }
    save("tile_puzzle",
         {"<rect width=\"60\" height=\"60\" fill=\"#3b3144\"/><rect x=\"2\" y=\"2\" width=\"56\" height=\"51\" "
          "rx=\"9\" fill=\"#8a7fb0\"/><rect x=\"8\" y=\"7\" width=\"44\" height=\"40\" rx=\"7\" fill=\"#5d5286\"/>"},
         "🧩", 34);
    save("mine_stairs_up", {steps[0]});
    save("mine_stairs_down", {"<circle cx=\"30\" cy=\"30\" r=\"28\" fill=\"#1a1020\"/>" + steps[1]});
    save("mine_sign", {"<rect x=\"26\" y=\"26\" width=\"8\" height=\"30\" fill=\"#6d4f2a\"" + edge +
                       "/><rect x=\"8\" y=\"8\" width=\"44\" height=\"26\" rx=\"4\" fill=\"#d9b67c\"" + edge +
                       "/><path d=\"M15 17 h30 M15 25 h20\" stroke=\"#6d4f2a\" stroke-width=\"4\"/>"});
    // Frame 0 is switched on.
    auto lever = [&](const char* x, const char* knob) {
        // `x` is where the knob sits, as text because it goes straight into the path: 46 leans to
        // the right, 14 to the left. The foot is drawn last and hides the lower end of the rod.
        return std::string("<path d=\"M30 44 L") + x +
               " 14\" stroke=\"#2b1a1e\" stroke-width=\"11\" stroke-linecap=\"round\"/><path d=\"M30 44 L" + x +
               " 14\" stroke=\"#b9bcc9\" stroke-width=\"6\"/><circle cx=\"" + x + "\" cy=\"14\" r=\"8\" fill=\"" +
               knob + "\"" + edge + "/><rect x=\"10\" y=\"42\" width=\"40\" height=\"14\" rx=\"5\" fill=\"#8a5a34\"" +
               edge + "/>";
    };
    save("mine_lever", {lever("46", "#8fdc4a"), lever("14", "#e8493f")});
    // `depth` lowers the upper edge and shortens the plate by as much, so the lower edge stays at
    // 50. The pressed plate, with 5, goes from 13 to 50, the free one from 8 to 50.
    auto plate = [&](int depth, const char* color) {
        return "<rect x=\"4\" y=\"4\" width=\"52\" height=\"52\" rx=\"8\" fill=\"#3b3144\"/><rect x=\"9\" y=\"" +
               std::to_string(8 + depth) + "\" width=\"42\" height=\"" + std::to_string(42 - depth) +
               "\" rx=\"6\" fill=\"" + color + "\"" + edge + "/>";
    };
    save("mine_handle", {lever("46", "#ffd23f"), lever("14", "#4aa8e8")});
    save("mine_plate", {plate(5, "#8fdc4a"), plate(0, "#b9bcc9")});
    auto sensor = [&](const char* color) {
        return std::string("<circle cx=\"30\" cy=\"30\" r=\"24\" fill=\"#70748a\"") + edge +
               "/><circle cx=\"30\" cy=\"30\" r=\"14\" fill=\"" + color + "\"" + edge + "/>";
    };
    // Closed, the eye shows no iris, so `color` has no effect then; that is why an empty one may
    // be passed. Both branches begin by closing the tag of the stone before them.
    auto eye = [&](const char* color, bool isOpen) { // of stone
        return "<rect x=\"4\" y=\"4\" width=\"52\" height=\"52\" rx=\"12\" fill=\"#70748a\"" + edge +
               (isOpen ? "/><path d=\"M9 31 Q30 8 51 31 Q30 52 9 31 z\" fill=\"#fff4dc\"" + edge +
                             "/><circle cx=\"30\" cy=\"30\" r=\"10\" fill=\"" + color + "\"" + edge +
                             "/><circle cx=\"30\" cy=\"30\" r=\"4\" fill=\"#2b1a1e\"/>"
                       : "/><path d=\"M9 29 Q30 50 51 29 Q30 16 9 29 z\" fill=\"#5a5e74\"" + edge +
                             "/><path d=\"M15 38 l-4 7 M30 42 v9 M45 38 l4 7\"" + edge + "/>");
    };
    save("mine_eye", {eye("#ffb52e", true), eye("", false)});
    save("mine_sensor", {sensor("#ffe45c"), sensor("#3b3144")});
    // Each colour gives three strips. The sensor shows that it is off by the darker shade, the eye
    // by closing, and the prism has a single frame.
    for (const auto& [name, color, dark] :
         {std::tuple("red", "#ff6a5c", "#6e2a30"), {"blue", "#6fe0ff", "#27506e"}, {"green", "#8fdc4a", "#33552a"}}) {
        save(std::string("mine_sensor_") + name, {sensor(color), sensor(dark)});
        save(std::string("mine_eye_") + name, {eye(color, true), eye(color, false)});
        save(std::string("mine_prism_") + name,
             {std::string("<path d=\"M30 6 L54 48 L6 48 z\" fill=\"") + color + "\"" + edge +
              "/><path d=\"M30 16 L36 42 L16 42 z\" fill=\"#fff\" fill-opacity=\".45\"/>"});
    }
    // Frame 0 is the open gate and frame 4 the shut one, in line with the switches, where frame 0
    // means on.
    std::vector<std::string> gate; // its bars sink into the ground
    for (int i = 4; i >= 0; --i) {
        // For `i` of 4 the bars start at 6 and are 50 high; for 0 they start at 54 and are 2 high.
        // They always end at 56, and at 0 the sill hides what is left of them.
        std::string bars, top = std::to_string(6 + (4 - i) * 12), height = std::to_string(50 - (4 - i) * 12);
        for (int x : {8, 21, 34, 47})
            bars += "<rect x=\"" + std::to_string(x) + "\" y=\"" + top + "\" width=\"7\" height=\"" + height +
                    "\" rx=\"3\" fill=\"#b9bcc9\"" + edge + "/>";
        // The crossbar sinks with the bars, to 18, 30 and 42. For `i` of 1 it would lie at 54,
        // behind and below the sill, so it is left out from there on.
        std::string beam = i > 1 ? "<rect x=\"4\" y=\"" + std::to_string(18 + (4 - i) * 12) +
                                       "\" width=\"52\" height=\"7\" rx=\"3\" fill=\"#8f93a3\"" + edge + "/>"
                                 : "";
        // The loop starts with the shut gate and puts each frame in front of the earlier ones,
        // which reverses the order. The sill is drawn last, over the feet of the bars.
        gate.insert(gate.begin(),
                    bars + beam + "<rect x=\"2\" y=\"52\" width=\"56\" height=\"7\" rx=\"3\" fill=\"#3b3144\"/>");
    }
    save("mine_gate", gate);
    // From here on this name hides the function `frame` from above, which draws the corners of a
    // cell.
    std::string frame = "<path d=\"M6 58 V22 Q30 -6 54 22 V58 z\" fill=\"#4a2a18\"" + edge + "/>";
    // Frame 0 is the open doorway, frame 1 the shut door with its lock.
    save("mine_door",
         {frame + "<path d=\"M13 58 V25 Q30 5 47 25 V58 z\" fill=\"#1a1020\"/>",
          frame +
              "<path d=\"M13 58 V25 Q30 5 47 25 V58 z\" fill=\"#c98d4e\"/><path d=\"M24 58 V15 M36 58 V15\" "
              "stroke=\"#8a5a34\" stroke-width=\"3\"/><circle cx=\"30\" cy=\"36\" r=\"7\" fill=\"#ffd23f\"" +
              edge + "/><path d=\"M30 36 v9\" stroke=\"#2b1a1e\" stroke-width=\"4\"/>"});
    // Shared by both frames: in frame 0 a crate fills the hole, in frame 1 it is empty.
    const std::string hole = "<rect x=\"3\" y=\"3\" width=\"54\" height=\"54\" rx=\"10\" fill=\"#1a1020\"/>";
    save("mine_pit", {hole + "<rect x=\"8\" y=\"9\" width=\"44\" height=\"44\" rx=\"4\" fill=\"#9a6a3c\"/><path "
                             "d=\"M12 13 L48 49 M48 13 L12 49\" stroke=\"#6d4526\" stroke-width=\"6\"/>",
                      hole + "<path d=\"M8 12 q22 -10 44 0\" stroke=\"#4a3220\" stroke-width=\"6\" fill=\"none\"/>"});
    save("mine_tunnel", {"<circle cx=\"30\" cy=\"30\" r=\"27\" fill=\"#6a4fb0\"" + edge +
                         "/><circle cx=\"30\" cy=\"30\" r=\"20\" fill=\"#2a1a50\"/><path d=\"M30 16 a14 14 0 1 1 -14 "
                         "14 a9 9 0 1 1 9 9\" fill=\"none\" stroke=\"#b79cff\" "
                         "stroke-width=\"5\" stroke-linecap=\"round\"/>"});
    save("mine_crack",
         {"<path d=\"M12 8 L26 22 L20 34 L36 44 L32 56 M26 22 L44 14 M20 34 L6 40\" fill=\"none\" stroke=\"#2b1a1e\" "
          "stroke-opacity=\".75\" stroke-width=\"4\" stroke-linecap=\"round\" stroke-linejoin=\"round\"/>"});
    // A star of four points: `size` is the distance from the middle to a point, and the notches
    // between lie at a quarter of it both ways.
    auto star = [](double x, double y, double size) {
        auto at = [&](double dx, double dy) {
            return std::to_string(x + dx * size) + " " + std::to_string(y + dy * size) + " ";
        };
        return "<path d=\"M" + at(0, -1) + "L" + at(.25, -.25) + "L" + at(1, 0) + "L" + at(.25, .25) + "L" + at(0, 1) +
               "L" + at(-.25, .25) + "L" + at(-1, 0) + "L" + at(-.25, -.25) + "z\" fill=\"#fff6b0\"/>";
    };
    // The stars overlap in time: one shrinks or goes out while another appears or grows, so no
    // frame is without light.
    save("mine_glitter", {star(18, 20, 9), star(18, 20, 5) + star(42, 38, 5), star(42, 38, 9) + star(24, 44, 4),
                          star(30, 16, 4) + star(24, 44, 7)});
    save("mine_crate", {"<rect x=\"5\" y=\"5\" width=\"50\" height=\"50\" rx=\"5\" fill=\"#c98d4e\"" + edge +
                        "/><path d=\"M10 10 L50 50 M50 10 L10 50\" stroke=\"#8a5a34\" stroke-width=\"7\"/><rect "
                        "x=\"9\" y=\"9\" width=\"42\" "
                        "height=\"42\" fill=\"none\" stroke=\"#8a5a34\" stroke-width=\"6\"/>"});
    // Kept apart because the lamp on its cart is the same lamp, drawn over the wheels and the box.
    const std::string lamp = "<rect x=\"6\" y=\"14\" width=\"34\" height=\"32\" rx=\"8\" fill=\"#4aa8e8\"" + edge +
                             "/><path d=\"M40 18 l14 -8 v40 l-14 -8 z\" fill=\"#ffe45c\"" + edge + "/>";
    save("mine_lamp", {lamp});
    save("mine_lamp_cart",
         {"<path d=\"M9 3 h12 v54 h-12 z M32 3 h12 v54 h-12 z\" fill=\"#3b3144\"" + edge +
          "/><rect x=\"3\" y=\"8\" width=\"47\" height=\"44\" rx=\"4\" fill=\"#a8693a\"" + edge + "/>" + lamp});
    save("mine_boulder",
         {"<path d=\"M30 3 Q52 4 57 27 Q56 52 33 57 Q8 56 3 34 Q5 8 30 3 z\" fill=\"#a39a94\"" + edge +
          "/><path d=\"M14 14 Q22 6 34 8 Q36 18 26 22 Q16 24 14 14 z\" fill=\"#8fb35a\"/><path d=\"M44 20 l-9 "
          "9 l4 9 l-8 9 M13 33 l9 5\" fill=\"none\" stroke=\"#6d645f\" stroke-width=\"3\" "
          "stroke-linecap=\"round\"/>"});
    save("mine_mirror", {"<path d=\"M8 8 L52 52 L8 52 z\" fill=\"#8a5a34\"" + edge +
                         "/><path d=\"M9 9 L51 51\" stroke=\"#d4f1ff\" stroke-width=\"7\" stroke-linecap=\"round\"/>"});
    save("mine_amphora", {""}, "🏺", 52);
    save("mine_fossil", {""}, "🦕", 42);
    // Covers two cells by three and so does not fit `save`. The margin of 1 goes once around the
    // whole picture, not around each cell: 122 by 182.
    Picture(2 * 60 + 2, 3 * 60 + 2).emoji("🗿", 61, 100, 150).outline("#2b1a1e", 2).save(folder + "mine_colossus.png");
    // Crystal breaks in its own way: into more and more pieces.
    auto crystal = [&](double apart) {
        // `apart` is how far the pieces have moved. The ground behind them fades and the pieces
        // shrink with it: at 12 the opacity is 0.14 and the scale 0.4. From 14 on the opacity
        // would no longer be above 0, so a longer strip needs another divisor.
        std::string svg = "<rect width=\"60\" height=\"60\" fill=\"#1d3b55\" fill-opacity=\"" +
                          std::to_string(1 - apart / 14) + "\"/>";
        // The signs say which way a piece flies. They also choose its shade: the two on one
        // diagonal have equal signs and are light, the other two dark.
        for (auto [x, y, points] : {std::tuple(-1, -1, "30 30 30 4 6 10 4 32"),
                                    {1, -1, "30 30 30 4 54 8 56 30"},
                                    {-1, 1, "30 30 4 32 10 54 32 56"},
                                    {1, 1, "30 30 56 30 52 54 32 56"}})
            svg += "<polygon points=\"" + std::string(points) + "\" fill=\"" + (x == y ? "#7fd4f5" : "#4aa3d6") + "\"" +
                   edge + " transform=\"translate(" + std::to_string(x * apart) + " " + std::to_string(y * apart) +
                   ") scale(" + std::to_string(1 - apart / 20) + ")\"/>";
        return svg;
    };
    save("tile_crystal", {crystal(0)});
    // The first frame is the unbroken block, so that the change from tile_crystal is not seen.
    save("tile_crystal_break", {crystal(0), crystal(2), crystal(4), crystal(6), crystal(8), crystal(10), crystal(12)});
    auto torch = [&](int lean, int height, const char* glow) {
        // `lean` moves the tip sideways and `height` lifts it: -3 and 22 put it at 27 4. A height
        // above 26 would leave the cell. The inner flame leans half as far, rounded towards 0, so
        // -3 moves it by 1 and -1 not at all.
        std::string tip = std::to_string(30 + lean) + " " + std::to_string(26 - height);
        return std::string("<defs><radialGradient id=\"t\"><stop stop-color=\"#ffc23c\" stop-opacity=\"") + glow +
               "\"/><stop offset=\"1\" stop-color=\"#ffc23c\" stop-opacity=\"0\"/></radialGradient></defs><circle "
               "cx=\"30\" cy=\"24\" r=\"30\" fill=\"url(#t)\"/><path d=\"M26 30 h8 l-2 26 h-4 z\" fill=\"#a8693a\"" +
               edge + "/><path d=\"M18 24 Q20 12 " + tip +
               " Q40 12 42 24 Q40 36 30 36 Q20 36 18 24 z\" fill=\"#ff8a2a\"" + edge + "/><path d=\"M24 27 Q25 20 " +
               std::to_string(30 + lean / 2) + " 14 Q35 20 36 27 Q35 33 30 33 Q25 33 24 27 z\" fill=\"#ffe27a\"/>";
    };
    save("mine_torch", {torch(-3, 22, ".5"), torch(2, 25, ".6"), torch(4, 20, ".45"), torch(-1, 24, ".55")});
    // The shapes come from `Drawings` as bare SVG in a larger measure, so a group scales them to
    // 0.45 and moves them into the cell.
    save("mine_mushrooms", {"<g transform=\"translate(3 5) scale(.45)\">" + Drawings::getShapes("mushrooms") + "</g>"});
    save("mine_bones", {""}, "🦴", 46);
    save("mine_crystals", {"<path d=\"M8 54 L4 34 L13 20 L22 34 L21 54 z\" fill=\"#6fb7e8\"" + edge +
                           "/><path d=\"M40 54 L39 36 L48 24 L57 36 L54 54 z\" fill=\"#b48ae8\"" + edge +
                           "/><path d=\"M19 56 L16 24 L30 4 L44 24 L41 56 z\" fill=\"#8fdcf5\"" + edge +
                           "/><path d=\"M23 48 V26 L30 13\" fill=\"none\" stroke=\"#fff\" stroke-width=\"5\" "
                           "stroke-linecap=\"round\"/>"});
    // Things that are just an emoji at the same size. Those that need another size have calls of
    // their own above.
    for (const auto& [name, emoji] : {std::pair("web", "🕸️"),
                                      {"pot", "🏺"},
                                      {"plant", "🌿"},
                                      {"anchor", "⚓"},
                                      {"skull", "💀"},
                                      {"lantern", "🏮"},
                                      {"books", "📚"},
                                      {"statue", "🗿"},
                                      {"flowers", "🌼"},
                                      {"snowman", "⛄"},
                                      {"bat", "🦇"}})
        save(std::string("mine_") + name, {""}, emoji, 48);
    save("mine_barrel", {"<path d=\"M14 8 h32 q8 22 0 44 h-32 q-8 -22 0 -44 z\" fill=\"#b0713c\"" + edge +
                         "/><path d=\"M11 20 h38 M11 40 h38\" stroke=\"#70748a\" stroke-width=\"5\"/>"});
    save("mine_chest", {"<rect x=\"7\" y=\"18\" width=\"46\" height=\"34\" rx=\"5\" fill=\"#a8693a\"" + edge +
                        "/><path d=\"M7 32 h46\" stroke=\"#4a2a18\" stroke-width=\"4\"/><rect x=\"25\" y=\"27\" "
                        "width=\"10\" height=\"12\" rx=\"2\" fill=\"#ffd23f\"" +
                        edge + "/>"});
    // The rails run from 0 to 60, the full width of the cell, so that they meet those of the next
    // one. The sleepers lie below them and are drawn first.
    save("mine_rails", {"<path d=\"M8 12 v36 M24 12 v36 M40 12 v36 M54 12 v36\" stroke=\"#7a4524\" "
                        "stroke-width=\"6\"/><path d=\"M0 20 h60 M0 40 h60\" stroke=\"#9a9eb0\" stroke-width=\"5\"/>"});
}
