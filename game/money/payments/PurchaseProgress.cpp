#include "game/money/payments/PurchaseProgress.h"
#include "base/Text.h"
#include "game/money/payments/PaymentManager.h"
#include <algorithm>

// seconds: then a purchase may be left alone, and counts as slow
static constexpr double HELD = 5, LONGEST_CONFIRMATION = 30;

PurchaseProgress::PurchaseProgress(PaymentManager* payments, const std::function<bool(const std::string&)>& isMine,
                                   const std::function<int()>& getPause)
    : _payments(payments), _isMine(isMine), _getPause(getPause) {
    _state = findState();
    payments->getPurchaseSuccess().add(bind(this, [this] {
        if (_state == STATE_WAITING_FOR_EXTERNAL_API_PAYMENT) setState(STATE_WAITING_FOR_CONFIRMATION_FAZA_1);
    }));
    payments->getPurchaseCompleted().add(bind(this, [this](const std::string& ids) {
        if (isFollowing(ids)) setState(STATE_PAYMENT_COMPLETED);
        else update(0);
    }));
    for (GCallback0* ended : {&payments->getPurchaseFailure(), &payments->getPingPaymentFailed()})
        ended->add(bind(this, [this] { update(0); }));
}

/// A purchase may still be on its way from before.
PurchaseProgress::State PurchaseProgress::findState() {
    const std::vector<std::string>& open = _payments->getProcessingPurchases();
    auto mine = std::ranges::find_if(open, _isMine);
    _purchase = mine != open.end() ? *mine : "";
    return mine != open.end()                                               ? STATE_WAITING_FOR_CONFIRMATION_FAZA_2
           : _payments->getProcessingPurchase().empty() && _getPause() <= 0 ? STATE_DEFAULT
                                                                            : STATE_WAITING_FOR_OTHER_PAYMENT;
}

bool PurchaseProgress::isFollowing(const std::string& confirmedIds) const {
    bool isWaiting = _state != STATE_DEFAULT && _state != STATE_WAITING_FOR_OTHER_PAYMENT;
    return isWaiting && !_purchase.empty() && std::ranges::count(split(confirmedIds, ","), _purchase);
}

bool PurchaseProgress::canLeave() const {
    bool isHeld = _state == STATE_WAITING_FOR_EXTERNAL_API_PAYMENT || _state == STATE_WAITING_FOR_CONFIRMATION_FAZA_1;
    return !isHeld || _waited >= HELD;
}

bool PurchaseProgress::buy(const PaymentStruct& product) {
    _purchase = product.reference_id;
    setState(STATE_WAITING_FOR_EXTERNAL_API_PAYMENT);      // first: the store may answer at once
    if (_payments && _payments->makePurchase(product)) return true;
    if (!isDisposed() && _payments) setState(findState());
    return false;
}

void PurchaseProgress::taken() { setState(findState()); }

void PurchaseProgress::update(double seconds) {
    if (isDisposed() || !_payments || _state == STATE_PAYMENT_COMPLETED) return;
    _waited += seconds;
    bool isRunning = !_purchase.empty() && _payments->getProcessingPurchase() == _purchase;
    bool isSlow = _state == STATE_WAITING_FOR_CONFIRMATION_FAZA_1 && _waited > LONGEST_CONFIRMATION;
    if (isRunning && !isSlow) return;
    if (State found = findState(); found != _state) setState(found);
}

void PurchaseProgress::setState(State state) {
    if (_state != state) _waited = 0;
    _state = state;
    onChanged.dispatch();
}
