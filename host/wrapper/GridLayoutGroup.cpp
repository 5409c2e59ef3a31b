#include "host/wrapper/GridLayoutGroup.h"
#include "base/Register.h"
#include <algorithm>

static const Register<GridLayoutGroup, LayoutGroup> registered("GridLayoutGroup", [](auto& c) {
    using T = GridLayoutGroup;
    c.property("spacingX", &T::getSpacingX, &T::setSpacingX);
    c.property("spacingY", &T::getSpacingY, &T::setSpacingY);
    c.property("cellSizeX", &T::getCellSizeX, &T::setCellSizeX);
    c.property("cellSizeY", &T::getCellSizeY, &T::setCellSizeY);
    c.property("startCorner", &T::getStartCorner, &T::setStartCorner);
    c.property("startAxis", &T::getStartAxis, &T::setStartAxis);
    c.property("constraint", &T::getConstraint, &T::setConstraint);
    c.property("constraintCount", &T::getConstraintCount, &T::setConstraintCount);
});

std::vector<const char*> GridLayoutGroup::prototypeValues() const {
    return {"enabled",     "paddingLeft", "paddingRight", "paddingTop",     "paddingBottom",
            "spacingX",    "spacingY",    "cellSizeX",    "cellSizeY",      "childAlignment",
            "startCorner", "startAxis",   "constraint",   "constraintCount"};
}

namespace {

/// How many cells fit; cells of no size fit as often as there are any.
int cellsIn(double room, double cell, double spacing, int most) {
    if (cell > room) return 0;
    return cell + spacing > 0 ? int((room - cell) / (cell + spacing)) + 1 : most;
}

} // namespace

void GridLayoutGroup::Invalidate() {
    LayoutGroup::Invalidate();
    std::vector<RectTransform*> children = laidOutChildren();
    int count = int(children.size());
    if (!count) return;
    double width = getRectTransform()->getRectW() - _paddingLeft - _paddingRight,
           height = getRectTransform()->getRectH() - _paddingTop - _paddingBottom;
    int across = cellsIn(width, _cellSizeX, _spacingX, count), down = cellsIn(height, _cellSizeY, _spacingY, count);

    // The length of a line: a row's, or a column's.
    bool rows = _startAxis == Axis_Horizontal;
    int line = rows ? across : down, fixed = std::max(1, _constraintCount);
    if (_constraint != Constraint_Flexible) {
        bool ofLine = rows == (_constraint == Constraint_FixedColumnCount);
        line = ofLine ? fixed : _constraintCount < 1 ? 1 : (count + fixed - 1) / fixed;
    }
    line = std::max(1, line);
    int lines = (count + line - 1) / line, longest = std::min(line, count);
    int columns = rows ? longest : lines, usedRows = rows ? lines : longest;

    double usedWidth = _cellSizeX * columns + _spacingX * (columns - 1),
           usedHeight = _cellSizeY * usedRows + _spacingY * (usedRows - 1);
    double left = _paddingLeft + (width - usedWidth) * columnOf(_childAlignment) / 2 + _cellSizeX / 2;
    double top = _paddingTop + (height - usedHeight) * rowOf(_childAlignment) / 2 + _cellSizeY / 2;
    for (int i = 0; i < count; ++i) {
        int x = rows ? i % line : i / line, y = rows ? i / line : i % line;
        if (_startCorner == Corner_UpperRight || _startCorner == Corner_LowerRight) x = across - 1 - x;
        if (_startCorner == Corner_LowerLeft || _startCorner == Corner_LowerRight) y = down - 1 - y;
        _supressChangedCallback = true;
        children[i]->setAnchorAlignment(TextAnchor::UpperLeft);
        children[i]->setSizeDeltaX(_cellSizeX);
        children[i]->setSizeDeltaY(_cellSizeY);
        place(*children[i], left + x * (_cellSizeX + _spacingX), -(top + y * (_cellSizeY + _spacingY)));
    }
}
