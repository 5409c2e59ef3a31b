#pragma once
#include "game/screens/AbstractScreen.h"
#include <vector>

class Button;
class GMouseInput;
class QuestDef;

/// The older journal, which a part of the players has: all quests below each other, and beside them the one that is
/// chosen, with a way to each of its objectives.
class QuestScreenOld : public AbstractScreen {
public:
    QuestScreenOld() { showLoading = true; }
    std::string getTopTitle() const override;
    void scrollToQuest(const QuestDef& quest);
    GUIElement* getQuestSlideElement(const QuestDef& quest) const; // its card; once chosen, the way to its objective
    int getSelected() const { return _selectedQuestId; } // 0: none

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    IMurroCameraController* getCamera() const override;
    void showStart() override;
    void fitScreen() override;
    void hideStart() override;
    void update_protected(double delta) override;
    bool handleSystemBackButton() override;

private:
    void refreshQuests();
    void addCard(QuestDef& quest);
    Ref<GUIElement> createCard(int questId, const std::string& title);
    void selectNext(); // that somebody has for him
    void showWay(const std::string& place, int id, const char* pageIcon = nullptr); // on the button that leads there
    GUIElement* getObjectiveCard(int index) const;
    GUIElement* getCard(int questId) const; // null: none
    void select(int questId);
    void showObjectives(QuestDef& quest);
    void selectObjective(int index);
    void travel();
    int getLength() const; // of the list
    int getWindow() const; // through which he sees it
    void drag(const GMouseInput& input);
    void showPicture(GUIElement* element, const std::string& name, const char* folder, double width);
    std::vector<Ref<Button>> _buttons;
    int _selectedQuestId = 0, _selectedObjective = 0, _nextQuestId = 0;
    double _sinceRefresh = 0;
};
