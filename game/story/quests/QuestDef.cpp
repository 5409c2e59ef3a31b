#include "game/story/quests/QuestDef.h"
#include "base/Lists.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/LocationReplacesManager.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/records/ScreenType.h"
#include "game/player/inventory/StorageScreen.h"
#include "game/player/shop/ShopScreen.h"
#include "game/story/quests/QuestManager.h"
#include <algorithm>
#include <array>

bool ObjectiveInstance::doAction(const QuestAction& action) {
    bool sameObject = action.objectId == object_id, sameKind = sameObject && action.objectType == object_type;
    bool counts = false;
    if (type == ObjectiveType::GET)
        counts = action.type == "get" && sameKind && action.amount > 0 && action.misc != "initial";
    else if (isStock()) counts = action.type == "get" && sameKind;
    else if (type == ObjectiveType::SPEND) counts = action.type == "spend" && sameKind && action.amount > 0;
    else if (type == ObjectiveType::TALK || type == ObjectiveType::CLIENT) counts = action.type == type && sameObject;
    if (counts) progress += action.amount;
    if (!done && progress >= amount) return done = true;
    if (done && progress < amount && isStock()) done = false;
    return false;
}

std::optional<PageToSee> ObjectiveInstance::getPageToSee() const {
    if (type != ObjectiveType::CLIENT) return {};
    if (object_id == ObjectiveType::CLIENT_CONDITION_SKIN_STORAGE)
        return PageToSee{ScreenType::STORAGE, StorageScreen::TAB_SKINS, "ico_storage"};
    if (object_id == ObjectiveType::CLIENT_CONDITION_SHOW_SHOP_NEWS_TAB)
        return PageToSee{ScreenType::SHOP, ShopScreen::TAB_NEWS, "ico_shop"};
    return {};
}

/// The inventory tells what there is, but it doesn't know what stands in the camp.
static bool isCountedAnew(const ObjectiveInstance& objective) {
    static constexpr std::array IN_CAMP = {"building", "decoration", "caravan", "building_reg", "building_store"};
    return objective.isStock() && !contains(IN_CAMP, objective.object_type);
}

void QuestDef::init(QuestManager& manager, const Dynamic& record) {
    QuestsLoaderCSV& table = manager.getTable();
    for (int step : table.getSteps(_defId)) _steps.emplace_back(table.steps().getOrderId(step), step);
    std::sort(_steps.begin(), _steps.end());
    if (record.isNull()) return setStep(manager, 1);
    setStep(manager, record["step"].toInt(1));
    for (const Dynamic& entry : readList(record["objectives"]))
        for (ObjectiveInstance& objective : _objectives)
            if (objective.objective_id == entry["obj_id"].toInt() && !isCountedAnew(objective)) {
                objective.progress = entry["progress"].toInt();
                objective.done = objective.progress >= objective.amount;
            }
}

int QuestDef::stepAt(int order) const {
    auto step = std::find_if(_steps.begin(), _steps.end(), [order](const auto& entry) { return entry.first == order; });
    return step == _steps.end() ? 0 : step->second;
}

int QuestDef::getStepDefId() const { return stepAt(_stepOrder); }

void QuestDef::setStep(QuestManager& manager, int order) {
    _objectives.clear();
    if (order > 0 && !stepAt(order)) return manager.finishQuest(this);
    _stepOrder = order;
    if (order <= 0) return;
    QuestsStepsObjectivesLoaderCSV& table = manager.getTable().objectives();
    for (int id : manager.getTable().steps().getObjectives(getStepDefId()))
        _objectives.push_back({.def_id = id,
                               .objective_id = table.getObjectiveId(id),
                               .type = table.getType(id),
                               .object_type = table.getObjectType(id),
                               .object_id = table.getObjectId(id),
                               .amount = table.getAmount(id)});
    std::stable_sort(_objectives.begin(), _objectives.end(),
                     [](const auto& a, const auto& b) { return a.objective_id < b.objective_id; });
    applyChanges(manager, true);
}

void QuestDef::applyChanges(QuestManager& manager, bool init) const {
    for (const QuestChange& change : manager.getTable().getStepChanges(getStepDefId(), init))
        manager.onChange.dispatch(change);
}

const ObjectiveInstance* QuestDef::getFirstIncompletedObjective() const {
    auto open =
        std::find_if(_objectives.begin(), _objectives.end(), [](const auto& objective) { return !objective.done; });
    return open == _objectives.end() ? nullptr : &*open;
}

bool QuestDef::allNonTalkDone() const {
    return std::all_of(_objectives.begin(), _objectives.end(),
                       [](const auto& objective) { return objective.done || objective.type == ObjectiveType::TALK; });
}

bool QuestDef::isCurrentStepDone() const { return !getFirstIncompletedObjective(); }

const ObjectiveInstance* QuestDef::getReadyTalk(int npcId) const {
    if (!allNonTalkDone()) return nullptr;
    auto talk = std::find_if(_objectives.begin(), _objectives.end(), [npcId](const auto& objective) {
        return !objective.done && objective.type == ObjectiveType::TALK && (!npcId || objective.object_id == npcId);
    });
    return talk == _objectives.end() ? nullptr : &*talk;
}

/// What he does in a mine counts for the one that it stands in for.
static QuestAction meantBy(const ObjectiveInstance& objective, QuestAction action) {
    bool isMine = action.objectType == ObjectiveType::MINE_CREATE || action.objectType == ObjectiveType::MINE_CLEAR;
    const LocationReplacesManager* replaces = isMine && Core::instance ? Core::instance->getReplacesManager() : nullptr;
    if (replaces && replaces->isMeant(objective.object_id, action.objectId)) action.objectId = objective.object_id;
    return action;
}

/// People have something to say only when the work is done.
bool QuestDef::doAction(QuestManager& manager, const QuestAction& action) {
    bool isTalk = action.type == ObjectiveType::TALK, completed = false;
    for (size_t i = 0; i < _objectives.size(); ++i) {
        if (isTalk && !allNonTalkDone()) continue;
        ObjectiveInstance& objective = _objectives[i];
        int before = objective.progress;
        bool justDone = objective.doAction(meantBy(objective, action));
        if (justDone && isTalk) manager.getDataManager()->talkToNpc(action.objectId);
        completed |= justDone;
        if (objective.progress > before && objective.progress <= objective.amount)
            manager.objectiveProgressChanged(ObjectiveInstance(objective));
    }
    if (completed && isCurrentStepDone() && manager.canStepsEnd()) finishStep(manager);
    return completed;
}

void QuestDef::finishStep(QuestManager& manager, bool force) {
    if (!getStepDefId() || _isStepEnding) return;
    _isStepEnding = true;
    applyChanges(manager, false);
    bool isLast = !stepAt(_stepOrder + 1);
    manager.finishStep(this, force, isLast);
    _isStepEnding = false;
    setStep(manager, _stepOrder + 1);
    if (!isLast) manager.notify(this);
    manager.onStepStart.dispatch(this);
}
