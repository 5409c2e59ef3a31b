#pragma once
#include "game/screens/templates/HostPopup.h"

class PaymentPopupContentBehaviour;

/// How a purchase ended, in the look of the newer shop for gems. Its data: "error", a text; without it gems have come,
/// which go to the inventory when it closes.
class PaymentPopupBehaviour : public HostPopupBehaviour {
public:
    WeakRef<PaymentPopupContentBehaviour> Content;
    void Hide() override;

protected:
    void Start() override;

private:
    bool _receivingGems = false;
};
