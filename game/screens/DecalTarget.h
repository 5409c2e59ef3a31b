#pragma once
#include "engine/gui/GUIElement.h"
#include <optional>
#include <string>
#include <vector>

/// A counter to which rewards may fly, as long as it lives: the newest one that is shown and takes them is asked first.
class DecalTarget {
public:
    /// Where a reward of that kind lands; null: its counter is hidden now; nothing: it has none here.
    virtual std::optional<GUIElement*> getDecalTarget(const std::string& type, int id) const = 0;
    virtual void decalLanded(GUIElement& /*target*/) {} // here or elsewhere

    static std::optional<GUIElement*> find(const std::string& type, int id) {
        for (auto target = _all.rbegin(); target != _all.rend(); ++target)
            if (std::optional<GUIElement*> found = (*target)->getDecalTarget(type, id)) return found;
        return std::nullopt;
    }
    static void tellLanded(GUIElement& target) {
        for (DecalTarget* each : std::vector(_all)) each->decalLanded(target);
    }

    DecalTarget(const DecalTarget&) = delete;
    DecalTarget& operator=(const DecalTarget&) = delete;

protected:
    DecalTarget() { _all.push_back(this); }
    virtual ~DecalTarget() { std::erase(_all, this); }

private:
    static inline std::vector<DecalTarget*> _all;
};
