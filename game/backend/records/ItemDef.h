#pragma once
#include <string>

/// So many of one thing: a reward, a price, a requirement.
struct ItemDef {
    int object_id = 0;
    std::string type; // one of ItemType
    int amount = 0; // negative where a loss is meant
    int region_id = 0; // 0: anywhere
    ItemDef clone() const { return *this; }
    bool operator==(const ItemDef&) const = default;
};
