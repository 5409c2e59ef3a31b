/*
 * Turns a font into one page of letters, a PNG, and an XML description of it in a `.fnt` file.
 * `save` measures each letter with cairo, has SmallestPage find the places, then paints the
 * letters and notes the numbers by which text is set. `letters` and `places` run in parallel, so
 * an index has to mean the same letter in both. Offsets are counted from the outer corner of a
 * place, border included.
 */
#include "desk/art/FontPage.h"
#include "base/Numbers.h"
#include "desk/art/Picture.h"
#include "desk/art/SmallestPage.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include <cairo-ft.h>
#include <cairo.h>
#include <cmath>
#include <stdexcept>
#include <vector>
#include FT_FREETYPE_H

namespace {

constexpr double SIZE = 64; // pixels an em: titles are large
constexpr double ENGINE_ONE = 32; // units that the engine makes of a font's named size at scale 1
constexpr int ROOM = 2; // around each letter, for the soft edges of scaled text

/// Everything that the game's languages write, as far as the font has it.
std::vector<uint32_t> alphabet() {
    std::vector<uint32_t> codes;
    auto range = [&codes](uint32_t first, uint32_t last) {
        for (uint32_t code = first; code <= last; ++code) codes.push_back(code);
    };
    range(0x20, 0x7E);
    range(0xA0, 0x17F);
    // Ơ and Ư, here and on the next line, are Vietnamese too, but lie outside the block further
    // down.
    range(0x1A0, 0x1A1);
    range(0x1AF, 0x1B0);
    range(0x218, 0x21B); // Romanian
    range(0x386, 0x3CE);
    range(0x401, 0x45F);
    range(0x490, 0x491);
    range(0x1EA0, 0x1EF9); // Vietnamese
    for (uint32_t code : {0x2013, 0x2014, 0x2018, 0x2019, 0x201A, 0x201C, 0x201D, 0x201E, 0x2022, 0x2026, 0x2032,
                          0x2033, 0x20AC, 0x2116, 0x2122, 0x2212, 0x221E, 0x2264, 0x2265})
        codes.push_back(code);
    return codes;
}

struct Letter {
    uint32_t code;
    unsigned long glyph;
    double advance, left, top; // of its inked box, from the pen on the base line
};

// Expects `#rrggbb`: `#ff8000` gives 1, 0.502 and 0. substr(1) throws on an empty string, so an
// `edgeWidth` above zero needs an `edge`.
void pen(cairo_t* cairo, const std::string& hex) {
    unsigned rgb = unsigned(std::stoul(hex.substr(1), nullptr, 16));
    cairo_set_source_rgb(cairo, (rgb >> 16 & 255) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0);
}

} // namespace

