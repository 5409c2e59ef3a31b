#pragma once

/// What the hero does.
enum class CharacterState {
    IDLE,
    IDLE_RANDOM_SPECIAL, // he has stood about for a while
    MOVING,
    CLIMBING, // a ladder of the city
    DIGGING,
    START_DRAG, // he holds a thing, and the player chooses where it goes
    DRAGGING,
    USING,
    MANIPULATING, // he turns a thing
};

/// How he moves a thing: from behind it, or walking backwards.
enum class DragType { NONE, PUSH, PULL };
