#pragma once
#include "base/Callback.h"
#include <string>

/// A button or a field of the testers' panel, as the console describes it. One without text is a gap.
struct HostDevConsoleElement {
    static constexpr const char *BUTTON = "button", *INPUT = "input";

    std::string type, text;
    bool selectable = false, selected = false; // a switch, and its position
    int color = -1; // 0xRRGGBB; -1: the usual one
    Callback<> action;
    Callback<const std::string&> input_action; // takes what was typed, or chosen
};
