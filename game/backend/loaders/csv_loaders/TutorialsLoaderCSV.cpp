#include "game/backend/loaders/csv_loaders/TutorialsLoaderCSV.h"
#include "base/Dynamic.h"
#include "base/Register.h"
#include "base/Text.h"
#include <algorithm>

static const Register<TutorialsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TutorialsLoaderCSV");
static const Register<TutorialEventsLoaderCSV, DefinitionLoaderCSVBaseClass> events("TutorialEventsLoaderCSV");

std::optional<TutorialTrigger> TutorialActionsLoaderCSV::getTrigger(int id, int type, int value, int pos) {
    std::string name = getValueString(id, type);
    if (name.empty()) return std::nullopt;
    return TutorialTrigger{name, getValueString(id, value), getValueString(id, pos)};
}

TutorialAction TutorialActionsLoaderCSV::getTutorialAction(int id) {
    TutorialAction action;
    action.id = id;
    action.name = getValueString(id, _index_name);
    action.type = getValueString(id, _index_action_type);
    action.image = getValueString(id, _index_action_image);
    action.value = getValueString(id, _index_action_value);
    action.delay = std::max(0, getValueInt(id, _index_action_delay));
    action.parsePosition(getValueString(id, _index_action_position));
    action.startTrigger =
        getTrigger(id, _index_start_trigger_type, _index_start_trigger_value, _index_start_trigger_pos);
    action.endTrigger = getTrigger(id, _index_end_trigger_type, _index_end_trigger_value, _index_end_trigger_pos);
    return action;
}

TutorialStep TutorialStepsLoaderCSV::getStep(int id, TutorialActionsLoaderCSV& actions) {
    TutorialStep step{id,
                      getValueInt(id, _index_active_quest),
                      getValueInt(id, _index_active_quest_step),
                      getValueString(id, _index_name),
                      getValueString(id, _index_screen),
                      0,
                      0,
                      {}};
    std::vector<std::string> place = split(getValueString(id, _index_screen_value), ":");
    if (!place.empty()) step.mineId = Dynamic(place[0]).toInt();
    if (place.size() > 1) step.floorId = Dynamic(place[1]).toInt();
    for (int action : getValueVectorInt(id, _index_actions)) step.actions.push_back(actions.getTutorialAction(action));
    return step;
}

TutorialTableCSV::TutorialTableCSV(const std::string& tables)
    : _actionsTable(make<TutorialActionsLoaderCSV>()), _stepsTable(make<TutorialStepsLoaderCSV>()),
      _uiTable(make<TutorialUIsLoaderCSV>()) {
    addSubmodule(_actionsTable.get(), tables + "_steps_actions");
    addSubmodule(_stepsTable.get(), tables + "_steps");
    addSubmodule(_uiTable.get(), tables + "_ui");
}

const std::vector<TutorialStep>& TutorialTableCSV::getSteps(int id) {
    auto [known, isNew] = _steps.try_emplace(id);
    if (isNew)
        for (int step : getValueVectorInt(id, _index_steps))
            if (_stepsTable->getActive(step)) known->second.push_back(_stepsTable->getStep(step, *_actionsTable));
    return known->second;
}

const std::vector<TutorialUI>& TutorialTableCSV::getUi(int id) {
    auto [known, isNew] = _ui.try_emplace(id);
    if (isNew)
        for (int rule : getValueVectorInt(id, _index_ui)) known->second.push_back(_uiTable->getTutorialUI(rule));
    return known->second;
}
