#pragma once
#include "engine/gui/GUISkin.h"
#include "engine/textures/GTexture.h"

/// A texture that fills its element's rectangle, sliced, tiled or whole.
class GUITextureSkin : public GUISkin {
public:
    explicit GUITextureSkin(const std::string& id = "", GTexture* texture = nullptr, bool autoSize = true,
                            GUITextureSkin* origin = nullptr);
    Ref<GUISkin> clone() override;

    GTexture* getTexture() const; // its own, else its origin's
    void setTexture(GTexture* value); // reaches the clones that did not set their own
    std::string getTextureId() const;
    // "@" in front is passed over; found again when a new one takes the id
    void setTextureId(const std::string& id);

    bool isAutoSize() const { return _autoSize; }
    void setAutoSize(bool value) {
        _autoSize = value;
        changed();
    } // off: no minimum size
    double getScaleX() const { return _scaleX; }
    double getScaleY() const { return _scaleY; }
    void setScaleX(double value) {
        _scaleX = value;
        changed();
    } // negative mirrors
    void setScaleY(double value) {
        _scaleY = value;
        changed();
    }
    // lines in texture pixels, all from the left or top
    double sliceLeft = 0, sliceTop = 0, sliceRight = 0, sliceBottom = 0;
    bool tiled = false;
    double tiledWidth = 0, tiledHeight = 0; // of one tile; 0: the texture's
    bool bindTextureToModel = false; // the element's model names the texture
    bool usePivot = false; // turns and scales about the texture's pivot
    GFilter* getFilter() const { return _filter.get(); }
    void setFilter(GFilter* value) { _filter = value; }

    double getMinWidth() const override;
    double getMinHeight() const override;
    bool render(IGContext& context, double left, double top, double right, double bottom, double red, double green,
                double blue, double alpha) override;

protected:
    void copyLook(GUITextureSkin& clone) const;
    void elementModelChanged(GUIElement* element) override;

private:
    const GUITextureSkin* source() const; // the one whose texture this one shows
    mutable WeakRef<GTexture> _texture;
    std::string _textureId;
    bool _ownTexture = false, _autoSize = true;
    double _scaleX = 1, _scaleY = 1;
    Ref<GFilter> _filter;
};
