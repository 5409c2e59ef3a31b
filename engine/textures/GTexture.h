#pragma once
#include "base/Object.h"
#include "engine/geom/GRectangle.h"
#include <string>

class GTexturePage;

/// A picture, or a region of a larger one, that can be drawn. Textures of an atlas share one page.
class GTexture : public Object {
public:
    const std::string& getId() const { return _id; }
    double getNativeWidth() const;     // pixels in the page, upright
    double getNativeHeight() const;
    double getScaleFactor() const;     // 2: drawn twice as large as its pixels
    void setScaleFactor(double value);
    int getWidth() const;              // native size times factor, cut to whole pixels
    int getHeight() const;

    /// Native pixels from the picture's middle: middle plus pivot lies on the drawing position.
    double getPivotX() const { return _pivotX; }
    double getPivotY() const { return _pivotY; }
    void setPivotX(double value) { _pivotX = value; }
    void setPivotY(double value) { _pivotY = value; }

    /// The part of the page that is shown, in the page's pixels. It may reach beyond the page or be empty.
    const GRectangle& getRegion() const { return _region; }
    void setRegion(const GRectangle& region);
    /// The whole picture's rectangle before trimming, relative to the region.
    const GRectangle& getFrame() const { return _frame; }
    /// Stored a quarter turn in the page, with width and height swapped there.
    bool isRotated() const { return _rotated; }

    GTexture* getParent() const;       // the texture that it was cut from, or null
    bool hasTransparentPixels() const;
    GTexturePage* getPage() const;     // null once disposed

protected:
    void onDispose() override;

private:
    friend class GTextureManager;
    std::string _id;
    GRectangle _region, _frame;
    double _pivotX = 0, _pivotY = 0, _scaleFactor = 1;
    bool _rotated = false;
};
