/*
 * Draws the testers' panel as a grid of cells and turns taps and keys into the callbacks of the
 * elements it was given. `Show` only stores the elements; `SwitchActive` builds or removes the
 * panel, and `readInput` then drives it each frame through `click`, `press` and, for fields,
 * `edit` and `enter`. A page opened by `openPage` lies over the console's own buttons, and
 * `page()` picks which of the two lists is drawn and touched. Closing is mostly delayed by
 * `_closeNextUpdate`, which calls the switch action handed to `Show`, so `Show` has to come first.
 */
#include "game/console/HostDevConsoleScript.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "host/device/HostDevice.h"
#include <algorithm>
#include <cmath>

namespace {

// A bit of its own, apart from the overlay's 1 << 18: the camera of each layer has just its own
// bit as mask, so neither draws the other's layer.
constexpr int CAMERA = 1 << 17;
constexpr double CELL_WIDTH = 440, LARGEST_CELL = 150, GAP = 22, TOP = 60, LEFT = 60;
constexpr const char *OFF = "btn_grey1", *ON = "btn_green1", *FIELD = "btn_blue1",
                     *LETTERS = "oswald_36_white_center_middle";
constexpr const char* NOTICE_LETTERS = "oswald_48_white_left_middle";

Ref<GUIElement> makeElement(const char* skin, double x, double y, double width, double height) {
    Ref<GUIElement> element = make<GUIElement>(GUISkinManager::getSkin(skin));
    element->setAnchorX(x);
    element->setAnchorY(y);
    element->setPreferredWidth(width);
    element->setPreferredHeight(height);
    element->setExpand(false);
    return element;
}

/// These show whether what they switch is on, however that came to be.
bool managesItself(const std::string& text) { return text == "CONSOLE" || text == "FPS" || text == "TILE POSITION"; }

} // namespace

void HostDevConsoleScript::Show(std::vector<HostDevConsoleElement> elements, const Callback<>& fakeLogoutAction,
                                const Callback<const std::string&>& fakeLoginAction,
                                const Callback<>& switchActiveAction) {
    _fakeLogoutAction = fakeLogoutAction;
    _fakeLoginAction = fakeLoginAction;
    _switchActiveAction = switchActiveAction;
    _elements.clear();
    // The list was passed by value, so moving out of it leaves the caller's elements alone.
    // Positions and elements on the screen are filled in by `build`.
    for (HostDevConsoleElement& element : elements) _elements.push_back({std::move(element), {}, {}});
}

void HostDevConsoleScript::SwitchActive() {
    // Page and notice go in both directions, so the panel opens with the console's own buttons. If
    // `build` gives up because the skins aren't there, `_panel` stays null and the next call tries
    // again.
    _page.clear();
    _notice.clear();
    edit(-1);
    if (_panel) {
        _panel->dispose();
        _panel = nullptr;
    } else build();
}

void HostDevConsoleScript::onDispose() {
    if (_panel) _panel->dispose();
    _overlay->dispose();
    Object::onDispose();
}

// What is seen

/// The cells are as high as the screen allows.
void HostDevConsoleScript::build() {
    if (!GUISkinManager::getSkin(OFF)) return; // the game isn't that far yet
    if (_panel) _panel->dispose();
    _panel = TesterOverlay::makeLayer("devConsole", CAMERA, _gui);
    GUIElement* root = _gui->getRoot();
    double width = TesterOverlay::width();
    root->addChild(makeElement("shade_black", 0, 0, width, TesterOverlay::HEIGHT));
    // GAP is added to the width because the last column needs none after it. A width of 2048 gives
    // (2048 - 120 + 22) / 462 = 4 columns, and 40 elements then fill (40 + 3) / 4 = 10 rows.
    size_t columns = std::max<size_t>(1, size_t((width - 2 * LEFT + GAP) / (CELL_WIDTH + GAP))),
           rows = (page().size() + columns - 1) / columns;
    // Ten rows give 1356 / 10 - 22 = 113.6 units each; up to seven rows reach the limit of 150.
    // Without rows the height is 0, which avoids a division by zero.
    double height = rows ? std::min(LARGEST_CELL, (TesterOverlay::HEIGHT - 3 * TOP) / double(rows) - GAP) : 0;
    for (size_t i = 0; i < page().size(); ++i) {
        Button& button = page()[i];
        // A gap still uses up its index and so its cell. Its `element` stays null, by which
        // `refresh` and `click` pass over it.
        if (button.data.text.empty()) continue;
        button.x = LEFT + double(i % columns) * (CELL_WIDTH + GAP);
        button.y = TOP + double(i / columns) * (height + GAP);
        Ref<GUIElement> element = makeElement(button.data.type == HostDevConsoleElement::INPUT ? FIELD : OFF, button.x,
                                              button.y, CELL_WIDTH, height);
        if (button.data.color >= 0) element->setColor(button.data.color);
        Ref<GUIElement> label = makeElement(LETTERS, 0, 0, CELL_WIDTH, height);
        element->addChild(label);
        root->addChild(element);
        button.element = element;
        button.label = label;
    }
    if (!_notice.empty()) {
        Ref<GUIElement> text =
            makeElement(NOTICE_LETTERS, LEFT, TOP + 200, width - 2 * LEFT, TesterOverlay::HEIGHT - 400);
        text->setModel(_notice);
        root->addChild(text);
    }
    refresh();
}

