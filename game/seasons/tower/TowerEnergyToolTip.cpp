#include "game/seasons/tower/TowerEnergyToolTip.h"
#include "base/Register.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/seasons/tower/TowerEventManager.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

static const Register<TowerEnergyToolTip, MurroBehaviour> registered("TowerEnergyToolTip", [](auto& c) {
    using T = TowerEnergyToolTip;
    c.property("FullInPanel", &T::FullPanel);
    c.property("RegeneratedText", &T::RegeneRatedText);
    c.template members<&T::ValueText, &T::RegenerationText, &T::OnCloseClick>();
});

TowerEnergyToolTip::TowerEnergyToolTip() : EnergyToolTip(EnergyManagers::TOWER_ENERGY) {}

void TowerEnergyToolTip::Show() {
    const TowerEventManager& tower = TowerEventManager::current();
    if (!tower.isPrepared() && tower.isActive()) return EnergyToolTip::Show();
    MaterialToolTip::Show();
}
