#include "base/Lists.h"
#include "base/Text.h"
#include "desk/driver/Driver.h"
#include "desk/driver/SceneFinder.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/records/ScreenType.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/AbstractPopup.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include <algorithm>
#include <stdexcept>

namespace {

InventoryManager& inventory() {
    InventoryManager* found = Core::instance ? Core::instance->getInventoryManager() : nullptr;
    if (!found) throw std::runtime_error("nobody plays yet");
    return *found;
}

int number(const Driver::Words& words, size_t i) { return i < words.size() ? Dynamic(words[i]).toInt() : 0; }

/// The inventory would put anything else on a shelf where nobody looks.
void checkKind(const std::string& kind) {
    const std::string kinds = "material, token, usable, artifact, tablet, extension, building, addon_building, "
                              "murro_skin, rope, system, special_energy_increase, special_energy_regen_increase, "
                              "special_energy_capacity_increase";
    if (!contains(split(kinds, ", "), kind)) throw std::runtime_error("no such kind; there are " + kinds);
}

/// It belongs to a popup that has another one in front.
bool isBehind(const SceneFinder::Found& found) {
    PopupManager& popups = *Core::instance->getPopupManager();
    GNode* node = found.element && found.element->getGui() ? found.element->getGui()->getNode() : found.node;
    std::vector<AbstractPopup*> shown = popups.getVisiblePopups();
    auto isOf = [&](const AbstractPopup* popup) { return popup->getNode() == node; };
    while (node && std::ranges::none_of(shown, isOf)) node = node->getParent();
    return node && popups.getFrontPopup() && !isOf(popups.getFrontPopup());
}

/// Taps whatever offers him something or tells him something, until nothing more comes up for a while. What only wants to be seen is closed.
void takeAll(Driver& driver) {
    constexpr double QUIET = 2.5, PATIENCE = 1.5, LONGEST = 60;
    inventory(); // or nobody plays yet
    bool isTaught = false;
    for (double quiet = 0, passed = 0; quiet < QUIET; passed += Driver::FRAME, quiet += Driver::FRAME) {
        if (passed > LONGEST) throw std::runtime_error("it never ends");
        if (SceneFinder::find("video_close")) quiet = 0; // he waits until the advertising is over
        // Who asks for a tap on something is obeyed, until he is back in the camp.
        bool isAsked = SceneFinder::find("hole").has_value();
        if (isAsked && SceneFinder::find("img_speaker_head")) isTaught = true;
        else isAsked = isAsked && isTaught && Core::instance->getActiveScreen() != ScreenType::CAMP_UPPER;
        if (isAsked) {
            if (quiet > 1) driver.runWords({"tap", "hole"}), quiet = 0;
            driver.frame();
            continue;
        }
        for (const char* button :
             {"payment_popup->btn_gem", "img_speaker_head", "collect_rewards_button", "btn_claim", "later_button",
              "new_event_flag", "btn_start", "news_popup->btn_ok", "pantheon->btn_ok", "mine_finished_popup->btn_ok",
              "direct_messages_popup->btn_ok", "payment_progres->btn_gem", "offerwall_claim->btn_ok"}) {
            auto found = SceneFinder::find(button);
            if (!found || !found->onScreen || isBehind(*found)) continue;
            driver.runWords({"tap", button});
            quiet = 0;
            break;
        }
        if (quiet > PATIENCE && !Core::instance->getPopupManager()->getVisiblePopups().empty()) {
            driver.runWords({"key", "escape"});
            quiet = 0;
        }
        driver.frame();
    }
}

/// `take all` closes what pops up as somebody does who wants it all. `give material 1 500` is a reward like any other; `owns material 1 500` fails unless there are exactly as many.
const bool worded = [] {
    Driver::addWord("give", [](Driver& driver, const Driver::Words& w) {
        std::string kind = w.size() > 1 ? w[1] : "";
        checkKind(kind);
        inventory().addReward("play-through", kind, number(w, 2), number(w, 3));
        driver.frame();
    });
    Driver::addWord("owns", [](Driver&, const Driver::Words& w) {
        std::string type = w.size() > 1 ? w[1] : "";
        int amount = type == "energy" ? int(Core::instance->getEnergyManager()->getCurrentEnergy(number(w, 2), true))
                                      : inventory().getItemAmount(type, number(w, 2));
        if (amount != number(w, 3)) throw std::runtime_error("the player has " + std::to_string(amount));
    });
    Driver::addWord("flies", [](Driver&, const Driver::Words& w) {
        GUIElement* target =
            Core::instance->getScreenManager()->getDecalTargetElement(w.size() > 1 ? w[1] : "", number(w, 2));
        std::string name = target ? target->getName() : "nowhere";
        if (w.size() < 4 || name != w[3]) throw std::runtime_error("it flies to " + name);
    });
    Driver::addWord("take", [](Driver& driver, const Driver::Words&) { takeAll(driver); });
    return true;
}();

} // namespace
