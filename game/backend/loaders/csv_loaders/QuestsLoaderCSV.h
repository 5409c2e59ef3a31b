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
    TextColumn getQuestType{this, "quest_type"}; // one of QuestType
    TextColumn getQuestLine{this, "quest_line"};
    IntColumn getEventId{this, "event_id"}; // 0: none
    FlagColumn getHide{this, "hide"}; // for testers only
    int getAuto(int id); // starts by itself
    IntColumn getNpcId{this, "npc_id"}; // or he offers it
    TextColumn getTakeInType{this, "take_in_type"}; // where he stands: "floor", "city", or "" in the camp
    IntColumn getTakeInId{this, "take_in_id"};
    FlagColumn getDesktopOnly{this, "desktop_only"};
    TextColumn getHeadingText{this, "heading_text"};
    TextColumn getActiveText{this, "active_text"}; // how its giver calls
    TextColumn getMobileAsset{this, "mobile_asset"};
    // where the camp moves to afterwards; 0: it stays
    IntColumn getReqion{this, "region"};
    IntsColumn getSteps{this, "steps"};

    // What must be so before one starts
    IntColumn getStart{this, "start"}; // the server's time
    // finished, all of them
    const std::vector<int>& getReqQuest(int id);
    // finished, one of them
    const std::vector<int>& getReqOr(int id);
    int getReqActive(int id); // active or finished
    IntsColumn getDenyQuest{this, "deny_quest"}; // neither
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
    Column _index_auto{this, "auto"}, _index_req_quest{this, "req_quest"}, _index_req_active{this, "req_active"},
        _index_req_or{this, "req_or"}, _index_reward{this, "reward"}, _index_ab_tests{this, "ab_tests"};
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
