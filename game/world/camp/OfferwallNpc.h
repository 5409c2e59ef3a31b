#pragma once
#include "game/world/hero/Npc.h"

/// Whoever comes to the camp for the offer wall. A tap opens it.
class OfferwallNpc : public Npc {
public:
    int getTalkType() const override;
    std::string getMarkText() const override; // how much more one gets for it now
};
