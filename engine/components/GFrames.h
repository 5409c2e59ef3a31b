#pragma once

/// The course of a row of frames: what frame animations and animated tiles have in common.
struct GFrames {
    double speed = 1000.0 / 30; // milliseconds a frame
    bool playing = false, repeatable = true, yoyo = false, reversed = false;
    int current = 0;
    double time = 0;

    /// Moves on by some time; true when another frame is shown.
    bool advance(double deltaMilliseconds, int count);
};
