#pragma once
#include "engine/geom/GPoint.h"

/// Turns, scales and moves a point: x' = a x + c y + tx, y' = b x + d y + ty.
struct GMatrix {
    double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    /// This matrix after `inner`: the inner one is applied to a point first.
    GMatrix operator*(const GMatrix& inner) const {
        return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
                b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }

    /// The point that this matrix brings to x, y. Not a number where it has pressed everything flat.
    GPoint undo(double x, double y) const {
        double area = a * d - b * c;
        x -= tx, y -= ty;
        return {(d * x - c * y) / area, (a * y - b * x) / area};
    }
};
