#pragma once
#include "base/Object.h"
#include <functional>

class GBitmap;

/// Cuts parts out of a picture. Their edges are smooth, and their rims catch the light, as if they were thick.
class PictureCutter {
public:
    /// How far a point of the part lies outside its edge, in pixels; inside it is negative.
    using Edge = std::function<double(double x, double y)>;
    /// The part whose top left corner lies on (left, top) of the picture, which it may leave.
    static Ref<GBitmap> cut(const GBitmap& picture, int left, int top, int width, int height, const Edge& edge);

    static double box(double x, double y, double width, double height, double radius);
    static double circle(double x, double y, double radius);
};
