#pragma once
#include "client/AbstractGameObject.h"
#include <string>

class GUIElement;

/// Changes screens. Only what flying rewards ask of it is here yet.
class ScreenManager : public AbstractGameObject {
public:
    /// The counter that such an item flies to; null: none is on the screen.
    GUIElement* getDecalTargetElement(const std::string& /*type*/, int /*id*/, bool /*allowBottomMenuTargets*/ = false) { return nullptr; }
    void onEndDecal(GUIElement* /*target*/) {}
};
