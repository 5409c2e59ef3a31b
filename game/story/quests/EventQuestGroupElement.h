#pragma once
#include "base/Object.h"

class Core;
class GUIElement;
class ScreenAssetWrapper;

/// What stands before the quests of an event in the journal: its picture, the time that is left, and how many of its
/// quests are finished.
class EventQuestGroupElement : public Object {
public:
    EventQuestGroupElement(Core* core, ScreenAssetWrapper* assets, int eventId);
    void refreshDuration(); // each frame
    GUIElement* getElement() const { return _groupElement; }

private:
    void refreshProgress();
    WeakRef<Core> _core;
    int _eventId;
    Ref<GUIElement> _groupElement;
};
