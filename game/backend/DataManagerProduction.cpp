/*
 * Queues the production actions of caravans, anvils, pots and the crafting event, one task for
 * each call. Starting a caravan, an alloy or a recipe takes its send time from bySwitch, while the
 * other actions rely on addTask's default. No method here changes the production state or waits
 * for a reply: each only describes the action by its ids and leaves sending, resending and errors
 * to the queue.
 */
#include "base/Numbers.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"

/// The profile says whether starting a production and switching the camp may wait for others.
int DataManager::bySwitch() const {
    // Read anew at each start, so a changed profile value counts from the next production on.
    // Values 1 and 3 let the action wait for others; anything else, such as 0 or 2, sends it at
    // once.
    int force = readInt(getMainXml()["config_campswitch_recipe_force"]);
    return force == 1 || force == 3 ? SendTime::WITHIN_DELAY : SendTime::AT_ONCE;
}

// Caravans

void DataManager::sendCaravan(int p_caravanId, int p_destId) {
    addTask(DataStackTask("prod_send_caravan").with("caravan_id", p_caravanId).with("dest_id", p_destId), bySwitch());
}
void DataManager::cancelCaravan(int p_caravanId) {
    addTask(DataStackTask("prod_return_caravan").with("caravan_id", p_caravanId));
}
void DataManager::speedupCaravan(int p_caravanId) {
    addTask(DataStackTask("prod_speedup_caravan").with("caravan_id", p_caravanId));
}
void DataManager::unloadCaravan(int p_caravanId, int p_destId) {
    // The destination is added with element rather than with, unlike in sendCaravan. The alloy in
    // unloadAnvilAlloy is treated the same way.
    addTask(DataStackTask("prod_unload_caravan").with("caravan_id", p_caravanId).element("dest_id", p_destId));
}
void DataManager::activateDestination(int p_destId) {
    addTask(DataStackTask("activate_destination").with("dest_id", p_destId));
}
void DataManager::buyCaravan(int p_slotId) {
    addTask(DataStackTask("buy_caravan").with("production_slot_id", p_slotId));
}

// Anvils

void DataManager::startAnvilAlloy(int p_anvilId, int p_alloyId) {
    addTask(DataStackTask("start_anvil_alloy").with("anvil_id", p_anvilId).with("alloy_id", p_alloyId), bySwitch());
}
void DataManager::cancelAnvilAlloy(int p_anvilId) {
    addTask(DataStackTask("cancel_anvil_alloy").with("anvil_id", p_anvilId));
}
void DataManager::speedupAnvilAlloy(int p_anvilId) {
    addTask(DataStackTask("speedup_anvil_alloy").with("anvil_id", p_anvilId));
}
void DataManager::unloadAnvilAlloy(int p_anvilId, int p_alloyId) {
    addTask(DataStackTask("unload_anvil_alloy").with("anvil_id", p_anvilId).element("alloy_id", p_alloyId));
}
void DataManager::activateAlloy(int p_alloyId) { addTask(DataStackTask("activate_alloy").with("alloy_id", p_alloyId)); }
void DataManager::buyAnvil(int p_slotId) { addTask(DataStackTask("buy_anvil").with("production_slot_id", p_slotId)); }

// Pots

void DataManager::startPotRecipe(int p_potId, int p_recipeId) {
    addTask(DataStackTask("start_pot_recipe").with("pot_id", p_potId).with("pot_recipe_id", p_recipeId), bySwitch());
}
void DataManager::cancelPotRecipe(int p_potId) { addTask(DataStackTask("cancel_pot_recipe").with("pot_id", p_potId)); }
void DataManager::speedupPotRecipe(int p_potId, int p_useToken) {
    // use_token is an int handed on as it comes; no range is checked here.
    addTask(DataStackTask("speedup_pot_recipe").with("pot_id", p_potId).with("use_token", p_useToken));
}
void DataManager::unloadPotRecipe(int p_potId, double p_arrival, int p_duration, int p_recipeId,
                                  const UsableAmounts& p_afterClaimUsables) {
    DataStackTask task("unload_pot_recipe");
    // Both ids go in through element here, whereas the other pot actions use with.
    task.element("pot_id", p_potId).element("pot_recipe_id", p_recipeId);
    // Arrival and duration are added only while the profile has unload_pot_recipe_log at 1. With
    // another value the two parameters have no effect on the task.
    if (readInt(getMainXml()["unload_pot_recipe_log"]) == 1)
        task.element("arrival", p_arrival).element("duration", p_duration);
    addTask(task.usables(p_afterClaimUsables));
}
void DataManager::activateRecipe(int p_recipeId) {
    addTask(DataStackTask("activate_pot_recipe").with("pot_recipe_id", p_recipeId));
}
void DataManager::buyPot(int p_slotId) { addTask(DataStackTask("buy_pot").with("production_slot_id", p_slotId)); }

// The crafting event

void DataManager::startCraftingEventProduction(int p_slotId, int p_optionId) {
    addTask(DataStackTask("start_crafting").with("production_slot_id", p_slotId).with("production_id", p_optionId));
}
void DataManager::cancelCraftingEventOption(int p_slotId) {
    addTask(DataStackTask("cancel_crafting").with("production_slot_id", p_slotId));
}
void DataManager::speedUpCraftingEventOption(int p_slotId) {
    addTask(DataStackTask("speedup_crafting").with("production_slot_id", p_slotId));
}
void DataManager::unloadCraftingEventOption(int p_slotId) {
    addTask(DataStackTask("unload_crafting").with("production_slot_id", p_slotId));
}
void DataManager::buyCraftingSlot(int p_slotId) {
    // Unlike its neighbours this passes a second text to the constructor, for slot 7
    // "buy_crafting_slot ,7", and names the field production_slot_def_id instead of
    // production_slot_id.
    addTask(DataStackTask("buy_crafting_slot", "buy_crafting_slot ," + formatNumber(p_slotId))
                .element("production_slot_def_id", p_slotId));
}
void DataManager::claimCraftingProgressReward(int p_level) {
    addTask(DataStackTask("claim_crafting_reward").with("level", p_level));
}
