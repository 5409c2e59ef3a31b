#pragma once
#include "game/screens/AbstractPopup.h"

class VideoBonus;

/// A quest is done: here is what it pays. A film may double some of it. Its data: "quest_id".
class QuestFinishedPopup : public AbstractPopup {
public:
    static void listen(Core& core); // from now on it comes by itself
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/quest/quest_finished_prototype.xml"; }
    void show_protected() override;
    void hide() override;
    void onClose() override { onBtnClaim(); }

private:
    void onBtnClaim();
    WeakRef<Debt> _debt;
    Ref<VideoBonus> _bonus; // holds the rewards; null: they are claimed
};
