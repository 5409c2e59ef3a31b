#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"
#include "game/backend/records/Tutorial.h"
#include <set>

class Core;
class GMouseInput;
class GUIElement;
class QuestDef;
class TutorialShade;
struct ObjectiveInstance;

/// Leads the player over several screens to one control. In each frame it looks where he is and points at what he has to
/// press next. The first form of a way makes it glow; the others darken everything else and add a hand.
class TutorialGuiHandler : public AbstractGameObject {
public:
    explicit TutorialGuiHandler(Core* core);
    void start(const TutorialAction& action); // in place of the one before; unknown kinds do nothing
    void stop(const TutorialAction& action); // if it is that one
    bool isRunning(const TutorialAction& action) const { return _action == action; }
    bool isIdle() const { return !_action; }
    bool isAtLoss() const { return _lostFrames > 60; } // nothing to point at for a second
    static bool isWay(const TutorialAction& action); // what it can do
    static bool isLearnt(const TutorialStep& step); // for good
    void update();
    GUIElement* getHandElement() const { return _handElement; }
    /// Somebody asks for a tap on what the hand points at: it stays, though he talks.
    void setCalledToAct(bool value) { _isCalledToAct = value; }
    GCallback0 onPressed; // that control was

protected:
    void dispose_protected() override;

private:
    void stop();
    void process();
    void showScreen(const std::string& screenId);
    void finish(); // what it teaches is done: in this session nothing but a reminder follows
    void watch(GUIElement* control);
    void controlPressed(const GMouseInput& input);
    int countWanted() const;
    void processBuyBuilding();
    void processEatUsable();
    bool isThere(const ObjectiveInstance& objective) const; // the player, where it is to be done
    void processQuest();
    template<class Journal> void pointInJournal(Journal& journal, const QuestDef& quest);
    void processProduction();
    void processDebris();
    void showItem(const std::string& screenId, const std::string& tab, const std::string& itemId);
    void point(GUIElement* control, int side = 1, bool shaded = true); // null: nothing
    void point(GUIElement* holder, const char* button, int side = 1); // the holder stays bright too

    WeakRef<Core> _core;
    Ref<TutorialShade> _shade;
    std::optional<TutorialAction> _action;
    std::string _type; // without the number of its form
    int _form = 1;
    RunningTween _waiting;
    WeakRef<GUIElement> _handElement, _glowElement, _control; // the last: what is to be pressed
    std::set<int> _finished; // actions
    int _lostFrames = 0; // since it pointed at something
    int _before = 0; // how much he had of it when the way to it began
    bool _running = false, _pointed = false, _isCalledToAct = false;
    bool _hasScrolled = false; // the journal or the recipes, since he opened them
    bool _isReminder = false; // of what he has done before
};
