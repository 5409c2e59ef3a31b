#pragma once
#include "game/backend/records/QuestAction.h"
#include <string>

/// What people know of the quests. The quest manager is it.
class INpcQuests {
public:
    virtual ~INpcQuests() = default;
    virtual int getAvailableQuestForNpc(int npcId) = 0;    // that he offers; 0: none
    virtual int getActiveQuestWithNpc(int npcId) = 0;      // with a task that names him; 0: none
    virtual std::string getTextForNpc(int npcId) = 0;      // key of what he says about it; "": nothing
    virtual int getMarkColor(int questId) = 0;             // one of QuestMark's; -1: none
    virtual void acceptQuestForNpc(int npcId, int questId) = 0;
    virtual void doQuestAction(const QuestAction& action) = 0;
    static inline INpcQuests* instance = nullptr;          // null: there are no quests
};
