#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/Tutorial.h"
#include <map>

/// The hints.
class TutorialActionsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TutorialAction getTutorialAction(int id);

private:
    std::optional<TutorialTrigger> getTrigger(int id, int type, int value, int pos);
    Column _index_name{this, "name"};
    Column _index_start_trigger_type{this, "start_trigger_type"};
    Column _index_start_trigger_value{this, "start_trigger_value"};
    Column _index_start_trigger_pos{this, "start_trigger_pos"};
    Column _index_end_trigger_type{this, "end_trigger_type"};
    Column _index_end_trigger_value{this, "end_trigger_value"};
    Column _index_end_trigger_pos{this, "end_trigger_pos"};
    Column _index_action_type{this, "action_type"};
    Column _index_action_image{this, "action_image"};
    Column _index_action_position{this, "action_position"};
    Column _index_action_delay{this, "action_delay"};
    Column _index_action_value{this, "action_value"};
};

/// When they are given.
class TutorialStepsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    bool getActive(int id) { return getValueInt(id, _index_active) != 0; }
    TutorialStep getStep(int id, TutorialActionsLoaderCSV& actions);

private:
    Column _index_name{this, "name"};
    Column _index_active{this, "active"};
    Column _index_active_quest{this, "active_quest"};
    Column _index_active_quest_step{this, "active_quest_step"};
    Column _index_screen{this, "screen"};
    Column _index_screen_value{this, "screen_value"};
    Column _index_priority{this, "priority"};
    Column _index_actions{this, "actions"};
};

/// What of the menus opens when.
class TutorialUIsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TutorialUI getTutorialUI(int id) {
        return {getValueInt(id, _index_active_quest), getValueInt(id, _index_active_quest_step),
                getValueInt(id, _index_finished_quest_step), getValueString(id, _index_target),
                getValueString(id, _index_action)};
    }

private:
    Column _index_active_quest{this, "active_quest"};
    Column _index_active_quest_step{this, "active_quest_step"};
    Column _index_finished_quest_step{this, "finished_quest_step"};
    Column _index_target{this, "target"};
    Column _index_action{this, "action"};
};

/// Tutorials, with their steps and hints. What one of an event doesn't know reads as none.
class TutorialTableCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getName(int id) { return getValueString(id, _index_name); }
    IntColumn getStartQuest{this, "start_quest"};
    IntColumn getEndQuest{this, "end_quest"}; // 0: there is nothing to learn
    const std::vector<TutorialStep>& getSteps(int id);
    const std::vector<TutorialUI>& getUi(int id);
    virtual std::vector<int> getLocations(int) { return {}; } // that only its players see
    virtual std::vector<int> getTutorialRegionLocations(int) { return {}; }
    virtual int getTutorialSkinEndQuest(int) { return 0; } // until then the camp looks different; 0: never
    virtual int getTutorialAtlasId(int) { return 0; }
    virtual int getPlayIntroVideo(int) { return 0; }
    virtual int getCompanionReqQuest(int) { return 0; } // from then on he follows the hero
    virtual int getCompanionReqStep(int) { return 0; }

protected:
    explicit TutorialTableCSV(const std::string& tables); // the beginning of their names

private:
    Column _index_name{this, "name"};
    Column _index_steps{this, "steps"};
    Column _index_ui{this, "ui"};
    Ref<TutorialActionsLoaderCSV> _actionsTable;
    Ref<TutorialStepsLoaderCSV> _stepsTable;
    Ref<TutorialUIsLoaderCSV> _uiTable;
    std::map<int, std::vector<TutorialStep>> _steps;
    std::map<int, std::vector<TutorialUI>> _ui;
};

/// The players' own.
class TutorialsLoaderCSV : public TutorialTableCSV {
public:
    TutorialsLoaderCSV() : TutorialTableCSV("tutorials") {}
    std::vector<int> getLocations(int id) override { return getValueVectorInt(id, _index_locations); }
    std::vector<int> getTutorialRegionLocations(int id) override {
        return getValueVectorInt(id, _index_tutorial_region_locations);
    }
    int getTutorialSkinEndQuest(int id) override { return getValueInt(id, _index_tutorial_skin_end_quest); }
    int getTutorialAtlasId(int id) override { return getValueInt(id, _index_tutorial_atlas_id); }
    int getPlayIntroVideo(int id) override { return getValueInt(id, _index_play_intro_video); }
    int getCompanionReqQuest(int id) override { return getValueInt(id, _index_companion_req_quest); }
    int getCompanionReqStep(int id) override { return getValueInt(id, _index_companion_req_step); }

private:
    Column _index_tutorial_skin_end_quest{this, "tutorial_skin_end_quest"};
    Column _index_locations{this, "locations"};
    Column _index_tutorial_region_locations{this, "tutorial_region_locations"};
    Column _index_tutorial_atlas_id{this, "tutorial_atlas_id"};
    Column _index_play_intro_video{this, "play_intro_video"};
    Column _index_companion_req_quest{this, "companion_req_quest"};
    Column _index_companion_req_step{this, "companion_req_step"};
};

/// Those that come with an event, and teach it.
class TutorialEventsLoaderCSV : public TutorialTableCSV {
public:
    TutorialEventsLoaderCSV() : TutorialTableCSV("tutorial_events") {}
};
