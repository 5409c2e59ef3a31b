#pragma once
#include "base/Object.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/records/ItemDef.h"
#include <string>
#include <vector>

/// One mail of the player. Times are the server's seconds.
class NewsMessageData : public Object {
public:
    std::string num_id; // the server knows it by this
    int def_id = 0; // what it says: a record of the mails' table
    double created_at = 0, expires_at = 0; // expires_at 0: never
    int read_at = 0; // 0: not yet
    bool claimed = false, important = false;
    bool notBought = false; // it tells of an event that costs gems
    std::vector<ItemDef> rewards, rewardsFromDefinition; // the server's own, and those that all get

    bool containsRewards() const { return !rewards.empty() || !rewardsFromDefinition.empty(); }
    bool isNew() const { return read_at == 0; }
    bool isReadyToClaim() const { return containsRewards() && !claimed; }
    std::string getDate() const { return LanguageFormat::date(created_at); } // when it came
    std::vector<ItemDef> getAllRewards() const {
        std::vector<ItemDef> all = rewardsFromDefinition;
        all.insert(all.end(), rewards.begin(), rewards.end());
        return all;
    }
};
