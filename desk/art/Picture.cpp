/*
 * Draws pictures with cairo, layer upon layer, on a transparent surface that each picture owns.
 * Shapes go through librsvg, emoji through Pango and letters through FreeType, and the drawing
 * methods return the picture itself, so that calls can be chained. Their order matters: what comes
 * later covers what came before, while fading and outlining take in what is there at that moment.
 * At the end the surface is written as a PNG or turned into a bitmap with plain colours.
 */
#include "desk/art/Picture.h"
#include "desk/art/Drawings.h"
#include "engine/files/GFileSystem.h"
#include "engine/textures/GBitmap.h"
#include <cairo-ft.h>
#include <cairo.h>
#include <cmath>
#include <cstring>
#include <librsvg/rsvg.h>
#include <map>
#include <numbers>
#include <pango/pangocairo.h>
#include <stdexcept>

namespace {

cairo_surface_t* surface(void* pointer) { return static_cast<cairo_surface_t*>(pointer); }

/// Draws and lets go.
struct Pen {
    // Each pen starts with cairo's defaults, so a scale, operator or colour set in one method
    // never reaches the next.
    cairo_t* cairo;
    explicit Pen(void* target) : cairo(cairo_create(surface(target))) {}
    ~Pen() { cairo_destroy(cairo); }
    operator cairo_t*() const { return cairo; }
};

// Expects a sign and six digits: "#ffc23c" gives 255, 194 and 60. A short "#fff" would be read as
// 0x000fff, a blue. An empty string throws.
void useColor(cairo_t* cairo, const std::string& hex) {
    unsigned rgb = unsigned(std::stoul(hex.substr(1), nullptr, 16));
    cairo_set_source_rgb(cairo, (rgb >> 16 & 255) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0);
}

// Loaded at the first call and kept until the program ends, as cairo's face goes on using
// FreeType's. Without hinting, letters keep their shape at each size.
cairo_font_face_t* letters() {
    static cairo_font_face_t* face = [] {
        FT_Library library = nullptr;
        FT_Face file = nullptr;
        if (FT_Init_FreeType(&library) ||
            FT_New_Face(library, Picture::fontFile("RobotoCondensed-Bold.ttf").c_str(), 0, &file))
            throw std::runtime_error("Can't read Roboto Condensed");
        return cairo_ft_font_face_create_for_ft_face(file, FT_LOAD_NO_HINTING);
    }();
    return face;
}

} // namespace

std::string Picture::fontFile(const std::string& name) {
    for (const char* folder :
         {"/usr/share/fonts/truetype/roboto/unhinted/", "/usr/share/fonts/truetype/roboto/unhinted/RobotoTTF/"})
        if (GFileSystem::exists(folder + name)) return folder + name;
    throw std::runtime_error("The font " + name + " is missing: tools/packages installs it");
}

// These go into each document that `svg` builds, so shapes that bring gradients of their own must
// use other ids.
std::string Picture::definitions() {
    auto gradient = [](const char* id, const char* from, const char* middle, const char* to) {
        return std::string("<linearGradient id=\"") + id + "\" x2=\"0\" y2=\"1\"><stop stop-color=\"" + from +
               "\"/><stop offset=\".5\" stop-color=\"" + middle + "\"/><stop offset=\"1\" stop-color=\"" + to +
               "\"/></linearGradient>";
    };
    return "<defs>" + gradient("gold", "#ffe27a", "#ffc23c", "#f09a1a") +
           gradient("green", "#b6ec5b", "#7fce35", "#4fa31f") + gradient("red", "#ff9a7a", "#ec5a44", "#c23529") +
           gradient("grey", "#e4dfdc", "#bcb5b3", "#938b8b") + gradient("blue", "#8fd4ff", "#4aa8e8", "#2c76c4") +
           gradient("purple", "#d2a8ff", "#9d6be0", "#6d3fb4") + gradient("paper", "#fff4dc", "#fae9c8", "#f5dfb4") +
           gradient("wood", "#a8693a", "#915730", "#7a4524") + gradient("ribbon", "#f2644b", "#de4f3d", "#c93a2e") +
           "</defs>";
}

