#pragma once
#include "base/Object.h"
#include <string>
#include <vector>

class Core;
class GUIElement;
class GUIJumpBounceAnimator;
class QuestDef;

/// The button of the quests jumps as long as a quest has gone on somewhere else than where the player is. He comes there,
/// reads the journal or finishes a quest, and it rests.
class BottomMenuQuestButtonNotification : public Object {
public:
    BottomMenuQuestButtonNotification(GUIElement* element, Core* core);
    void removeAllQuestLocationsFromNotify();
    void refreshQuestButtonAnimations();
    void refreshAfterScreenChange();

protected:
    void onDispose() override;

private:
    void questStartStepNotify_handler(QuestDef* quest);
    void onQuestFinished_handler() { removeAllQuestLocationsFromNotify(); }
    std::string getCurrentScreenLocationNotify() const; // "" where no quest leads

    WeakRef<Core> _core;
    WeakRef<GUIElement> _element;
    std::vector<std::string> _notifiyLocations; // a place's type and id
    Ref<GUIJumpBounceAnimator> _questIconAnimator;
};
