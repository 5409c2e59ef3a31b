#pragma once

/// A place or a distance in two dimensions.
struct GPoint {
    double x = 0;
    double y = 0;
    bool operator==(const GPoint&) const = default;
};
