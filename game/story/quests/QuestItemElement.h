#pragma once
#include "game/story/quests/QuestDef.h"

class Button;
class ButtonBase;
class Core;
class GUIElement;
class GUITextLabel;
class ScreenAssetWrapper;

/// A card of the journal: a quest, how far it is, what it pays, and the way to where it goes on.
class QuestItemElement : public Object {
public:
    QuestItemElement(Core* core, ScreenAssetWrapper* assets, QuestDef* quest);
    GUIElement* getElement() const { return _element; }
    GUIElement* getGoToElement() const; // the button that leads on
    QuestDef* getQuest() const { return _quest; }
    bool checkIfInQuestLocation() const; // the player comes from there
    bool checkLocationAvailability(); // is it open?
    /// A dot for each step: behind him, here, ahead.
    static void showSteps(const QuestDef& quest, GUIElement& row, double size);
    /// The button that leads there is grey while the place is locked, and tells how long if only time is missing.
    static bool showWay(Core& core, const QuestDef& quest, ButtonBase& button, GUIElement& label);

protected:
    /// Of a quest that has not begun.
    QuestItemElement(Core* core, ScreenAssetWrapper* assets);
    void setText(const char* element, const std::string& text) const;
    void setTitle(const std::string& text) const; // on one line
    void setStory(const std::string& text);
    void setGoTo(const Callback<>& action);
    void onDispose() override;

    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assets;
    Ref<GUIElement> _element;

private:
    void refreshSpeaker();
    void refreshRewards();
    std::string getHint() const;
    void toggleHint();
    void questJump(); // for testers

    Ref<QuestDef> _quest;
    Ref<GUITextLabel> _story;
    Ref<Button> _goToButton, _hintButton, _jumpButton;
    bool _hintShown = false;
};

/// Stands in the journal while no main quest is active: somebody has the next one.
class FakeQuestItemElement : public QuestItemElement {
public:
    FakeQuestItemElement(Core* core, ScreenAssetWrapper* assets, int questId);
    // Who has something to do stands in the camp, or else in the city
    static bool isNpcInCamp(Core& core, int npcId);
    static void goToNpc(Core& core, int npcId);
    static void goToGiver(Core& core, int questId);
    static std::string findNearGiver(Core& core, int questId);
    /// A neighbour's quest that he has still to do, or that he could begin right now in camp or city. 0: none.
    static int findSideQuest(Core& core, bool now);
    static std::string getGiverName(Core& core, int questId);
};
