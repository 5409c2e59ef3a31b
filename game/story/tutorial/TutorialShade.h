#pragma once
#include "base/Object.h"
#include <string>

class Core;
class GUI;
class GUIElement;

/// Darkens the screen but for one control, so that only that can be tapped. Four dark fields lie around it and follow it.
class TutorialShade : public Object {
public:
    explicit TutorialShade(Core* core) : _core(core) {}
    /// An element that stands over the control and takes no taps: hands point at it. Null while the control is off the
    /// screen.
    GUIElement* show(GUIElement* control);
    void thin(); // what lies around the control has to be seen too
    void hide();
    void update(); // each frame

protected:
    void onDispose() override;

private:
    WeakRef<Core> _core;
    WeakRef<GUI> _gui;
    WeakRef<GUIElement> _control, _hole;
};
