#pragma once
#include "game/screens/AbstractScreen.h"
#include <vector>

class Button;

/// Stories that can be bought, one at a time. Data: "story_id", and "stories", all that are on sale.
class StoryDetailScreen : public AbstractScreen {
public:
    std::string getTopTitle() const override;

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void initBeforeFirstShow_custom() override { setupUI(); }
    void showStart() override;
    void fitScreen() override;
    void hideStart() override;
    bool handleSystemBackButton() override;

private:
    void drawStory(int storyId);
    int getPage(int by) const; // the story so many places further
    void turnPage(int by);
    void buy();
    int _currentStory = 0;
    std::vector<Ref<Button>> _buttons;
};
