#pragma once
#include "base/Object.h"
#include "engine/GCallback.h"
#include "game/money/payments/PaymentStruct.h"
#include <functional>
#include <string>

class PaymentManager;

/// How far a purchase is, from the tap to the moment when the player takes what he bought: every shop that sells for real
/// money follows its own one, and shows that in place of what it sells. What happens to another's changes nothing here.
///
///     _progress = _core->getPurchaseGrant()->follow([this](const std::string& id) { return isMine(id); });
///     _progress->onChanged.add(bind(this, &GemPopupBehaviour::Refresh));
///     _progress->buy(product, "GemsPopup");
class PurchaseProgress : public Object {
public:
    enum State {
        STATE_DEFAULT, // the shop
        STATE_WAITING_FOR_EXTERNAL_API_PAYMENT, // the store's dialog is open
        STATE_WAITING_FOR_CONFIRMATION_FAZA_1, // paid; the game server comes next
        STATE_WAITING_FOR_CONFIRMATION_FAZA_2, // that takes long
        STATE_WAITING_FOR_OTHER_PAYMENT, // something else is being bought
        STATE_PAYMENT_COMPLETED // his, to take
    };
    /// `isMine`: does the shop sell what has this reference id? `getPause`: seconds until it sells again.
    PurchaseProgress(PaymentManager* payments, const std::function<bool(const std::string&)>& isMine,
                     const std::function<int()>& getPause);
    State getState() const { return _state; }
    std::string getText() const; // for the player; "": the shop itself is shown
    bool canLeave() const; // not while the store asks, unless that hangs
    void buy(const PaymentStruct& product, const std::string& shop); // nothing while another purchase runs
    void taken(); // the shop opens again
    void update(double seconds);
    /// Does it wait for one of these, "P7,12"? Then the shop says that they came.
    bool isFollowing(const std::string& confirmedIds) const;
    GCallback0 onChanged; // also when the store has told its prices, or another purchase has come
    GCallback0 onRefused; // the store doesn't sell now

private:
    State findState();
    void setState(State state);
    WeakRef<PaymentManager> _payments;
    std::function<bool(const std::string&)> _isMine;
    std::function<int()> _getPause;
    State _state = STATE_DEFAULT;
    std::string _purchase; // its reference id
    double _waited = 0; // seconds in this state
};
