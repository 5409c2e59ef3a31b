#include "game/money/payments/PaymentPopupBehaviour.h"
#include "base/Register.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/money/payments/PaymentPopupContentBehaviour.h"
#include "game/money/payments/PurchaseGrant.h"

static const Register<PaymentPopupBehaviour, HostPopupBehaviour> registered("PaymentPopupBehaviour", [](auto& c) {
    c.property("Content", &PaymentPopupBehaviour::Content);
});

void PaymentPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    Content->GetOnCloseCallback().add(bind(this, [this] { OnCloseButtonClick(); }));
    Content->HideLoading();
    std::string error = _openProperties["error"].toText();
    _receivingGems = error.empty();
    Content->ShowGems(_receivingGems ? getCore()->getPurchaseGrant()->gemsFromPayments : 0);
    if (_receivingGems) {
        Content->ShowText(
            _openProperties.has("gemsForPass")
                ? LocalizationManager::trans(_openProperties["why"].toText(), {_openProperties["gemsForPass"].toText()})
                : LocalizationManager::trans("MOB072"),
            "GUI3871");
        Content->ShowClaimButtonText();
    } else {
        Content->ShowText(error, "GUI3868");
        Content->ShowContinueButtonText();
    }
}

void PaymentPopupBehaviour::Hide() {
    if (_receivingGems && Content) Content->GiveGems();
    HostPopupBehaviour::Hide();
}
