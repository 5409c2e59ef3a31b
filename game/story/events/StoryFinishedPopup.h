#pragma once
#include "game/screens/AbstractPopup.h"

/// The last quest of a story is done: here is its reward. Its data: "story_id". Only the claim closes it.
class StoryFinishedPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/story_finished_prototype.xml"; }
    void show_protected() override;
    bool canClose() const override { return false; } // the rewards want to be taken

private:
    void onBtnClaim();
    int getStoryId() const;
    WeakRef<Debt> _debt;
};