// Brings skins and texts in line with the data without building anew, so a change by `SetSelected`
// shows at the next call. An action may have closed the panel meanwhile, hence the check of
// `_panel`.
void HostDevConsoleScript::refresh() {
    for (size_t i = 0; i < page().size() && _panel; ++i) {
        Button& button = page()[i];
        if (!button.element) continue;
        if (button.data.selectable) button.element->setSkin(GUISkinManager::getSkin(button.data.selected ? ON : OFF));
        // The field being edited shows what was typed, with "_" as a cursor, in place of its
        // caption.
        button.label->setModel(int(i) == _editing ? _typed + "_" : button.data.text);
    }
}

// What is touched

/// The panel closes in the frame after the tap, so that the game below doesn't take the same one.
bool HostDevConsoleScript::readInput() {
    if (!_panel) return false;
    // The flag is cleared before the action runs, so one request closes the panel once.
    if (std::exchange(_closeNextUpdate, false)) {
        _switchActiveAction();
        return true;
    }
    // Taken before the taps: keys of the frame in which a field is opened are left out, and the
    // frame in which "return" closes it still counts as typing, so that key is reported as the
    // panel's own.
    bool typing = _editing >= 0;
    // A copy, since the actions run from within the loop and the device's list is not the panel's.
    const std::vector<HostDevice::PointerEvent> events = HostDevice::pointer;
    // Taps count on release. An action may close the panel, and further releases of the same frame
    // are then dropped. Positions change from pixels to units: on a screen 768 pixels high, 100
    // becomes 200.
    for (const HostDevice::PointerEvent& event : events)
        if (event.action == HostDevice::PointerEvent::RELEASE && _panel)
            click(event.x * TesterOverlay::pixel(), event.y * TesterOverlay::pixel());
    const std::vector<HostDevice::Keystroke> strokes = HostDevice::keys;
    for (const HostDevice::Keystroke& stroke : strokes) {
        // `enter` sets `_editing` to -1, so strokes after "return" in the same frame are
        // discarded.
        if (!typing || _editing < 0) break;
        if (stroke.key == "return") enter();
        else if (stroke.key != "backspace") _typed += stroke.text;
        else if (!_typed.empty()) _typed.pop_back();
    }
    refresh();
    return typing;
}

void HostDevConsoleScript::click(double x, double y) {
    for (size_t i = 0; i < page().size(); ++i) {
        const Button& button = page()[i];
        if (!button.element || x < button.x || x > button.x + CELL_WIDTH || y < button.y ||
            y > button.y + button.element->getPreferredHeight())
            continue;
        // Leave the loop at once: the action may replace the page, and `button` would then refer
        // to an element that is gone.
        return press(i);
    }
    _closeNextUpdate = true; // beside the buttons
}

// A tap on any button ends the typing and drops its text; a tap on the field in use only empties
// it. The position of a switch changes before its action runs, except for those that `SetSelected`
// keeps up to date. The action is copied because `openPage` destroys the elements of the page it
// replaces.
void HostDevConsoleScript::press(size_t index) {
    HostDevConsoleElement& element = page()[index].data;
    _typed.clear();
    edit(element.type == HostDevConsoleElement::INPUT ? int(index) : -1);
    if (element.selectable && !managesItself(element.text)) element.selected = !element.selected;
    const Callback<> action = element.action; // it may open another page
    action();
}

