#include "game/money/payments/PaymentPopupContentBehaviour.h"
#include "base/Register.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/money/payments/PurchaseGrant.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/utils/GameHelper.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <numbers>

using L = LocalizationManager;

static const Register<PaymentPopupContentBehaviour, MurroBehaviour>
    registered("PaymentPopupContentBehaviour", [](auto& c) {
        using Panel = PaymentPopupContentBehaviour;
        c.template members<&Panel::TitleText, &Panel::DescText, &Panel::GemAmountPanel, &Panel::GemAmountText,
                           &Panel::ContinueButton, &Panel::ContinueButtonText, &Panel::LoadingImage,
                           &Panel::OnContinueButtonClick>();
    });

static constexpr double TURN = 0.8; // seconds

void PaymentPopupContentBehaviour::ShowText(const std::string& description, const std::string& title) {
    DescText->setText(description);
    TitleText->setText(L::trans(title));
}

void PaymentPopupContentBehaviour::ShowContinueButtonText() { ContinueButtonText->setText(L::trans("GUI3679")); }
void PaymentPopupContentBehaviour::ShowClaimButtonText() { ContinueButtonText->setText(L::trans("MOB218")); }

void PaymentPopupContentBehaviour::SetContinueButtonActive(bool active) { setShown(ContinueButton, active); }

void PaymentPopupContentBehaviour::ShowGems(int amount) {
    setShown(GemAmountPanel, amount > 0);
    GemAmountText->setText(GameHelper::formatNumber(amount));
}

void PaymentPopupContentBehaviour::ShowLoading() {
    setShown(LoadingImage);
    if (!_loadingRotationTween.isRunning()) RotateLoading();
}

void PaymentPopupContentBehaviour::RotateLoading() {
    LoadingImage->setRotation(0);
    _loadingRotationTween = GTween::create(LoadingImage, TURN)
                                ->to("rotation", 2 * std::numbers::pi)
                                ->ease(GQuint::easeOut)
                                ->onComplete(bind(this, &PaymentPopupContentBehaviour::RotateLoading));
}

void PaymentPopupContentBehaviour::HideLoading() {
    setShown(LoadingImage, false);
    _loadingRotationTween.stop();
}

void PaymentPopupContentBehaviour::GiveGems() {
    Core* core = getCore();
    if (!core) return;
    core->getPurchaseGrant()->handOverGems([&](const ItemDef& gems) {
        make<RewardDrop>(core, getAssetsWrapper(), gems, RewardDrop::Way{.usePopupCamera = true})
            ->setAllowBottomMenuTargets(true)
            ->setAnimateDropEndOnly(true)
            ->showAtElementPosition(ContinueButton->GetGUIElement());
    });
}
