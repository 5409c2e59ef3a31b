#pragma once
#include "base/Object.h"
#include <vector>

class Core;
class DailyTasksManager;
class GMouseInput;
class GTweenStep;
class GUIElement;
class GUIJumpBounceAnimator;
class ScreenAssetWrapper;

/// The main rewards of the daily tasks in a row. A bar grows from one to the next; those that are reached hop until they are
/// taken.
class DailyTaskTrack : public Object {
public:
    static constexpr int START_WIDTH = 370, REWARD_WIDTH = 362, END_WIDTH = 150;
    DailyTaskTrack(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* list);
    void refresh(bool animated);
    int getWidth() const { return START_WIDTH + REWARD_WIDTH * (int(_parts.size()) - 2) + END_WIDTH; }

protected:
    void onDispose() override;

private:
    struct Part { // a reward with the bar behind it; the first has no reward
        Ref<GUIElement> element;
        Ref<GUIJumpBounceAnimator> bounce;
        WeakRef<GTweenStep> fill;
    };
    void addPart(GUIElement* list, int reward);
    void showFill(Part& part, double share, bool animated);
    void showState(int reward);
    void claim(int reward);
    DailyTasksManager& manager() const;

    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assetWrapper;
    std::vector<Part> _parts;
};
