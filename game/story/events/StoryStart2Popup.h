#pragma once
#include "game/screens/AbstractPopup.h"

class StoriesManager;

/// What there is to do in a story that has begun. Its data: "story_id".
class StoryStart2Popup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    static bool isOver(const StoriesManager& stories, int storyId); // while somebody reads of it

protected:
    std::string getViewResourceId() const override { return "assets/popups/story_start_2_prototype.xml"; }
    void show_protected() override;
    void update_protected(double deltaMs) override;
};
