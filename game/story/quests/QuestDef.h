#pragma once
#include "base/Dynamic.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/QuestAction.h"
#include <optional>
#include <vector>

class QuestManager;

/// Kinds of quests. A technical one works unseen.
struct QuestType {
    static constexpr const char *MAIN = "main", *SIDE = "side", *FATHER = "father", *TECHNICAL = "technical";
};

/// What an objective counts. Of things to have, the player parts when the step ends; of those to check, he doesn't.
struct ObjectiveType {
    static constexpr const char *TALK = "talk", *GET = "get", *SPEND = "spend", *CHECK = "check", *HAVE = "have",
                                *CLIENT = "client";
    static constexpr const char *MINE_CLEAR = "clear_mine", *MINE_CREATE = "create_mine",
                                *BUILDING_REG = "building_reg", *BUILDING_STORAGE = "building_store";
    static constexpr int CLIENT_CONDITION_SKIN_STORAGE = 1, CLIENT_CONDITION_SHOW_SHOP_NEWS_TAB = 2;
};

/// A page that an objective asks him to look at.
struct PageToSee {
    std::string screen, tab;
    const char* icon;
};

/// One thing that the current step asks for.
struct ObjectiveInstance {
    int def_id = 0, objective_id = 0; // in the table; within the step
    std::string type, object_type;
    int object_id = 0, amount = 0;
    int progress = 0; // may go beyond the amount
    bool done = false;
    bool doAction(const QuestAction& action); // true: it has just been completed
    std::optional<PageToSee> getPageToSee() const;
    bool isStock() const { return type == ObjectiveType::HAVE || type == ObjectiveType::CHECK; }
};

/// A quest that the player is at: its current step and how far its objectives are.
class QuestDef : public Object {
public:
    explicit QuestDef(int id) : _defId(id) {}
    void init(QuestManager& manager, const Dynamic& record); // null: it begins
    int getDefId() const { return _defId; }
    int getStepOrder() const { return _stepOrder; }
    int getStepDefId() const; // of the current step; 0: none
    std::vector<std::pair<int, int>> getSteps() const { return _steps; } // order and id of each
    const std::vector<ObjectiveInstance>& getObjectives() const { return _objectives; }
    const ObjectiveInstance* getFirstIncompletedObjective() const;
    /// The talk that is left once all else is done; with any person if none is named.
    const ObjectiveInstance* getReadyTalk(int npcId = 0) const;
    bool isCurrentStepDone() const;

    bool doAction(QuestManager& manager, const QuestAction& action); // true: an objective was completed
    void finishStep(QuestManager& manager, bool force = false);

private:
    void setStep(QuestManager& manager, int order);
    bool allNonTalkDone() const;
    int stepAt(int order) const;
    void applyChanges(QuestManager& manager, bool init) const;
    int _defId, _stepOrder = 0;
    std::vector<std::pair<int, int>> _steps; // sorted by their order
    std::vector<ObjectiveInstance> _objectives;
    bool _isStepEnding = false; // what it takes and pays counts for it no more
};
