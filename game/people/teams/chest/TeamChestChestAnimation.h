#pragma once
#include "client/AbstractGameObject.h"
#include <string>

class Core;
class GSpine;
class GUIElement;

/// The chest as a figure in an element: each rank has a look of its own. Its files load when it is first shown.
class TeamChestChestAnimation : public AbstractGameObject {
public:
    static constexpr double SCALE = 2.4;

    TeamChestChestAnimation(GUIElement* holder, Core* core);
    void displayChest(int chestId);
    void showIdleAnimation();
    void showOpenChestAnimation(); // it stays open

protected:
    void dispose_protected() override;

private:
    void createAndAddSpine();
    void setupLoadedSpine();
    void refreshAnimation();

    WeakRef<GUIElement> _holder;
    WeakRef<Core> _core;
    Ref<GSpine> _spine;
    int _currentChestId = 0;
    std::string _displayedChestAssetName;
    bool _isOpen = false;
};
