#pragma once

/// Somebody or something that comes or goes with a step of a quest.
struct QuestChange {
    enum Place { CAMP, FLOOR, CITY } place = CAMP;
    enum Kind { SPAWN_NPC, REMOVE_NPC, ADD_DECO, REMOVE_DECO } kind = SPAWN_NPC;
    int objectId = 0; // the person, or the decoration
    int row = 0, column = 0; // in the camp or on the floor
    int mineId = 0, floorId = 0, cityId = 0, slotId = 0;
};
