#pragma once
#include "game/screens/templates/MurroBehaviour.h"

/// Rays that turn behind what the player can take. Templates put it on their image.
class TurningShine : public MurroBehaviour {
public:
    void Update(double deltaMilliseconds) override;
};
