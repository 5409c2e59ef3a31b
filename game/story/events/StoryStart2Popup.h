#pragma once
#include "game/screens/AbstractPopup.h"

/// What there is to do in a story that has begun. Its data: "story_id".
class StoryStart2Popup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/story_start_2_prototype.xml"; }
    void show_protected() override;
};
