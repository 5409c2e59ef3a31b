#pragma once

/// How far the player is with his quests. `QuestManager` knows.
class IQuestStates {
public:
    virtual ~IQuestStates() = default;
    virtual bool isQuestFinished(int questId) = 0;
    /// An active one counts from that step on; an id below 1 counts as reached.
    virtual bool isQuestActiveOrFinished(int questId, int step) = 0;
};
