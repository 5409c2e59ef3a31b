#pragma once
#include "game/world/hero/Npc.h"

/// Somebody who buys materials during a special week. A tap on him opens the shop there.
class MaterialSellerNpc : public Npc {
public:
    int getTalkType() const override { return TALK_MATERIAL_SELLER; }
};
