#pragma once
#include <string>
#include <vector>

class Core;

/// What greets the player some seconds after the first screen has come. Each feature tells its own, in its own source:
///
///     static const Greeting::Register letters({.name = "letters", .after = 8, .tell = [](Core& core) { .. }});
struct Greeting {
    std::string name; // of two that come in the same second, the one that is first in the alphabet begins
    double after = 6; // seconds; twice as many on weak devices
    bool waits = true; // until he is back from a shop or a journal: there he has no eye for news
    bool (*isDue)(Core&) = nullptr; // asked when the first screen has come; without it he is always greeted
    void (*tell)(Core&) = nullptr;

    struct Register {
        explicit Register(const Greeting& greeting);
    };
    static const std::vector<Greeting>& all(); // in the order in which they come
};
