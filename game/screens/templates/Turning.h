#pragma once
#include "host/wrapper/Image.h"
#include <cmath>
#include <numbers>

/// Turns a picture on by what a frame brings; a whole turn takes so many milliseconds.
inline void turn(Image& image, double deltaMilliseconds, double wholeTurn) {
    constexpr double CIRCLE = 2 * std::numbers::pi;
    image.setRotation(std::fmod(image.getRotation() + CIRCLE * deltaMilliseconds / wholeTurn, CIRCLE));
}
