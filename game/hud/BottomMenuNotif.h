#pragma once
#include "client/AbstractGameObject.h"
#include <string>

class GTweenStep;
class GUIElement;

/// A note that rolls up from behind the bottom menu, stays a while and fades. News that comes meanwhile takes its place
/// and stays as long again.
class BottomMenuNotif : public AbstractGameObject {
public:
    explicit BottomMenuNotif(GUIElement* element);
    void render(const std::string& icon, const std::string& text);   // a skin's id

protected:
    void dispose_protected() override;

private:
    void hold();
    void fade();
    void finished();
    WeakRef<GUIElement> _element;
    WeakRef<GTweenStep> _tween;
    double _anchorY = 0;                                   // hidden behind the menu
    enum { HIDDEN, ROLLS_UP, SHOWN } _state = HIDDEN;
};
