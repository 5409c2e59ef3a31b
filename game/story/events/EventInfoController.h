#pragma once
#include "game/screens/templates/MurroBehaviour.h"
#include <string>
#include <vector>

class RectTransform;
class ScrollView;
class Text;
namespace wrapper {
class Button;
}

/// One page that explains how something is played.
struct EventInfoData {
    std::string TitleLoca, DescLoca, Asset, AssetPath;
    bool ForceUpperCaseTitle = false, UseColorText = true;
};

/// Such a page on the screen.
class EventInfoItem : public MurroBehaviour {
public:
    WeakRef<::Text> TitleText; // may be missing
    WeakRef<::Text> Text;
    WeakRef<::Image> Image;
};

/// A dot below the pages. `ActiveImage` shows while it stands for the open one.
class InfoStepBehaviour : public MurroBehaviour {
public:
    WeakRef<::Image> ActiveImage;
};

/// What the pages need of the panel that they are in.
class IEventInfoBehaviour {
public:
    virtual ~IEventInfoBehaviour() = default;
    virtual wrapper::Button* NextButtonElement() = 0;
    virtual wrapper::Button* PrevButtonElement() = 0;
    virtual std::vector<WeakRef<RectTransform>> StepsArrayElement() = 0; // of what shows the dots' active state
    virtual ScrollView* ScrollElement() = 0;
    virtual std::vector<WeakRef<EventInfoItem>> ItemsElement() = 0;
    virtual MurroBehaviour* Parent() = 0; // loads the pictures
};

/// Turns the pages of a panel that explains a game: by its buttons, or by a swipe.
class EventInfoController : public Object {
public:
    EventInfoController(Core* core, IEventInfoBehaviour* view) : _core(core), _view(view) {}
    void Start(double elementWidth, const std::vector<EventInfoData>& data, bool setElementWidth = true);
    void Hide();
    void OnPrevClicked();
    void OnNextClicked();

private:
    void InvalidateButtons();
    void select(int index);
    void OnSnapIndexChanged(int index);
    void OnScrollStarted() { _scrolling = true; }
    void OnScrollFinished() { _scrolling = false; }

    int _selectedIndex = 0;
    bool _scrolling = false;
    WeakRef<Core> _core;
    IEventInfoBehaviour* _view; // owns it
};
