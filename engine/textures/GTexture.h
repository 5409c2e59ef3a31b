#pragma once
#include "engine/geom/GRectangle.h"
#include "engine/textures/GTexturePage.h"
#include <string>
#include <vector>

/// A picture, or a region of a larger one, that can be drawn. Textures of an atlas share one page.
class GTexture : public Object {
public:
    const std::string& getId() const { return _id; }
    // pixels in the page, upright
    double getNativeWidth() const { return _rotated ? _region.height : _region.width; }
    double getNativeHeight() const { return _rotated ? _region.width : _region.height; }
    double getScaleFactor() const { return _scaleFactor; }
    // 2: drawn twice as large as its pixels
    void setScaleFactor(double value) { _scaleFactor = value; }
    int getWidth() const { return int(getNativeWidth() * _scaleFactor); } // cut to whole pixels
    int getHeight() const { return int(getNativeHeight() * _scaleFactor); }

    /// Native pixels from the picture's middle: middle plus pivot lies on the drawing position.
    double getPivotX() const { return _pivotX; }
    double getPivotY() const { return _pivotY; }
    void setPivotX(double value) { _pivotX = value; }
    void setPivotY(double value) { _pivotY = value; }

    /// The part of the page that is shown, in the page's pixels. It may reach beyond the page or be empty.
    const GRectangle& getRegion() const { return _region; }
    void setRegion(const GRectangle& region) { _region = region; }
    /// Stored a quarter turn against the clock in the page, with width and height swapped there.
    bool isRotated() const { return _rotated; }

    // the texture that it was cut from, or null
    GTexture* getParent() const { return _parent; }
    GTexturePage* getPage() const { return _page.get(); } // null once disposed
    // covers all that is below; only true when certain
    bool isOpaque() const;
    bool isEmpty() const;

protected:
    void onDispose() override;

private:
    friend class GTextureManager;
    std::string _id;
    Ref<GTexturePage> _page;
    bool _ownsPage = false;
    WeakRef<GTexture> _parent;
    std::vector<WeakRef<GTexture>> _parts;
    GRectangle _region;
    double _pivotX = 0, _pivotY = 0, _scaleFactor = 1;
    bool _rotated = false;
};
