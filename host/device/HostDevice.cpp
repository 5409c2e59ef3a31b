#include "host/device/HostDevice.h"
#include <algorithm>

HostDevice::Screen HostDevice::screen;
std::vector<HostTouch> HostDevice::touches;
std::vector<HostDevice::PointerEvent> HostDevice::pointer;
std::vector<HostDevice::Keystroke> HostDevice::keys;
double HostDevice::wheelX = 0;
double HostDevice::wheelY = 0;
HostDevice::Handlers HostDevice::handlers;
bool HostDevice::silent = false;

namespace {
bool quitting = false;
}

bool HostDevice::wasPressed(const std::string& key) {
    return std::any_of(keys.begin(), keys.end(), [&](const Keystroke& stroke) { return stroke.key == key; });
}

void HostDevice::setSize(double width, double height) {
    screen.width = width;
    screen.height = height;
    screen.safeArea = {0, 0, width, height};
}

void HostDevice::touch(int id, HostTouch::Phase phase, double x, double y) {
    auto finger = std::find_if(touches.begin(), touches.end(), [id](const HostTouch& touch) { return touch.id == id; });
    if (finger == touches.end()) {
        if (phase != HostTouch::BEGAN) return;
        finger = touches.insert(touches.end(), {id, x, y, phase});
    }
    finger->x = x;
    finger->y = y;
    // One that began in this frame stays so for it; only its end is more important.
    if (finger->phase != HostTouch::BEGAN || phase == HostTouch::ENDED || phase == HostTouch::CANCELLED)
        finger->phase = phase;
    if (finger != touches.begin()) return;
    if (phase == HostTouch::BEGAN) pointer.push_back({PointerEvent::PRESS, x, y, true});
    else if (phase == HostTouch::MOVED) pointer.push_back({PointerEvent::MOVE, x, y, true});
    else if (phase != HostTouch::STATIONARY) pointer.push_back({PointerEvent::RELEASE, x, y, true});
}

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
void HostDevice::showKeyboard(bool value) { handlers.showKeyboard(value); }
void HostDevice::openUrl(const std::string& url) { handlers.openUrl(url); }
void HostDevice::shareText(const std::string& text) { handlers.shareText(text); }
void HostDevice::quit() { quitting = true; }
bool HostDevice::isQuitting() { return quitting; }

Signal1<bool>& HostDevice::onFocusChanged() {
    static auto* signal = new Signal1<bool>;
    return *signal;
}

Signal0& HostDevice::onLowMemory() {
    static auto* signal = new Signal0;
    return *signal;
}

void HostDevice::reset() {
    screen = {};
    touches.clear();
    endFrame();
    handlers = {};
    quitting = false;
    onFocusChanged().removeAll();
    onLowMemory().removeAll();
}
