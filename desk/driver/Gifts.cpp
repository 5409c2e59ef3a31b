#include "desk/driver/Driver.h"
#include "game/Core.h"
#include "game/inventory/InventoryManager.h"
#include <stdexcept>

namespace {

InventoryManager& inventory() {
    InventoryManager* found = Core::instance ? Core::instance->getInventoryManager() : nullptr;
    if (!found) throw std::runtime_error("nobody plays yet");
    return *found;
}

int number(const Driver::Words& words, size_t i) { return i < words.size() ? Dynamic(words[i]).toInt() : 0; }

/// `give material 1 500` is a reward like any other; `owns material 1 500` fails unless there are exactly as many.
const bool worded = [] {
    Driver::addWord("give", [](Driver& driver, const Driver::Words& w) {
        inventory().addReward("play-through", w.size() > 1 ? w[1] : "", number(w, 2), number(w, 3));
        driver.frame();
    });
    Driver::addWord("owns", [](Driver&, const Driver::Words& w) {
        int amount = inventory().getItemAmount(w.size() > 1 ? w[1] : "", number(w, 2));
        if (amount != number(w, 3)) throw std::runtime_error("the player has " + std::to_string(amount));
    });
    return true;
}();

} // namespace
