#pragma once
#include "base/Object.h"
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// A picture in memory: rows from the top, four bytes a pixel (red, green, blue, alpha), alpha not multiplied in.
class GBitmap : public Object {
public:
    GBitmap(int width, int height);
    /// Reads PNG or JPEG bytes; null, with the reason in `error`, when they are broken.
    static Ref<GBitmap> decode(std::string_view bytes, std::string* error = nullptr);
    /// The same for any thread: only plain memory is touched.
    struct Pixels {
        int width = 0, height = 0;
        std::vector<uint8_t> bytes;
        std::string error; // not empty: the picture is broken
    };
    static Pixels decodePixels(std::string_view bytes);
    explicit GBitmap(Pixels&& pixels);

    int getWidth() const { return _width; }
    int getHeight() const { return _height; }
    uint32_t getPixel(int x, int y) const; // 0xAARRGGBB; 0 outside
    void setPixel(int x, int y, uint32_t argb); // outside: nothing
    void fill(int x, int y, int width, int height, uint32_t argb);
    /// Mirrored, then turned clockwise about its middle; the new picture is as large as the turned one needs.
    Ref<GBitmap> transformed(bool flipX, bool flipY, int degrees) const;
    uint8_t* data() { return _pixels.data(); }
    const uint8_t* data() const { return _pixels.data(); }
    std::vector<uint8_t> premultiplied() const;
    std::string encodePng() const;
    bool savePng(const std::string& path) const;

private:
    int _width, _height;
    std::vector<uint8_t> _pixels;
};
