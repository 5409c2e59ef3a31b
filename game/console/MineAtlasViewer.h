#pragma once
#include "engine/gui/GUIElement.h"

class Core;
class GMouseInput;
class GNode;

/// Shows testers the sheet of pictures that was made for the mine, over the screen they are at. It can be dragged.
class MineAtlasViewer : public Object {
public:
    explicit MineAtlasViewer(Core* core);
    bool isShown() const { return _shown; }

protected:
    void onDispose() override;

private:
    void show(Core* core);
    void createMinelement();
    void startMove(const GMouseInput& input);
    void moveElement(const GMouseInput& input);

    Ref<GUIElement> _element;
    WeakRef<GNode> _node;
    bool _shown = false;
    double _prevMousePosX, _prevMousePosY; // not a number while nothing is dragged
};
