#pragma once

class GUIElement;

/// Shows the ground that a building takes: the right one of the parts "grid2", "grid3" and "grid4", one for each height,
/// with as many of its cells as the building is wide. Gives the width that its picture has on that; 0: no such height.
double showBuildingGround(const GUIElement& card, int rows, int columns);
/// The badge of the region that a thing comes from; none below 1.
void showRegionBadge(const GUIElement& card, int badgeMark, double x);
