/*
 * Answers questions about quests by joining their row with the tables in QuestTables.h. Start
 * conditions go through getABTestId first, so a matching test row takes the place of the quest's
 * own values. The reverse index of following quests is built from those same conditions. Step
 * changes from three kinds of tables are brought into one list of QuestChange.
 */
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "base/Lists.h"
#include "base/Register.h"

static const Register<QuestsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("QuestsLoaderCSV");

QuestsLoaderCSV::QuestsLoaderCSV() {
    // The new loader is stored in its member before its bare pointer is passed on, so the member
    // holds it from then on.
    auto add = [this]<class T>(Ref<T>& loader, const char* name) { addSubmodule((loader = make<T>()).get(), name); };
    add(_rewards, "quests_reward");
    add(_steps, "quests_steps");
    add(_objectives, "quests_steps_objectives");
    add(_stepRewards, "quests_steps_reward");
    // Index 0 is the ordinary set and 1 the "init" set, because getStepChanges uses its bool as
    // the index.
    add(_campCh[0], "quests_steps_camp_ch");
    add(_campCh[1], "quests_steps_camp_ch_init");
    add(_cityCh[0], "quests_steps_city_ch");
    add(_cityCh[1], "quests_steps_city_ch_init");
    add(_floorCh[0], "quests_steps_floor_ch");
    add(_floorCh[1], "quests_steps_floor_ch_init");
    add(_abTests, "quests_ab_tests");
}

// What must be so before one starts may differ for a group of players

int QuestsLoaderCSV::getABTestId(int questId) {
    // 0 stands for no matching test and is kept as well. An answer once kept doesn't follow a
    // later change of AB_TEST_GROUP.
    auto [known, isNew] = _ABTestIDs.try_emplace(questId, 0);
    if (isNew)
        for (int id : getValueVectorInt(questId, _index_ab_tests))
            if (_abTests->getGroup(id) == AB_TEST_GROUP) return known->second = id;
    return known->second;
}

int QuestsLoaderCSV::getAuto(int id) {
    int test = getABTestId(id);
    return test ? _abTests->getAuto(test) : getValueInt(id, _index_auto);
}

const std::vector<int>& QuestsLoaderCSV::getReqQuest(int id) {
    // The whole row is swapped: a test row with an empty list means no such requirement, not a
    // return to the quest's own list.
    int test = getABTestId(id);
    return test ? _abTests->getReqQuest(test) : getValueVectorInt(id, _index_req_quest);
}

const std::vector<int>& QuestsLoaderCSV::getReqOr(int id) {
    int test = getABTestId(id);
    return test ? _abTests->getReqOr(test) : getValueVectorInt(id, _index_req_or);
}

int QuestsLoaderCSV::getReqActive(int id) {
    int test = getABTestId(id);
    return test ? _abTests->getReqActive(test) : getValueInt(id, _index_req_active);
}

const std::vector<int>& QuestsLoaderCSV::getNextQuestIds(int id) {
    // Turns the requirements around on the first call. If quest 7 needs 3, and 4 or 5, then 7 is
    // listed under 3, 4 and 5. A quest that names the same one in both lists is entered once.
    if (_nextQuests.empty())
        for (int quest : getKeys())
            for (const std::vector<int>& asked : {getReqQuest(quest), getReqOr(quest)})
                for (int required : asked)
                    if (std::vector<int>& next = _nextQuests[required]; !contains(next, quest)) next.push_back(quest);
    // An id that nothing waits for gets an empty list. This also leaves the index non-empty, so it
    // isn't built again when no quest has requirements.
    return _nextQuests[id];
}

std::vector<ItemDef> QuestsLoaderCSV::getRewards(int id, int segmentedRegionId) {
    std::vector<ItemDef> rewards = _rewards->getItems(getValueVectorInt(id, _index_reward), segmentedRegionId);
    // Entries that amount to nothing are removed, so the result can be shorter than the reward
    // column, or empty.
    std::erase_if(rewards, &ItemsLoaderCSV::isNothing);
    return rewards;
}

bool QuestsLoaderCSV::isSegmented(int id) {
    const std::vector<int>& rewards = getValueVectorInt(id, _index_reward);
    // The first reward speaks for all of them. The empty check has to come first, since front()
    // needs an element.
    return !rewards.empty() && _rewards->getRegionId(rewards.front()) > 0;
}

std::vector<ItemDef> QuestsLoaderCSV::getStepRewards(int stepId) {
    return _stepRewards->getItems(_steps->getReward(stepId));
}

/// Floors first, then the camp, then cities.
std::vector<QuestChange> QuestsLoaderCSV::getStepChanges(int stepId, bool init) {
    std::vector<QuestChange> changes;
    // The same `init` picks the table here and the id column below, which keeps ids and rows
    // together.
    QuestsStepsFloorChLoaderCSV& floor = *_floorCh[init];
    for (int id : _steps->getFloorCh(stepId, init)) {
        std::string action = floor.getAction(id);
        // Rows with other actions are skipped without a word.
        if (action == "spawn_npc" || action == "remove_npc")
            changes.push_back({.place = QuestChange::FLOOR,
                               .kind = action == "spawn_npc" ? QuestChange::SPAWN_NPC : QuestChange::REMOVE_NPC,
                               .objectId = floor.getObjectId(id),
                               .row = floor.getRow(id),
                               .column = floor.getColumn(id),
                               .mineId = floor.getLocId(id),
                               .floorId = floor.getFloorId(id)});
    }
    QuestsStepsCampChLoaderCSV& camp = *_campCh[init];
    for (int id : _steps->getCampCh(stepId, init)) {
        std::string action = camp.getAction(id);
        // Mine, floor, city and slot aren't set for the camp and keep their defaults.
        if (action == "spawn" || action == "remove")
            changes.push_back({.place = QuestChange::CAMP,
                               .kind = action == "spawn" ? QuestChange::SPAWN_NPC : QuestChange::REMOVE_NPC,
                               .objectId = camp.getObjectId(id),
                               .row = camp.getRow(id),
                               .column = camp.getColumn(id)});
    }
    QuestsStepsCityChLoaderCSV& city = *_cityCh[init];
    for (int id : _steps->getCityCh(stepId, init)) {
        bool isNpc = city.getLayer(id) == "npc", comes = city.getValue(id) != 0;
        if (!isNpc && city.getLayer(id) != "decoration") continue;
        // An "npc" row with value 12 spawns character 12. A "decoration" row with value 0 removes
        // one, and then objectId is 0, so city and slot must tell which.
        QuestChange::Kind kind = isNpc ? (comes ? QuestChange::SPAWN_NPC : QuestChange::REMOVE_NPC)
                                       : (comes ? QuestChange::ADD_DECO : QuestChange::REMOVE_DECO);
        changes.push_back({.place = QuestChange::CITY,
                           .kind = kind,
                           .objectId = city.getValue(id),
                           .cityId = city.getCityId(id),
                           .slotId = city.getSlotId(id)});
    }
    return changes;
}
