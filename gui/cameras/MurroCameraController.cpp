#include "base/Register.h"
#include "engine/node/GNode.h"
#include "gui/cameras/IMurroCameraController.h"

static const Register<DummyMurroCameraController, GCameraController> registered("DummyMurroCameraController");

namespace {
const Class* chosen = nullptr;
}

const Class& MurroCameraController::instanceClass() {
    return chosen ? *chosen : Class::of<DummyMurroCameraController>();
}
void MurroCameraController::setInstanceClass(const Class& value) { chosen = &value; }

IMurroCameraController* MurroCameraController::create(const std::string& nodeName) {
    return dynamic_cast<IMurroCameraController*>(GNode::createWithComponent(instanceClass(), nodeName));
}

void DummyMurroCameraController::captureMouseInput(GMouseInput& input) {
    if (_enabled) GCameraController::captureMouseInput(input);
}

void DummyMurroCameraController::setZoomForce(double value) {
    GCamera& camera = getContextCamera();
    camera.scaleX = camera.scaleY = value;
}
