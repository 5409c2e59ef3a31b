#include "desk/art/LowerCamp.h"
#include "desk/art/Caves.h"
#include "desk/art/FontPage.h"
#include "desk/art/Ground.h"
#include "desk/art/Sheet.h"
#include "engine/files/GFileOutput.h"
#include <stdexcept>

namespace {

constexpr int SLOT = 120, SLOTS = 24, SIZES[] = {2, 2, 3, 3, 4, 4};
constexpr int BESIDE_LINES = 160; // a button there; a phone's notch moves it in
constexpr int BELOW = 280; // room for a line's floor and the labels under it
constexpr int REFUSAL = 760; // why a building can't stay where it is held

std::string number(int value) { return std::to_string(value); }

std::string rect(int x, int y, int width, int height, int radius, const std::string& look) {
    return "<rect x=\"" + number(x) + "\" y=\"" + number(y) + "\" width=\"" + number(width) + "\" height=\"" +
           number(height) + "\" rx=\"" + number(radius) + "\" " + look + "/>";
}

/// A free slot: a wall of planks. It lights up where a building could go.
Picture wall(int size, bool lit) {
    int height = size * SLOT;
    std::string svg = rect(0, 0, SLOT, height, 0, lit ? "fill=\"#b98a5c\"" : "fill=\"#8a6248\"");
    for (int x = 0; x < SLOT; x += 40)
        svg += rect(x + 2, 0, 36, height, 0, lit ? "fill=\"#c99a68\"" : "fill=\"#946a4e\"");
    svg += rect(0, 0, SLOT, 26, 0, "fill=\"#2a1a1e\" fill-opacity=\".4\"");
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
    for (int i = 0; i < size; ++i)
        picture.svg(Ground::getBlock(KINDS[(i + size) % 4], unsigned(i + size * 5)), 1, 0, i * SLOT);
    if (treasure) picture.emoji("🎁", SLOT / 2.0, size * SLOT - 62, 84);
    if (dimmed) picture.svg(rect(0, 0, SLOT, size * SLOT, 0, "fill=\"#1a1020\" fill-opacity=\".5\""));
    return picture;
}

Picture label(const std::string& fill, const std::string& edge, int height) {
    return Picture(SLOT, height)
        .svg(rect(4, 3, SLOT - 8, height - 6, 20, "fill=\"" + fill + "\" stroke=\"" + edge + "\" stroke-width=\"5\""));
}

std::string element(const std::string& attributes, const std::string& children = "") {
    return children.empty() ? "<element " + attributes + "/>\n"
                            : "<element " + attributes + ">\n" + children + "</element>\n";
}

std::string line(int index, int top) {
    int size = SIZES[index], height = size * SLOT, width = SLOTS * SLOT;
    std::string cells, debris, sized = "size" + number(size);
    for (int slot = 0; slot < SLOTS; ++slot) {
        std::string place = "\" anchorX=\"" + number(slot * SLOT) + "\"";
        cells += element("skin=\"@camp_lower_buildline_" + sized + place);
        debris +=
            element(std::string("skin=\"@camp_lower_debris_") + (slot % 6 == 5 ? "tresure_" : "") + sized + place);
    }
    std::string box = " preferredWidth=\"" + number(width) + "\" preferredHeight=\"" + number(height) + "\"",
                deaf = " mouseEnabled=\"false\" mouseChildren=\"false\"";
    return element(
        "name=\"buildline" + number(index + 1) + "\" anchorY=\"" + number(top) + "\"" + box,
        element("skin=\"@camp_lower_frame\" anchorX=\"-24\" anchorY=\"-24\" preferredWidth=\"" + number(width + 48) +
                "\" preferredHeight=\"" + number(height + 64) + "\"" + deaf) +
            element(
                "name=\"background\" mouseDown=\"buildlineMouseDown_handler\" mouseUp=\"buildlineMouseUp_handler\"" +
                    box,
                cells) +
            element("name=\"debris\"" + box + deaf, debris) +
            element("name=\"night\" skin=\"@solid_white\" color=\"0x1d1a38\" alpha=\"0.66\" visible=\"false\"" + box +
                    deaf) +
            element("name=\"buildings\" anchorY=\"" + number(height) + "\"" + deaf) +
            element("name=\"parameters\" anchorY=\"" + number(height + 44) + "\"" + deaf) +
            element("name=\"parametersDifference\" anchorY=\"" + number(height + 166) + "\"" + deaf));
}

std::string lines() {
    std::string all;
    int top = 0;
    for (int index = 0; index < 6; ++index) {
        all += line(index, top);
        top += SIZES[index] * SLOT + BELOW;
    }
    return all;
}

std::string roundButton(const std::string& name, const std::string& color, const std::string& icon,
                        const std::string& place, int size = 190) {
    return element(
        "name=\"" + name + "\" skin=\"@btn_" + color + "1\" preferredWidth=\"" + number(size) +
            "\" preferredHeight=\"" + number(size) + "\" " + place,
        element("skin=\"@" + icon + "\" anchorAlign=\"MIDDLE_CENTER\" pivotAlign=\"MIDDLE_CENTER\" anchorY=\"-8\""));
}

/// The price of clearing: materials, or gems.
std::string debrisPopup() {
    std::string costs = element("anchorRight=\"1\" anchorY=\"190\" preferredHeight=\"330\" left=\"50\" right=\"50\" "
                                "mouseEnabled=\"false\" mouseChildren=\"false\"",
                                element("name=\"debrisCosts\" anchorLeft=\"0.5\" pivotX=\"0.5\" anchorBottom=\"1\"",
                                        "<horizontal gap=\"50\" noGapAfterLast=\"true\" fits=\"true\"/>\n"));
    return element(
        "name=\"debrisPopup\" skin=\"@shade_black\" preferredHeight=\"1536\" visible=\"false\" "
        "mouseUp=\"debrisPopupUp_handler\"",
        element(
            "skin=\"@panel_wood\" anchorAlign=\"MIDDLE_CENTER\" pivotAlign=\"MIDDLE_CENTER\" preferredWidth=\"1240\" "
            "preferredHeight=\"860\"",
            element("name=\"debrisPopupLabel\" skin=\"@oswald_72_brown_center_middle\" anchorRight=\"1\" left=\"90\" "
                    "right=\"90\" anchorY=\"76\" preferredHeight=\"100\"") +
                costs +
                element("name=\"debrisPopupConfirmButton\" skin=\"@btn_green1\" skin.inactive=\"@btn_grey1\" "
                        "anchorAlign=\"BOTTOM_CENTER\" pivotAlign=\"BOTTOM_CENTER\" anchorX=\"-300\" anchorY=\"-100\" "
                        "preferredWidth=\"420\" preferredHeight=\"180\"",
                        element("skin=\"@camp_lower_shovel\" anchorAlign=\"MIDDLE_CENTER\" "
                                "pivotAlign=\"MIDDLE_CENTER\" anchorY=\"-8\"")) +
                element("name=\"debrisPopupOr\" skin=\"@oswald_54_brown_center_middle\" anchorAlign=\"BOTTOM_CENTER\" "
                        "pivotAlign=\"BOTTOM_CENTER\" anchorY=\"-150\" preferredWidth=\"140\" preferredHeight=\"80\"") +
                element("name=\"debrisPopupGemButton\" skin=\"@btn_gold1\" anchorAlign=\"BOTTOM_CENTER\" "
                        "pivotAlign=\"BOTTOM_CENTER\" anchorX=\"300\" anchorY=\"-100\" preferredWidth=\"420\" "
                        "preferredHeight=\"180\"",
                        element("skin=\"@ico_gem\" anchorAlign=\"MIDDLE_LEFT\" pivotAlign=\"MIDDLE_LEFT\" "
                                "anchorX=\"60\" anchorY=\"-8\"") +
                            element("name=\"buttonLabel\" skin=\"@typeface_72_white_center_middle\" anchorRight=\"1\" "
                                    "anchorBottom=\"1\" left=\"140\" right=\"30\" bottom=\"16\"") +
                            element("name=\"debris_discount_gem_button\" skin=\"@badge_green\" "
                                    "anchorAlign=\"TOP_RIGHT\" pivotAlign=\"MIDDLE_CENTER\" anchorX=\"-24\" "
                                    "anchorY=\"24\" preferredWidth=\"84\" preferredHeight=\"84\" visible=\"false\"",
                                    element("skin=\"@typeface_48_white_center_middle\" anchorRight=\"1\" "
                                            "anchorBottom=\"1\" model=\"%\"")))));
}

std::string infoRow(const std::string& name, const std::string& icon, const std::string& texts, int x) {
    return element(
        "name=\"" + name + "\" skin=\"@panel_card\" anchorX=\"" + number(x) +
            "\" anchorY=\"56\" preferredWidth=\"700\" preferredHeight=\"110\"",
        element("skin=\"@" + icon + "\" anchorAlign=\"MIDDLE_LEFT\" pivotAlign=\"MIDDLE_LEFT\" anchorX=\"26\"") +
            element("name=\"" + texts +
                    "\" skin=\"@oswald_48_brown_left_middle\" anchorRight=\"1\" anchorBottom=\"1\" left=\"130\" "
                    "right=\"190\"") +
            element("name=\"" + texts +
                    "_value\" skin=\"@oswald_60_green_right_middle\" anchorRight=\"1\" anchorBottom=\"1\" left=\"515\" "
                    "right=\"36\""));
}

std::string prototype() {
    std::string shields;
    for (int region = 1; region <= 8; ++region)
        shields += " skin.region" + number(region) + "=\"@region_badge_" + number(region) + "\"";
    std::string deaf = " mouseEnabled=\"false\" mouseChildren=\"false\"",
                pair = " pivotX=\"0.5\" pivotY=\"1\" preferredWidth=\"430\" preferredHeight=\"190\" visible=\"false\"";
    std::string strip =
        lines() +
        element("name=\"selected\" visible=\"false\"" + deaf,
                element("skin=\"@asset\" pivotY=\"1\"",
                        element("name=\"region_badge_holder\" pivotAlign=\"BOTTOM_CENTER\" "
                                "anchorAlign=\"BOTTOM_CENTER\" visible=\"false\"",
                                element("name=\"region_badge\" anchorRight=\"1\" anchorBottom=\"1\"" + shields)))) +
        element("name=\"debrisUnlock\" skin=\"@camp_lower_shovel\" skin.discount=\"@camp_lower_shovel_discount\" "
                "pivotX=\"0.5\" pivotY=\"0.5\" visible=\"false\"" +
                deaf) +
        element("name=\"selectedButtons\"" + pair,
                roundButton("cancelPlacementButton", "red", "camp_lower_cancel_icon", "") +
                    roundButton("confirmPlacementButton", "green", "camp_lower_confirm_icon", "anchorX=\"240\"") +
                    element("name=\"placementRefusal\" skin=\"@panel_card\" anchorY=\"36\" preferredWidth=\"" +
                                number(REFUSAL) + "\" preferredHeight=\"110\" visible=\"false\"" + deaf,
                            element("name=\"placementRefusalText\" skin=\"@oswald_48_brown_center_middle\" "
                                    "anchorRight=\"1\" anchorBottom=\"1\" left=\"24\" right=\"24\""))) +
        element("name=\"pricePopup\" visible=\"false\"" + deaf,
                element("name=\"priceText\" skin=\"@typeface_54_white_center_middle\" anchorX=\"-350\" anchorY=\"-99\" "
                        "preferredWidth=\"700\" preferredHeight=\"264\""));
    int height = 0;
    for (int size : SIZES) height += size * SLOT + BELOW;
    return element(
        "name=\"camp_lower\" anchorRight=\"1\" anchorBottom=\"1\"",
        element("name=\"camp_lower_bg\" skin=\"@camp_lower_bg\" preferredHeight=\"1536\"") +
            element("name=\"infoTab\"" + deaf,
                    element("skin=\"@panel_wood\" anchorX=\"300\" anchorY=\"-725\" preferredWidth=\"1540\" "
                            "preferredHeight=\"320\"",
                            infoRow("regenRow", "hud_regen", "info_regen", 56) +
                                infoRow("storageRow", "hud_storage", "info_storage", 784) +
                                element("name=\"info_slots\" skin=\"@oswald_48_brown_center_middle\" anchorRight=\"1\" "
                                        "anchorY=\"180\" preferredHeight=\"70\""))) +
            element("name=\"scroll\" skin=\"@invisible\" mouseDown=\"scrollMouseDown_handler\" preferredWidth=\"" +
                        number(SLOTS * SLOT) + "\" preferredHeight=\"" + number(height) + "\"",
                    strip) +
            element("name=\"topGradient\" skin=\"@camp_lower_top_over\" preferredHeight=\"260\"" + deaf) +
            element("name=\"lockedText\" skin=\"@camp_lower_locked_font\" preferredWidth=\"1300\" "
                    "preferredHeight=\"90\" visible=\"false\"" +
                    deaf) +
            element(
                "name=\"debris_ui\"",
                element("name=\"debrisButtons\"" + pair,
                        roundButton("cancelUnlockDebrisButton", "red", "camp_lower_cancel_icon", "") +
                            element("name=\"unlock\" anchorX=\"240\" preferredWidth=\"190\" preferredHeight=\"190\"",
                                    roundButton("confirmUnlockDebrisButton", "green", "camp_lower_shovel", "")))) +
            roundButton("campButton", "gold", "ico_camp", "anchorY=\"250\"", BESIDE_LINES) +
            roundButton("buildlineUp", "green", "camp_lower_up", "anchorY=\"640\"", BESIDE_LINES) +
            roundButton("buildlineDown", "green", "camp_lower_down", "anchorY=\"830\"", BESIDE_LINES) +
            element("name=\"additionalButtons\"") + debrisPopup());
}

} // namespace

