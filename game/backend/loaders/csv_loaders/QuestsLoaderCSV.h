#pragma once
#include "game/backend/loaders/csv_loaders/QuestTables.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/QuestChange.h"
#include <map>
#include <vector>

/// The quests as they are written: their steps in order, what each step asks for and pays, and who comes and goes with it.
class QuestsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    static inline std::string AB_TEST_GROUP; // the player's in "test_quests"; "": none
    QuestsLoaderCSV();

    // Quests
    std::string getQuestType(int id) { return getValueString(id, _index_quest_type); } // one of QuestType
    std::string getQuestLine(int id) { return getValueString(id, _index_quest_line); }
    int getEventId(int id) { return getValueInt(id, _index_event_id); } // 0: none
    bool getHide(int id) { return getValueInt(id, _index_hide) == 1; } // for testers only
    int getAuto(int id); // starts by itself
    int getNpcId(int id) { return getValueInt(id, _index_npc_id); } // or he offers it
    std::string getTakeInType(int id) { return getValueString(id, _index_take_in_type); } // where he stands: "floor"
    int getTakeInId(int id) { return getValueInt(id, _index_take_in_id); }
    bool getDesktopOnly(int id) { return getValueInt(id, _index_desktop_only) == 1; }
    std::string getHeadingText(int id) { return getValueString(id, _index_heading_text); }
    std::string getActiveText(int id) { return getValueString(id, _index_active_text); } // how its giver calls
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    // where the camp moves to afterwards; 0: it stays
    int getReqion(int id) { return getValueInt(id, _index_region); }
    const std::vector<int>& getSteps(int id) { return getValueVectorInt(id, _index_steps); }

    // What must be so before one starts
    int getStart(int id) { return getValueInt(id, _index_start); } // the server's time
    // finished, all of them
    const std::vector<int>& getReqQuest(int id);
    // finished, one of them
    const std::vector<int>& getReqOr(int id);
    int getReqActive(int id); // active or finished
    const std::vector<int>& getDenyQuest(int id) { return getValueVectorInt(id, _index_deny_quest); } // neither
    /// Those that ask for this one.
    const std::vector<int>& getNextQuestIds(int id);

    /// What it pays; some rewards are only for one region.
    std::vector<ItemDef> getRewards(int id, int segmentedRegionId = 0);
    bool isSegmented(int id); // it pays differently in each region

    // Steps and objectives, by their own ids
    QuestsStepsLoaderCSV& steps() { return *_steps; }
    QuestsStepsObjectivesLoaderCSV& objectives() { return *_objectives; }
    std::vector<ItemDef> getStepRewards(int stepId);
    std::vector<QuestChange> getStepChanges(int stepId, bool init); // as the step begins, or as it ends

private:
    int getABTestId(int questId); // how it begins for this player; 0: as for all
    Column _index_quest_type{this, "quest_type"}, _index_quest_line{this, "quest_line"},
        _index_event_id{this, "event_id"}, _index_hide{this, "hide"}, _index_auto{this, "auto"},
        _index_start{this, "start"}, _index_req_quest{this, "req_quest"}, _index_req_active{this, "req_active"},
        _index_req_or{this, "req_or"}, _index_deny_quest{this, "deny_quest"}, _index_npc_id{this, "npc_id"},
        _index_desktop_only{this, "desktop_only"}, _index_steps{this, "steps"}, _index_reward{this, "reward"},
        _index_heading_text{this, "heading_text"}, _index_active_text{this, "active_text"},
        _index_mobile_asset{this, "mobile_asset"}, _index_region{this, "region"}, _index_ab_tests{this, "ab_tests"},
        _index_take_in_type{this, "take_in_type"}, _index_take_in_id{this, "take_in_id"};
    Ref<QuestsRewardLoaderCSV> _rewards;
    Ref<QuestsStepsLoaderCSV> _steps;
    Ref<QuestsStepsObjectivesLoaderCSV> _objectives;
    Ref<QuestsStepsRewardLoaderCSV> _stepRewards;
    Ref<QuestsStepsCampChLoaderCSV> _campCh[2]; // as a step ends, as it begins
    Ref<QuestsStepsCityChLoaderCSV> _cityCh[2];
    Ref<QuestsStepsFloorChLoaderCSV> _floorCh[2];
    Ref<QuestsABTestLoaderCSV> _abTests;
    std::map<int, int> _ABTestIDs;
    std::map<int, std::vector<int>> _nextQuests;
};
