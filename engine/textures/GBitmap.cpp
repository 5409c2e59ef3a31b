/*
 * Decodes picture bytes into plain RGBA memory, edits and turns the pixels, and writes them back
 * as PNG. Decoding has two stages: decodePixels yields a bare struct without making an Object, and
 * decode moves that struct into a GBitmap. fill and transformed work through getPixel and
 * setPixel, whose bounds checks do the clipping for them. premultiplied and encodePng leave the
 * stored pixels unchanged.
 */
#include "engine/textures/GBitmap.h"
#include "engine/textures/PictureFormat.h"
#include <SDL_image.h>
#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>

// Negative sizes become 0. The buffer starts zeroed, which is transparent black, and size_t is
// applied before multiplying so that a large picture doesn't overflow int.
GBitmap::GBitmap(int width, int height)
    : _width(std::max(0, width)), _height(std::max(0, height)), _pixels(size_t(_width) * size_t(_height) * 4) {}

// Sizes and bytes must agree at width * height * 4, since the pixel accessors check coordinates
// against the sizes alone.
GBitmap::GBitmap(Pixels&& pixels) : _width(pixels.width), _height(pixels.height), _pixels(std::move(pixels.bytes)) {}

GBitmap::Pixels GBitmap::decodePixels(std::string_view bytes) {
    Pixels result;
    result.error = PictureFormat::fault(bytes);
    if (!result.error.empty()) return result;
    SDL_RWops* stream = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
    SDL_Surface* read = IMG_Load_RW(stream, 1);
    // Pictures come with 3, 1 or 4 bytes a pixel and padded rows: always one format.
    bool isRight = read && read->format->format == SDL_PIXELFORMAT_RGBA32;
    SDL_Surface* surface = !read || isRight ? read : SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0);
    // True after a conversion, whether it worked or not: the source surface is then done with.
    // Otherwise both names mean one surface, which is still to be read.
    if (surface != read) SDL_FreeSurface(read);
    if (!surface) {
        result.error = IMG_GetError();
        // Callers take an empty error for success, so a failure has to carry some text.
        if (result.error.empty()) result.error = "no picture";
        return result;
    }
    result.width = surface->w;
    result.height = surface->h;
    size_t row = size_t(surface->w) * 4;
    result.bytes.reserve(row * size_t(surface->h));
    const auto* from = static_cast<const uint8_t*>(surface->pixels);
    // Steps by pitch but copies only `row` bytes, which drops padding at the row ends.
    for (int y = 0; y < surface->h; ++y, from += surface->pitch)
        result.bytes.insert(result.bytes.end(), from, from + row);
    SDL_FreeSurface(surface);
    return result;
}

Ref<GBitmap> GBitmap::decode(std::string_view bytes, std::string* error) {
    Pixels pixels = decodePixels(bytes);
    if (error) *error = pixels.error;
    return pixels.error.empty() ? make<GBitmap>(std::move(pixels)) : nullptr;
}

uint32_t GBitmap::getPixel(int x, int y) const {
    if (x < 0 || y < 0 || x >= _width || y >= _height) return 0;
    const uint8_t* p = &_pixels[(size_t(y) * size_t(_width) + size_t(x)) * 4];
    return uint32_t(p[3]) << 24 | uint32_t(p[0]) << 16 | uint32_t(p[1]) << 8 | p[2];
}

void GBitmap::setPixel(int x, int y, uint32_t argb) {
    if (x < 0 || y < 0 || x >= _width || y >= _height) return;
    uint8_t* p = &_pixels[(size_t(y) * size_t(_width) + size_t(x)) * 4];
    p[0] = uint8_t(argb >> 16), p[1] = uint8_t(argb >> 8), p[2] = uint8_t(argb), p[3] = uint8_t(argb >> 24);
}

void GBitmap::fill(int x, int y, int width, int height, uint32_t argb) {
    for (int row = y; row < y + height; ++row)
        for (int column = x; column < x + width; ++column) setPixel(column, row, argb);
}