void LowerCamp::save(const std::string& assets) {
    Sheet sheet;
    for (int size = 2; size <= 4; ++size)
        for (bool lit : {false, true}) {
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
    for (const auto& [kind, size] : {std::pair("", 50), {"minus_", 38}}) {
        auto icon = [size](const char* emoji) {
            return Picture(size, size).emoji(emoji, size / 2, size / 2, size - 4);
        };
        sheet.add("camp_lower_parameter_" + std::string(kind) + "regen", icon("⚡"));
        sheet.add("camp_lower_parameter_" + std::string(kind) + "storage", icon("📦"));
    }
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

    Ref<GFileOutput> file = make<GFileOutput>(assets + "camp_lower/camp_lower_prototype.xml");
    file->writeBytes(prototype());
    if (!file->flush()) throw std::runtime_error("Can't write the lower camp's prototype");
}

std::string LowerCamp::getSkins() {
    std::string xml;
    auto texture = [&xml](const std::string& id, const std::string& more = "") {
        xml += "  <textureSkin id=\"" + id + "\" texture=\"@" + id + "\"" + more + "/>\n";
    };
    for (int size = 2; size <= 4; ++size)
        for (const char* lit : {"", "_highlight"})
            for (const char* kind : {"buildline", "debris", "debris_tresure"})
                texture(std::string("camp_lower_") + kind + "_size" + number(size) + lit);
    texture("camp_lower_bg", " tiled=\"true\" autoSize=\"false\"");
    texture("camp_lower_top_over", " autoSize=\"false\"");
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
    xml += "  <fontSkin id=\"camp_lower_locked_font\" font=\"murro_typeface\" fontScale=\"0.89\" color=\"0xffffff\" "
           "hAlign=\"LEFT\" vAlign=\"MIDDLE\"/>\n";
    return xml;
}
