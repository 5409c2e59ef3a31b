/*
 * Paints the pictures of the lower camp from SVG and emoji, gathers them on one sheet, and writes
 * the XML skins that refer to them by name. The two halves share no table: `save` names each
 * picture as it adds it, and `getSkins` builds the same names again with loops and a list of its
 * own. A picture that is renamed, added or dropped in one must therefore be changed in the other
 * too. Nothing else passes between them; only the names have to agree.
 */
#include "desk/art/LowerCamp.h"
#include "desk/art/Caves.h"
#include "desk/art/FontPage.h"
#include "desk/art/Ground.h"
#include "desk/art/Sheet.h"

namespace {

// Width of a slot in pixels, and also the height of one unit of its size: a slot of size 3 is 120
// by 360.
constexpr int SLOT = 120;

std::string number(int value) { return std::to_string(value); }

std::string rect(int x, int y, int width, int height, int radius, const std::string& look) {
    return "<rect x=\"" + number(x) + "\" y=\"" + number(y) + "\" width=\"" + number(width) + "\" height=\"" +
           number(height) + "\" rx=\"" + number(radius) + "\" " + look + "/>";
}

/// A free slot: a wall of planks. It lights up where a building could go.
Picture wall(int size, bool lit) {
    int height = size * SLOT;
    std::string svg = rect(0, 0, SLOT, height, 0, lit ? "fill=\"#b98a5c\"" : "fill=\"#8a6248\"");
    // Three planks, at 2, 42 and 82. Each is 36 wide in a step of 40, so 4 pixels of the darker
    // ground show as a joint.
    for (int x = 0; x < SLOT; x += 40)
        svg += rect(x + 2, 0, 36, height, 0, lit ? "fill=\"#c99a68\"" : "fill=\"#946a4e\"");
    svg += rect(0, 0, SLOT, 26, 0, "fill=\"#2a1a1e\" fill-opacity=\".4\"");
    // The dashed frame begins at 34, below the shadow of 26, and ends 10 above the lower edge: for
    // size 2 it runs from 34 to 230.
    if (lit)
        svg += rect(
            8, 34, SLOT - 16, height - 44, 16,
            "fill=\"#ffe27a\" fill-opacity=\".18\" stroke=\"#ffe27a\" stroke-width=\"5\" stroke-dasharray=\"16 12\"");
    return Picture(SLOT, height).svg(svg);
}

/// Rubble, in the look of the mines.
Picture rubble(int size, bool treasure, bool dimmed) {
    constexpr const char* KINDS[] = {"dirt", "stone", "clay", "stone"};
    Picture picture(SLOT, size * SLOT);
    // The kind and the number given to `getBlock` depend on the size too, so piles of different
    // heights do not start alike. Size 2 is clay and stone with 10 and 11; size 3 is stone, dirt,
    // stone with 15 to 17.
    for (int i = 0; i < size; ++i)
        picture.svg(Ground::getBlock(KINDS[(i + size) % 4], unsigned(i + size * 5)), 1, 0, i * SLOT);
    if (treasure) picture.emoji("🎁", SLOT / 2.0, size * SLOT - 62, 84);
    // Dimming comes last, so that it darkens the treasure along with the blocks.
    if (dimmed) picture.svg(rect(0, 0, SLOT, size * SLOT, 0, "fill=\"#1a1020\" fill-opacity=\".5\""));
    return picture;
}

// The inset of 4 and 3 leaves room for the stroke, half of which, 2.5, lies outside the rectangle.
Picture label(const std::string& fill, const std::string& edge, int height) {
    return Picture(SLOT, height)
        .svg(rect(4, 3, SLOT - 8, height - 6, 20, "fill=\"" + fill + "\" stroke=\"" + edge + "\" stroke-width=\"5\""));
}

} // namespace

