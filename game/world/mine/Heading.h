#pragma once
#include <string>

/// The ways over a floor, clockwise, as plans and the server number them.
enum class Heading { NONE, RIGHT, DOWN, LEFT, UP };

constexpr int dx(Heading way) { return way == Heading::RIGHT ? 1 : way == Heading::LEFT ? -1 : 0; }
constexpr int dy(Heading way) { return way == Heading::DOWN ? 1 : way == Heading::UP ? -1 : 0; }
constexpr Heading turnRight(Heading way, int quarters = 1) { return Heading((int(way) + 3 + quarters) % 4 + 1); }
constexpr Heading turnLeft(Heading way) { return turnRight(way, 3); }
constexpr bool isUpright(Heading way) { return way == Heading::UP || way == Heading::DOWN; }

/// The words for them in plans and packets; "" for none.
inline const char* nameOf(Heading way) {
    constexpr const char* WORDS[] = {"", "right", "down", "left", "up"};
    return way >= Heading::RIGHT && way <= Heading::UP ? WORDS[int(way)] : "";
}
inline Heading headingOf(const std::string& word) {
    for (Heading way : {Heading::RIGHT, Heading::DOWN, Heading::LEFT, Heading::UP})
        if (word == nameOf(way)) return way;
    return Heading::NONE;
}
