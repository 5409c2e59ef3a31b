/*
 * Tries page sizes from the smallest area upwards until the packer accepts one. Sizes too narrow,
 * too low or too small in area for the padded pictures are dropped first, so that the costly
 * packing runs only where it can succeed.
 */
#include "desk/art/SmallestPage.h"
#include <algorithm>

SmallestPage::SmallestPage(std::vector<GPackerRectangle>& places, int padding) {
    constexpr int LARGEST = 2048, STEP = 64;
    int needed = 0, widest = 0, highest = 0;
    for (const GPackerRectangle& place : places) {
        int across = place.width + 2 * padding, down = place.height + 2 * padding;
        needed += across * down;
        widest = std::max(widest, across);
        highest = std::max(highest, down);
    }
    std::vector<std::pair<int, int>> sizes;
    for (int across = STEP; across <= LARGEST; across += STEP)
        for (int down = STEP; down <= LARGEST; down += STEP)
            if (across >= widest && down >= highest && across * down >= needed) sizes.emplace_back(across, down);
    // Equal areas keep the order of the loops above, so 64 by 128 is tried before 128 by 64.
    std::stable_sort(sizes.begin(), sizes.end(),
                     [](const auto& a, const auto& b) { return a.first * a.second < b.first * b.second; });
    for (const auto& [across, down] : sizes) {
        if (!GMaxRectPacker(across, down, false).packRectangles(places, padding)) continue;
        width = across;
        height = down;
        return;
    }
}
