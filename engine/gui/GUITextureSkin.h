#pragma once
#include "engine/gui/GUISkin.h"
#include "engine/textures/GTexture.h"

/// A texture that fills its element's rectangle, sliced, tiled or whole.
class GUITextureSkin : public GUISkin {
public:
    explicit GUITextureSkin(const std::string& id = "", GTexture* texture = nullptr, bool autoSize = true,
                            GUITextureSkin* origin = nullptr);
    Ref<GUISkin> clone() override;

    GTexture* getTexture() const;
    void setTexture(GTexture* value);             // reaches the clones that did not set their own
    std::string getTextureId() const;
    void setTextureId(const std::string& id);

    bool autoSize = true;                         // off: no minimum size
    double scaleX = 1, scaleY = 1;                // negative mirrors
    double sliceLeft = 0, sliceTop = 0, sliceRight = 0, sliceBottom = 0;   // lines, all from the left or top
    bool tiled = false;
    double tiledWidth = 0, tiledHeight = 0;
    bool bindTextureToModel = false;              // the element's model names the texture
    bool usePivot = false;                        // turns and scales about the texture's pivot
    GFilter* getFilter() const { return _filter.get(); }
    void setFilter(GFilter* value) { _filter = value; }

    double getMinWidth() const override;
    double getMinHeight() const override;
    bool render(IGContext& context, double left, double top, double right, double bottom, double red, double green,
                double blue, double alpha) override;
    void bindPrototype(const GPrototype& prototype) override;

protected:
    void elementModelChanged(GUIElement* element) override;

private:
    WeakRef<GTexture> _texture;
    std::string _textureId;
    Ref<GFilter> _filter;
};
