/*
 * Keeps a page's pixels on their way from a bitmap to an OpenGL texture and counts the memory
 * behind them. A picture waits in `_pending` until `getHandle` uploads it, scaled down where
 * `PageMemory::divisor` asks for it, and is then let go; what later questions need is noted before
 * that as blocks by `lookAt`. The map in `uploaded` tells which pages have a texture and how many
 * bytes it really takes, while width, height and `getBytes` go on telling the full size. `shrink`
 * and `lost` change that map for all pages together, so `allBytes` has to move with it.
 */
#include "engine/textures/GTexturePage.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/PageMemory.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <epoxy/gl.h>
#include <unordered_map>

bool GTexturePage::hasScreen = false;

namespace {
constexpr int BLOCK = 4, LARGE = 1'000'000, SMALL_SIDE = 256; // pixels
// For a page in `uploaded` its bytes there count, for one that still waits its full size. Whoever
// changes one side must change the other.
size_t allBytes = 0;
std::vector<uint32_t> goneHandles;

struct Upload {
    size_t bytes = 0;
    bool isPicture = false; // else the game draws into it
};

/// What is in the graphics memory.
std::unordered_map<const GTexturePage*, Upload>& uploaded() {
    // Allocated and never freed, so that pages disposed while the program ends still find it.
    static auto* pages = new std::unordered_map<const GTexturePage*, Upload>;
    return *pages;
}

/// Half as wide and high; each pixel is the middle of four.
std::vector<uint8_t> halve(const std::vector<uint8_t>& pixels, int width, int height) {
    // An odd last column or row is left out: 5 x 5 pixels become 2 x 2. The 2 added to each sum
    // rounds to the nearest: 1, 2, 2, 2 give 9 / 4 = 2, where plain division would give 1.
    size_t row = size_t(width) * 4;
    std::vector<uint8_t> small(size_t(width / 2) * size_t(height / 2) * 4);
    uint8_t* to = small.data();
    for (int y = 0; y + 1 < height; y += 2) {
        const uint8_t *above = &pixels[row * size_t(y)], *below = above + row;
        for (int x = 0; x + 1 < width; x += 2, above += 8, below += 8)
            for (int c = 0; c < 4; ++c) *to++ = uint8_t((above[c] + above[c + 4] + below[c] + below[c + 4] + 2) / 4);
    }
    return small;
}

int divisorOf(int width, int height) {
    // With a divisor of 2 the area decides: 1000 x 1000 is just large enough. Above 2 the shorter
    // side does: 300 x 2000 is scaled down, 200 x 2000 stays whole.
    bool isLarge = PageMemory::divisor > 2 ? std::min(width, height) >= SMALL_SIDE : width * height >= LARGE;
    return isLarge ? PageMemory::divisor : 1;
}

void copyTexture(GLuint from, int width, int height, GLuint to, int newWidth, int newHeight) {
    GLuint buffers[2];
    glGenFramebuffers(2, buffers);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, buffers[0]);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, from, 0);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, buffers[1]);
    glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, to, 0);
    glBlitFramebuffer(0, 0, width, height, 0, 0, newWidth, newHeight, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    // Framebuffer 0 is bound afterwards, whatever was bound before.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteFramebuffers(2, buffers);
}

void setSize(GLuint texture, int width, int height) {
    glBindTexture(GL_TEXTURE_2D, texture);
    // New storage under the same name; the former pixels are lost, so they must be copied away
    // first.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
}

} // namespace

GTexturePage::GTexturePage(Ref<GBitmap> bitmap) : _width(bitmap->getWidth()), _height(bitmap->getHeight()) {
    allBytes += getBytes();
    ++PageMemory::changes;
    // The blocks are worked out now, because the bitmap is dropped after the upload.
    lookAt(*bitmap);
    _pending = bitmap;
    if (hasScreen) getHandle();
}

// Without a picture the block lists stay empty, so `isOpaque` and `isEmpty` answer false whatever
// is drawn into the page.
GTexturePage::GTexturePage(int width, int height) : _width(width), _height(height) {
    allBytes += getBytes();
    ++PageMemory::changes;
}

GTexturePage::~GTexturePage() = default;

void GTexturePage::onDispose() {
    auto there = uploaded().find(this);
    // Must come before the erase below, which forgets how many bytes were really there.
    allBytes -= there != uploaded().end() ? there->second.bytes : getBytes();
    ++PageMemory::changes;
    // Only a page in the map has a name to free. After `lost` the old `_handle` means nothing any
    // more and isn't handed on.
    if (uploaded().erase(this)) goneHandles.push_back(_handle);
    _handle = 0;
    _pending = nullptr;
    Object::onDispose();
}

size_t GTexturePage::getAllBytes() { return allBytes; }

