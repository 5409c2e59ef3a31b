#pragma once

/// Interpolation, limits and a damped follow, for all that scrolls.
class Mathf {
public:
    struct Damped {
        double position, velocity;
    };
    static double Lerp(double a, double b, double t) { return (b - a) * t + a; }
    static double Clamp(double v, double min, double max) { return v < min ? min : v > max ? max : v; }
    /// One step towards the target, which it never passes. Times in seconds.
    static Damped SmoothDamp(double current, double target, double currentVelocity, double smoothTime, double maxSpeed,
                             double deltaTime);
};
