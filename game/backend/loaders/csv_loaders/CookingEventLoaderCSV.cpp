/*
 * Turns rows of the cooking event tables into plain records. An event's row holds the rules and
 * two lists of ids, which the item and level loaders resolve; the level loader in turn fetches the
 * rewards for a region. Only the event loader is registered by name, as the others are created as
 * members beneath it.
 */
#include "game/backend/loaders/csv_loaders/CookingEventLoaderCSV.h"
#include "base/Register.h"

static const Register<CookingEventLoaderCSV, DefinitionLoaderCSVBaseClass>
    cookingEventLoaderCSV("CookingEventLoaderCSV");

CookingEventItemDef CookingEventItemLoaderCSV::getItem(int id) {
    // The names have to match the text in the type column exactly.
    static constexpr std::pair<const char*, CookingEventItemType> KINDS[] = {
        {"ingredient", CookingEventItemType::INGREDIENT},
        {"trophy", CookingEventItemType::TROPHY},
        {"ticket", CookingEventItemType::TICKET},
        {"gems", CookingEventItemType::GEMS},
        {"death_token", CookingEventItemType::DEATH_TOKEN}};
    CookingEventItemDef item{.defId = id,
                             .tokenId = getValueInt(id, _index_token_id),
                             .limit = getValueInt(id, _index_limit),
                             .score = getValueInt(id, _index_score),
                             .gemsAmount = getValueInt(id, _index_gems_amount),
                             .coefficient = double(getValueInt(id, _index_coefficient))};
    // A type that matches none of the names leaves the kind as the record initialises it.
    for (const auto& [name, kind] : KINDS)
        if (getValueString(id, _index_type) == name) item.kind = kind;
    return item;
}

CookingEventLoaderCSV::CookingEventLoaderCSV() {
    addSubmodule(_itemsLoader.get(), "cooking_events_items");
    addSubmodule(_levelsLoader.get(), "cooking_events_levels");
}

// The row id and the event id are separate: the first selects the row, the second is only passed
// through into the record. The price for removing a death token is the product of two columns, so
// 5 gems with a coefficient of 2 make 10.
CookingEventDef CookingEventLoaderCSV::getEvent(int id, int eventId) {
    return {.defId = id,
            .eventId = eventId,
            .cookingCooldown = getValueInt(id, _index_cooking_cooldown),
            .startCookingCost = getValueInt(id, _index_gems_start_cooking),
            .removeDeathTokenCost = getValueInt(id, _index_gems_death_token_remove) *
                                    getValueInt(id, _index_death_token_remove_coefficient),
            .deathTokenStep = getValueInt(id, _index_death_token_step),
            .checkpointRewardScore = getValueInt(id, _index_game_reward_score),
            .stepRewardScore = getValueInt(id, _index_game_reward_step),
            .fieldCount = getValueInt(id, _index_game_fields),
            .eventEndLockSeconds = getValueInt(id, _index_event_end_lock_seconds),
            .rewardCoefficient = getValueNumber(id, _index_game_coefficient)};
}

std::vector<CookingEventItemDef> CookingEventLoaderCSV::getItems(int id) {
    std::vector<CookingEventItemDef> items;
    for (int item : getValueVectorInt(id, _index_items)) items.push_back(_itemsLoader->getItem(item));
    return items;
}

std::vector<CookingEventLevelRewardDef> CookingEventLoaderCSV::getLevelRewards(int id, int regionId) {
    std::vector<CookingEventLevelRewardDef> rewards;
    // A running sum over the levels: required scores of 100, 150 and 200 give totals of 100, 250
    // and 450. It follows the order of the ids in the levels column, so that order decides the
    // totals.
    int total = 0;
    for (int level : getValueVectorInt(id, _index_levels)) {
        // Added before the rewards are read, so a level's total includes its own score. As this
        // stands outside the inner loop, rewards of the same level share one total, and a level
        // without a reward in this region still counts towards later ones.
        total += _levelsLoader->getReqScore(level);
        for (const ItemDef& reward : _levelsLoader->getRewards(level, regionId))
            rewards.push_back({reward, _levelsLoader->getLevelId(level), _levelsLoader->getReqScore(level), total});
    }
    return rewards;
}
