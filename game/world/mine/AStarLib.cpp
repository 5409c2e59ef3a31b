#include "game/world/mine/AStarLib.h"
#include <algorithm>
#include <cstdlib>

constexpr int STEP = 10, LAST_MARK = 1'000'000'000;

AStarLib::AStarLib(int width, int height) : _width(std::max(0, width)), _height(std::max(0, height)) {
    size_t cells = size_t(_width) * size_t(_height);
    _walkability.resize(cells);
    _marks.resize(cells);
    _cost.resize(cells);
    _parent.resize(cells);
}

// Which of two equal items goes first decides among equally short ways: these comparisons are part of the game.

void AStarLib::rise(size_t slot, bool isNew) {
    while (slot > 1 && (isNew ? _open[slot].f <= _open[slot / 2].f : _open[slot].f < _open[slot / 2].f)) {
        std::swap(_open[slot], _open[slot / 2]);
        slot /= 2;
    }
}

void AStarLib::removeFirst() {
    _open[1] = _open.back();
    _open.pop_back();
    for (size_t slot = 1, next = 1;; slot = next) {
        if (2 * slot < _open.size() && _open[slot].f >= _open[2 * slot].f) next = 2 * slot;
        if (2 * slot + 1 < _open.size() && _open[next].f >= _open[2 * slot + 1].f) next = 2 * slot + 1;
        if (next == slot) return;
        std::swap(_open[slot], _open[next]);
    }
}

std::vector<int> AStarLib::findPath(int startX, int startY, int targetX, int targetY) {
    if (!isInside(startX, startY) || !isInside(targetX, targetY) || (startX == targetX && startY == targetY) ||
        isBlocked(targetX, targetY))
        return {};
    if (_mark > LAST_MARK) {
        std::fill(_marks.begin(), _marks.end(), 0);
        _mark = 0;
    }
    int open = _mark + 1, closed = _mark += 2, target = index(targetX, targetY);
    _open.assign(1, {});
    _open.push_back({startX, startY, 0});
    _cost[index(startX, startY)] = 0;
    while (_open.size() > 1) {
        Item parent = _open[1];
        int from = index(parent.x, parent.y);
        _marks[from] = closed;
        removeFirst();
        static constexpr int NEIGHBOURS[][2] = {{0, -1}, {-1, 0}, {1, 0}, {0, 1}};
        for (auto [dx, dy] : NEIGHBOURS) {
            int x = parent.x + dx, y = parent.y + dy;
            if (!isInside(x, y) || isBlocked(x, y)) continue;
            int cell = index(x, y), cost = _cost[from] + STEP;
            if (_marks[cell] == closed || (_marks[cell] == open && cost >= _cost[cell])) continue;
            bool isNew = _marks[cell] != open;
            _marks[cell] = open;
            _cost[cell] = cost;
            _parent[cell] = from;
            size_t slot = _open.size();
            if (isNew) _open.push_back({x, y, 0});
            else
                slot = size_t(
                    std::find_if(_open.begin() + 1, _open.end(), [&](const Item& i) { return i.x == x && i.y == y; }) -
                    _open.begin());
            _open[slot].f = cost + STEP * (std::abs(x - targetX) + std::abs(y - targetY));
            rise(slot, isNew);
        }
        if (_marks[target] != open) continue;
        std::vector<int> path;
        for (int cell = target; cell != index(startX, startY); cell = _parent[cell]) {
            path.push_back(cell / _width);
            path.push_back(cell % _width);
        }
        std::reverse(path.begin(), path.end());
        return path;
    }
    return {};
}
