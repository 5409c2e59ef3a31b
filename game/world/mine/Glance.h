#pragma once

class MineRenderer;

/// Turns the camera to something that the player needs and doesn't see.
class Glance {
public:
    /// The hero stays in view if the screen has room for both. Else he is left while he can walk there; if there is still
    /// something to dig on his way, the camera comes back to him.
    static void at(MineRenderer& renderer, int x, int y);
};
