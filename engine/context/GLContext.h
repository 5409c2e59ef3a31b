#pragma once
#include "engine/context/IGContext.h"
#include <memory>

/// Draws with OpenGL ES 3.0. Drawing calls write corners into one array, in pixels of their target; the end of a frame
/// sends that array once and joins neighbours into few calls. What is on top never depends on how they are joined.
class GLContext : public IGContext {
public:
    /// Needs a current GL context; throws std::runtime_error when it can't draw.
    GLContext();
    ~GLContext() override;

    void begin() override;
    void end() override;
    void resize(const GRectangle& view) override;
    GRectangle getStageViewRect() const override;
    int getDrawCalls() const override;
    void setCamera(const GCamera& camera) override;
    const GCamera& getCamera() const override;

    void draw(const GTexture& texture, double x, double y, double scaleX, double scaleY, double rotation,
              const GColor& color, GBlendMode blend, const GFilter* filter) override;
    void drawMatrix(const GTexture& texture, const GMatrix& matrix, const GColor& color, GBlendMode blend,
                    const GFilter* filter) override;
    void drawSource(const GTexture& texture, const GRectangle& source, double pivotX, double pivotY, double x, double y,
                    double scaleX, double scaleY, double rotation, const GColor& color, GBlendMode blend,
                    const GFilter* filter) override;
    void drawRect(const GTexture& texture, const GRectangle& source, const GRectangle& target, const GColor& color,
                  GBlendMode blend, const GFilter* filter) override;
    void drawRectMatrix(const GTexture& texture, const GRectangle& source, const GRectangle& target,
                        const GMatrix& matrix, const GColor& color, GBlendMode blend, const GFilter* filter) override;
    void drawTriangles(const GTexture& texture, std::span<const GVertex> vertices, std::span<const uint16_t> indices,
                       const GColor& color, GBlendMode blend, const GFilter* filter) override;

    void pushMask(const GRectangle& area) override;
    void popMask() override;
    void openComponent() override;
    void closeComponent(bool keep) override;
    void setRenderTarget(GTexture* target, bool clear) override;
    void resetRenderTarget() override;
    Ref<GBitmap> readPixels() override;
    Ref<GBitmap> readTexture(GTexture& texture) override;

    /// The GL context is a new one, since the system has taken the last: all that it held is made again, but no texture.
    void renew();

    /// Off: every run is a call of its own. For tests that compare both.
    bool joinsRuns = true;
    /// Off: frames are worked out but not shown, which takes a tenth of the time. Textures are still drawn into.
    bool showsScreen = true;
    /// What is seen where nothing is drawn: 0 black, 1 white. Play-throughs find such places by looking at both.
    float emptiness = 0;
    /// On: a picture that stands on the screen already isn't drawn again, so that a still screen costs next to nothing.
    /// For windows: they keep showing the last one.
    bool skipsStill = false;
    bool hasNewPicture() const; // the last frame was drawn
    void redraw(); // the next one is, whatever it shows
    bool repeat(); // draws the last one again now, without a frame; false: what it showed has changed

protected:
    void onDispose() override;

private:
    struct Machine;
    std::unique_ptr<Machine> _machine;
};
