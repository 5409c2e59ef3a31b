#pragma once
#include "base/Object.h"
#include "game/backend/records/ItemType.h"
#include <string>

class Core;
class ImageAsset;
class MineLoader;

/// Something that lies in a tile, or that somebody hands out.
class Loot : public Object {
public:
    /// `coef`: it grows with the player's level. `isStaminaExp`: the experience for the energy that a tile costs.
    Loot(Core* core, MineLoader* mineLoader, int id, const std::string& type, int amount, bool isStaminaExp = false,
         double coef = 0);
    int id;
    std::string type, name; // the name's text key
    bool visible = true, isStaminaExp;
    bool dontDouble = false; // not even in a week of double loot
    WeakRef<ImageAsset> asset; // its icon, or null

    int getAmount(int level) const;
    bool isVisible() const { return _amount != 0 && visible; }
    bool isTokenSound() const { return type == ItemType::TOKEN && visible; }
    bool isEventPassXP() const { return type == ItemType::EVENTPASS_XP; }
    std::string toString() const;

private:
    int _amount;
    double _coef;
};
