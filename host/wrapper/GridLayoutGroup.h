#pragma once
#include "host/wrapper/LayoutGroup.h"

/// Puts the children into a grid of equal cells and gives them the cell's size.
class GridLayoutGroup : public LayoutGroup {
public:
    static constexpr int Corner_UpperLeft = 0, Corner_UpperRight = 1, Corner_LowerLeft = 2, Corner_LowerRight = 3;
    static constexpr int Axis_Horizontal = 0, Axis_Vertical = 1; // fills rows, or columns
    static constexpr int Constraint_Flexible = 0, Constraint_FixedColumnCount = 1, Constraint_FixedRowCount = 2;

    double getSpacingX() const { return _spacingX; }
    double getSpacingY() const { return _spacingY; }
    double getCellSizeX() const { return _cellSizeX; }
    double getCellSizeY() const { return _cellSizeY; }
    int getStartCorner() const { return _startCorner; }
    int getStartAxis() const { return _startAxis; }
    int getConstraint() const { return _constraint; }
    int getConstraintCount() const { return _constraintCount; }
    void setSpacingX(double value) { set(_spacingX, value); }
    void setSpacingY(double value) { set(_spacingY, value); }
    void setCellSizeX(double value) { set(_cellSizeX, value); }
    void setCellSizeY(double value) { set(_cellSizeY, value); }
    void setStartCorner(int value) { set(_startCorner, value); }
    void setStartAxis(int value) { set(_startAxis, value); }
    void setConstraint(int value) { set(_constraint, value); }
    void setConstraintCount(int value) { set(_constraintCount, value); }

    void Invalidate() override;
    std::vector<const char*> prototypeValues() const override;

private:
    double _spacingX = 0, _spacingY = 0, _cellSizeX = 0, _cellSizeY = 0;
    int _startCorner = 0, _startAxis = 0, _constraint = 0, _constraintCount = 0;
};
