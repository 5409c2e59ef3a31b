#pragma once
#include "base/Object.h"
#include <array>

/// Changes the colours of what is drawn with it.
class GFilter : public Object {};

/// Draws in grey.
class GDesaturateFilter : public GFilter {};

/// Four rows of red, green, blue, alpha and a constant (0 to 255 for the constants), as pictures' colours are mixed.
class GColorMatrixFilter : public GFilter {
public:
    GColorMatrixFilter() = default;
    explicit GColorMatrixFilter(const std::array<double, 20>& matrix) : matrix(matrix) {}
    std::array<double, 20> matrix{1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0};
};
