#include "host/minigames/SlidingPuzzleImageSlicer.h"
#include "engine/textures/GBitmap.h"
#include "host/minigames/PictureCutter.h"
#include <algorithm>

std::vector<std::vector<Ref<GBitmap>>> SlidingPuzzleImageSlicer::GetSlices(const GBitmap& image, int blocksPerLine) {
    std::vector<std::vector<Ref<GBitmap>>> slices{size_t(blocksPerLine)};
    int size = std::min(image.getWidth(), image.getHeight()) / blocksPerLine;
    auto edge = [size](double x, double y) { return PictureCutter::box(x, y, size, size, size * 0.07); };
    for (int x = 0; x < blocksPerLine; ++x)
        for (int y = 0; y < blocksPerLine; ++y)
            slices[size_t(x)].push_back(
                PictureCutter::cut(image, x * size, image.getHeight() - (y + 1) * size, size, size, edge));
    return slices;
}
