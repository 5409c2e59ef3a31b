#pragma once
#include <string>

/// The game's screens by the ids under which they are shown.
struct ScreenType {
    static inline const std::string MINE = "mineScreen", MAP_SHELVES = "mapShelvesScreen", MAP = "mapScreen",
                                    CAMP_UPPER = "campUpperScreen", CAMP_LOWER = "campLowerScreen", CITY = "cityScreen",
                                    SHOP = "shopScreen", TIERED_OFFER = "tieredOfferScreen", QUEST = "questScreen",
                                    STORAGE = "bagScreen", PRODUCTION_CARAVAN = "productionCaravanScreen",
                                    PRODUCTION_METALURG = "productionMetalurgScreen",
                                    PRODUCTION_KITCHEN = "productionKitchenScreen",
                                    PRODUCTION_OPTIONS = "productionOptionsScreen", MUSEUM = "museumScreen",
                                    STORY_DETAIL = "storyDetailScreen", EVENT_PASS = "eventPassScreen",
                                    TEAM = "teamScreen", TEAM_CHEST = "teamChestScreen", DAILY_TASKS = "dailyTasks",
                                    CRAFTING_EVENT_SCREEN = "craftingEventScreen",
                                    COOKING_EVENT_SCREEN = "cookingEventScreen", EVENT_SCREEN = "eventScreen",
                                    TOWER_SCREEN = "towerScreen", STORYPASS_SCREEN = "storyPassScreen",
                                    BUILDER_EVENT_SCREEN = "builderEventScreen";
};
