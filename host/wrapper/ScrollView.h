#pragma once
#include "gui/scroll/SlideController2.h"
#include "host/wrapper/Component.h"

class GMouseInput;
class IMurroCameraController;
class LinearLayoutGroup;

/// The bar of a scroll view; it sits on the bar's track.
class ScrollBar : public Component {
public:
    WeakRef<RectTransform> Handle;
    bool AutoHide = false;
    std::vector<const char*> prototypeValues() const override { return {"enabled", "Handle", "AutoHide"}; }
};

/// A scroll list, along one axis. Short lists simply have their items below the content. Long ones go into pool mode:
/// the screen gives the sizes, and shows, places and hides items when it is told.
///
///     _scroll->SetPoolMode();
///     _scroll->InvalidateCallback()->add(bind(this, &RankingTab::onItem));       // index, hide, anchor
///     _scroll->SetItemSizes(std::vector<int>(ranking.size(), 120));
///
/// `onItem` takes an item from a pool, fills it, and calls `AddItem` and `SetElementPosition`; for a hidden one
/// `RemoveItem`, and back into the pool.
class ScrollView : public UIBehaviour, public IUpdate {
public:
    WeakRef<RectTransform> content, viewport; // the content lies in the viewport
    WeakRef<ScrollBar> VerticalScrollbar, HorizontalScrollbar;
    WeakRef<HostObject> controller; // templates carry it
    bool vertical = false; // else it scrolls sideways
    bool horizontal = false; // pool mode: the content's width follows the items
    bool isClampedMovement() const { return _clampedMovement; }
    void setClampedMovement(bool value); // stops at the ends instead of stretching
    bool isInertia() const { return _inertia; }
    void setInertia(bool value);

    // Input: none without a camera
    void SetUiCamera(IMurroCameraController* camera);
    void SetInteractable(bool value) { _interactable = value; }
    void SetStopAutoScrollOnDrag(bool value);
    void SetSnapMode(bool value, bool snapImmediatlyAfterDrag = false);

    // Items
    void SetPoolMode();
    event::Signal3<int, bool, int>* InvalidateCallback() const; // null before the view awakes
    void SetItemSizes(const std::vector<int>& sizes);
    int MeasureItems(); // those that lie in it, each as long as it is now: their length together
    void AddItem(GUIElement* element);
    void RemoveItem(GUIElement* element);
    void SetElementPosition(Component* element, int anchor); // pool mode only
    void IvalidateScrollItems(); // their data changed
    void InvalidateLayouts();
    void InvalidateViewPort(); // the viewport's size did
    /// A new view gets its size with the first frame: `then` fills it, or goes to an item.
    void WhenSized(const Callback<>& then);

    // Where it stands; align 0 start, 1 centre, 2 end
    void SetToStart();
    void SetToEnd();
    void SetToIndex(int index, int align = 0);
    void ScrollToIndex(int index, int align = 0, int speed = 500);
    void ScrollToEnd(double seconds = 1);
    void SetLeftPadding(int value);
    void SetRightPadding(int value);
    int GetStartPadding() const;
    int GetEndPadding() const;
    SlideController2* getScrollController() const { return _scrollController; }

    void Update(double deltaMilliseconds) override; // its window may have got another size
    void Invalidate() override;
    std::vector<const char*> prototypeValues() const override;

protected:
    void Awake() override;
    void Start() override;
    void OnDestroy() override;

private:
    void OnScrollMouseDown(const GMouseInput& input);
    double windowLength() const;
    std::vector<LinearLayoutGroup*> groups() const; // on the content

    Ref<SlideController2> _scrollController;
    WeakRef<GUIElement> _list;
    WeakRef<IMurroCameraController> _uiCamera;
    int _window = 0; // its length, as it was last told
    bool _clampedMovement = false, _inertia = false, _poolMode = false, _interactable = true;
};
