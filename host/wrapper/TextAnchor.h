#pragma once

/// Where something lies in a rectangle.
enum class TextAnchor {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};

inline int columnOf(TextAnchor anchor) { return int(anchor) % 3; } // 0 left, 1 centre, 2 right
inline int rowOf(TextAnchor anchor) { return int(anchor) / 3; } // 0 upper, 1 middle, 2 lower
