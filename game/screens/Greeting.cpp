#include "game/screens/Greeting.h"
#include <algorithm>
#include <tuple>

static std::vector<Greeting>& greetings() {
    static std::vector<Greeting> all;
    return all;
}

/// In which order the sources are linked is chance.
Greeting::Register::Register(const Greeting& greeting) {
    auto comesFirst = [](const Greeting& a, const Greeting& b) {
        return std::tie(a.after, a.name) < std::tie(b.after, b.name);
    };
    greetings().insert(std::ranges::upper_bound(greetings(), greeting, comesFirst), greeting);
}

const std::vector<Greeting>& Greeting::all() { return greetings(); }