// `assets` must end with a slash, since the sheet's path is appended to it as it stands.
void LowerCamp::save(const std::string& assets) {
    Sheet sheet;
    for (int size = 2; size <= 4; ++size)
        for (bool lit : {false, true}) {
            // One flag gives the highlight to all three, but with opposite effect: the wall gets
            // brighter, while the rubble is dimmed.
            std::string name = "size" + number(size) + (lit ? "_highlight" : "");
            sheet.add("camp_lower_buildline_" + name, wall(size, lit));
            sheet.add("camp_lower_debris_" + name, rubble(size, false, lit));
            sheet.add("camp_lower_debris_tresure_" + name, rubble(size, true, lit));
        }
    sheet.add("camp_lower_bg", drawRock("cave"));
    sheet.add(
        "camp_lower_top_over",
        Picture(8, 128).svg(
            "<defs><linearGradient id=\"t\" x2=\"0\" y2=\"1\"><stop stop-color=\"#1a1020\" stop-opacity=\".85\"/><stop "
            "offset=\"1\" stop-color=\"#1a1020\" stop-opacity=\"0\"/></linearGradient></defs>"
            "<rect width=\"8\" height=\"128\" fill=\"url(#t)\"/>"));
    sheet.add(
        "camp_lower_frame",
        Picture(120, 140).svg(rect(3, 3, 114, 134, 20, "fill=\"url(#wood)\" stroke=\"#4a2a18\" stroke-width=\"6\"")));
    sheet.add("camp_lower_parameter_bg", label("#fffaf0", "#d9b67c", 122));
    sheet.add("camp_lower_parameter_minus_bg", label("#ffd9cf", "#c93a2e", 78));
    // The first entry fixes the type of the list, and the braces after it are converted to that
    // type. At 50 the emoji gets 46, at 38 it gets 34.
    for (const auto& [kind, size] : {std::pair("", 50), {"minus_", 38}}) {
        auto icon = [size](const char* emoji) {
            return Picture(size, size).emoji(emoji, size / 2, size / 2, size - 4);
        };
        sheet.add("camp_lower_parameter_" + std::string(kind) + "regen", icon("⚡"));
        sheet.add("camp_lower_parameter_" + std::string(kind) + "storage", icon("📦"));
    }
    // Draws the path twice, 30 wide in dark and then 18 wide in the colour, which leaves an
    // outline of 6 on each side. In the other order the dark stroke would hide the colour.
    auto sign = [](const std::string& path, const std::string& color = "#ffffff") {
        std::string way =
            "<path d=\"" + path + "\" fill=\"none\" stroke-linecap=\"round\" stroke-linejoin=\"round\" stroke=\"";
        return Picture(110, 110).svg(way + "#2b2030\" stroke-width=\"30\"/>" + way + color +
                                     "\" stroke-width=\"18\"/>");
    };
    sheet.add("camp_lower_confirm_icon", sign("M22 58 l24 24 l42 -52"));
    sheet.add("camp_lower_confirm_icon_inactive", sign("M22 58 l24 24 l42 -52", "#8a7f7c"));
    sheet.add("camp_lower_cancel_icon", sign("M28 28 l54 54 m0 -54 l-54 54"));
    sheet.add("camp_lower_up", sign("M24 68 l31 -32 l31 32"));
    sheet.add("camp_lower_down", sign("M24 42 l31 32 l31 -32"));
    sheet.add("camp_lower_shovel", Picture(110, 110).emoji("⛏️", 55, 55, 104));
    sheet.add("camp_lower_shovel_discount", Picture(110, 110).emoji("⛏️", 50, 58, 96).emoji("💯", 84, 28, 50));
    sheet.add("camp_lower_switch_btn_state1", Picture(96, 96).emoji("☀️", 48, 48, 90));
    sheet.add("camp_lower_switch_btn_state2", Picture(96, 96).emoji("🌙", 48, 48, 90));
    sheet.save(assets + "camp_lower/camp_lower");
}

std::string LowerCamp::getSkins() {
    std::string xml;
    // The id serves twice, as the name of the skin and, after the @, as that of the picture.
    // `more` is put right behind a closing quote, so it has to start with a space.
    auto texture = [&xml](const std::string& id, const std::string& more = "") {
        xml += "  <textureSkin id=\"" + id + "\" texture=\"@" + id + "\"" + more + "/>\n";
    };
    // The parts of the name come in the same order as in `save`, for example
    // camp_lower_debris_size2_highlight.
    for (int size = 2; size <= 4; ++size)
        for (const char* lit : {"", "_highlight"})
            for (const char* kind : {"buildline", "debris", "debris_tresure"})
                texture(std::string("camp_lower_") + kind + "_size" + number(size) + lit);
    texture("camp_lower_bg", " tiled=\"true\" autoSize=\"false\"");
    texture("camp_lower_top_over", " autoSize=\"false\"");
    // Right and bottom are counted from the left and the top: 90 and 110 in a picture of 120 by
    // 140 leave 30 on those sides too. The rounded corners, which end at 23, stay outside the
    // middle part.
    texture("camp_lower_frame",
            " autoSize=\"false\" sliceLeft=\"30\" sliceTop=\"30\" sliceRight=\"90\" sliceBottom=\"110\"");
    for (const char* id :
         {"parameter_bg", "parameter_minus_bg", "parameter_regen", "parameter_storage", "parameter_minus_regen",
          "parameter_minus_storage", "confirm_icon", "confirm_icon_inactive", "cancel_icon", "up", "down", "shovel",
          "shovel_discount", "switch_btn_state1", "switch_btn_state2"})
        texture(std::string("camp_lower_") + id);
    auto letters = [&xml](const std::string& id, const std::string& font, int size, const std::string& color,
                          const std::string& more = "") {
        xml += "  <fontSkin id=\"" + id + "\" font=\"" + font + "\" fontScale=\"" +
               std::to_string(FontPage::scaleOf(size)) + "\" color=\"" + color +
               "\" hAlign=\"CENTER\" vAlign=\"MIDDLE\"" + more + "/>\n";
    };
    letters("camp_building_regen_font", "oswald_bold", 52, "0x3f8a18");
    letters("camp_building_storage_font", "oswald_bold", 52, "0x2c76c4");
    letters("camp_building_minus_regen_font", "oswald_bold", 46, "0xc93a2e");
    letters("camp_building_minus_storage_font", "oswald_bold", 46, "0xc93a2e");
    letters("camp_lower_cost_font", "oswald_bold", 60, "0x6b4326");
    letters("camp_lower_have_font", "oswald_bold", 60, "0xc93a2e");
    // Does not go through `letters`, which would centre it: this font is aligned to the left and
    // has a fixed scale.
    xml += "  <fontSkin id=\"camp_lower_locked_font\" font=\"murro_typeface\" fontScale=\"0.89\" color=\"0xffffff\" "
           "hAlign=\"LEFT\" vAlign=\"MIDDLE\"/>\n";
    return xml;
}
