#include "game/money/payments/PurchaseProgress.h"
#include "base/Lists.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/input/GPointer.h"
#include "game/backend/localization/LocalizationManager.h"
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
        if (isFollowing(ids)) return setState(STATE_PAYMENT_COMPLETED);
        update(0);
        onChanged.dispatch(); // it may have brought gems, too
    }));
    payments->getFetchDone().add(bind(this, [this] { onChanged.dispatch(); }));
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
    return isWaiting && !_purchase.empty() && contains(split(confirmedIds, ","), _purchase);
}

bool PurchaseProgress::canLeave() const {
    bool isHeld = _state == STATE_WAITING_FOR_EXTERNAL_API_PAYMENT || _state == STATE_WAITING_FOR_CONFIRMATION_FAZA_1;
    return !isHeld || _waited >= HELD;
}

std::string PurchaseProgress::getText() const {
    static constexpr const char* TEXTS[] = {"", "", "MOB070", "MOB071", "MOB073", "MOB216"};
    return *TEXTS[_state] ? LocalizationManager::trans(TEXTS[_state]) : "";
}

void PurchaseProgress::buy(const PaymentStruct& product, const std::string& shop) {
    if (isDisposed() || !_payments || _state != STATE_DEFAULT) return;
    if (GPointer::isHurried()) return onChanged.dispatch(); // nothing is bought, and the button works again
    MurroError::warning("PaymentTracking", shop + " make purchase " + product.store_id);
    _purchase = product.reference_id;
    setState(STATE_WAITING_FOR_EXTERNAL_API_PAYMENT); // first: the store may answer at once
    bool isBegun = _payments && _payments->makePurchase(product);
    if (isBegun || isDisposed() || !_payments) return;
    setState(findState());
    onRefused.dispatch();
}

void PurchaseProgress::taken() { setState(findState()); }

void PurchaseProgress::update(double seconds) {
    if (isDisposed() || !_payments || _state == STATE_PAYMENT_COMPLETED) return;
    bool couldLeave = canLeave();
    _waited += seconds;
    bool isRunning = !_purchase.empty() && _payments->getProcessingPurchase() == _purchase;
    bool isSlow = _state == STATE_WAITING_FOR_CONFIRMATION_FAZA_1 && _waited > LONGEST_CONFIRMATION;
    State found = isRunning && !isSlow ? _state : findState();
    if (found != _state) setState(found);
    else if (canLeave() != couldLeave) onChanged.dispatch();
}

void PurchaseProgress::setState(State state) {
    if (std::exchange(_state, state) != state) _waited = 0;
    onChanged.dispatch();
}
