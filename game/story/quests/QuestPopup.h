#pragma once
#include "game/screens/AbstractPopup.h"

class QuestDef;

/// Presents a quest that has begun or gone on: who speaks, what he says, and what there is to do. Its data: "questId".
class QuestPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    int getQuestId() const { return _data["questId"].toInt(); }

protected:
    std::string getViewResourceId() const override;        // an older look goes with the older journal
    void show_protected() override;

private:
    void showSpeaker(const std::string& speaker);
    void showSteps(const QuestDef& quest);
    void goToQuestLocation();
};