Picture::Picture(int width, int height)
    : _width(width), _height(height), _surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height)) {}

// Gets a surface of its own and draws the other picture on it, so the two can change
// independently.
Picture::Picture(const Picture& other) : Picture(other._width, other._height) { picture(other, 0, 0, _width, _height); }
Picture::~Picture() { cairo_surface_destroy(surface(_surface)); }

// The document is as large as the picture, so its units are pixels. Shapes are scaled first and
// moved afterwards: with a scale of 2 and an x of 10, a point at 5 lands at 20.
Picture& Picture::svg(const std::string& shapes, double scale, double x, double y) {
    std::string document = "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" + std::to_string(_width) +
                           "\" height=\"" + std::to_string(_height) + "\">" + definitions() +
                           "<g transform=\"translate(" + std::to_string(x) + " " + std::to_string(y) + ") scale(" +
                           std::to_string(scale) + ")\">" + shapes + "</g></svg>";
    GError* error = nullptr;
    RsvgHandle* handle =
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(document.data()), document.size(), &error);
    if (!handle)
        throw std::runtime_error(std::string("A picture's shapes are broken: ") + error->message + "\n" + shapes);
    RsvgRectangle whole{0, 0, double(_width), double(_height)};
    Pen pen(_surface);
    bool drawn = rsvg_handle_render_document(handle, pen, &whole, &error);
    // Let go before the result is looked at, so that it is freed on failure, too.
    g_object_unref(handle);
    if (!drawn) throw std::runtime_error(std::string("A picture can't be drawn: ") + error->message);
    return *this;
}

Picture& Picture::emoji(const std::string& character, double x, double y, double size) {
    // "ore:#c8733a" is split into the name "ore" and the detail "#c8733a"; without a colon the
    // whole is the name. What `Drawings` has no shapes for is taken as an emoji.
    size_t colon = character.find(':');
    if (std::string shapes = Drawings::getShapes(character.substr(0, colon),
                                                 colon == std::string::npos ? "" : character.substr(colon + 1));
        !shapes.empty()) {
        double side = size * 1.09; // emoji touch the edges of their square, drawings don't
        return svg(shapes, side / Drawings::SIZE, x - side / 2, y - side / 2);
    }
    // The font has its emoji as pictures of one size: each is drawn once and then scaled.
    constexpr int CELL = 160;
    static std::map<std::string, Picture> known;
    auto found = known.find(character);
    if (found == known.end()) {
        found = known.try_emplace(character, CELL, CELL).first;
        Pen pen(found->second._surface);
        PangoLayout* layout = pango_cairo_create_layout(pen);
        PangoFontDescription* font = pango_font_description_from_string("Noto Color Emoji");
        pango_font_description_set_absolute_size(font, 109 * PANGO_SCALE);
        pango_layout_set_font_description(layout, font);
        pango_layout_set_text(layout, character.c_str(), -1);
        PangoRectangle ink;
        pango_layout_get_pixel_extents(layout, &ink, nullptr);
        // Centres the ink rather than the layout's box: ink that is 128 wide and begins at 4 is
        // moved by 16 - 4 = 12, and so lies from 16 to 144 in the cell.
        cairo_move_to(pen, (CELL - ink.width) / 2.0 - ink.x, (CELL - ink.height) / 2.0 - ink.y);
        pango_cairo_show_layout(pen, layout);
        pango_font_description_free(font);
        g_object_unref(layout);
    }
    // The cell is larger than the emoji in it, so it is drawn larger than asked: at a size of 100
    // it becomes 125 wide, and 128 of its 160 pixels then measure 100.
    double whole = size * CELL / 128;
    return picture(found->second, x - whole / 2, y - whole / 2, whole, whole);
}

