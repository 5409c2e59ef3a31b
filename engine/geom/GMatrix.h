#pragma once

/// Turns, scales and moves a point: x' = a x + c y + tx, y' = b x + d y + ty.
struct GMatrix {
    double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    /// This matrix after `inner`: the inner one is applied to a point first.
    GMatrix operator*(const GMatrix& inner) const {
        return {a * inner.a + c * inner.b, b * inner.a + d * inner.b, a * inner.c + c * inner.d,
                b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
};
