#pragma once
#include "engine/GCallback.h"
#include "game/backend/records/IQuestStates.h"
#include "game/backend/records/QuestAction.h"
#include <string>
#include <vector>

class QuestDef;
struct QuestChange;

/// What places, people and stories know of the quests. The quest manager is it.
class INpcQuests : public IQuestStates {
public:
    GCallback1<const QuestChange&> onChange; // somebody comes or goes
    GCallback1<QuestDef*> onStepStart;
    GCallback1<int> onQuestFinished;
    GCallback0 onActiveObjectiveWithNpcReady; // somebody waits for a talk

    virtual const std::vector<int>& getFinishedQuests() const = 0;
    virtual std::vector<int> getQuestNpcsForCampInit() = 0; // whom the active quests have brought there

    virtual int getAvailableQuestForNpc(int npcId) = 0; // that he offers; 0: none
    virtual int getActiveQuestWithNpc(int npcId) = 0; // with a task that names him; 0: none
    virtual std::string getTextForNpc(int npcId) = 0; // key of what he says about it; "": nothing
    virtual int getMarkColor(int questId) = 0; // one of QuestMark's; -1: none
    virtual void acceptQuestForNpc(int npcId, int questId) = 0;
    virtual bool isTechQuest(int questId) = 0; // the player never hears of it
    virtual bool checkAutoQuest(int questId) = 0; // begins if its time has come
    virtual void doQuestAction(const QuestAction& action) = 0;
    static inline bool IS_NEW_QUEST_SCREEN = false; // a test decides which journal the player has
    static inline INpcQuests* instance = nullptr; // null: there are no quests
};
