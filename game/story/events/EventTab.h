#pragma once
#include "base/Object.h"

class Core;
class EventScreen;
class GMouseInput;
class GUIElement;
class ScreenAssetWrapper;

/// One of the pages of the event screen. It fills its element when it is made, and names the handlers of its prototype.
class EventTab : public Object {
public:
    EventTab(EventScreen* screen, GUIElement* element);
    virtual void showTab();
    virtual void hideTab();
    virtual void update(double /*delta*/) {} // each frame while it is shown; milliseconds
    virtual void refresh() {} // the event has been bought
    virtual void fitScreen() {} // the window has another shape

protected:
    void onDispose() override;
    GUIElement* part(const char* name) const;
    Core* core() const;
    ScreenAssetWrapper* assets() const;
    WeakRef<EventScreen> _screen;
    Ref<GUIElement> _prototypeInstance;
};
