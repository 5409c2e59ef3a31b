#pragma once
#include "base/Object.h"
#include <string>

/// What team mates gave to the player, and he has yet to see.
class TeamDonationDef : public Object {
public:
    TeamDonationDef(int p_objectId, const std::string& p_type, int p_amount)
        : objectId(p_objectId), type(p_type), amount(p_amount) {}

    const int objectId;
    const std::string type;
    const int amount;
};