Picture& Picture::text(const std::string& text, double x, double y, double size, const std::string& fill,
                       const std::string& edge, double width) {
    Pen pen(_surface);
    cairo_set_font_face(pen, letters());
    cairo_set_font_size(pen, size);
    cairo_text_extents_t extents;
    cairo_text_extents(pen, text.c_str(), &extents);
    cairo_move_to(pen, x - extents.width / 2 - extents.x_bearing, y + size * 0.355); // half a capital's height
    cairo_text_path(pen, text.c_str());
    if (width > 0) {
        useColor(pen, edge);
        // A stroke lies half inside the letters, where the fill covers it, so twice the width
        // leaves the wanted one visible. The path has to be preserved for that fill.
        cairo_set_line_width(pen, width * 2);
        cairo_set_line_join(pen, CAIRO_LINE_JOIN_ROUND);
        cairo_stroke_preserve(pen);
    }
    useColor(pen, fill);
    cairo_fill(pen);
    return *this;
}

Picture& Picture::picture(const Picture& other, double x, double y, double width, double height) {
    Pen pen(_surface);
    cairo_translate(pen, x, y);
    cairo_scale(pen, width / other._width, height / other._height);
    cairo_set_source_surface(pen, surface(other._surface), 0, 0);
    // The filter belongs to the current source, so it has to be set after it.
    cairo_pattern_set_filter(cairo_get_source(pen), CAIRO_FILTER_BEST);
    cairo_paint(pen);
    return *this;
}

Picture& Picture::fade(double alpha) {
    Pen pen(_surface);
    // Keeps what is there, multiplied by the source's alpha; its colour plays no part. Fading by
    // 0.5 twice leaves a quarter.
    cairo_set_operator(pen, CAIRO_OPERATOR_DEST_IN);
    cairo_set_source_rgba(pen, 0, 0, 0, alpha);
    cairo_paint(pen);
    return *this;
}

Picture& Picture::outline(const std::string& color, double width) {
    constexpr int DIRECTIONS = 24;
    // The stamps below need the picture as it was: taken from the surface being drawn on, they
    // would spread from the outline, too.
    Picture inside(*this);
    Pen pen(_surface);
    useColor(pen, color);
    // Paints beneath what is there, so the picture stays on top, though the colour shows through
    // its translucent parts. The 24 stamps lie 15 degrees apart, about 2 pixels at a width of 8.
    cairo_set_operator(pen, CAIRO_OPERATOR_DEST_OVER);
    for (int i = 0; i < DIRECTIONS; ++i) {
        double angle = i * 2 * std::numbers::pi / DIRECTIONS;
        cairo_mask_surface(pen, surface(inside._surface), width * std::cos(angle), width * std::sin(angle));
    }
    return *this;
}

Ref<GBitmap> Picture::toBitmap() const {
    // Cairo wants a flush before its pixels are read directly.
    cairo_surface_flush(surface(_surface));
    const unsigned char* rows = cairo_image_surface_get_data(surface(_surface));
    int stride = cairo_image_surface_get_stride(surface(_surface));
    Ref<GBitmap> bitmap = make<GBitmap>(_width, _height);
    uint8_t* to = bitmap->data();
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x, to += 4) {
            uint32_t argb;
            // Cairo keeps a pixel as one number in the machine's own byte order, so it is read
            // whole and taken apart by shifts. Rows may be longer than their pixels, hence the
            // stride.
            std::memcpy(&argb, rows + y * stride + x * 4, 4);
            uint32_t alpha = argb >> 24;
            // Cairo's colours are already multiplied by alpha, which is undone here with rounding:
            // 64 at an alpha of 128 becomes (64 * 255 + 64) / 128 = 128. Clear pixels become 0, as
            // there is nothing to divide by.
            auto plain = [&](int shift) {
                return alpha ? uint8_t(std::min(255u, ((argb >> shift & 255) * 255 + alpha / 2) / alpha)) : uint8_t(0);
            };
            to[0] = plain(16);
            to[1] = plain(8);
            to[2] = plain(0);
            to[3] = uint8_t(alpha);
        }
    return bitmap;
}

void Picture::save(const std::string& path) const {
    GFileSystem::createDirectory(GFileSystem::getParent(path));
    if (cairo_surface_write_to_png(surface(_surface), path.c_str()) != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error("Can't write " + path);
}
