#include "engine/input/GPointer.h"
#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/context/IGContext.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GFocusManager.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

namespace {

using Path = std::vector<WeakRef<Object>>;
constexpr double FOREVER = std::numeric_limits<double>::infinity();

struct State {
    Path collecting; // while cameras are asked
    Path over; // what the pointer is on, innermost first
    Path pressed; // what met the press
    WeakRef<Object> meant; // of these, the innermost that takes taps
    // that showed what was hit now, what `over` holds, and what met the press
    WeakRef<GCameraController> camera, overCamera, pressedOn;
    double x = 0, y = 0, pressedX = 0, pressedY = 0;
    bool inside = false, down = false;
    bool dragging = false;
    bool forgotten = false; // the finger rests still, but its press counts for nothing
    bool unfocused = false; // this press, or the last one, took the keyboard from somebody
    WeakRef<Object> tapped; // last, there and so many milliseconds ago
    double tappedX = 0, tappedY = 0, sinceTap = FOREVER;
    std::optional<std::string> tappedAddress; // none: he may go on with whatever comes there
    bool hurried = false;
};
State state;

bool holds(const Path& path, const WeakRef<Object>& target) {
    return std::any_of(path.begin(), path.end(), [&](const WeakRef<Object>& o) { return o.isSame(target); });
}

bool takesTaps(Object* target) {
    auto* element = dynamic_cast<GUIElement*>(target);
    if (element)
        return element->hasMouseListeners() &&
               (element->onMouseUp().hasListeners() || element->onMouseClick().hasListeners());
    auto* node = dynamic_cast<GNode*>(target);
    auto listens = [node](const char* type) {
        auto* list = node ? node->getMouseListeners(type) : nullptr;
        return list && list->hasListeners();
    };
    return listens(GMouseInput::UP) || listens(GMouseInput::CLICK);
}

/// Who slides from a button onto the panel that holds it has thought better of it: only the innermost one counts.
WeakRef<Object> findMeant(const Path& path) {
    auto found = std::find_if(path.begin(), path.end(), [](const WeakRef<Object>& o) { return takesTaps(o.get()); });
    return found == path.end() ? WeakRef<Object>() : *found;
}

/// What holds it: a list can be pulled by a button that nobody can mean yet.
Path around(const Path& path, const WeakRef<Object>& target) {
    auto found = std::find_if(path.begin(), path.end(), [&](const WeakRef<Object>& o) { return o.isSame(target); });
    return {found + 1, path.end()};
}

bool isOnLastTap(double x, double y) { return std::hypot(x - state.tappedX, y - state.tappedY) <= GPointer::SHAKES; }

/// The names from it up to the scene's root. The "Collect" of the next card or popup has the same, "Watch a film" has not.
std::string getAddress(Object* target) {
    auto* element = dynamic_cast<GUIElement*>(target);
    GUI* gui = element ? element->getGui() : nullptr;
    std::string address;
    for (GNode* node = gui ? gui->getNode() : nullptr; node; node = node->getParent()) address += node->getName() + "/";
    for (; element; element = element->getParent()) address += element->getName() + "/";
    return address;
}

/// For how many milliseconds the player has seen it there. Nodes are the land and who lives there: none takes the place of
/// another all at once.
double getSeenTime(Object* target, double x, double y) {
    auto* element = dynamic_cast<GUIElement*>(target);
    if (!element || !Engine::instance().getContext()) return FOREVER;
    auto* tapped = dynamic_cast<GUIElement*>(state.tapped.get());
    bool liesBeside = tapped && tapped->getSeenTime() >= state.sinceTap; // it would cover it still
    bool mayHaveBeenCovered = tapped != element && !liesBeside && isOnLastTap(x, y);
    return std::min(element->getSeenTime(), mayHaveBeenCovered ? state.sinceTap : FOREVER);
}

/// It has come since the last tap, and that was on the same spot.
bool isHurriedTap(Object* target, double x, double y) {
    constexpr double HURRY = 600; // milliseconds
    return isOnLastTap(x, y) && state.sinceTap < HURRY && getSeenTime(target, x, y) <= state.sinceTap;
}

bool isMeant(Object* target, double x, double y) {
    constexpr double LOOK = 200; // milliseconds that a person needs
    return getSeenTime(target, x, y) >= LOOK &&
           (!isHurriedTap(target, x, y) || !state.tappedAddress || getAddress(target) == *state.tappedAddress);
}

double getWay() { return std::hypot(state.x - state.pressedX, state.y - state.pressedY); }

/// The sky of a camp is one thing, and a card may be as large as a hand.
bool isSwipe() {
    constexpr double FARTHEST_TAP = 0.1; // of the screen's height
    return getWay() > FARTHEST_TAP * Engine::instance().getStageViewRect().height;
}

/// Whoever hears of a lifted finger before the tap is judged, as a button that sank away from it does, hears this too.
void noteTap(Object* meant, double x, double y) {
    state.hurried = isHurriedTap(meant, x, y);
    state.tapped = meant, state.tappedX = x, state.tappedY = y, state.sinceTap = 0;
    state.tappedAddress = getAddress(meant);
}

/// In a land that follows the hero something else may come under a resting thumb, and a person is no button with an
/// edge: there it counts what lies under the finger in the end.
bool isSameSpotOfLand(Object* pressed, Object* lifted) {
    return dynamic_cast<GNode*>(pressed) && dynamic_cast<GNode*>(lifted) && getWay() <= GPointer::SHAKES;
}

} // namespace

