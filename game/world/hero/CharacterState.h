#pragma once

/// What the hero does. Screens and figures compare the texts.
struct CharacterState {
    static constexpr const char *IDLE = "idle", *IDLE_RANDOM_SPECIAL = "idle_special", *MOVING = "moving",
                                *DIGGING = "digging", *START_DRAG = "start_drag", *DRAGGING = "dragging",
                                *USING = "using", *MANIPULATING = "manipulating";
};
