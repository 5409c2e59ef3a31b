#include "game/seasons/tower/TowerPassTabBehaviour.h"
#include "base/Register.h"
#include "game/seasons/passes/EventpassScreenController.h"
#include "game/seasons/tower/TowerEventManager.h"
#include "game/seasons/tower/TowerScreenBehaviour.h"

static const Register<TowerPassTabBehaviour, TabBehaviour> passTab("TowerPassTabBehaviour", [](auto& c) {
    c.property("Track", &TowerPassTabBehaviour::Track);
});

void TowerPassTabBehaviour::Start() {
    TabBehaviour::Start();
    auto& screen = *static_cast<TowerScreenBehaviour*>(ParentBehaviour.get());
    _controller = Track->InstantiatePrefab(getTransform())->GetComponent<EventpassScreenController>();
    _controller->onClaimed = bind(&screen, &TowerScreenBehaviour::RefreshTabNotification);
    _controller->Open(TowerEventManager::current().getEventPassId(), PassType::TOWER,
                      TowerEventManager::current().isSale());
}

void TowerPassTabBehaviour::Update2PerSecond() {
    if (_controller && TowerEventManager::current().isSale()) _controller->HideBuyButton();
}
