#include "engine/tween/GEase.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double PI = std::numbers::pi;

// The ways out and through are the way in, turned over: one curve each is all that needs to be written down.
template<GEase in> double turned(double t) { return 1 - in(1 - t); }
template<GEase in> double through(double t) { return t < 0.5 ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; }

double sine(double t) { return t >= 1 ? 1 : 1 - std::cos(t * PI / 2); }
double quad(double t) { return t * t; }
double cubic(double t) { return t * t * t; }
double quart(double t) { return t * t * t * t; }
double quint(double t) { return t * t * t * t * t; }
double back(double t) { return t * t * (2.70158 * t - 1.70158); }

double elastic(double t) {
    if (t <= 0 || t >= 1) return t <= 0 ? 0 : 1;
    return -std::pow(2, 10 * t - 10) * std::sin((10 * t - 10.75) * 2 * PI / 3);
}

double bounceOut(double t) {
    const double slope = 7.5625, width = 2.75;
    if (t < 1 / width) return slope * t * t;
    if (t < 2 / width) {
        t -= 1.5 / width;
        return slope * t * t + 0.75;
    }
    if (t < 2.5 / width) {
        t -= 2.25 / width;
        return slope * t * t + 0.9375;
    }
    t -= 2.625 / width;
    return slope * t * t + 0.984375;
}
double bounce(double t) { return 1 - bounceOut(1 - t); }
} // namespace

double GLinear::none(double t) { return t; }

#define EASES(Name, curve)                                                                                             \
    double Name::easeIn(double t) { return curve(t); }                                                                 \
    double Name::easeOut(double t) { return turned<curve>(t); }                                                        \
    double Name::easeInOut(double t) { return through<curve>(t); }

EASES(GSine, sine)
EASES(GQuad, quad)
EASES(GCubic, cubic)
EASES(GQuart, quart)
EASES(GQuint, quint)
EASES(GBack, back)
EASES(GElastic, elastic)
EASES(GBounce, bounce)
