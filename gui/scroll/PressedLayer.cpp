#include "gui/scroll/PressedLayer.h"
#include "engine/Engine.h"
#include "engine/input/GMouseInput.h"

PressedLayer::PressedLayer(const GMouseInput& press) {
    for (GCameraController* camera : Engine::instance().getCameras()) { // the last one is in front
        GPoint world = camera->screenToWorld(press.contextX, press.contextY);
        if (world.x == press.worldX && world.y == press.worldY) _camera = camera;
    }
}

GPoint PressedLayer::toWorld(const GMouseInput& input) const {
    return _camera ? _camera->screenToWorld(input.contextX, input.contextY) : GPoint{input.contextX, input.contextY};
}
