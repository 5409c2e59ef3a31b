#pragma once
#include "game/screens/templates/Tabs.h"

/// How many mines are done, and what that pays.
class ProgressTab : public TabBehaviour {
public:
    WeakRef<Text> ProgressText, TimeText, RewardText, AmountText;
    WeakRef<Image> RewardImage;
    WeakRef<RectTransform> ProgressBar, FillImage, Highlight, MapNotification;
    WeakRef<wrapper::Button> MapButton, ClaimButton;
    void OnMapClicked();
    void OnClaimClicked();
    void Update2PerSecond() override;

protected:
    void Start() override;
};
