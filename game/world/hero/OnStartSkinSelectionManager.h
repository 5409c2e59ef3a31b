#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"

class Core;
class GNode;
class PopupManager;

/// A new player chooses his digger while the game loads. The device keeps the choice until the server is told.
class OnStartSkinSelectionManager : public AbstractGameObject {
public:
    static constexpr int FEMALE_CHARACTER_SET[] = {45, 1, 29, 71, 31}, ORIGINAL_CHARACTER_SET[] = {45, 31, 32, 30, 29};
    static inline bool FEMALE_CHAR_ALLOWED = true; // which of them is offered

    OnStartSkinSelectionManager(Core* core, GNode* node);
    void show();
    void hide();
    void update(double deltaMs);
    bool back(); // the back key; true: it is used up
    void hideAllDialogs();
    bool skinAlreadySelected() const { return _selected > 0; }
    int getSkinSelectedId() const { return _selected; }
    void select(int skinId); // the popup tells
    void forget(); // the server is told: if it refuses, he may choose again
    GCallback0 onSkinSelect;
    PopupManager* getPopupManager() const { return _popups; }

protected:
    void dispose_protected() override;

private:
    WeakRef<Core> _core;
    WeakRef<PopupManager> _popups;
    RunningTween _opening;
    bool _hidden = true;
    int _selected = 0;
};
