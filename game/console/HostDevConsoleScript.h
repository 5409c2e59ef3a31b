#pragma once
#include "game/console/HostDevConsoleElement.h"
#include "game/console/TesterOverlay.h"
#include <vector>

class GUI;
class GUIElement;

/// The testers' panel as it is seen and touched: buttons and fields over the whole screen, with pages of their own for a
/// login as another player and for the choice of a mine. What it can do is the console's.
class HostDevConsoleScript : public Object {
public:
    struct Choice {
        std::string id, text;
    };

    void Show(std::vector<HostDevConsoleElement> elements, const Callback<>& fakeLogoutAction,
              const Callback<const std::string&>& fakeLoginAction, const Callback<>& switchActiveAction);
    void SwitchActive(); // opens or closes it
    bool isActive() const { return bool(_panel); }
    bool readInput(); // each frame while it is open; true: the keys were its own
    TesterOverlay& getOverlay() { return *_overlay; }

    // Its pages
    void ShowFakeLoginScreen();
    void ShowTestMines(const std::vector<Choice>& mines, const Callback<const std::string&>& action);
    void ShowABTest(const std::string& text);

    // Switches that don't follow the finger but what they switch
    void ShowStats();
    void HideStats();
    void ToggleInGameConsole();
    void ShowInGameConsole();
    void ToggleMineTilePosition();

protected:
    void onDispose() override;

private:
    struct Button {
        HostDevConsoleElement data;
        WeakRef<GUIElement> element, label;
        double x = 0, y = 0;
    };
    std::vector<Button>& page() { return _page.empty() ? _elements : _page; }
    void openPage(std::vector<HostDevConsoleElement> elements);
    void build();
    void refresh();
    void click(double x, double y);
    void press(size_t index);
    void SetSelected(const char* text, bool value);
    void edit(int index); // a field of the page; -1: none
    void enter();

    Ref<TesterOverlay> _overlay = make<TesterOverlay>();
    std::vector<Button> _elements, _page; // the console's; those of a page that lies over them
    std::string _notice; // the page is a text
    Ref<GNode> _panel;
    WeakRef<GUI> _gui;
    Callback<> _fakeLogoutAction, _switchActiveAction;
    Callback<const std::string&> _fakeLoginAction;
    bool _closeNextUpdate = false;
    int _editing = -1;
    std::string _typed;
};
