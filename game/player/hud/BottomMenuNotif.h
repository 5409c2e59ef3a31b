#pragma once
#include "client/AbstractGameObject.h"
#include "engine/tween/RunningTween.h"

class GUIElement;

/// A note that rolls up from behind the bottom menu, stays a while and fades. News that comes meanwhile takes its place
/// and stays as long again. A subclass fills it in `render_protected`.
class BottomMenuNotif : public AbstractGameObject {
public:
    BottomMenuNotif(GUIElement* element, double rollUp); // by so much
    void render();

protected:
    virtual void render_protected() {}
    void dispose_protected() override;
    WeakRef<GUIElement> _element;

private:
    void hold();
    void fade();
    void finished();
    RunningTween _tween;
    double _anchorY, _anchorY_offset; // at rest, and from there to where it is read
    enum { HIDDEN, ROLLS_UP, SHOWN } _state = HIDDEN;
};
