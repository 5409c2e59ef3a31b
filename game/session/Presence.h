#pragma once
#include "game/managers/GameManagerInstance.h"

class Core;
class GMouseInput;

/// On a phone a night is a pause of the app. A window on a desk stays open, and nobody tells the game that he was away:
/// who has touched nothing for so long finds it begun anew, as after a return.
class Presence : public GameManagerInstance {
public:
    static constexpr int LONGEST_PAUSE = 3600; // seconds
    void init(Core* core);

private:
    void touched(const GMouseInput& input);
    WeakRef<Core> _core;
    double _lastTouch = 0; // seconds since the start
};
