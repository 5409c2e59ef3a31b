#include "gui/cameras/GUIElementCameraSwapper.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>
#include <utility>

GUIElementCameraSwapper::GUIElementCameraSwapper(GUIElement* element, IMurroCameraController* camera, int cameraGroup,
                                                 GNode* container, int elementAnchorXOffset, int elementAnchorYOffset)
    : _element(element), _camera(camera), _container(container), _cameraGroup(cameraGroup),
      _elementAnchorXOffset(elementAnchorXOffset), _elementAnchorYOffset(elementAnchorYOffset) {}

void GUIElementCameraSwapper::setHolderBounds() {
    if (!_guiHolder || !_camera) return;
    const GViewport& viewport = _camera->getViewport();
    _guiHolder->setBounds(viewport.getVisibleBounds());
}

void GUIElementCameraSwapper::initGUI() {
    if (!_camera || !_container || !_element || _guiHolder) return;
    _guiHolder = GNode::createWithComponent<GUI>("cameraSwapper");
    GNode* node = _guiHolder->getNode();
    node->setCameraGroup(_cameraGroup);
    node->setMouseEnabled(true);
    node->setMouseChildren(true);
    _guiHolder->getRoot()->setVisible(true);
    setHolderBounds();
    _container->addChild(node);
}

void GUIElementCameraSwapper::createElementStructure() {
    initGUI();
    if (!_guiHolder) return;
    _originalParent = _element->getParent();
    _firstCreatedParent = _lastCreatedParent = nullptr;
    Ref<GUIElement> below;
    for (GUIElement* ancestor = _originalParent; ancestor && ancestor->getName() != "root";
         ancestor = ancestor->getParent()) {
        Ref<GUIElement> copy = make<GUIElement>();
        copyElementParameters(*ancestor, *copy);
        if (below) copy->addChild(below);
        else _firstCreatedParent = copy;
        below = copy;
    }
    _lastCreatedParent = below;
    if (below) _guiHolder->getRoot()->addChild(below);
}

void GUIElementCameraSwapper::copyElementParameters(GUIElement& from, GUIElement& to) {
    to.setAnchorX(from.getAnchorX());
    to.setAnchorY(from.getAnchorY());
    to.setPreferredWidth(from.getPreferredWidth());
    to.setPreferredHeight(from.getPreferredHeight());
    to.setPivotAlign(from.getPivotAlign());
    to.setAnchorAlign(from.getAnchorAlign());
    if (from.getAnchorAlign() == GUIAlignType::NONE) {
        to.setAnchorBottom(from.getAnchorBottom());
        to.setAnchorTop(from.getAnchorTop());
        to.setAnchorRight(from.getAnchorRight());
        to.setAnchorLeft(from.getAnchorLeft());
    }
    // Stretched ancestors lie where they do by their insets too.
    to.setLeft(from.getLeft());
    to.setTop(from.getTop());
    to.setRight(from.getRight());
    to.setBottom(from.getBottom());
    to.setPivotX(from.getPivotX());
    to.setPivotY(from.getPivotY());
    to.setName(from.getName());
}

void GUIElementCameraSwapper::swapToNewCamera() {
    if (!_camera || !_container || !_element)
        return MurroError::info("GUIElementCameraSwapper.swapToNewCamera already disposed?!");
    if (_swapped) return MurroError::info("GUIElementCameraSwapper.swapToNewCamera already swapped!");
    if (!_firstCreatedParent) createElementStructure();
    if (!_firstCreatedParent) return MurroError::info("GUIElementCameraSwapper.swapToNewCamera creation failed");
    double x = _element->getWorldLeft(), y = _element->getWorldTop(), width = _element->getFinalWidth(),
           height = _element->getFinalHeight();
    bool isInRow = _originalParent && _originalParent->getLayout();
    _originalIndex = _originalParent ? _originalParent->getChildIndex(_element) : -1;
    _firstCreatedParent->addChild(_element);
    // In a row it lay where its neighbours left room: it stays there, and they don't close up.
    _rowShiftX = isInRow ? x - _element->getWorldLeft() : 0;
    _rowShiftY = isInRow ? y - _element->getWorldTop() : 0;
    if (isInRow) {
        _gap = make<GUIElement>();
        _gap->setPreferredWidth(width);
        _gap->setPreferredHeight(height);
        _originalParent->addChildAt(_gap, _originalIndex);
    }
    _element->setAnchorX(_element->getAnchorX() + _rowShiftX + _elementAnchorXOffset);
    _element->setAnchorY(_element->getAnchorY() + _rowShiftY + _elementAnchorYOffset);
    _swapped = true;
}

void GUIElementCameraSwapper::swapBackToOldCamera() {
    if (!_originalParent || !_element)
        return MurroError::info("GUIElementCameraSwapper.swapBackToOldCamera already not disposed?!");
    if (!_swapped) return MurroError::info("GUIElementCameraSwapper.swapBackToOldCamera already not swapped!");
    _element->setAnchorX(_element->getAnchorX() - _rowShiftX - _elementAnchorXOffset);
    _element->setAnchorY(_element->getAnchorY() - _rowShiftY - _elementAnchorYOffset);
    if (Ref<GUIElement> gap = std::exchange(_gap, nullptr)) gap->dispose();
    // rows keep their order
    if (_originalIndex >= 0)
        _originalParent->addChildAt(_element, std::min(_originalIndex, _originalParent->getChildCount()));
    else _originalParent->addChild(_element);
    _swapped = false;
}

void GUIElementCameraSwapper::refreshPosition() {
    GUIElement *copy = _firstCreatedParent, *original = _originalParent;
    if (!copy || !original) {
        auto text = [](bool value) { return std::string(value ? "true" : "false"); };
        return MurroError::warning("GUIElementCameraSwapper.refreshPosition",
                                   "parents null! (_firstCreatedParent == null) " + text(!copy) +
                                       " (_originalParent == null) " + text(!original));
    }
    GUIElement* root = _guiHolder ? _guiHolder->getRoot() : nullptr;
    for (; copy && copy != root && original; copy = copy->getParent(), original = original->getParent())
        copyElementParameters(*original, *copy);
}

void GUIElementCameraSwapper::changeCameraOfSwappedElement(IMurroCameraController* camera, int cameraGroup) {
    if (camera == _camera.get() && cameraGroup == _cameraGroup) return;
    _camera = camera;
    _cameraGroup = cameraGroup;
    if (_guiHolder) _guiHolder->getNode()->setCameraGroup(cameraGroup);
    setHolderBounds();
}

void GUIElementCameraSwapper::changeElementAnchorOffset(std::optional<int> offsetX, std::optional<int> offsetY) {
    if (offsetX && *offsetX != _elementAnchorXOffset) {
        if (_swapped && _element) _element->setAnchorX(_element->getAnchorX() - _elementAnchorXOffset + *offsetX);
        _elementAnchorXOffset = *offsetX;
    }
    if (offsetY && *offsetY != _elementAnchorYOffset) {
        if (_swapped && _element) _element->setAnchorY(_element->getAnchorY() - _elementAnchorYOffset + *offsetY);
        _elementAnchorYOffset = *offsetY;
    }
}

void GUIElementCameraSwapper::setMouseEnabled(bool value) {
    if (GNode* node = _guiHolder ? _guiHolder->getNode() : nullptr) node->setMouseEnabled(value);
}

void GUIElementCameraSwapper::disposeSwapper(bool revertSwap) {
    if (revertSwap && _swapped) swapBackToOldCamera();
    if (GNode* node = _guiHolder ? _guiHolder->getNode() : nullptr) node->dispose();
    dispose();
}
