#include "desk/driver/Driver.h"
#include "game/Core.h"
#include <stdexcept>

/// `go campLowerScreen {"objectId":3,"actionType":"storage"}` shows a screen, as the game itself would.
static const bool worded = [] {
    Driver::addWord("go", [](Driver& driver, const Driver::Words& w) {
        if (!Core::instance || w.size() < 2) throw std::runtime_error("go SCREEN DATA, while somebody plays");
        Core::instance->showScreen(w[1], w.size() > 2 ? Dynamic::fromJson(w[2]) : Dynamic::object());
        driver.frame();
    });
    return true;
}();
