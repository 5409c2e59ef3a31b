#pragma once

/// What a camera controller hands to everything that it draws.
class GCamera {
public:
    int mask = 0xFFFFFF; // draws nodes whose camera group has one of these bits
    double x = 0, y = 0; // the world's point in the middle of the view
    double scaleX = 1, scaleY = 1; // the zoom
    double rotation = 0;
    // The part of the screen it fills, as fractions; normalizedViewY counts from the bottom.
    double normalizedViewX = 0, normalizedViewY = 0, normalizedViewWidth = 1, normalizedViewHeight = 1;
};
