#include "engine/textures/GTexturePage.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/PageChanges.h"
#include <cmath>
#include <epoxy/gl.h>

bool GTexturePage::hasScreen = false;

namespace {
constexpr int BLOCK = 4;
size_t allBytes = 0;
std::vector<uint32_t> goneHandles;
} // namespace

GTexturePage::GTexturePage(Ref<GBitmap> bitmap) : _width(bitmap->getWidth()), _height(bitmap->getHeight()) {
    allBytes += getBytes();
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
    allBytes -= getBytes();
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
    if (_pending) pixels = _pending->premultiplied();
    else pixels.assign(getBytes(), 0);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, _width, _height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    _pending = nullptr;
    return _handle;
}
