#pragma once
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"

class GMouseInput;
class GTexture;

/// Everything that the engine can show, on one screen: where to look when something is drawn wrongly, and an example of
/// how its parts are used.
class EngineScene : public Object {
public:
    EngineScene();
    void tap_handler(const GMouseInput& input); // named in the scene's prototype

protected:
    void onDispose() override;

private:
    void buildMine();
    void buildFigures();
    void buildPanel();
    void dragList(const GMouseInput& input);

    Ref<GNode> _node;
    Ref<GUIElement> _list; // moves behind its masked window
    bool _dragging = false;
    double _lastY = 0;
};
