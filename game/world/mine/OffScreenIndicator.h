#pragma once
#include "base/Callback.h"
#include "base/Object.h"

class Button;
class Core;
class GUI;
class GUIElement;

/// While the hero is off the screen, a badge at its edge points at him. A tap on it brings him back into view.
class OffScreenIndicator : public Object {
public:
    OffScreenIndicator(Core* core, const Callback<>& onClick);
    /// How far he is from the middle of the screen, in units of the menus.
    void show(double x, double y);
    void hide();
    void setMouseEnabled(bool value);

protected:
    void onDispose() override;

private:
    WeakRef<GUI> _gui;
    Ref<GUIElement> _indicator, _background;
    Ref<Button> _button;
};
