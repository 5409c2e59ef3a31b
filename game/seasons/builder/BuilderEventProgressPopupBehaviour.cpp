#include "game/seasons/builder/BuilderEventProgressPopupBehaviour.h"
#include "base/Register.h"
#include "engine/tween/GTween.h"
#include "game/backend/localization/LocalizationManager.h"

static const Register<BuilderEventProgressPopupBehaviour, HostPopupBehaviour>
    registered("BuilderEventProgressPopupBehaviour", [](auto& c) {
        c.property("TabButtons", &BuilderEventProgressPopupBehaviour::TabsButtons);
        c.property("TabsArray", &BuilderEventProgressPopupBehaviour::TabsArray);
        c.method("OnCloseButtonClick", &HostPopupBehaviour::OnCloseButtonClick);
    });

void BuilderEventProgressPopupBehaviour::Awake() {
    HostPopupBehaviour::Awake();
    _tabsController = make<TabsController>(this);
}

void BuilderEventProgressPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    _tabsController->Start(1, {LocalizationManager::trans("GUI3844"), LocalizationManager::trans("GUI3845")});
}

void BuilderEventProgressPopupBehaviour::keepOpen(double seconds) { _backDisableActuator = GTween::delay(seconds, {}); }

bool BuilderEventProgressPopupBehaviour::close() {
    if (!CanClose()) return false;
    OnCloseButtonClick();
    return true;
}

void BuilderEventProgressPopupBehaviour::Update2PerSecond() { _tabsController->Update2PerSecond(); }
void BuilderEventProgressPopupBehaviour::RefreshNotch() { _tabsController->RefreshNotch(); }

void BuilderEventProgressPopupBehaviour::Hide() {
    HostPopupBehaviour::Hide();
    _tabsController->dispose();
}
