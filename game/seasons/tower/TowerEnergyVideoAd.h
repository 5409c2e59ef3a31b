#pragma once
#include "game/screens/templates/MurroBehaviour.h"

class EnergyFilm;
class Image;
class RectTransform;
class Text;
namespace wrapper {
class Button;
}

/// The button of a film that pays energy for the tower. It tells how much, how many films are left for today, and when the
/// next one comes.
class TowerEnergyVideoAd : public MurroBehaviour {
public:
    WeakRef<wrapper::Button> VideoButton;
    WeakRef<Text> VideoAmountText, VideoCooldownText, VideoLimitText;
    WeakRef<RectTransform> VideoIcon;
    WeakRef<Image> SandGlass; // turns while the film is on its way

    void OnVideoAdClicked();
    void Update(double deltaMilliseconds) override;

protected:
    void Start() override;

private:
    enum State { NOT_AVAILABLE, COOLDOWN, AD_READY, IN_PROGRESS };
    State getState() const;
    int GetRemainingSeconds() const; // until the next film
    void EvaluateState();
    Ref<EnergyFilm> _film;
    double _delta = 0;
};
