#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"

class BaseAssetsWrapper;
class GMouseInput;
class GUIElement;
class IMurroCameraController;

/// A list that the finger scrolls behind a window, all of it built at once. Its pictures load when it has come to rest.
class TeamList : public AbstractGameObject {
public:
    /// `area` takes the finger; `list` lies in the window that clips it.
    TeamList(GUIElement* area, GUIElement* list, IMurroCameraController* camera, BaseAssetsWrapper* pictures);

    GUIElement* getElement() const { return _list; }
    void scrollToStart();
    void scrollToEnd();
    void refresh(); // what it holds has changed
    void arrangeCards(double gap); // in lines, as many as fit beside each other
    bool isInView(const GUIElement* item) const; // at least half of it
    GCallback0 onScrolled;

protected:
    void dispose_protected() override;

private:
    void scrollMouseDown_handler(const GMouseInput& input);
    void dragControlleronUpdateFinished();
    double getContentHeight() const;
    double getWindowHeight() const;

    WeakRef<GUIElement> _area, _list;
    IMurroCameraController* _camera;
    WeakRef<BaseAssetsWrapper> _pictures;
    RunningTween _loadTimer;
};
