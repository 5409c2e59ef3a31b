#include "game/player/energy/EnergyToolTip.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "game/backend/ServerTime.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/GameHelper.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

static const Register<EnergyToolTip, MurroBehaviour> registered("EnergyToolTip", [](auto& c) {
    c.property("FullPanel", &EnergyToolTip::FullPanel);
    c.property("SpeedUpPanel", &EnergyToolTip::SpeedUpPanel);
    c.property("ValueText", &EnergyToolTip::ValueText);
    c.property("RegenerationText", &EnergyToolTip::RegenerationText);
    c.property("RegeneRatedText", &EnergyToolTip::RegeneRatedText);
    c.property("SpeedUpText", &EnergyToolTip::SpeedUpText);
    c.method("OnCloseClick", &EnergyToolTip::OnCloseClick);
});

static constexpr int KIND = EnergyManagers::STAMINA;

void EnergyToolTip::Start() {
    MurroBehaviour::Start();
    getCore()->getEnergyManager()->onEnergyChanged.add(bind(this, &EnergyToolTip::OnEnergyChanged));
}

void EnergyToolTip::Show() {
    getUiObject()->SetActive(true);
    RegenerationText->setText(GameHelper::formatNumber(getCore()->getEnergyManager()->getEnergyRegen(KIND)));
    OnEnergyChanged(KIND, false);
}

void EnergyToolTip::OnCloseClick() { getUiObject()->SetActive(false); }

void EnergyToolTip::OnEnergyChanged(int energyId, bool cycle) {
    if (energyId != KIND) return;
    if (!cycle) _staminaFinishTime = getCore()->getEnergyManager()->getEnergyFinishTime(KIND);
    Refresh();
}

void EnergyToolTip::Refresh() {
    if (isDestroyed() || !getUiObject()->isActiveSelf()) return;
    EnergyManagers& energy = *getCore()->getEnergyManager();
    ValueText->setText(GameHelper::formatNumber(truncToInt(energy.getCurrentEnergy(KIND))) + " / " +
                       GameHelper::formatNumber(energy.getMaxEnergy(KIND)));
    int remaining = _staminaFinishTime - truncToInt(ServerTime::getTimestamp());
    FullPanel->getUiObject()->SetActive(remaining > 0);
    if (remaining > 0) RegeneRatedText->setText(LocalizationManager::formatTime(remaining));
}

void EnergyToolTip::Update(double deltaMilliseconds) {
    MurroBehaviour::Update(deltaMilliseconds);
    int remaining = _staminaFinishTime - truncToInt(ServerTime::getTimestamp());
    if (remaining > 0 && !getCore()->getEnergyManager()->isPaused(KIND))
        RegeneRatedText->setText(LocalizationManager::formatTime(remaining));
    int quicker = getCore()->getInventoryManager()->getSpeedupCtrlRemainingTime();
    SpeedUpPanel->getUiObject()->SetActive(quicker > 0);
    if (quicker > 0) SpeedUpText->setText(LocalizationManager::formatTime(quicker));
}
