#pragma once
#include "game/screens/templates/Tabs.h"
#include "host/wrapper/Prefab.h"

/// How the tower is played.
class TowerInfoTabBehaviour : public TabBehaviour {
public:
    Ref<Prefab> InfoPages;

protected:
    void Start() override;
};
