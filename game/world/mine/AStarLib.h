#pragma once
#include <cstddef>
#include <utility>
#include <vector>

/// A way over a floor: x, y, x, y .. without its start; empty when there is none.
using PathArray = std::vector<int>;

/// Finds shortest ways over a grid, from cell to cell without diagonals. Among equally short ones it always takes the
/// same, so that heroes walk as one expects.
class AStarLib {
public:
    AStarLib(int width = 80, int height = 60);

    /// 0: free. Anything else blocks; owners keep the causes as bits. Outside the grid: -1, and writing does nothing.
    int getWalkability(int x, int y) const { return isInside(x, y) ? _walkability[index(x, y)] : -1; }
    void setWalkability(int x, int y, int value) {
        if (isInside(x, y)) _walkability[index(x, y)] = value;
    }
    bool isInside(int x, int y) const { return x >= 0 && y >= 0 && x < _width && y < _height; }

    /// The cells after the start up to the target; empty also when none is needed.
    PathArray findPath(int startX, int startY, int targetX, int targetY);
    static inline bool ghostwalk = false; // testers walk through everything

private:
    struct Item {
        int x, y, f;
    };
    int index(int x, int y) const { return x + y * _width; }
    bool isBlocked(int x, int y) const { return !ghostwalk && _walkability[index(x, y)] != 0; }
    void rise(size_t slot, bool isNew);
    void removeFirst();

    // each search has a mark for open cells, and one for closed ones
    int _width, _height, _mark = 0;
    std::vector<int> _walkability, _marks, _cost, _parent;
    std::vector<Item> _open; // a heap from slot 1 on
};
