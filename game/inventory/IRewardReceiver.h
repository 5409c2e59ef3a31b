#pragma once
#include <string>
#include <vector>

struct ItemDef;

/// Takes what the player has won. The inventory is the one; until it is there nothing is given away.
class IRewardReceiver {
public:
    virtual ~IRewardReceiver() = default;
    /// `source` tells the logs where it came from.
    virtual void collectReward(const std::string& source, const std::vector<ItemDef>& rewards) = 0;
    static inline IRewardReceiver* instance = nullptr;
};
