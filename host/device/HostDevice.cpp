/*
 * Collects the input of one frame in static lists and passes the game's wishes to the handlers of
 * whoever runs the window. Fingers are kept in touches, and touch() also turns one of them into
 * pointer events, so that code for a mouse works with fingers as well. The game reads the lists
 * during the frame, then endFrame() clears them; only resting fingers and the finger that holds
 * the pointer carry over.
 */
#include "host/device/HostDevice.h"
#include <algorithm>
#include <cmath>
#include <iterator>
#include <optional>

HostDevice::Screen HostDevice::screen;
std::vector<HostTouch> HostDevice::touches;
std::vector<HostDevice::PointerEvent> HostDevice::pointer;
std::vector<HostDevice::Keystroke> HostDevice::keys;
double HostDevice::wheelX = 0;
double HostDevice::wheelY = 0;
HostDevice::Handlers HostDevice::handlers;
bool HostDevice::silent = false;

namespace {
constexpr double PINCH = 6; // pixels that two fingers come nearer or go apart
bool quitting = false;
std::optional<int> pointing; // the finger that pressed
double spread = 0; // from it to the second one, when that came

double distance(const HostTouch& a, const HostTouch& b) { return std::hypot(a.x - b.x, a.y - b.y); }
} // namespace

// Repeats of a held key don't count, so holding it gives one press.
bool HostDevice::wasPressed(const std::string& key) {
    return std::any_of(keys.begin(), keys.end(),
                       [&](const Keystroke& stroke) { return stroke.key == key && !stroke.repeated; });
}

void HostDevice::setSize(double width, double height) {
    screen.width = width;
    screen.height = height;
    screen.safeArea = {0, 0, width, height};
}

void HostDevice::touch(int id, HostTouch::Phase phase, double x, double y) {
    auto finger = std::find_if(touches.begin(), touches.end(), [id](const HostTouch& touch) { return touch.id == id; });
    if (finger == touches.end()) {
        // A finger is known only from its BEGAN on. Moves or ends that come after endFrame() or
        // reset() has dropped it are ignored.
        if (phase != HostTouch::BEGAN) return;
        finger = touches.insert(touches.end(), {id, x, y, phase});
    }
    finger->x = x;
    finger->y = y;
    // One that began in this frame stays so for it; only its end is more important.
    if (finger->phase != HostTouch::BEGAN || phase == HostTouch::ENDED || phase == HostTouch::CANCELLED)
        finger->phase = phase;
    auto point = [&](PointerEvent::Action action) { pointer.push_back({action, x, y, true}); };
    // On a slow frame a finger may still stand here that was lifted before the next one came.
    std::vector<HostTouch> down;
    // Only fingers still on the screen count for a pinch. Otherwise a quick second tap would be
    // measured against the finger lifted just before it.
    std::ranges::copy_if(touches, std::back_inserter(down), [](const HostTouch& touch) {
        return touch.phase != HostTouch::ENDED && touch.phase != HostTouch::CANCELLED;
    });
    bool isPinch = false;
    if (down.size() >= 2 && phase == HostTouch::BEGAN) spread = distance(down[0], down[1]);
    // The distance is compared with the one at the moment the last finger came down, not with the
    // last move, so slow pinches add up. From 100 pixels apart, 107 is a pinch and 106 isn't yet.
    if (down.size() >= 2 && phase == HostTouch::MOVED) isPinch = std::abs(distance(down[0], down[1]) - spread) > PINCH;
    if (isPinch && pointing) {
        // The press is taken back with CANCEL, so it doesn't end as a click. The pointer is then
        // free, and moves of the fingers still down give no events until a new finger begins.
        pointer.push_back({PointerEvent::CANCEL, x, y, true});
        pointing.reset();
    }
    if (phase == HostTouch::BEGAN && !pointing) pointing = id;
    // An empty pointing equals no id, so this also stops every finger while nobody holds the
    // pointer.
    if (pointing != id) return;
    if (phase == HostTouch::BEGAN) return point(PointerEvent::PRESS);
    if (phase == HostTouch::MOVED) return point(PointerEvent::MOVE);
    if (phase == HostTouch::STATIONARY) return;
    point(phase == HostTouch::CANCELLED ? PointerEvent::CANCEL : PointerEvent::RELEASE);
    pointing.reset();
}

void HostDevice::cancelTouches() {
    // A copy, because touch() works on the same vector. Only the finger that holds the pointer
    // gives a CANCEL event; the others just change their phase.
    const std::vector<HostTouch> all = touches;
    for (const HostTouch& finger : all) touch(finger.id, HostTouch::CANCELLED, finger.x, finger.y);
}

// To be called after the game has read its input. Lifted fingers stay in the list until here, so
// that a tap which begins and ends within one frame is still seen.
void HostDevice::endFrame() {
    std::erase_if(touches, [](const HostTouch& touch) {
        return touch.phase == HostTouch::ENDED || touch.phase == HostTouch::CANCELLED;
    });
    for (HostTouch& touch : touches) touch.phase = HostTouch::STATIONARY;
    pointer.clear();
    keys.clear();
    wheelX = wheelY = 0;
}

void HostDevice::keepAwake(bool value) { handlers.keepAwake(value); }
void HostDevice::showKeyboard(bool value, const GRectangle& field) { handlers.showKeyboard(value, field); }
void HostDevice::openUrl(const std::string& url) { handlers.openUrl(url); }
void HostDevice::shareText(const std::string& text) { handlers.shareText(text); }
// Only raises a flag; whoever runs the frames has to ask isQuitting() and stop.
void HostDevice::quit() { quitting = true; }
bool HostDevice::isQuitting() { return quitting; }

Signal1<bool>& HostDevice::onFocusChanged() {
    // Made on first use and never deleted, so objects destroyed at the end of the program can
    // still reach it. The two signals below do the same.
    static auto* signal = new Signal1<bool>;
    return *signal;
}

Signal0& HostDevice::onLowMemory() {
    static auto* signal = new Signal0;
    return *signal;
}

Signal0& HostDevice::onGraphicsLost() {
    static auto* signal = new Signal0;
    return *signal;
}

void HostDevice::reset() {
    screen = {};
    touches.clear();
    // endFrame() doesn't touch the pointer's finger, so it is let go here. Otherwise the next
    // finger to begin would press nothing.
    pointing.reset();
    endFrame();
    handlers = {};
    quitting = false;
    onFocusChanged().removeAll();
    onLowMemory().removeAll();
    onGraphicsLost().removeAll();
}
