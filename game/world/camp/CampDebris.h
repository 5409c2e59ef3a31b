#pragma once
#include "base/Object.h"
#include "game/backend/records/ItemDef.h"
#include <map>
#include <vector>

class Core;

/// The rubble at the ends of the lower camp's lines: what the next piece of a line costs, what a special week makes of
/// that, and clearing it. `CampLines` knows where it lies.
class CampDebris : public Object {
public:
    /// No id: it can't be cleared.
    struct Price {
        int id = 0;
        std::vector<ItemDef> materials;
        int gems = 0, exp = 0;
    };
    explicit CampDebris(Core* core); // reads from the profile how much has been cleared
    static bool isDiscount(const Core& core); // this week it is cleared for less
    Price getPrice(int line) const;
    bool canDestroyDebrisWithMaterials(int line) const;

    /// He gets what lay below, and this tells it. The materials are taken here, gems have been.
    std::vector<ItemDef> remove(int line, bool isPaidWithGems);

private:
    void checkDebrisData() const;
    WeakRef<Core> _core;
    std::map<int, int> _bought_tile; // how many slots were cleared, by the height of their lines
};
