#pragma once
#include "game/screens/AbstractScreen.h"
#include <vector>

class Button;
class DailyTaskCard;
class DailyTasksManager;
class DailyTaskTrack;
class GMouseInput;

/// The daily tasks: a card for each, and below them the rewards for the tokens that they bring.
class DailyTasksScreen : public AbstractScreen {
public:
    DailyTasksScreen() { showLoading = true; }
    std::string getTopTitle() const override;
    void unpauseScreen() override;
    void scrollMouseDown_handler(const GMouseInput& input); // on the track

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    IMurroCameraController* getCamera() const override;
    void showStart() override;
    void fitScreen() override;
    void hideStart() override;
    bool handleSystemBackButton() override;

private:
    void showPicture(const char* element, const char* asset, double width);
    void refresh();
    void invalidate(bool animated);
    void scrollToReward();
    double getWindow() const; // the part of the track that is seen
    DailyTasksManager* manager() const;

    Ref<Button> _btnClose;
    std::vector<Ref<DailyTaskCard>> _taskClips;
    Ref<DailyTaskTrack> _track;
};