// Finding what is hit

void GPointer::captureElement(GUIElement& element, GMouseInput& input) {
    if (find(element, input, state.collecting)) input.captured = true;
}

void GPointer::addNode(GNode& node) { state.collecting.push_back(&node); }

bool GPointer::find(GUIElement& element, const GMouseInput& input, Path& path) {
    if (!element._visible) return false;
    double left = element._x.start, top = element._y.start;
    bool within = input.worldX >= left && input.worldX <= left + element._x.size && input.worldY >= top &&
                  input.worldY <= top + element._y.size;
    if (element._useMask && !within) return false;
    bool hit = false;
    size_t before = path.size();
    for (size_t i = element._children.size(); i-- > 0 && !hit;) hit = find(*element._children[i], input, path);
    if (!element._mouseChildren && hit) { // it is hit in place of its children
        path.resize(before);
        hit = element._mouseEnabled;
        if (!hit) return false;
    }
    if (!element._mouseEnabled) return hit;
    if (!hit && !(within && (element._skin || element.hasMouseListeners()))) return false;
    path.push_back(&element);
    return true;
}

Path GPointer::findPath(GMouseInput& input) {
    state.collecting.clear();
    std::vector<GCameraController*> cameras = Engine::instance().getCameras();
    std::vector<WeakRef<GCameraController>> front(cameras.rbegin(), cameras.rend());
    state.camera = nullptr;
    for (const WeakRef<GCameraController>& camera : front) {
        GNode* node = camera ? camera->getNode() : nullptr;
        if (node && node->isActive() && node->isVisible()) camera->captureMouseInput(input);
        if (!input.captured) continue;
        state.camera = camera;
        break;
    }
    return std::exchange(state.collecting, {});
}

// Telling them

void GPointer::deliverTo(Object* target, const GMouseInput& input, const char* type, Object* dispatcher) {
    if (!target) return;
    GMouseInput own = input;
    own.type = type;
    own.target = target;
    own.dispatcher = dispatcher;
    if (auto* element = dynamic_cast<GUIElement*>(target)) {
        own.localX = input.worldX - element->_x.start;
        own.localY = input.worldY - element->_y.start;
        element->dispatchMouse(own);
    } else if (auto* node = dynamic_cast<GNode*>(target)) {
        GPoint local = node->getWorldMatrix().undo(input.worldX, input.worldY);
        own.localX = local.x, own.localY = local.y;
        if (auto* list = node->getMouseListeners(type)) list->dispatch(own);
    }
}

void GPointer::deliver(const Path& path, const GMouseInput& input, const char* type) {
    Object* innermost = path.empty() ? nullptr : path.front().get();
    WeakRef<Object> dispatcher = innermost;
    for (const WeakRef<Object>& target : path) deliverTo(target, input, type, dispatcher);
}

void GPointer::crossed(const Path& path, const GMouseInput& input) {
    Path last = std::exchange(state.over, path);
    GMouseInput left = input; // in the units of what is left, not of what lies below it
    if (GCameraController* camera = std::exchange(state.overCamera, path.empty() ? nullptr : state.camera)) {
        GPoint world = camera->screenToWorld(input.contextX, input.contextY);
        left.worldX = world.x, left.worldY = world.y;
    }
    for (const WeakRef<Object>& target : last)
        if (!holds(path, target)) deliverTo(target, left, GMouseInput::OUT, target);
    for (const WeakRef<Object>& target : path)
        if (!holds(last, target)) deliverTo(target, input, GMouseInput::OVER, target);
}

GMouseInput GPointer::leaveAll() {
    GMouseInput input;
    input.type = GMouseInput::UP;
    input.contextX = input.worldX = input.localX = state.x;
    input.contextY = input.worldY = input.localY = state.y;
    input.cancelled = true;
    state.pressed.clear();
    crossed({}, input);
    return input;
}

void GPointer::startDrag(const GCameraController* land) {
    bool isPressedInFront = land && state.pressedOn && state.pressedOn.get() != land;
    if (!isPressedInFront && !std::exchange(state.dragging, true)) leaveAll();
}

void GPointer::catchGlide(double step, const GCameraController* land) {
    constexpr double SLOW = 300, SECOND = 1000; // pixels a second, milliseconds
    if (std::abs(step) * SECOND > SLOW * getLook()) startDrag(land);
}

