#pragma once
#include "engine/gui/GUIElement.h"
#include <string>
#include <vector>

/// A counter to which rewards may fly, as long as it lives: the newest one that is shown and takes them is asked first.
class DecalTarget {
public:
    /// Where a reward of that kind lands; null: not here.
    virtual GUIElement* getDecalTarget(const std::string& type, int id) const = 0;

    static GUIElement* find(const std::string& type, int id) {
        for (auto target = _all.rbegin(); target != _all.rend(); ++target)
            if (GUIElement* found = (*target)->getDecalTarget(type, id)) return found;
        return nullptr;
    }

    DecalTarget(const DecalTarget&) = delete;
    DecalTarget& operator=(const DecalTarget&) = delete;

protected:
    DecalTarget() { _all.push_back(this); }
    virtual ~DecalTarget() { std::erase(_all, this); }

private:
    static inline std::vector<DecalTarget*> _all;
};
