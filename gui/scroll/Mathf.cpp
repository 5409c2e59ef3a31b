#include "gui/scroll/Mathf.h"
#include <algorithm>

Mathf::Damped Mathf::SmoothDamp(double current, double target, double currentVelocity, double smoothTime,
                                double maxSpeed, double deltaTime) {
    smoothTime = std::max(0.0001, smoothTime);
    double omega = 2 / smoothTime, x = omega * deltaTime;
    double e = 1 / (1 + x + 0.48 * x * x + 0.235 * x * x * x);
    double maxChange = maxSpeed * smoothTime;
    double change = std::clamp(current - target, -maxChange, maxChange);
    double temp = (currentVelocity + omega * change) * deltaTime;
    double position = (current - change) + (change + temp) * e;
    if ((target - current) * (position - target) > 0) return {target, 0};
    return {position, (currentVelocity - omega * temp) * e};
}
