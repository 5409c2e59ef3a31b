/*
 * Declares a component that draws one texture, given either directly or by id. The id outlasts the
 * weakly held texture, and subclasses may set both before they call render.
 */
#pragma once
#include "engine/components/GRenderable.h"
#include "engine/context/GBlendMode.h"
#include "engine/context/GFilter.h"
#include <string>

class GTexture;

/// Draws one texture, its middle on the node.
class GTexturedQuad : public GRenderable {
public:
    GTexture* getTexture() const;
    void setTexture(GTexture* value); // null draws nothing
    std::string getTextureId() const;
    void setTextureId(const std::string& id); // found again when a new texture takes the id
    GBlendMode getBlendMode() const { return _blendMode; }
    void setBlendMode(GBlendMode value) { _blendMode = value; }
    GFilter* getFilter() const { return _filter.get(); }
    void setFilter(GFilter* value) { _filter = value; }
    bool isIgnoreMatrix() const { return _ignoreMatrix; }
    void setIgnoreMatrix(bool value) { _ignoreMatrix = value; }

    void render(GCamera& camera, bool useMatrix) override;
    bool getBounds(GRectangle& bounds) const override;

protected:
    void onDispose() override;
    // Weak, so the quad doesn't keep a texture alive; a filter, in contrast, is held by a counted
    // reference.
    WeakRef<GTexture> _texture;
    std::string _textureId;

private:
    GBlendMode _blendMode = GBlendMode::NORMAL;
    Ref<GFilter> _filter;
    // While this is true, render uses the node's separate world values even if its caller asks for
    // the matrix.
    bool _ignoreMatrix = true;
};
