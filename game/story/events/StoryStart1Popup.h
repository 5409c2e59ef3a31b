#pragma once
#include "game/screens/AbstractPopup.h"

/// A story begins, or is offered for nothing. Its data: "story_id".
class StoryStart1Popup : public AbstractPopup {
public:
    static void show(Core& core, int storyId);
    static void tellInCamp(Core& core, int storyId); // who is elsewhere, or leaves before, reads it when he is back
    static bool isOwed(int storyId); // the camp has yet to tell of it
    void setup(Core* core, const Dynamic& dialogData) override;
    void okMouseUp_handler(const GMouseInput& input);

protected:
    void onClose() override; // what it is about follows
    std::string getViewResourceId() const override { return "assets/popups/story_start_1_prototype.xml"; }
    void show_protected() override;
    void update_protected(double deltaMs) override;

private:
    int getStoryId() const;
    void getFreeOK_handler();
    bool _is_free_story = false;
};
