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
    void update_protected(double delta) override;
    bool handleSystemBackButton() override;

private:
    void drawStory(int storyId);
    int getPage(int by) const; // the story so many places further
    void turnPage(int by);
    void showPrice();
    void buy();
    int _currentStory = 0, _price = 0; // that is shown, in gems
    std::vector<Ref<Button>> _buttons;
};
