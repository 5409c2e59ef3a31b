#pragma once
#include "game/money/payments/PurchaseProgress.h"
#include "game/screens/AbstractPopup.h"

class PaymentManager;

/// Base of the popups that sell for real money. It follows a purchase from the tap to the moment when the player takes
/// what he bought, and shows in place of its content how far it is. Its prototype has "payment_progres" with
/// "payment_text" and "payment_asset_loader", and the buttons "btn_ok", "btn_gem" (takes it) and "btn_cancel".
class PurchasePopup : public AbstractPopup {
public:
    using State = PurchaseProgress::State;
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    bool canClose() const override;
    State getState() const { return _progress ? _progress->getState() : State::STATE_DEFAULT; }

protected:
    void show_protected() override;
    void update_protected(double deltaMs) override;

    // What a shop fills in
    virtual bool isMine(const std::string& referenceId) const = 0;
    virtual void refresh() = 0; // the content; not while a purchase runs
    virtual std::vector<const char*> getContent() const = 0; // what hides meanwhile
    virtual void tick() {} // once a second
    virtual void claim() { giveUnclaimedGems(); }
    virtual void claimed() { onClose(); } // after `claim`
    virtual int getPause() const { return 0; } // seconds until it sells again

    void buy(const PaymentStruct& product) { _progress->buy(product, getName()); }
    void onClose() override;
    void giveUnclaimedGems();
    void sellAgain() { _progress->taken(); }
    PaymentManager& payments() const;

private:
    void refreshPaymentProgress();
    void showNoAdsBadge();
    Ref<PurchaseProgress> _progress;
    double _sinceTick = 0; // milliseconds
};
