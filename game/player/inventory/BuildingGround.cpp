#include "game/player/inventory/BuildingGround.h"
#include "engine/gui/GUIElement.h"
#include <string>

double showBuildingGround(const GUIElement& card, int rows, int columns) {
    for (int height = 2; height <= 4; ++height)
        if (GUIElement* grid = card.getChildByName("grid" + std::to_string(height), true))
            grid->setVisible(height == rows);
    GUIElement* grid = card.getChildByName("grid" + std::to_string(rows), true);
    if (!grid) return 0;
    double cell = rows == 2 ? 97 : rows == 3 ? 81 : 62;
    grid->setAnchorX(cell * (4 - columns) * 0.5 - 10);
    for (int i = 0; i < grid->getChildCount(); ++i) grid->getChildAt(i)->setVisible(columns > i);
    return columns * (cell - 2);
}

void showRegionBadge(const GUIElement& card, int badgeMark, double x) {
    GUIElement* holder = card.getChildByName("region_badge_holder", true);
    if (!holder) return;
    holder->setVisible(badgeMark > 0);
    if (badgeMark < 1) return;
    holder->setAnchorX(x);
    holder->setPreferredWidth(100);
    holder->setPreferredHeight(100);
    holder->setState("region" + std::to_string(badgeMark));
}
