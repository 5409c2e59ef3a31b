#include "game/screens/utils/Cells.h"
#include "engine/gui/GUIElement.h"
#include "game/media/assets/ScreenAssetWrapper.h"

std::vector<GUIElement*> showCells(GUIElement& list, size_t count, ScreenAssetWrapper& assets,
                                   const std::string& prototype) {
    while (size_t(list.getChildCount()) < count) list.addChild(assets.createGUIElement(prototype));
    std::vector<GUIElement*> cells;
    for (int i = 0; i < list.getChildCount(); ++i) {
        bool isShown = size_t(i) < count;
        list.getChildAt(i)->setVisible(isShown);
        if (isShown) cells.push_back(list.getChildAt(i));
    }
    return cells;
}
