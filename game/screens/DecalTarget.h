#pragma once
#include "base/Guests.h"
#include "engine/gui/GUIElement.h"
#include <optional>
#include <ranges>
#include <string>

/// A counter to which rewards may fly, as long as it lives: the newest one that is shown and takes them is asked first.
class DecalTarget : public Guests<DecalTarget> {
public:
    /// Where a reward of that kind lands; null: its counter is hidden now; nothing: it has none here.
    virtual std::optional<GUIElement*> getDecalTarget(const std::string& type, int id) const = 0;
    virtual void decalLanded(GUIElement& /*target*/) {} // here or elsewhere

    static std::optional<GUIElement*> find(const std::string& type, int id) {
        for (const DecalTarget* target : present() | std::views::reverse)
            if (std::optional<GUIElement*> found = target->getDecalTarget(type, id)) return found;
        return std::nullopt;
    }
};
