#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "game/backend/ServerAlarm.h"
#include "game/backend/records/INpcQuests.h"
#include "game/story/quests/QuestDef.h"
#include <map>
#include <set>

class Core;
class DataManager;
class InventoryManager;
class LoadersManager;
class QuestsLoaderCSV;
struct RizavidStruct;

/// Knows which quests the player has finished, which he is at, and which he could begin. Whatever he does in the game
/// is reported here as a QuestAction and counts for all of them.
class QuestManager : public AbstractGameObject, public INpcQuests {
public:
    static constexpr int MAP_LOCATION_ID_EVALUATED_AS_LOCATION_ID = 3; // smaller ids name pages of the map
    static inline std::string LAST_QUEST_SCREEN_TAB = "Main Quest Tab";

    QuestManager(Core* core, LoadersManager* loadersManager, DataManager* dataManager);
    void load(); // what the profile says
    void setInventoryManager(InventoryManager* inventory); // once it is filled: what is owned counts
    /// The player is there, and screens and popups with him: steps may end, and those do that are complete already.
    void begin();
    void tellUnread(); // what he left before he could read it

    // What it tells
    GCallback1<QuestDef*> onQuestAccepted;
    GCallback1<int> onTutorialStart, onTutorialFinished; // with its first quest, and its last
    GCallback2<QuestDef*, const std::vector<ItemDef>&> onStepFinished; // with what the step paid
    GCallback1<QuestDef*> onNotificationShow; // there is news: it began, or went on
    GCallback1<const ObjectiveInstance&> onObjectiveProgress;

    // Questions
    const std::vector<Ref<QuestDef>>& getActiveQuests() const { return _activeQuests; }
    const std::vector<int>& getFinishedQuests() const override;
    QuestDef* getActiveQuest(int questId) const; // null: he isn't at it
    bool isQuestActive(int questId) const { return getActiveQuest(questId); }
    bool isQuestFinished(int questId) override;
    bool isQuestActiveOrFinished(int questId, int step = 0) override;
    bool meetStartRequirements(int questId);
    bool isTechQuest(int questId) override;
    bool hasQuestOfType(const std::string& type);
    int getNextMainQuest(); // while he is at none: that he could begin; 0: none
    std::vector<int> getGodQuests(const RizavidStruct& god);
    std::vector<int> getQuestNpcsForCampInit() override;
    std::vector<int> getNextMines(int questId); // that it and those after it open

    // Texts and pictures
    std::string getHeading(int questId);
    std::string getObjectiveTitle(const ObjectiveInstance& objective);
    std::string getObjectiveMobileAsset(const ObjectiveInstance& objective);

    // People
    int getAvailableQuestForNpc(int npcId) override;
    int getActiveQuestWithNpc(int npcId) override;
    std::string getTextForNpc(int npcId) override;
    int getMarkColor(int questId) override;
    void acceptQuestForNpc(int npcId, int questId) override;

    // What happens
    void doQuestAction(const QuestAction& action) override;
    void acceptQuest(int questId);
    bool checkAutoQuest(int questId) override;
    void checkAutoQuests(); // those that begin by themselves
    bool hasNews(int questId) const { return _news.contains(questId); } // since he last looked at it
    void newsSeen(int questId) { _news.erase(questId); }
    void pageRead(int questId); // what its step is about
    void cancelQuest(int questId); // its time is over
    void resetQuest(int questId); // as if it had never begun
    void goToQuestLocation(QuestDef* quest); // where its next objective is
    // leads to where it goes on
    void goToObjectiveLocation(QuestDef* quest, const ObjectiveInstance& objective);
    void goToLocation(const std::string& locType, int locId, int questId);

    // For the quests themselves
    QuestsLoaderCSV& getTable() const;
    DataManager* getDataManager() const { return _dataManager; }
    bool canStepsEnd() const { return _hasBegun; }
    void finishStep(QuestDef* quest, bool force, bool isLast);
    void finishQuest(QuestDef* quest);
    void notify(QuestDef* quest);
    void objectiveProgressChanged(const ObjectiveInstance& objective) { onObjectiveProgress.dispatch(objective); }

protected:
    void dispose_protected() override;

private:
    bool isQuestAvailable(int questId);
    void calculateQuestProgress(QuestDef* quest);
    std::map<int, int> getAfterClaimUsables(int questId);
    void goToMapScreen(int locId, int questId);

    WeakRef<Core> _core;
    WeakRef<LoadersManager> _loadersManager;
    WeakRef<DataManager> _dataManager;
    WeakRef<InventoryManager> _inventoryManager;
    std::vector<Ref<QuestDef>> _activeQuests; // the newest first
    bool _hasBegun = false; // before, only progress is counted
    std::set<int> _news;
    std::vector<int> _available; // could begin once all that they ask for is so
    ServerAlarm _nextStart; // of one that begins by itself
};
