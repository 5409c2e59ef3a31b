/*
 * Gives one shared spelling to the words and numbers by which rewards, prices and requirements are
 * recognised. An ItemDef carries such a word in its type and a number in its object_id, and code
 * such as ProductionItemDef compares both to find a thing. The word has to match exactly, since it
 * is compared as plain text with what the tables and the server deliver. Changing a value here
 * without changing it there makes the comparisons fail silently, with no error from the compiler.
 */
#pragma once
#include <string>

/// The kinds of things that can be owned, paid and given. Server and tables use the same words.
struct ItemType {
    // The value counts, not the constant's name, and the two can differ: BUILDING_STORAGE is
    // "building_store", CHEST_LOOT is "chest" and ENERGY is "special_energy_increase". These are
    // string objects built when the program starts, so unlike the numbers below they can't be used
    // in constant expressions.
    static inline const std::string USABLE = "usable", MATERIAL = "material", TABLET = "tablet", TOKEN = "token",
                                    ARTIFACT = "artifact", EVENTPASS_XP = "eventpass_xp", MURRO_SKIN = "murro_skin",
                                    EQUIP = "equip", BUILDING = "building", ADDON_BUILDING = "addon_building",
                                    DECORATION = "decoration", WINDMILL = "windmill",
                                    PASSIVE_EFFECT_EXTENSION = "passive_effect_extension",
                                    BUILDING_STORAGE = "building_store", BUILDING_REGE = "building_reg",
                                    CHEST_LOOT = "chest", EXTENSION = "extension", EXTRA = "extra", CARAVAN = "caravan",
                                    ROPE = "rope", CAMP_SKIN = "camp_skin", TEAM_CHEST_MAP_TOKEN = "map_token",
                                    DAILY_REWARD_TOKEN = "daily_reward_token", SYSTEM = "system",
                                    ENERGY = "special_energy_increase", RANDOM_REWARD = "random_reward";
    // Numbers among the words: they can be compared with an object_id, not with a type.
    static constexpr int TOKEN_MILK = 69, TOKEN_PAN = 70;

    // What tokens of the mechanic count
    static inline const std::string MECHANIC_TOKEN_SPEEDUP_CARAVAN = "speedup_caravan",
                                    MECHANIC_TOKEN_SPEEDUP_POT = "speedup_pot",
                                    MECHANIC_TOKEN_SPEEDUP_ANVIL = "speedup_anvil",
                                    MECHANIC_TOKEN_SPEEDUP_CRAFTING_EVENT_PROD = "speedup_crafting",
                                    MECHANIC_TOKEN_SEND_CARAVAN = "send_caravan",
                                    MECHANIC_TOKEN_UNLOAD_CARAVAN = "unload_caravan",
                                    MECHANIC_TOKEN_START_POT = "start_pot", MECHANIC_TOKEN_UNLOAD_POT = "unload_pot",
                                    MECHANIC_TOKEN_START_ANVIL = "start_anvil",
                                    MECHANIC_TOKEN_UNLOAD_ANVIL = "unload_anvil",
                                    MECHANIC_TOKEN_START_CRAFTING_EVENT_PROD = "start_crafting",
                                    MECHANIC_TOKEN_UNLOAD_CRAFTING_EVENT_PROD = "unload_crafting",
                                    MECHANIC_TOKEN_USE_USABLE = "use_usable",
                                    MECHANIC_TOKEN_REG_BUILDING = "place_stamina_reg_building",
                                    MECHANIC_TOKEN_STORAGE_BUILDING = "place_storage_building",
                                    MECHANIC_TOKEN_UNLOCK_LINE = "unlock_line",
                                    MECHANIC_TOKEN_ADD_CONTRACT_MATERIAL = "add_contract_material",
                                    MECHANIC_TOKEN_CLOSE_STORAGE_SCREEN = "close_storage_screen",
                                    MECHANIC_TOKEN_START_COOKING_GAME = "start_cooking_game";

    // Rewards that raise an energy's course
    static inline const std::string ENERGY_REGEN_INCREASE = "special_energy_regen_increase",
                                    ENERGY_CAPACITY_INCREASE = "special_energy_capacity_increase";
};

/// Single things that the game knows by their number.
struct ItemId {
    // A number means something only together with its kind. 1 is SYSTEM_XP, ITEM_COIN and
    // EXTENSION_GOLEM alike, and 2 is SYSTEM_STAMINA, ITEM_GEM and EXTENSION_SWITCH, so check the
    // type before comparing with one of these.
    static constexpr int SYSTEM_XP = 1, SYSTEM_STAMINA = 2, ITEM_COIN = 1, ITEM_GEM = 2, EXTENSION_GOLEM = 1,
                         EXTENSION_SWITCH = 2, EXTENSION_TILE_FINDER = 4, CARAVAN_TICKET_ID = 347,
                         TOWER_MATERIAL_COIN = 384, TOWER_MATERIAL_CROWN = 385, TOWER_CROWN1_TOKEN_ID = 10798,
                         TOWER_CROWN2_TOKEN_ID = 10799, STORYPASS_MATERIAL = 413;
};
