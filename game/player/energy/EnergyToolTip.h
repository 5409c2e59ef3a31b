#pragma once
#include "game/screens/templates/MurroBehaviour.h"

class RectTransform;
class Text;

/// Opens below the energy in the top bar: how much there is, and when it will be full.
class EnergyToolTip : public MurroBehaviour {
public:
    WeakRef<RectTransform> FullPanel, SpeedUpPanel; // the countdown until it is full; while the hero is quicker
    WeakRef<Text> ValueText, RegenerationText, RegeneRatedText, SpeedUpText;
    void Show();
    void OnCloseClick(); // templates name it
    void Update(double deltaMilliseconds) override;

protected:
    void Start() override;

private:
    void OnEnergyChanged(int energyId, bool cycle);
    void Refresh();
    int _staminaFinishTime = 0;
};
