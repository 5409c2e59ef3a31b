/*
 * Gives the edges of a rectangle and tells whether a point lies in it.
 */
#pragma once

/// An upright rectangle, y counting downwards.
struct GRectangle {
    double x = 0;
    double y = 0;
    double width = 0;
    double height = 0;

    double left() const { return x; }
    double top() const { return y; }
    double right() const { return x + width; }
    double bottom() const { return y + height; }
    // All four edges belong to it: with x 0 and width 10, both 0 and 10 are inside.
    bool contains(double px, double py) const { return px >= x && px <= x + width && py >= y && py <= y + height; }
    bool operator==(const GRectangle&) const = default;
};
