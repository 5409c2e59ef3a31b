#pragma once
#include "engine/GCallback.h"
#include "engine/components/GComponent.h"
#include <string>

class Core;
class GTextFormat;
class GUI;
class GUIElement;
class IMurroCameraController;

/// What somebody says, over his head and inside the view.
class NpcDialogBubble : public GComponent {
public:
    void setup(Core* core, int npcRows); // how tall he is
    void showText(int location, const std::string& text); // Npc's locations
    void onStartHide(); // before it fades
    void removeDialog();
    GUIElement* getElement() const { return _dialogElement; }
    GCallback0 onTapped; // by who has read it

private:
    void place();
    IMurroCameraController* getCamera() const;

    WeakRef<GUI> _ui;
    WeakRef<GUIElement> _dialogElement;
    Ref<GTextFormat> _defaultFormat;
    WeakRef<Core> _core;
    int _location = 0;
    double _begin = 0; // as of Clock::sinceStart
};
