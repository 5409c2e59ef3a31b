/*
 * Grows a checkpoint's bonus once per row, rounding up: 25 at coefficient 1.5 gives 37, then 40.
 */
#include "game/backend/records/CookingEventDefs.h"
#include "base/Numbers.h"

int CookingEventDef::getCheckpointBonus(int row) const {
    int bonus = checkpointRewardScore;
    for (int i = 0; i < row; ++i) {
        int grown = truncToInt(bonus * rewardCoefficient);
        // A multiple of 5 moves on too: 60 becomes 65.
        bonus = grown / 10 * 10 + (grown % 10 < 5 ? 5 : 10);
    }
    return bonus;
}
