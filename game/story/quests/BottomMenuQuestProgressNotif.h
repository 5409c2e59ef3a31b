#pragma once
#include "game/player/hud/BottomMenuNotif.h"
#include "game/story/quests/QuestDef.h"

class QuestManager;
class ScreenAssetWrapper;

/// Tells how far an objective is: its picture, and "3/5" or a tick.
class BottomMenuQuestProgressNotif : public BottomMenuNotif {
public:
    BottomMenuQuestProgressNotif(GUIElement* element, double rollUp, QuestManager* quests, ScreenAssetWrapper* wrapper);
    ObjectiveInstance objectiveInstance;

protected:
    void render_protected() override;

private:
    WeakRef<QuestManager> _quests;
    WeakRef<ScreenAssetWrapper> _wrapper;
};
