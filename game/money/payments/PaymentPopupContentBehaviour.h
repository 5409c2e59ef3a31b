#pragma once
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"
#include "game/screens/templates/MurroBehaviour.h"

class RectTransform;
class Text;

/// A panel that tells how far a purchase is, and what it brought: a title, a line of text, gems, and a button to go on.
class PaymentPopupContentBehaviour : public MurroBehaviour {
public:
    WeakRef<Text> TitleText, DescText, GemAmountText, ContinueButtonText;
    WeakRef<RectTransform> GemAmountPanel, ContinueButton;
    WeakRef<Image> LoadingImage;

    void ShowText(const std::string& description, const std::string& title); // the title by its key
    void ShowContinueButtonText();
    void ShowClaimButtonText();
    void SetContinueButtonActive(bool active);
    void ShowGems(int amount); // below 1: none
    void ShowLoading();
    void HideLoading();
    GCallback0& GetOnCloseCallback() { return _onCloseCallback; }
    void OnContinueButtonClick() { _onCloseCallback.dispatch(); } // templates name it
    /// Gems that were paid for fly to their counter and are his.
    void GiveGems();

private:
    void RotateLoading();
    RunningTween _loadingRotationTween;
    GCallback0 _onCloseCallback;
};
