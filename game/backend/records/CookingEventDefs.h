#pragma once
#include "game/backend/records/ItemDef.h"

enum class CookingEventItemType { NONE, INGREDIENT, TROPHY, TICKET, GEMS, DEATH_TOKEN };

/// What the event's mine yields. The player owns it as a token.
struct CookingEventItemDef {
    int defId = 0, tokenId = 0;
    CookingEventItemType kind = CookingEventItemType::NONE;
    int limit = 0, score = 0, gemsAmount = 0; // the most that one can own; points of a trophy
    double coefficient = 1; // each further one in the pot is worth so much more
    int currentAmount = 0;

    int getAvailableCount() const { return limit - currentAmount; }
    bool isForPot() const {
        return kind == CookingEventItemType::INGREDIENT || kind == CookingEventItemType::DEATH_TOKEN;
    }
    int getItemColor() const {
        return kind == CookingEventItemType::INGREDIENT    ? 0x8AFE77
               : kind == CookingEventItemType::DEATH_TOKEN ? 0xC5363F
                                                           : 0xFFFFFF;
    }
    static constexpr const char* TYPE = "token";
};

struct CookingEventLevelRewardDef {
    ItemDef reward;
    int levelId = 0, requiredScore = 0, totalRequiredScore = 0; // on top of the level before; in all
};

/// The rules of one event.
struct CookingEventDef {
    int defId = 0, eventId = 0;
    int cookingCooldown = 0, startCookingCost = 0; // seconds between free games; gems for one in between
    int removeDeathTokenCost = 0; // for the first time; the second costs double, and so on
    int deathTokenStep = 0; // every so many finds bring one
    int checkpointRewardScore = 0, stepRewardScore = 0, fieldCount = 0;
    int eventEndLockSeconds = 0; // before the end nobody cooks any more
    double rewardCoefficient = 1;

    static constexpr int TILES_IN_ROW = 5; // of the road; the last of each is a checkpoint
    int getCheckpointBonus(int row) const; // a multiple of 5
};
