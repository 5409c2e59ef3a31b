#pragma once
#include "engine/GCallback.h"
#include "game/screens/templates/MurroBehaviour.h"

class RectTransform;
class Text;
namespace wrapper {
class Button;
}

/// A page behind a tab.
class TabBehaviour : public MurroBehaviour {
public:
    WeakRef<MurroBehaviour> ParentBehaviour; // the screen or popup that it belongs to
    virtual void Show();
    virtual void Hide();
    virtual void OnParentClosed() {}
    virtual void Update2PerSecond() {}
    virtual void RefreshNotch() {}
};

/// The button of a tab, with one look while it is open and another one else.
class TabButtonBehaviour : public UIBehaviour {
public:
    WeakRef<wrapper::Button> Button;
    WeakRef<RectTransform> DefaultState, SelectedState;
    WeakRef<Text> DefaultText, SelectedText; // the label in each look
    WeakRef<Image> NotifIcon; // a badge, which the screen shows and fills
    WeakRef<Text> NotifText;
    GCallback1<TabButtonBehaviour*> OnClickedSignal;
    void OnClick() { OnClickedSignal.dispatch(this); } // templates name it
    void SetSelected(bool value);
    bool isSelected() const { return _selected; }
    void SetText(const std::string& text);

private:
    bool _selected = false;
};

/// A screen or popup with tabs: as many buttons as pages, in the same order.
class ITabsBehaviour {
public:
    virtual ~ITabsBehaviour() = default;
    virtual std::vector<TabBehaviour*> getTabsArrayElement() const = 0;
    virtual std::vector<TabButtonBehaviour*> getTabsButtonsElement() const = 0;
    virtual bool IsTabInteractable() const { return true; } // may the player change the tab now?
    virtual MurroBehaviour* getParent() = 0;
};

/// The tabs that a screen's or popup's template names.
class TemplateTabs : public ITabsBehaviour {
public:
    std::vector<WeakRef<TabButtonBehaviour>> TabsButtons;
    std::vector<WeakRef<TabBehaviour>> TabsArray;
    std::vector<TabBehaviour*> getTabsArrayElement() const override { return {TabsArray.begin(), TabsArray.end()}; }
    std::vector<TabButtonBehaviour*> getTabsButtonsElement() const override {
        return {TabsButtons.begin(), TabsButtons.end()};
    }
};

/// Opens the page of the tab that is clicked and closes the others. The screen makes it when it awakes, and passes on
/// to it what the pages have to hear.
class TabsController : public Object {
public:
    explicit TabsController(ITabsBehaviour* view);
    void Start(int startIndex = 1, const std::vector<std::string>& labels = {}); // opens that tab, counted from 1
    void OnTabClickedHandler(TabButtonBehaviour* clickedTab);
    void RefreshNotch();
    void Update2PerSecond();
    GCallback1<int> OnTabClicked; // the tab that was opened, counted from 1

protected:
    void onDispose() override; // when the screen hides

private:
    std::vector<TabBehaviour*> pages() const;
    std::vector<TabButtonBehaviour*> buttons() const;
    WeakRef<ITabsBehaviour> _view;
};
