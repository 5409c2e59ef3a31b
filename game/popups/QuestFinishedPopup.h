#pragma once
#include "game/screens/AbstractPopup.h"

/// A quest is done: here is what it pays. Its data: "quest_id".
class QuestFinishedPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/quest/quest_finished_prototype.xml"; }
    void show_protected() override;
    void handleSystemBackButton() override { onBtnClaim(); }

private:
    void onBtnClaim();
    std::vector<ItemDef> _rewards;                         // not claimed yet
};
