#pragma once
#include "base/Object.h"
#include "engine/components/clip/animation/Animation.h"
#include "engine/components/clip/animation/Listeners.h"
#include <string>

/// One animation as it plays: how far it is, and who hears of it.
class TrackEntry : public Object {
public:
    std::string toString() const { return animation ? animation->getName() : "<none>"; }

    Ref<TrackEntry> next;
    Ref<Animation> animation;
    bool loop = false;
    double delay = 0; // seconds after which a following entry takes over
    double time = 0;
    double lastTime = -1; // of the last pose; -1 before the first
    double endTime = 0;
    double timeScale = 1;
    bool ending = false; // its end has been told
    Listeners onStart, onEnd, onComplete;
    EventListeners onEvent;
};
