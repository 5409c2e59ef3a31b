#pragma once
#include "game/media/spines/SpinePicture.h"

class Core;

/// The chest as a figure in an element: each rank has a look of its own.
class TeamChestChestAnimation : public AbstractGameObject {
public:
    static constexpr double SCALE = 2.4;

    TeamChestChestAnimation(GUIElement* holder, Core* core);
    void displayChest(int chestId);
    void showIdleAnimation() { play(false); }
    void showOpenChestAnimation() { play(true); } // it stays open

protected:
    void dispose_protected() override;

private:
    void play(bool isOpening);

    WeakRef<Core> _core;
    Ref<SpinePicture> _picture;
    int _currentChestId = 0;
};
