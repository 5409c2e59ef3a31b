/*
 * Takes down textured quads and free triangles in two public lists that a test reads afterwards;
 * the other drawing calls, masks and targets leave no trace. Places are recorded as they were
 * passed, without the camera. Neither begin nor end empties the lists, so they grow from frame to
 * frame until the test clears them itself.
 */
#pragma once
#include "engine/components/GCamera.h"
#include "engine/context/IGContext.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTexture.h"
#include <cmath>
#include <string>
#include <vector>

/// For tests: takes down what is drawn, and draws nothing.
class TestContext : public IGContext {
public:
    struct Quad {
        std::string texture;
        double x, y, scaleX, scaleY, rotation;
        GColor color;
        GBlendMode blend;
    };
    // Holds copies of the corners and indices, since the spans passed in only look at memory of
    // the caller. The blend mode isn't kept here, unlike in a quad.
    struct Triangles {
        std::string texture;
        std::vector<GVertex> vertices;
        std::vector<uint16_t> indices;
        GColor color;
    };
    // Within one list the order is that of the calls; between a quad and a mesh it is not kept.
    std::vector<Quad> quads;
    std::vector<Triangles> triangles;
    GCamera camera;

    void begin() override {}
    void end() override {}
    void resize(const GRectangle&) override {}
    GRectangle getStageViewRect() const override { return {}; }
    int getDrawCalls() const override { return 0; }
    void setCamera(const GCamera& value) override { camera = value; }
    const GCamera& getCamera() const override { return camera; }
    void draw(const GTexture& texture, double x, double y, double scaleX, double scaleY, double rotation,
              const GColor& color, GBlendMode blend, const GFilter*) override {
        quads.push_back({texture.getId(), x, y, scaleX, scaleY, rotation, color, blend});
    }
    void drawMatrix(const GTexture& texture, const GMatrix& m, const GColor& color, GBlendMode blend,
                    const GFilter*) override {
        // The matrix is split into scales and a turn: a=0, b=2, c=-3, d=0 gives scaleX 2, scaleY 3
        // and a quarter turn. Both scales are lengths and never negative, so a mirrored matrix
        // can't be told by their signs.
        quads.push_back({texture.getId(), m.tx, m.ty, std::hypot(m.a, m.b), std::hypot(m.c, m.d), std::atan2(m.b, m.a),
                         color, blend});
    }
    void drawSource(const GTexture&, const GRectangle&, double, double, double, double, double, double, double,
                    const GColor&, GBlendMode, const GFilter*) override {}
    void drawRect(const GTexture&, const GRectangle&, const GRectangle&, const GColor&, GBlendMode,
                  const GFilter*) override {}
    void drawRectMatrix(const GTexture&, const GRectangle&, const GRectangle&, const GMatrix&, const GColor&,
                        GBlendMode, const GFilter*) override {}
    void drawTriangles(const GTexture& texture, std::span<const GVertex> vertices, std::span<const uint16_t> indices,
                       const GColor& color, GBlendMode, const GFilter*) override {
        triangles.push_back(
            {texture.getId(), {vertices.begin(), vertices.end()}, {indices.begin(), indices.end()}, color});
    }
    void pushMask(const GRectangle&) override {}
    void popMask() override {}
    void openComponent() override {}
    // What was recorded stays in the lists even when `keep` is false.
    void closeComponent(bool) override {}
    void setRenderTarget(GTexture*, bool) override {}
    void resetRenderTarget() override {}
    Ref<GBitmap> readPixels() override { return nullptr; }
    Ref<GBitmap> readTexture(GTexture&) override { return nullptr; }
};
