#pragma once
#include "game/screens/templates/MurroBehaviour.h"

class RectTransform;
class Text;

/// Tells more about a counter of `MaterialBars`, until the next touch.
class MaterialToolTip : public MurroBehaviour {
public:
    WeakRef<Text> ValueText; // how much there is, of how much
    virtual void Show();
    void OnCloseClick(); // templates name it
    bool isOpen() const;

protected:
    virtual void Refresh() = 0;
};

class XPMaterialToolTip : public MaterialToolTip {
protected:
    void Start() override;
    void Refresh() override;
};

/// An energy: how much comes back in an hour, and when it will be full.
class EnergyToolTip : public MaterialToolTip {
public:
    WeakRef<RectTransform> FullPanel, SpeedUpPanel; // until it is full; while the hero is quicker
    WeakRef<Text> RegenerationText, RegeneRatedText, SpeedUpText;
    EnergyToolTip();
    void Show() override;
    void Update(double deltaMilliseconds) override;

protected:
    explicit EnergyToolTip(int kind) : _kind(kind) {}
    void Start() override;
    void Refresh() override;

private:
    void OnEnergyChanged(int energyId, bool cycle);
    void RefreshCountdowns();
    const int _kind;
    int _finishTime = 0; // the server's seconds
    double _delta = 0;
};
