#pragma once
#include "base/Object.h"
#include <cstdint>
#include <vector>

class GBitmap;

/// The pixels behind one or many textures, in the graphics memory. Without a screen it only knows its size.
class GTexturePage : public Object {
public:
    explicit GTexturePage(Ref<GBitmap> bitmap);
    GTexturePage(int width, int height); // to be drawn into
    int getWidth() const { return _width; }
    int getHeight() const { return _height; }
    size_t getBytes() const { return size_t(_width) * size_t(_height) * 4; }
    static size_t getAllBytes();

    uint32_t getHandle(); // uploads its picture when it is first asked
    /// Every pixel of this part covers what is below; only true when that is certain.
    bool isOpaque(double x, double y, double width, double height) const;
    bool isEmpty(double x, double y, double width, double height) const;
    /// Replaces its picture.
    void update(Ref<GBitmap> bitmap);

    /// Handles of pages that are gone; the context frees them after the frame that may still show them.
    static std::vector<uint32_t> takeGoneHandles();
    static bool hasScreen; // there is a context to upload to

protected:
    ~GTexturePage() override;
    void onDispose() override;

private:
    void lookAt(const GBitmap& bitmap);
    bool all(const std::vector<bool>& blocks, double x, double y, double width, double height) const;
    int _width, _height;
    uint32_t _handle = 0;
    Ref<GBitmap> _pending;
    std::vector<bool> _opaque, _empty; // by blocks of 4 x 4 pixels
};
