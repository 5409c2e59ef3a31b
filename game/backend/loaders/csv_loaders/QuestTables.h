/*
 * Gives typed access to the rows around a quest: its rewards, its variants for test groups, its
 * steps with their objectives, and the changes a step makes to camp, floors and cities. Rows refer
 * to each other by id lists, which the quest loader follows from one table to the next. Changes
 * come in two sets, with and without "init", and each set has its own tables.
 */
#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"

// The tables that belong to the quests; `QuestsLoaderCSV` reads them and answers for them.

class QuestsRewardLoaderCSV : public TestedItemsLoaderCSV<RegionItemsLoaderCSV> {
public:
    QuestsRewardLoaderCSV() : TestedItemsLoaderCSV("quests_reward_ab_tests") {}
};

/// How a quest begins for a group of players.
class QuestsABTestLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // Compared with the player's group; the first of a quest's rows that matches is used.
    TextColumn getGroup{this, "group"};
    IntColumn getAuto{this, "auto"};
    // When a row applies, its conditions replace those of the quest's own row, even where they are
    // empty.
    IntsColumn getReqQuest{this, "req_quest"};
    IntsColumn getReqOr{this, "req_or"};
    IntColumn getReqActive{this, "req_active"};
};

class QuestsStepsRewardLoaderCSV : public ItemsLoaderCSV {};

class QuestsStepsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntsColumn getObjectives{this, "objectives"};
    // Row ids in the table of step rewards.
    IntsColumn getReward{this, "reward"};
    TextColumn getDescriptionText{this, "description_text"};
    TextColumn getHintText{this, "hint_text"};
    TextColumn getNpcSpeaker{this, "npc_speaker"};
    IntColumn getOrderId{this, "order_id"};
    // `init` picks the column, and the ids must then be looked up in the table of the same set;
    // the same number in the other table is another row.
    const std::vector<int>& getCampCh(int id, bool init) {
        return getValueVectorInt(id, init ? _index_camp_ch_init : _index_camp_ch);
    }
    const std::vector<int>& getCityCh(int id, bool init) {
        return getValueVectorInt(id, init ? _index_city_ch_init : _index_city_ch);
    }
    const std::vector<int>& getFloorCh(int id, bool init) {
        return getValueVectorInt(id, init ? _index_floor_ch_init : _index_floor_ch);
    }

private:
    Column _index_camp_ch{this, "camp_ch"}, _index_camp_ch_init{this, "camp_ch_init"}, _index_city_ch{this, "city_ch"},
        _index_city_ch_init{this, "city_ch_init"}, _index_floor_ch{this, "floor_ch"},
        _index_floor_ch_init{this, "floor_ch_init"};
};

class QuestsStepsObjectivesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getObjectiveId{this, "objective_id"};
    IntColumn getObjectId{this, "object_id"};
    TextColumn getObjectType{this, "object_type"};
    TextColumn getDesc{this, "desc"};
    IntColumn getAmount{this, "amount"};
    TextColumn getNpcText{this, "npc_text"};
    TextColumn getLocationType{this, "location_type"};
    IntColumn getLocationId{this, "location_id"};
    TextColumn getType{this, "type"};
};

/// Who comes and goes with a step: in the camp, and on a mine's floor.
class QuestsStepsCampChLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getObjectId{this, "object_id"};
    IntColumn getRow{this, "row"};
    IntColumn getColumn{this, "column"};
    // The camp uses "spawn" and "remove", a floor "spawn_npc" and "remove_npc".
    TextColumn getAction{this, "action"};
};

// Shares the camp's columns for who and where, and adds the mine and its floor.
class QuestsStepsFloorChLoaderCSV : public QuestsStepsCampChLoaderCSV {
public:
    IntColumn getLocId{this, "loc_id"};
    IntColumn getFloorId{this, "floor_id"};
};

/// What stands in a slot of a city from a step on; 0: nothing any more.
class QuestsStepsCityChLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getCityId{this, "city_id"};
    IntColumn getSlotId{this, "slot_id"};
    // Steps act on "npc" and "decoration"; rows with another layer are passed over.
    TextColumn getLayer{this, "layer"};
    IntColumn getValue{this, "value"};
};
