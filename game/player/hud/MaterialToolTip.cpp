#include "game/player/hud/MaterialToolTip.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "game/backend/ServerTime.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/GameHelper.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

static const Register<XPMaterialToolTip, MurroBehaviour> xpToolTip("XPMaterialToolTip", [](auto& c) {
    c.property("ValueText", &XPMaterialToolTip::ValueText);
    c.method("OnCloseClick", &XPMaterialToolTip::OnCloseClick);
});
static const Register<EnergyToolTip, MurroBehaviour> energyToolTip("EnergyToolTip", [](auto& c) {
    using T = EnergyToolTip;
    c.template members<&T::FullPanel, &T::SpeedUpPanel, &T::ValueText, &T::RegenerationText, &T::RegeneRatedText,
                       &T::SpeedUpText, &T::OnCloseClick>();
});

void MaterialToolTip::Show() {
    getUiObject()->SetActive(true);
    Refresh();
}

void MaterialToolTip::OnCloseClick() { getUiObject()->SetActive(false); }
bool MaterialToolTip::isOpen() const { return !isDestroyed() && getUiObject()->isActiveSelf(); }

// Experience

void XPMaterialToolTip::Start() {
    MaterialToolTip::Start();
    InventoryManager& inventory = *getCore()->getInventoryManager();
    inventory.onXpChanged.add(bind(this, &XPMaterialToolTip::Refresh));
    inventory.onNewLevelFinish.add(bind(this, [this](const std::vector<int>&) { Refresh(); }));
}

void XPMaterialToolTip::Refresh() {
    const InventoryManager& inventory = *getCore()->getInventoryManager();
    int current = inventory.getCurrentXp(), max = inventory.getMaxXp() > 0 ? inventory.getMaxXp() : current;
    ValueText->setText(GameHelper::formatNumber(current) + "/" + GameHelper::formatNumber(max));
}

// Energies

EnergyToolTip::EnergyToolTip() : EnergyToolTip(EnergyManagers::STAMINA) {}

void EnergyToolTip::Start() {
    MaterialToolTip::Start();
    getCore()->getEnergyManager()->onEnergyChanged.add(bind(this, &EnergyToolTip::OnEnergyChanged));
}

void EnergyToolTip::Show() {
    _finishTime = getCore()->getEnergyManager()->getEnergyFinishTime(_kind);
    RegenerationText->setText(GameHelper::formatNumber(getCore()->getEnergyManager()->getEnergyRegen(_kind)));
    MaterialToolTip::Show();
}

/// What comes back by itself brings the end no nearer.
void EnergyToolTip::OnEnergyChanged(int energyId, bool cycle) {
    if (energyId != _kind) return;
    if (!cycle) _finishTime = getCore()->getEnergyManager()->getEnergyFinishTime(_kind);
    Refresh();
}

void EnergyToolTip::Refresh() {
    if (!isOpen()) return;
    const EnergyManagers& energy = *getCore()->getEnergyManager();
    ValueText->setText(GameHelper::formatNumber(truncToInt(energy.getCurrentEnergy(_kind))) + " / " +
                       GameHelper::formatNumber(energy.getMaxEnergy(_kind)));
    RefreshCountdowns();
}

void EnergyToolTip::RefreshCountdowns() {
    int remaining = _finishTime - truncToInt(ServerTime::getTimestamp());
    setShown(FullPanel, remaining > 0);
    if (remaining > 0 && !getCore()->getEnergyManager()->isPaused(_kind))
        RegeneRatedText->setText(LocalizationManager::formatTime(remaining));
    if (!SpeedUpPanel) return;
    int quicker = getCore()->getInventoryManager()->getSpeedupCtrlRemainingTime();
    setShown(SpeedUpPanel, quicker > 0);
    if (quicker > 0) SpeedUpText->setText(LocalizationManager::formatTime(quicker));
}

void EnergyToolTip::Update(double deltaMilliseconds) {
    constexpr double TWICE_A_SECOND = 500;
    MaterialToolTip::Update(deltaMilliseconds);
    if ((_delta += deltaMilliseconds) < TWICE_A_SECOND) return;
    _delta = 0;
    if (isOpen()) RefreshCountdowns();
}
