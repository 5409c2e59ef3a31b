/*
 * Packs rectangles into one page by keeping a list of free places, which may overlap one another.
 * packRectangles offers the pictures one by one to place, which picks a spot, cuts it out of the
 * free list and prunes the leftovers. If a picture doesn't fit and the page may still grow, the
 * page is enlarged and all are placed again from an empty one.
 */
#include "engine/textures/GMaxRectPacker.h"
#include <algorithm>
#include <numeric>

GMaxRectPacker::GMaxRectPacker(int maxWidth, int maxHeight, bool autoExpand)
    : _maxWidth(maxWidth), _maxHeight(maxHeight), _width(autoExpand ? 1 : maxWidth),
      _height(autoExpand ? 1 : maxHeight), _autoExpand(autoExpand) {}

namespace {

// Strict comparisons: rectangles that only share an edge don't overlap.
bool intersects(const GRectangle& a, const GRectangle& b) {
    return a.x < b.right() && b.x < a.right() && a.y < b.bottom() && b.y < a.bottom();
}

bool holds(const GRectangle& outer, const GRectangle& inner) {
    return inner.x >= outer.x && inner.y >= outer.y && inner.right() <= outer.right() &&
           inner.bottom() <= outer.bottom();
}

/// Takes the best free place: where the shorter rest is shortest.
bool place(std::vector<GRectangle>& free, int width, int height, GRectangle& placed) {
    double best = 1e18;
    for (const GRectangle& f : free) {
        if (f.width < width || f.height < height) continue;
        // For 30 x 40 in a free 100 x 50 the rests are 70 and 10, so it scores 10; on a tie the
        // earlier place stays.
        double rest = std::min(f.width - width, f.height - height);
        if (rest >= best) continue;
        best = rest;
        placed = {f.x, f.y, double(width), double(height)};
    }
    if (best == 1e18) return false;
    std::vector<GRectangle> next;
    for (const GRectangle& f : free) {
        if (!intersects(f, placed)) {
            next.push_back(f);
            continue;
        }
        // The strips around the cut may overlap, each spanning the full height or width. Cutting
        // 30 x 40 from the top left of 100 x 50 leaves 70 x 50 on the right and 100 x 10 below.
        if (placed.x > f.x) next.push_back({f.x, f.y, placed.x - f.x, f.height});
        if (placed.right() < f.right()) next.push_back({placed.right(), f.y, f.right() - placed.right(), f.height});
        if (placed.y > f.y) next.push_back({f.x, f.y, f.width, placed.y - f.y});
        if (placed.bottom() < f.bottom()) next.push_back({f.x, placed.bottom(), f.width, f.bottom() - placed.bottom()});
    }
    free.clear();
    for (size_t i = 0; i < next.size(); ++i) {
        // Drops what lies inside another place, since that one takes whatever fits here; of equal
        // ones the first stays.
        bool inside = false;
        for (size_t j = 0; j < next.size() && !inside; ++j)
            inside = i != j && holds(next[j], next[i]) && !(next[i] == next[j] && i < j);
        if (!inside) free.push_back(next[i]);
    }
    return true;
}

} // namespace

bool GMaxRectPacker::packRectangles(std::vector<GPackerRectangle>& rectangles, int padding, bool sort) {
    std::vector<size_t> order(rectangles.size());
    std::iota(order.begin(), order.end(), size_t(0));
    if (sort)
        std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) {
            return std::max(rectangles[a].width, rectangles[a].height) >
                   std::max(rectangles[b].width, rectangles[b].height);
        });
    while (true) {
        _free = {{0, 0, double(_width), double(_height)}};
        bool all = true;
        for (size_t i : order) {
            GPackerRectangle& r = rectangles[i];
            GRectangle placed;
            bool empty = r.width <= 0 || r.height <= 0; // takes no place
            r.packed = empty || place(_free, r.width + 2 * padding, r.height + 2 * padding, placed);
            if (r.packed) r.x = int(placed.x) + padding, r.y = int(placed.y) + padding;
            all = all && r.packed;
            // a larger page starts anew
            if (!all && _autoExpand && (_width < _maxWidth || _height < _maxHeight)) break;
        }
        if (all || !_autoExpand || (_width >= _maxWidth && _height >= _maxHeight)) return all;
        // Doubles the smaller side first: 1 x 1, 2 x 1, 2 x 2, 4 x 2. The last branch is reached
        // only with the height at its limit and the width still below its own.
        if (_width <= _height && _width < _maxWidth) _width = std::min(_maxWidth, _width * 2);
        else if (_height < _maxHeight) _height = std::min(_maxHeight, _height * 2);
        else _width = std::min(_maxWidth, _width * 2);
    }
}