Ref<GBitmap> GBitmap::transformed(bool flipX, bool flipY, int degrees) const {
    double angle = degrees * M_PI / 180, sine = std::sin(angle), cosine = std::cos(angle);
    if (degrees % 90 == 0) sine = std::round(sine), cosine = std::round(cosine);
    int width = int(std::round(std::abs(_width * cosine) + std::abs(_height * sine)));
    int height = int(std::round(std::abs(_width * sine) + std::abs(_height * cosine)));
    Ref<GBitmap> turned = make<GBitmap>(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Goes backwards from each target pixel's middle to its source, so the result has no
            // holes. A 2 x 1 picture turned by 90 becomes 1 x 2: for target (0, 0) dx is 0 and dy
            // is -0.5, so fromX is floor(-0.5 + 1) = 0 and the left pixel ends up on top.
            double dx = x + 0.5 - width / 2.0, dy = y + 0.5 - height / 2.0;
            int fromX = int(std::floor(dx * cosine + dy * sine + _width / 2.0)),
                fromY = int(std::floor(dy * cosine - dx * sine + _height / 2.0));
            turned->setPixel(x, y, getPixel(flipX ? _width - 1 - fromX : fromX, flipY ? _height - 1 - fromY : fromY));
        }
    return turned;
}

std::vector<uint8_t> GBitmap::premultiplied() const {
    std::vector<uint8_t> pixels = _pixels;
    // Two channels at a time; (t + (t >> 8)) >> 8 with t = c * alpha + 128 is c * alpha / 255, rounded.
    auto multiplied = [](uint32_t two, uint32_t alpha) {
        // Each product plus 128 is at most 65153 and fits in 16 bits, so the two channels don't
        // spill into each other. With c = 200 and alpha = 128, t is 25728 and the result is (25728
        // + 100) >> 8 = 100.
        two = two * alpha + 0x00800080;
        return (two + (two >> 8 & 0x00FF00FF)) >> 8 & 0x00FF00FF;
    };
    for (size_t i = 0; i < pixels.size(); i += 4) {
        uint32_t pixel;
        // Read as a little-endian word: red is the lowest byte, alpha the highest.
        std::memcpy(&pixel, &pixels[i], 4);
        uint32_t alpha = pixel >> 24;
        // Green goes alone, because its partner in that pair would be alpha, which must stay
        // unmultiplied.
        pixel = multiplied(pixel & 0x00FF00FF, alpha) | multiplied(pixel >> 8 & 0xFF, alpha) << 8 | alpha << 24;
        std::memcpy(&pixels[i], &pixel, 4);
    }
    return pixels;
}

std::string GBitmap::encodePng() const {
    // The surface borrows _pixels without copying, so freeing it later leaves them alone.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(_pixels.data()), _width, _height, 32,
                                                              _width * 4, SDL_PIXELFORMAT_RGBA32);
    if (!surface) return "";
    // SDL_image writes to streams only; memory that grows is ours.
    struct Stream {
        std::string bytes;
        size_t position = 0;
    } out;
    SDL_RWops* rw = SDL_AllocRW();
    rw->type = SDL_RWOPS_UNKNOWN;
    rw->hidden.unknown.data1 = &out;
    rw->size = [](SDL_RWops* rw) { return Sint64(static_cast<Stream*>(rw->hidden.unknown.data1)->bytes.size()); };
    rw->seek = [](SDL_RWops* rw, Sint64 offset, int whence) {
        auto* s = static_cast<Stream*>(rw->hidden.unknown.data1);
        s->position = size_t(offset + (whence == RW_SEEK_CUR   ? Sint64(s->position)
                                       : whence == RW_SEEK_END ? Sint64(s->bytes.size())
                                                               : 0));
        return Sint64(s->position);
    };
    rw->read = [](SDL_RWops*, void*, size_t, size_t) { return size_t(0); };
    rw->write = [](SDL_RWops* rw, const void* data, size_t size, size_t count) {
        auto* s = static_cast<Stream*>(rw->hidden.unknown.data1);
        size_t length = size * count;
        // Grows only past the end, so a write after seeking back replaces bytes in place.
        if (s->bytes.size() < s->position + length) s->bytes.resize(s->position + length);
        if (length) std::memcpy(&s->bytes[s->position], data, length);
        s->position += length;
        return count;
    };
    rw->close = [](SDL_RWops* rw) {
        // Frees the handle alone; the bytes live in `out` and are still needed after closing.
        SDL_FreeRW(rw);
        return 0;
    };
    // The last argument closes rw through the lambda above, so it must not be used afterwards.
    IMG_SavePNG_RW(surface, rw, 1);
    SDL_FreeSurface(surface);
    return std::move(out.bytes);
}

bool GBitmap::savePng(const std::string& path) const {
    std::ofstream file(path, std::ios::binary);
    std::string bytes = encodePng();
    return bool(file.write(bytes.data(), std::streamsize(bytes.size())));
}
