#pragma once
#include "base/Object.h"
#include "engine/GCallback.h"
#include "engine/context/GBlendMode.h"
#include "engine/geom/GMatrix.h"
#include "engine/geom/GRectangle.h"
#include <cstdint>
#include <span>

class GBitmap;
class GCamera;
class GFilter;
class GMouseInput;
class GTexture;

/// Colour factors, each 1 for unchanged; they may exceed 1.
struct GColor {
    double red = 1, green = 1, blue = 1, alpha = 1;
    GColor operator*(const GColor& o) const { return {red * o.red, green * o.green, blue * o.blue, alpha * o.alpha}; }
};

/// A corner of a free triangle: place in the target and texture coordinates from 0 to 1 within the texture's region.
struct GVertex {
    float x = 0, y = 0, u = 0, v = 0;
};

/// Draws textures to the screen or into a texture. Drawing only records; the frame's end sends all at once, in order.
class IGContext : public Object {
public:
    /// Every pointer event of the window, whatever lies under it.
    GCallback1<const GMouseInput&> onMouseInput;

    // Frame
    virtual void begin() = 0;
    virtual void end() = 0;
    virtual void resize(const GRectangle& view) = 0;
    virtual GRectangle getStageViewRect() const = 0; // of the window, in pixels
    virtual int getDrawCalls() const = 0; // of the last frame

    // Camera: what follows is placed through it and clipped to its view
    virtual void setCamera(const GCamera& camera) = 0;
    virtual const GCamera& getCamera() const = 0;

    // Drawing: the texture's middle plus its pivot lies on (x, y)
    virtual void draw(const GTexture& texture, double x, double y, double scaleX, double scaleY, double rotation,
                      const GColor& color = {}, GBlendMode blend = GBlendMode::NORMAL,
                      const GFilter* filter = nullptr) = 0;
    virtual void drawMatrix(const GTexture& texture, const GMatrix& matrix, const GColor& color = {},
                            GBlendMode blend = GBlendMode::NORMAL, const GFilter* filter = nullptr) = 0;
    /// Draws a part of the texture, in its native pixels, with a pivot of its own counted from the part's middle.
    virtual void drawSource(const GTexture& texture, const GRectangle& source, double pivotX, double pivotY, double x,
                            double y, double scaleX, double scaleY, double rotation, const GColor& color = {},
                            GBlendMode blend = GBlendMode::NORMAL, const GFilter* filter = nullptr) = 0;
    /// Draws a part of the texture (native pixels) so that it fills a rectangle of the world: nine-slices, text, bars.
    virtual void drawRect(const GTexture& texture, const GRectangle& source, const GRectangle& target,
                          const GColor& color = {}, GBlendMode blend = GBlendMode::NORMAL,
                          const GFilter* filter = nullptr) = 0;
    /// The same in units of its own, placed by a matrix: turned text and tiles.
    virtual void drawRectMatrix(const GTexture& texture, const GRectangle& source, const GRectangle& target,
                                const GMatrix& matrix, const GColor& color = {}, GBlendMode blend = GBlendMode::NORMAL,
                                const GFilter* filter = nullptr) = 0;
    /// Free triangles of one texture, for skeleton meshes. Their places are the world's.
    virtual void drawTriangles(const GTexture& texture, std::span<const GVertex> vertices,
                               std::span<const uint16_t> indices, const GColor& color = {},
                               GBlendMode blend = GBlendMode::NORMAL, const GFilter* filter = nullptr) = 0;

    // Masks, in the world's units of the current camera; a mask within a mask shows what both show
    virtual void pushMask(const GRectangle& area) = 0;
    virtual void popMask() = 0;

    // One component's drawing: closing it without `keep` drops what it recorded and restores masks and target
    virtual void openComponent() = 0;
    virtual void closeComponent(bool keep) = 0;

    // Targets: null or reset is the screen. Clearing makes the target transparent.
    virtual void setRenderTarget(GTexture* target, bool clear = true) = 0;
    virtual void resetRenderTarget() = 0;

    /// What the last frame showed; call it before the window swaps its buffers.
    virtual Ref<GBitmap> readPixels() = 0;
    virtual Ref<GBitmap> readTexture(GTexture& texture) = 0;
};
