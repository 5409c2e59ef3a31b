#pragma once
#include "client/AbstractGameObject.h"
#include <optional>
#include <string>
#include <vector>

class Core;
class GUIElement;

/// Which of the counters are shown.
struct HudBars {
    bool xp = true, energy = true, coins = true, gems = true, towerEnergy = false, towerCoins = false,
         towerCrowns = false;
    double ownLeft = 0, ownRight = 0; // the room of a screen's own counters beside the title
};

/// The counters of what the player has: level, energy, coins, gems, and those of the tower. They follow every change by
/// themselves. The top menu has them, and popups that ask for energy or gems.
class ResourceBars : public AbstractGameObject {
public:
    explicit ResourceBars(Core* core);
    /// Builds them into the container's holders ("top_energy_wrapper" ..). Later calls only show others of them.
    void setup(GUIElement* container, const HudBars& bars = {});
    void refresh();
    /// Where a reward of that kind flies to; null: its counter is hidden; nothing: there is none.
    std::optional<GUIElement*> getDecalTarget(const std::string& type, int id) const;

protected:
    void dispose_protected() override;

private:
    struct Bar;
    static const std::vector<Bar>& kinds();
    void refresh(size_t kind);
    void staminaChanged_handler(int energyId, bool);
    WeakRef<Core> _core;
    std::vector<Ref<GUIElement>> _elements; // one for each kind; null: not built
    std::vector<bool> _visible;
};