void PageMemory::shrink() {
    if (!GTexturePage::hasScreen) return;
    GLuint half = 0;
    glActiveTexture(GL_TEXTURE7);
    glGenTextures(1, &half);
    for (auto& [page, there] : uploaded()) {
        int width = page->getWidth(), height = page->getHeight();
        // Passes over pages that are drawn into, those already scaled down and those below a
        // million pixels. A second call therefore doesn't halve a picture again.
        if (!there.isPicture || there.bytes < page->getBytes() || width * height < LARGE) continue;
        // May first upload a waiting picture at full size. The page is in the map already, so
        // nothing is inserted and the loop's references stay valid.
        GLuint whole = const_cast<GTexturePage*>(page)->getHandle();
        // The small picture goes to a helper texture and back, so that the page keeps its handle.
        // 2048 x 1024 pixels go from 8388608 bytes to 2097152.
        setSize(half, width / 2, height / 2);
        copyTexture(whole, width, height, half, width / 2, height / 2);
        setSize(whole, width / 2, height / 2);
        copyTexture(half, width / 2, height / 2, whole, width / 2, height / 2);
        size_t bytes = size_t(width / 2) * size_t(height / 2) * 4;
        allBytes -= there.bytes - bytes;
        there.bytes = bytes;
    }
    glDeleteTextures(1, &half);
    ++changes;
}

void PageMemory::lost() {
    for (const auto& [page, there] : std::exchange(uploaded(), {})) allBytes += page->getBytes() - there.bytes;
    // These names belonged to the lost context; freed in a new one, they could hit textures that
    // got the same numbers.
    goneHandles.clear();
    ++changes;
}
std::vector<uint32_t> GTexturePage::takeGoneHandles() { return std::exchange(goneHandles, {}); }

void GTexturePage::lookAt(const GBitmap& bitmap) {
    int columns = (_width + BLOCK - 1) / BLOCK, rows = (_height + BLOCK - 1) / BLOCK;
    _opaque.assign(size_t(columns) * size_t(rows), false);
    _empty.assign(size_t(columns) * size_t(rows), false);
    // Rounded up to whole blocks: a width of 10 gives 12 entries. The last two keep 255 and 0, so
    // a block cut by the edge is judged by its real pixels alone.
    std::vector<uint8_t> all(size_t(columns) * BLOCK), any(all.size()); // of a row of blocks, for each column of pixels
    for (int row = 0; row < rows; ++row) {
        std::fill(all.begin(), all.end(), 255);
        std::fill(any.begin(), any.end(), 0);
        for (int y = row * BLOCK; y < std::min(_height, (row + 1) * BLOCK); ++y) {
            const uint8_t* alpha = bitmap.data() + size_t(y) * size_t(_width) * 4 + 3;
            for (int x = 0; x < _width; ++x) all[size_t(x)] &= alpha[x * 4], any[size_t(x)] |= alpha[x * 4];
        }
        for (int column = 0; column < columns; ++column) {
            uint32_t alls, anys;
            // Compares the four columns of a block in one step.
            std::memcpy(&alls, &all[size_t(column) * BLOCK], BLOCK);
            std::memcpy(&anys, &any[size_t(column) * BLOCK], BLOCK);
            if (alls == 0xFFFFFFFF) _opaque[size_t(row * columns + column)] = true;
            if (!anys) _empty[size_t(row * columns + column)] = true;
        }
    }
}

bool GTexturePage::all(const std::vector<bool>& blocks, double x, double y, double width, double height) const {
    if (blocks.empty() || width <= 0 || height <= 0) return false;
    int columns = (_width + BLOCK - 1) / BLOCK, rows = (_height + BLOCK - 1) / BLOCK;
    // Each block that the part touches must qualify. From x = 4 a width of 4 ends in pixel 7 and
    // needs block 1 only; a width of 4.5 reaches pixel 8 and needs block 2 too.
    int left = int(x) / BLOCK, top = int(y) / BLOCK, right = int(std::ceil(x + width) - 1) / BLOCK,
        bottom = int(std::ceil(y + height) - 1) / BLOCK;
    // The signs are tested on the doubles, since int(-0.5) is 0 and would pass for inside.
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
    // A picture of another size is ignored without notice.
    if (isDisposed() || bitmap->getWidth() != _width || bitmap->getHeight() != _height) return;
    lookAt(*bitmap);
    _pending = bitmap;
    ++PageMemory::changes;
}

uint32_t GTexturePage::getHandle() {
    bool isThere = uploaded().contains(this);
    // Nothing to do when the texture is there and no picture waits. Without a screen the picture
    // goes on waiting.
    if (isDisposed() || !hasScreen || (isThere && !_pending)) return _handle;
    glActiveTexture(GL_TEXTURE7); // the units below are remembered by the context
    if (!isThere) {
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
    // Premultiplied before it is halved, so that the colour of clear pixels doesn't bleed into
    // their neighbours.
    if (_pending) pixels = _pending->premultiplied();
    int width = _width, height = _height;
    int divisor = _pending && !isThere ? divisorOf(width, height) : 1; // films stay as large as they are
    // A divisor of 4 halves twice: 1024 x 512 becomes 256 x 128.
    for (; divisor > 1; divisor /= 2) {
        pixels = halve(pixels, width, height);
        width /= 2;
        height /= 2;
    }
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 _pending ? pixels.data() : nullptr);
    size_t bytes = size_t(width) * size_t(height) * 4;
    // Replaces what was counted so far, so it must run before the entry is overwritten. The
    // difference may wrap below zero, and the sum still comes out right.
    allBytes += bytes - (isThere ? uploaded()[this].bytes : getBytes());
    uploaded()[this] = {bytes, bool(_pending)};
    _pending = nullptr;
    return _handle;
}
