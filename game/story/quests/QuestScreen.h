#pragma once
#include "game/screens/AbstractScreen.h"
#include <set>
#include <string>
#include <vector>

class Button;
class EventQuestGroupElement;
class GMouseInput;
class QuestDef;
class QuestItemElement;

/// The journal: a card for each quest that the player is at, main quests, side quests and those of events on a page each. Its data:
/// "force_open_tab".
class QuestScreen : public AbstractScreen {
public:
    static constexpr const char *MAIN_QUEST_TAB = "Main Quest Tab", *SIDE_QUEST_TAB = "Side Quest Tab",
                                *EVENT_QUEST_TAB = "Event Quest Tab";
    std::string getTopTitle() const override;
    void scrollToQuest(const QuestDef& quest); // opens its page and brings its card into view
    /// What leads on from its card, or back to where the player came from; null while he looks elsewhere.
    GUIElement* getQuestSlideElement(const QuestDef& quest) const;
    void markNews(const QuestDef& quest); // its page has a mark until he opens it
    QuestDef* getSelectedQuest() const; // the first on the page that is open; null: none

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    IMurroCameraController* getCamera() const override;
    void initBeforeFirstShow_custom() override;
    void showStart() override;
    void fitScreen() override;
    void hideStart() override;
    void update_protected(double delta) override;
    bool handleSystemBackButton() override;

private:
    void openTab(const std::string& tab);
    void showTabs();
    void refresh(); // once, however much has changed in this frame
    void rebuild();
    std::string getTab(const QuestDef& quest) const; // "": it is on none
    bool isOnTab(const QuestDef& quest) const;
    QuestItemElement* getCard(const QuestDef& quest) const; // null: none on this page
    double getWayTo(const QuestItemElement& card) const;
    void clearList();
    void showPantheon();
    void showNoQuests(bool value);
    int getLength() const; // of the list
    int getWindow() const; // through which he sees it
    void drag(const GMouseInput& input);

    std::set<int> _news; // quests that he hasn't seen here yet
    std::vector<Ref<Button>> _buttons;
    std::vector<Ref<QuestItemElement>> _cards;
    Ref<QuestItemElement> _nextQuest; // that somebody has for him, while he is at no main quest
    std::vector<Ref<EventQuestGroupElement>> _groups; // of the events, before their quests
    bool _refreshing = false;
};
