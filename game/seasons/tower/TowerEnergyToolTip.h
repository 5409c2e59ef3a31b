#pragma once
#include "game/player/hud/MaterialToolTip.h"

/// The tower's own energy. Before the tower opens it has no end to tell.
class TowerEnergyToolTip : public EnergyToolTip {
public:
    TowerEnergyToolTip();
    void Show() override;
};
