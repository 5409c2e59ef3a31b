#pragma once
#include "engine/geom/GRectangle.h"
#include <string>
#include <vector>

/// A picture to be placed. `x` and `y` are the packer's answer, for the picture itself without its padding.
struct GPackerRectangle {
    int width = 0, height = 0;
    std::string id;
    double pivotX = 0, pivotY = 0;
    int x = 0, y = 0;
    bool packed = false;
    int userIndex = -1; // whatever the caller wants to find again
};

/// Places pictures in one page that grows by doubling, from 1 x 1 to its limit.
class GMaxRectPacker {
public:
    explicit GMaxRectPacker(int maxWidth = 2048, int maxHeight = 2048, bool autoExpand = true);
    /// Places what fits and marks it `packed`; true if that was all.
    bool packRectangles(std::vector<GPackerRectangle>& rectangles, int padding = 0, bool sort = true);
    int getWidth() const { return _width; }
    int getHeight() const { return _height; }

private:
    int _maxWidth, _maxHeight, _width, _height;
    bool _autoExpand;
    std::vector<GRectangle> _free;
};
