#include "engine/gui/GUI.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GPointer.h"
#include "engine/node/GNode.h"

static const Register<GUI, GComponent> registered("GUI");

void GUI::init() {
    Ref<GUIElement> root = make<GUIElement>();
    root->setName("root");
    root->setAnchorRight(1);
    root->setAnchorBottom(1);
    setRoot(root);
}

void GUI::setRoot(GUIElement* value) {
    if (_root) _root->_gui = nullptr;
    _root = value;
    if (!_root) return;
    _root->_gui = this;
    _root->setDirty();
}

void GUI::setBounds(const GRectangle& bounds) {
    if (_bounds == bounds) return;
    _bounds = bounds;
    if (_root) _root->setDirty();
}

void GUI::setUseNodePosition(bool value) {
    _useNodePosition = value;
    if (_root) _root->setDirty();
}

GRectangle GUI::getPlacedBounds() const {
    GRectangle placed = _bounds;
    if (GNode* node = getNode(); node && _useNodePosition) {
        placed.x += node->getWorldX();
        placed.y += node->getWorldY();
    }
    return placed;
}

void GUI::invalidate() {
    if (!_root) return;
    GRectangle placed = getPlacedBounds();
    if (!(placed == _placed)) _root->setDirty(); // its node moved
    _placed = placed;
    _root->layOut();
}

void GUI::render(GCamera& camera, bool useMatrix) {
    IGContext* context = Engine::instance().getContext();
    if (!_root || !context) return;
    invalidate();
    GNode& node = *getNode();
    _root->render(*context, {node.getWorldRed(), node.getWorldGreen(), node.getWorldBlue(), node.getWorldAlpha()});
}

void GUI::captureMouseInput(GMouseInput& input) {
    if (!_root) return;
    invalidate();
    GPointer::captureElement(*_root, input);
}

void GUI::onDispose() {
    if (_root) _root->dispose();
    _root = nullptr;
    GRenderable::onDispose();
}
