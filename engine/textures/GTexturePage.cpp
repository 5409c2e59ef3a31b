#include "engine/textures/GTexturePage.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/PageChanges.h"
#include "engine/textures/TextureDetail.h"
#include <algorithm>
#include <cmath>
#include <epoxy/gl.h>

bool GTexturePage::hasScreen = false;

namespace {
constexpr int BLOCK = 4, SMALLEST_DIVIDED = 256;
size_t allBytes = 0;
std::vector<uint32_t> goneHandles;

/// Small pictures stay as they are: they would lose much and save little.
int divisorOf(int width, int height) { return std::min(width, height) < SMALLEST_DIVIDED ? 1 : TextureDetail::divisor; }

size_t bytesOf(int width, int height) {
    int divisor = divisorOf(width, height);
    return size_t(width / divisor) * size_t(height / divisor) * 4;
}

/// Each pixel is the mean of those that it stands for.
std::vector<uint8_t> divide(const std::vector<uint8_t>& pixels, int width, int height, int by) {
    std::vector<uint8_t> result;
    result.reserve(size_t(width / by) * size_t(height / by) * 4);
    for (int y = 0; y < height / by; ++y)
        for (int x = 0; x < width / by; ++x)
            for (int channel = 0; channel < 4; ++channel) {
                int sum = 0;
                for (int i = 0; i < by * by; ++i)
                    sum += pixels[(size_t(y * by + i / by) * size_t(width) + size_t(x * by + i % by)) * 4 +
                                  size_t(channel)];
                result.push_back(uint8_t(sum / (by * by)));
            }
    return result;
}
} // namespace

GTexturePage::GTexturePage(Ref<GBitmap> bitmap) : _width(bitmap->getWidth()), _height(bitmap->getHeight()) {
    allBytes += bytesOf(_width, _height);
    ++PageChanges::count;
    lookAt(*bitmap);
    _pending = bitmap;
    if (hasScreen) getHandle();
}

GTexturePage::GTexturePage(int width, int height) : _width(width), _height(height) {
    allBytes += getBytes();
    ++PageChanges::count;
}

GTexturePage::~GTexturePage() = default;

void GTexturePage::onDispose() {
    allBytes -= _opaque.empty() ? getBytes() : bytesOf(_width, _height);
    ++PageChanges::count;
    if (_handle) goneHandles.push_back(_handle);
    _handle = 0;
    _pending = nullptr;
    Object::onDispose();
}

size_t GTexturePage::getAllBytes() { return allBytes; }
std::vector<uint32_t> GTexturePage::takeGoneHandles() { return std::exchange(goneHandles, {}); }

void GTexturePage::lookAt(const GBitmap& bitmap) {
    int columns = (_width + BLOCK - 1) / BLOCK, rows = (_height + BLOCK - 1) / BLOCK;
    _opaque.assign(size_t(columns) * size_t(rows), true);
    _empty.assign(size_t(columns) * size_t(rows), true);
    const uint8_t* alpha = bitmap.data() + 3;
    for (int y = 0; y < _height; ++y) {
        size_t row = size_t(y / BLOCK) * size_t(columns);
        for (int x = 0; x < _width; ++x, alpha += 4) {
            if (*alpha != 255) _opaque[row + size_t(x / BLOCK)] = false;
            if (*alpha != 0) _empty[row + size_t(x / BLOCK)] = false;
        }
    }
}

bool GTexturePage::all(const std::vector<bool>& blocks, double x, double y, double width, double height) const {
    if (blocks.empty() || width <= 0 || height <= 0) return false;
    int columns = (_width + BLOCK - 1) / BLOCK, rows = (_height + BLOCK - 1) / BLOCK;
    int left = int(x) / BLOCK, top = int(y) / BLOCK, right = int(std::ceil(x + width) - 1) / BLOCK,
        bottom = int(std::ceil(y + height) - 1) / BLOCK;
    if (x < 0 || y < 0 || right >= columns || bottom >= rows) return false;
    for (int row = top; row <= bottom; ++row)
        for (int column = left; column <= right; ++column)
            if (!blocks[size_t(row * columns + column)]) return false;
    return true;
}

bool GTexturePage::isOpaque(double x, double y, double width, double height) const {
    return all(_opaque, x, y, width, height);
}
bool GTexturePage::isEmpty(double x, double y, double width, double height) const {
    return all(_empty, x, y, width, height);
}

void GTexturePage::update(Ref<GBitmap> bitmap) {
    if (isDisposed() || bitmap->getWidth() != _width || bitmap->getHeight() != _height) return;
    lookAt(*bitmap);
    _pending = bitmap;
    ++PageChanges::count;
}

uint32_t GTexturePage::getHandle() {
    if (isDisposed() || !hasScreen || (_handle && !_pending)) return _handle;
    glActiveTexture(GL_TEXTURE7);   // the units below are remembered by the context
    if (!_handle) {
        glGenTextures(1, &_handle);
        glBindTexture(GL_TEXTURE_2D, _handle);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    } else {
        glBindTexture(GL_TEXTURE_2D, _handle);
    }
    std::vector<uint8_t> pixels;
    int divisor = _pending ? divisorOf(_width, _height) : 1;
    if (_pending) pixels = _pending->premultiplied();
    else pixels.assign(getBytes(), 0);
    if (divisor > 1) pixels = divide(pixels, _width, _height, divisor);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, _width / divisor, _height / divisor, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels.data());
    _pending = nullptr;
    return _handle;
}
