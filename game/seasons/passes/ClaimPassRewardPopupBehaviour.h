#pragma once
#include "game/screens/templates/HostPopup.h"

class Debt;
class RewardIcon;
class Text;
struct VideoAdsDef;
namespace wrapper {
class Button;
}

/// Shows a free reward of a pass that a film may multiply. The player has to claim it; there is no other way out.
///
/// Open properties: "Debt", the reward that is owed to him; "Name" of it; "Placement" of the film; "Multiplied" hears of
/// the amount that a film makes of it, "Callback" of the end; "Track", where he tapped it: once that is gone, he gets his
/// reward without this popup.
class ClaimPassRewardPopupBehaviour : public HostPopupBehaviour {
public:
    WeakRef<wrapper::Button> ClaimButton, VideoButton;
    WeakRef<Text> TitleText;
    WeakRef<RewardIcon> Reward;
    WeakRef<Image> SandGlass; // turns while the film is on its way

    void OnVideoButtonClicked();
    void OnClaimButtonClicked();
    bool CanClose() const override { return false; }
    void Show() override;
    void Hide() override;
    void Update(double deltaMilliseconds) override;

protected:
    void Start() override;

private:
    void EvaluateState();
    void VideoSeen();
    std::string getPlacement() const { return _openProperties["Placement"].toText(); }

    const VideoAdsDef* _videoRewardDef = nullptr;
    Ref<Debt> _debt;
    bool _isVideoAvailable = true;
};
