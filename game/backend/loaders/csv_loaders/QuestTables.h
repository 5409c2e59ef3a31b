#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/csv_loaders/LevelupsRewardsABTestLoaderCSV.h"
#include "game/backend/records/ItemDef.h"

// The tables that belong to the quests; `QuestsLoaderCSV` reads them and answers for them.

class QuestsRewardLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    QuestsRewardLoaderCSV() : _abTests(make<LevelupsRewardsABTestLoaderCSV>()) {
        addSubmodule(_abTests.get(), "quests_reward_ab_tests");
    }
    ItemDef getReward(int id) {
        int region = getValueInt(id, _index_region_id);    // 0: everywhere
        if (int other = getEarlyRebalanceAbTestGroupId(_abTests, id, getValueVectorInt(id, _index_ab_tests)))
            return {_abTests->getObjectId(other), _abTests->getType(other), _abTests->getAmount(other), region};
        return {getValueInt(id, _index_object_id), getValueString(id, _index_type), getValueInt(id, _index_amount),
                region};
    }

private:
    Column _index_object_id{this, "object_id"}, _index_type{this, "type"}, _index_amount{this, "amount"},
        _index_region_id{this, "region_id"}, _index_ab_tests{this, "ab_tests"};
    Ref<LevelupsRewardsABTestLoaderCSV> _abTests;          // the same columns
};

/// How a quest begins for a group of players.
class QuestsABTestLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getGroup(int id) { return getValueString(id, _index_group); }
    int getAuto(int id) { return getValueInt(id, _index_auto); }
    const std::vector<int>& getReqQuest(int id) { return getValueVectorInt(id, _index_req_quest); }
    const std::vector<int>& getReqOr(int id) { return getValueVectorInt(id, _index_req_or); }
    int getReqActive(int id) { return getValueInt(id, _index_req_active); }

private:
    Column _index_group{this, "group"}, _index_auto{this, "auto"}, _index_req_quest{this, "req_quest"},
        _index_req_active{this, "req_active"}, _index_req_or{this, "req_or"};
};

class QuestsStepsRewardLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getAmount(int id) { return getValueInt(id, _index_amount); }

private:
    Column _index_object_id{this, "object_id"}, _index_type{this, "type"}, _index_amount{this, "amount"};
};

class QuestsStepsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    const std::vector<int>& getObjectives(int id) { return getValueVectorInt(id, _index_objectives); }
    const std::vector<int>& getReward(int id) { return getValueVectorInt(id, _index_reward); }
    std::string getDescriptionText(int id) { return getValueString(id, _index_description_text); }
    std::string getHintText(int id) { return getValueString(id, _index_hint_text); }
    std::string getNpcSpeaker(int id) { return getValueString(id, _index_npc_speaker); }
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }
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
    Column _index_objectives{this, "objectives"}, _index_reward{this, "reward"},
        _index_description_text{this, "description_text"}, _index_hint_text{this, "hint_text"},
        _index_npc_speaker{this, "npc_speaker"}, _index_camp_ch{this, "camp_ch"},
        _index_camp_ch_init{this, "camp_ch_init"}, _index_city_ch{this, "city_ch"},
        _index_city_ch_init{this, "city_ch_init"}, _index_floor_ch{this, "floor_ch"},
        _index_floor_ch_init{this, "floor_ch_init"}, _index_order_id{this, "order_id"};
};

class QuestsStepsObjectivesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getObjectiveId(int id) { return getValueInt(id, _index_objective_id); }
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    std::string getObjectType(int id) { return getValueString(id, _index_object_type); }
    std::string getDesc(int id) { return getValueString(id, _index_desc); }
    int getAmount(int id) { return getValueInt(id, _index_amount); }
    std::string getNpcText(int id) { return getValueString(id, _index_npc_text); }
    std::string getLocationType(int id) { return getValueString(id, _index_location_type); }
    int getLocationId(int id) { return getValueInt(id, _index_location_id); }
    std::string getType(int id) { return getValueString(id, _index_type); }

private:
    Column _index_objective_id{this, "objective_id"}, _index_object_id{this, "object_id"},
        _index_object_type{this, "object_type"}, _index_desc{this, "desc"}, _index_amount{this, "amount"},
        _index_npc_text{this, "npc_text"}, _index_location_type{this, "location_type"},
        _index_location_id{this, "location_id"}, _index_type{this, "type"};
};

/// Who comes and goes with a step: in the camp, and on a mine's floor.
class QuestsStepsCampChLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    int getRow(int id) { return getValueInt(id, _index_row); }
    int getColumn(int id) { return getValueInt(id, _index_column); }
    std::string getAction(int id) { return getValueString(id, _index_action); }

private:
    Column _index_object_id{this, "object_id"}, _index_row{this, "row"}, _index_column{this, "column"},
        _index_action{this, "action"};
};

class QuestsStepsFloorChLoaderCSV : public QuestsStepsCampChLoaderCSV {
public:
    int getLocId(int id) { return getValueInt(id, _index_loc_id); }
    int getFloorId(int id) { return getValueInt(id, _index_floor_id); }

private:
    Column _index_loc_id{this, "loc_id"}, _index_floor_id{this, "floor_id"};
};

/// What stands in a slot of a city from a step on; 0: nothing any more.
class QuestsStepsCityChLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getCityId(int id) { return getValueInt(id, _index_city_id); }
    int getSlotId(int id) { return getValueInt(id, _index_slot_id); }
    std::string getLayer(int id) { return getValueString(id, _index_layer); }
    int getValue(int id) { return getValueInt(id, _index_value); }

private:
    Column _index_city_id{this, "city_id"}, _index_slot_id{this, "slot_id"}, _index_layer{this, "layer"},
        _index_value{this, "value"};
};
