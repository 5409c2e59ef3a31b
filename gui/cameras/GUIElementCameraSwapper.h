#pragma once
#include "base/Object.h"
#include <optional>

class GNode;
class GUI;
class GUIElement;
class IMurroCameraController;

/// Shows one element of a screen on another camera's layer, above the popups for example, without moving it on the
/// screen. Over there it hangs in a chain of empty copies of its ancestors, which give it the same place.
class GUIElementCameraSwapper : public Object {
public:
    /// `container` is the node under which the other layer's holder hangs.
    GUIElementCameraSwapper(GUIElement* element, IMurroCameraController* camera, int cameraGroup, GNode* container,
                            int elementAnchorXOffset = 0, int elementAnchorYOffset = 0);

    void swapToNewCamera();
    void swapBackToOldCamera();
    bool isSwapped() const { return _swapped; }
    void refreshPosition(); // after the layout of its ancestors changed
    void changeCameraOfSwappedElement(IMurroCameraController* camera, int cameraGroup);
    void changeElementAnchorOffset(std::optional<int> offsetX, std::optional<int> offsetY); // nothing: as it was
    void setMouseEnabled(bool value);
    /// With `revertSwap` the element goes home first; else it ends with the holder.
    void disposeSwapper(bool revertSwap);

private:
    void initGUI();
    void createElementStructure();
    void setHolderBounds();
    static void copyElementParameters(GUIElement& from, GUIElement& to);

    WeakRef<GUIElement> _element, _originalParent, _firstCreatedParent, _lastCreatedParent;
    WeakRef<IMurroCameraController> _camera;
    WeakRef<GNode> _container;
    WeakRef<GUI> _guiHolder;
    int _cameraGroup, _elementAnchorXOffset, _elementAnchorYOffset;
    double _rowShiftX = 0, _rowShiftY = 0; // the place that its row gave it
    Ref<GUIElement> _gap; // keeps that free
    int _originalIndex = -1; // among its parent's children
    bool _swapped = false;
};