// `_editing` is an index into `page()`, so whoever replaces the page must call this with -1. That
// case returns before the page is read, which is why it also works after `_page` was cleared. The
// keyboard gets the field's rectangle in pixels, hence the divisions.
void HostDevConsoleScript::edit(int index) {
    if (index == _editing) return;
    _editing = index;
    if (index < 0) return HostDevice::showKeyboard(false);
    const Button& field = page()[size_t(index)];
    double pixel = TesterOverlay::pixel();
    HostDevice::showKeyboard(true, {field.x / pixel, field.y / pixel, CELL_WIDTH / pixel,
                                    field.element ? field.element->getPreferredHeight() / pixel : 0});
}

// Needs an open field. The action is copied and the field closed before the action runs, because
// it may open another page. Typing "42" and "return" leaves `_typed` empty and calls the action
// with "42".
void HostDevConsoleScript::enter() {
    const Callback<const std::string&> action = page()[size_t(_editing)].data.input_action;
    edit(-1);
    const std::string typed = std::exchange(_typed, "");
    action(typed);
}

// Pages

void HostDevConsoleScript::openPage(std::vector<HostDevConsoleElement> elements) {
    _page.clear();
    edit(-1);
    for (HostDevConsoleElement& element : elements) _page.push_back({std::move(element), {}, {}});
    build();
}

void HostDevConsoleScript::ShowFakeLoginScreen() {
    auto close = bind(this, [this] { _closeNextUpdate = true; });
    openPage({{.type = HostDevConsoleElement::INPUT, .text = "player id+enter", .input_action = _fakeLoginAction},
              {.type = HostDevConsoleElement::BUTTON, .text = "LOGOUT", .action = _fakeLogoutAction},
              {.type = HostDevConsoleElement::BUTTON, .text = "CANCEL", .action = close}});
}

void HostDevConsoleScript::ShowTestMines(const std::vector<Choice>& mines, const Callback<const std::string&>& action) {
    std::vector<HostDevConsoleElement> elements;
    // Each button captures its own copy of the id and the action, since it is tapped long after
    // `mines` may have gone.
    for (const Choice& mine : mines)
        elements.push_back({.type = HostDevConsoleElement::BUTTON,
                            .text = mine.text,
                            .action = bind(this, [action, id = mine.id] { action(id); })});
    elements.push_back({.type = HostDevConsoleElement::BUTTON, .text = "CANCEL", .action = bind(this, [this] {
                                                                                     _closeNextUpdate = true;
                                                                                 })});
    openPage(std::move(elements));
}

void HostDevConsoleScript::ShowABTest(const std::string& text) {
    // Set before the page opens, because `build` draws the notice.
    _notice = text;
    openPage({{.type = HostDevConsoleElement::BUTTON, .text = "CLOSE", .action = bind(this, [this] {
                                                                           _closeNextUpdate = true;
                                                                       })}});
}

// Switches

void HostDevConsoleScript::SetSelected(const char* text, bool value) {
    for (Button& button : _elements)
        if (button.data.text == text) button.data.selected = value;
}

void HostDevConsoleScript::ShowStats() {
    _overlay->setStatsVisible(true);
    SetSelected("FPS", true);
}

void HostDevConsoleScript::HideStats() {
    _overlay->setStatsVisible(false);
    SetSelected("FPS", false);
}

void HostDevConsoleScript::ToggleInGameConsole() {
    // The new state comes from the overlay and not from the button, so both agree even if the log
    // was opened by `ShowInGameConsole`.
    _overlay->setConsoleVisible(!_overlay->isConsoleVisible());
    SetSelected("CONSOLE", _overlay->isConsoleVisible());
}

void HostDevConsoleScript::ShowInGameConsole() {
    _overlay->setConsoleVisible(true);
    SetSelected("CONSOLE", true);
}

void HostDevConsoleScript::ToggleMineTilePosition() {
    _overlay->setTilePositionVisible(!_overlay->isTilePositionVisible());
    SetSelected("TILE POSITION", _overlay->isTilePositionVisible());
}
