#pragma once
#include "base/Guests.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/ItemType.h"
#include <algorithm>
#include <vector>

/// Whether the pass of an event counts experience: whoever shows or pays it asks here. As long as no passes are there
/// (they join with their life) nobody counts any.
class EventPassXp : public Guests<EventPassXp> {
public:
    virtual bool isXPEventPassActive() const = 0; // for any event
    virtual bool isActivePassAndCorrectXPEvent(int eventId) const = 0;
    virtual bool allowEventpassXPRewardsByEventId(int eventId) const = 0; // also for one that ended while he played

    static bool isCounted() { return ask(&EventPassXp::isXPEventPassActive); }
    static bool isCounted(int eventId) { return ask(&EventPassXp::isActivePassAndCorrectXPEvent, eventId); }
    /// Leaves only what this event's player can still use.
    static std::vector<ItemDef> filterDisabledEventRewardsByEventId(std::vector<ItemDef> rewards, int eventId) {
        if (!ask(&EventPassXp::allowEventpassXPRewardsByEventId, eventId))
            std::erase_if(rewards, [](const ItemDef& reward) { return reward.type == ItemType::EVENTPASS_XP; });
        return rewards;
    }
};
