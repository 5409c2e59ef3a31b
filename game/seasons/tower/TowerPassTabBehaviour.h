#pragma once
#include "game/screens/templates/Tabs.h"
#include "host/wrapper/Prefab.h"

class EventpassScreenController;

/// The tower's pass: crowns fill it.
class TowerPassTabBehaviour : public TabBehaviour {
public:
    Ref<Prefab> Track;
    void Update2PerSecond() override;

protected:
    void Start() override;

private:
    WeakRef<EventpassScreenController> _controller;
};