void GPointer::forgetPress() {
    if (!state.down) return;
    state.down = state.inside = state.dragging = false;
    state.forgotten = true;
    GMouseInput input = leaveAll();
    if (IGContext* context = Engine::instance().getContext()) context->onMouseInput.dispatch(input);
}

void GPointer::handle(Action action, double x, double y, bool finger) {
    struct Told { // also when a handler fails
        ~Told() { state.hurried = false; }
    } told;
    static const char* const types[] = {GMouseInput::DOWN, GMouseInput::MOVE, GMouseInput::UP};
    if (action == CANCEL) forgetPress();
    if (action == PRESS) state.forgotten = state.dragging = state.unfocused = false;
    if (state.forgotten || action == CANCEL) {
        if (action != MOVE) state.forgotten = false, state.inside = !finger;
        return;
    }
    if (action == MOVE && state.inside && x == state.x && y == state.y) return;
    state.x = x, state.y = y;
    state.inside = true;
    if (action != MOVE) state.down = action == PRESS;

    GMouseInput screen;
    screen.type = types[action];
    screen.contextX = screen.worldX = screen.localX = x;
    screen.contextY = screen.worldY = screen.localY = y;
    screen.buttonDown = state.down;
    screen.cancelled = action == RELEASE && state.dragging;
    auto tellAll = [&] {
        if (IGContext* context = Engine::instance().getContext()) context->onMouseInput.dispatch(screen);
    };

    if (action == RELEASE && state.meant && !state.dragging && !isSwipe()) noteTap(state.meant.get(), x, y);
    // A drag has begun or ended before the tap is judged, but a panel that a press opens is not closed by that press.
    if (action != PRESS) tellAll();
    if (state.dragging) {
        if (action == RELEASE) state.dragging = false, state.inside = !finger;
        return;
    }
    GMouseInput input = screen;
    Path path = findPath(input);
    crossed(path, input);
    if (action == PRESS) {
        state.pressed = path, state.pressedOn = state.camera, state.meant = findMeant(path);
        state.pressedX = x, state.pressedY = y;
        if (!isMeant(state.meant.get(), x, y)) path = around(path, std::exchange(state.meant, nullptr));
    }
    if (action != RELEASE) deliver(path, input, types[action]);
    if (action == PRESS && !state.forgotten) tellAll();
    if (action != RELEASE) return;
    Path pressed = std::exchange(state.pressed, {});
    WeakRef<Object> meant = std::exchange(state.meant, {});
    WeakRef<Object> found = findMeant(path);
    bool isSpot = isSameSpotOfLand(meant.get(), found.get());
    if (meant && isMeant(meant.get(), x, y) && !isSwipe() && (isSpot || found.isSame(meant))) {
        Path tapped;
        std::copy_if(path.begin(), path.end(), std::back_inserter(tapped),
                     [&](const WeakRef<Object>& target) { return isSpot || holds(pressed, target); });
        for (const char* type : {GMouseInput::UP, GMouseInput::CLICK})
            for (const WeakRef<Object>& target : tapped) deliverTo(target, input, type, path.front());
    } else if (!finger) leaveAll(); // it rests on what isn't pressed any more
    if (!finger) return;
    state.inside = false;
    crossed({}, input);
}

double GPointer::getLook() {
    constexpr double LONGEST = 50; // a slow phone draws 20 pictures a second
    return std::min(LONGEST, Engine::instance().getCurrentFrameDeltaTime());
}

bool GPointer::isMeantAt(double x, double y) {
    GMouseInput input;
    input.contextX = x, input.contextY = y;
    return isMeant(findMeant(findPath(input)).get(), x, y);
}

void GPointer::letGoOn() { state.tappedAddress.reset(); }

bool GPointer::isHurried() { return state.hurried; }

void GPointer::frame() {
    state.sinceTap += getLook();
    if (!state.inside || state.dragging) return;
    GMouseInput input;
    input.type = GMouseInput::OVER;
    input.contextX = state.x, input.contextY = state.y;
    input.buttonDown = state.down;
    crossed(findPath(input), input);
}

void GPointer::reset() { state = {}; }

// Keyboard

namespace {
IGFocusable* focused = nullptr;
}

void GFocusManager::setFocus(IGFocusable* focusable) {
    if (focused == focusable) return;
    IGFocusable* last = std::exchange(focused, focusable);
    if (last && state.down) state.unfocused = true;
    if (last) last->lostFocus();
    if (focusable && focused == focusable) focusable->gotFocus();
}

IGFocusable* GFocusManager::getFocus() { return focused; }
bool GFocusManager::isTakenByTouch() { return state.unfocused; }

void GFocusManager::forget(IGFocusable* focusable) {
    if (focused == focusable) focused = nullptr;
}