void FontPage::save(const std::string& path) const {
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    if (FT_Init_FreeType(&library) || FT_New_Face(library, Picture::fontFile(file).c_str(), 0, &face))
        throw std::runtime_error("Can't read the font " + file);
    cairo_font_face_t* drawn = cairo_ft_font_face_create_for_ft_face(face, FT_LOAD_NO_HINTING);
    // Both are given in thousandths of an em: an `edgeWidth` of 50 makes 3.2 pixels, and the
    // border is then 4 + 2 = 6.
    double edgePixels = edgeWidth * SIZE / 1000, shadowPixels = shadow * SIZE / 1000;
    int border = int(std::ceil(edgePixels)) + ROOM;

    cairo_surface_t* measure = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, 1, 1);
    cairo_t* ruler = cairo_create(measure);
    cairo_set_font_face(ruler, drawn);
    cairo_set_font_size(ruler, SIZE);
    std::vector<Letter> letters;
    std::vector<GPackerRectangle> places;
    for (uint32_t code : alphabet()) {
        unsigned glyph = FT_Get_Char_Index(face, code);
        // Index 0 means that the font lacks the letter; it is left out of both page and
        // description.
        if (!glyph) continue;
        cairo_glyph_t one{glyph, 0, 0};
        cairo_text_extents_t box;
        cairo_glyph_extents(ruler, &one, 1, &box);
        GPackerRectangle place;
        bool inked = box.width > 0;
        // The corner is rounded down to whole pixels, and the extra 1 in the size makes up for it.
        // With a border of 6, a bearing of 3.4 and a width of 20.3, `left` is 3 - 6 = -3 and the
        // place 21 + 1 + 12 = 34 wide. A space has no ink and takes no room, but keeps its
        // advance.
        letters.push_back(
            {code, glyph, box.x_advance, std::floor(box.x_bearing) - border, std::floor(box.y_bearing) - border});
        place.width = inked ? int(std::ceil(box.width)) + 1 + 2 * border : 0;
        place.height = inked ? int(std::ceil(box.height + shadowPixels)) + 1 + 2 * border : 0;
        places.push_back(place);
    }
    cairo_destroy(ruler);
    cairo_surface_destroy(measure);

    SmallestPage size(places);
    if (!size.width) throw std::runtime_error("The letters of " + file + " don't fit on one page");
    cairo_surface_t* page = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, size.width, size.height);
    cairo_t* cairo = cairo_create(page);
    cairo_set_font_face(cairo, drawn);
    cairo_set_font_size(cairo, SIZE);
    cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
    double ascent = face->size ? SIZE * face->ascender / face->units_per_EM : SIZE,
           descent = -SIZE * face->descender / face->units_per_EM;
    std::string fnt = "<font>\n  <info face=\"" + file + "\" size=\"" + formatNumber(SIZE * ENGINE_ONE / SCALE_ONE) +
                      "\"/>\n  <common lineHeight=\"" + formatNumber(std::round(ascent + descent)) + "\" base=\"" +
                      formatNumber(std::round(ascent)) + "\" scaleW=\"" + formatNumber(size.width) + "\" scaleH=\"" +
                      formatNumber(size.height) + "\"/>\n  <chars>\n";
    for (size_t i = 0; i < letters.size(); ++i) {
        const Letter& letter = letters[i];
        const GPackerRectangle& place = places[i];
        cairo_glyph_t one{letter.glyph, place.x - letter.left, place.y - letter.top};
        auto outline = [&](double down) {
            cairo_glyph_t lower = one;
            lower.y += down;
            cairo_new_path(cairo);
            cairo_glyph_path(cairo, &lower, 1);
        };
        // Painted first, so that the letter covers it. An edged letter throws a solid shadow in
        // the edge's colour, a plain one a translucent black one.
        if (shadowPixels > 0) {
            outline(shadowPixels);
            cairo_set_source_rgba(cairo, 0, 0, 0, edge.empty() ? 0.45 : 1);
            if (!edge.empty()) pen(cairo, edge);
            cairo_set_line_width(cairo, std::max(0.01, edgePixels * 2));
            cairo_stroke_preserve(cairo);
            cairo_fill(cairo);
        }
        outline(0);
        if (edgePixels > 0) {
            pen(cairo, edge);
            // A stroke lies half inside the outline, so twice the width leaves `edgePixels`
            // outside; the white fill then covers the inner half.
            cairo_set_line_width(cairo, edgePixels * 2);
            cairo_stroke_preserve(cairo);
        }
        cairo_set_source_rgb(cairo, 1, 1, 1);
        cairo_fill(cairo);
        // yoffset is counted from the top of the line, hence the ascent. The advance leaves out
        // border and edge, so the margins of neighbours overlap.
        fnt += "    <char id=\"" + std::to_string(letter.code) + "\" x=\"" + std::to_string(place.x) + "\" y=\"" +
               std::to_string(place.y) + "\" width=\"" + std::to_string(place.width) + "\" height=\"" +
               std::to_string(place.height) + "\" xoffset=\"" + formatNumber(letter.left) + "\" yoffset=\"" +
               formatNumber(std::round(ascent) + letter.top) + "\" xadvance=\"" +
               formatNumber(std::round(letter.advance * 100) / 100) + "\"/>\n";
    }
    cairo_destroy(cairo);
    GFileSystem::createDirectory(GFileSystem::getParent(path));
    // Kept until the text is written too, so that a failure of either file ends in the same
    // exception.
    bool written = cairo_surface_write_to_png(page, (path + ".png").c_str()) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(page);
    cairo_font_face_destroy(drawn); // it holds the face as long as it needs it
    Ref<GFileOutput> text = make<GFileOutput>(path + ".fnt");
    text->writeBytes(fnt + "  </chars>\n</font>\n");
    if (!written || !text->flush()) throw std::runtime_error("Can't write " + path);
}
