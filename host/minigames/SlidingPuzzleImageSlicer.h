#pragma once
#include "base/Object.h"
#include <vector>

class GBitmap;

/// Cuts a picture into the blocks of a sliding puzzle.
class SlidingPuzzleImageSlicer {
public:
    /// By column, then by row from the bottom.
    static std::vector<std::vector<Ref<GBitmap>>> GetSlices(const GBitmap& image, int blocksPerLine);
};
