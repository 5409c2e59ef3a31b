#pragma once
#include "engine/components/GComponent.h"
#include <string>

class GUIElement;

/// Changes screens. Only what popups and flying rewards ask of it is here yet.
class ScreenManager : public GComponent {
public:
    /// The counter that such an item flies to; null: none is on the screen.
    GUIElement* getDecalTargetElement(const std::string& /*type*/, int /*id*/, bool /*allowBottomMenuTargets*/ = true) { return nullptr; }
    void onEndDecal(GUIElement* /*target*/) {}
    void hideAllTextInputs() {}
    void restoreTextInputs() {}
};
