/*
 * Adds a 16 MB block about every quarter second, up to 1024 MB, and frees them when the popup is
 * disposed.
 */
#include "game/console/SpamMemoryPopup.h"
#include "base/Register.h"

static const Register<SpamMemoryPopup, WarningPopup> registered("SpamMemoryPopup");

void SpamMemoryPopup::update_protected(double deltaMs) {
    _seconds += deltaMs / 1000;
    // Stops at 64 blocks, as 64 * 16 = 1024.
    if (_seconds < 0.25 || int(_blocks.size()) * BLOCK >= MOST) return;
    _seconds = 0;
    _blocks.emplace_back(size_t(BLOCK) << 20, char(1)); // written, or the system wouldn't really give it
    setText("text", std::to_string(int(_blocks.size()) * BLOCK) + " MB");
}

void SpamMemoryPopup::dispose_protected() {
    _blocks.clear();
    WarningPopup::dispose_protected();
}
