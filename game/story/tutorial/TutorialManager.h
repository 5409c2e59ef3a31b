#pragma once
#include "client/AbstractGameObject.h"
#include "client/signals/BaseSignal.h"
#include "game/backend/records/Tutorial.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/world/map/MapManager.h"
#include <map>
#include <set>
#include <string>
#include <vector>

class Core;
class QuestDef;
class QuestManager;
class TutorialGuiHandler;
class TutorialTableCSV;

/// A line for testers: a step that is on, or one of its hints.
struct TutorialDevInfo {
    enum Type { STEP, ACTION } type;
    std::string info; // ends with a line break
};

/// Teaches new players. Tables tell which hints belong to which step of a quest, on which screen, from and until when. It
/// looks anew whenever a screen has changed, a quest goes on, or the hero has done something.
///
/// Until the tutorial's last quest is finished, parts of the menus stay closed and open one by one.
class TutorialManager : public AbstractGameObject, public ITutorialLocations, public CampGuest {
public:
    TutorialManager(Core* core, QuestManager* quests, int tutorialId);
    void start(); // screens and menus are there
    void update(); // each frame
    bool isFinished() const; // nobody is taught: also true where there is nothing to learn
    bool isOwnFinished() const; // the player's own, whatever an event teaches him: he is no newcomer any more
    int getStartQuest() const; // 0: none
    int getEndQuest() const;
    /// Looks which hints belong here now; starts new ones and stops those that are over.
    void checkTriggers();

    // Events may bring a tutorial of their own. While its event runs it takes the place of the player's
    static inline bool TUTORIA_EVENT_ENABLED = false; // new ones may begin
    bool isTutorialEventActive() const;
    int getTutorialEventStory() const override { return isTutorialEventActive() ? _eventId : 0; } // 0: none

    /// Where the player's own tutorial lets him begin; without a word from it, in the camp.
    TutorialScreenStruct getFirstScreen() const;

    // Somebody talks meanwhile
    void pause();
    void resume();

    // Questions
    bool isUnlockedUI(const std::string& id) const;
    bool skinsLockedByTutorial() const; // costumes stay away from shop and storage
    void unlockUI(const std::string& id);
    void lockUI(const std::string& id);
    bool canAddSpecificMechanicToken(const std::string& type) const; // a hint of that type is on
    bool isActiveTutorialCampSkinActive() const;
    bool hasQuest(int questId) const; // such quests begin though nothing leads to them
    int getTutorialAtlasId() const override;
    bool playIntroVideo() const;
    std::vector<int> getTutorialRegionLocations() override;
    std::vector<int> getLocationsToHide() override;
    TutorialGuiHandler* getGuiHandler() const { return _guiHandler; }
    std::vector<TutorialDevInfo> getDevInfo() const;
    Signal0 onStateChange;

    /// The tables' words for screens; "" for none.
    static std::string convertScreenParam(const std::string& word);

    // What the camp asks
    bool isTutorialCamp() override { return isActiveTutorialCampSkinActive(); }
    std::pair<int, int> getCompanionQuest() override;

protected:
    void dispose_protected() override;

private:
    TutorialTableCSV& table() const;
    void setTutorialEvent(int id);
    bool canStartEvent(int eventId) const;
    void questFinished(int questId);
    bool appliesAtStart(const TutorialStep& step) const;
    bool isStepActive(const TutorialStep& step) const;
    enum Place { HERE, OTHER_FLOOR, ELSEWHERE };
    Place getPlace(const TutorialStep& step) const;
    bool isWanted(const TutorialAction& action, Place place) const;
    bool holds(const TutorialTrigger& trigger) const;
    void startAction(const TutorialAction& action);
    void stopAction(const TutorialAction& action);
    void playVideo(const TutorialAction& action);
    void pointToCamp();
    void letOtherLead();
    void showPopup(int popupId);
    void say(const TutorialAction& action);
    void sayLater(const TutorialAction& action, double delay);
    void pointAt(const TutorialAction& action);
    void bringIntoView(const TutorialAction& action);
    void stopPointing(const TutorialAction& action);
    void initUiLock();
    void applyUi(const QuestDef* quest, bool isStart);
    void stepStarted(QuestDef* quest);
    void stepFinished(QuestDef* quest, const std::vector<struct ItemDef>& rewards);

    WeakRef<Core> _core;
    WeakRef<QuestManager> _quests;
    Ref<TutorialGuiHandler> _guiHandler;
    const int _ownId; // of the player's own tutorial
    int _id, _eventId = 0; // the one that runs, and the event that it teaches; 0: the game itself
    std::vector<TutorialAction> _activeActions;
    std::map<int, std::vector<WeakRef<Object>>> _targets; // of hands and glows, by action
    int _frames = 0; // since the hints were last put where they belong
    std::map<std::string, bool> _unlocked;
    std::map<int, int> _popupViews; // in this session
    std::set<int> _said; // actions that are for once a session
    std::set<int> _brought; // into view: what these point at
    bool _paused = false, _started = false, _isNewsOpen = false;
};
