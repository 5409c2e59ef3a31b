#pragma once
#include "engine/GCallback.h"
#include <string>

class Core;

/// Gives what a confirmed purchase has paid for, and tells the player, unless the shop in which he bought it does.
///
/// Gems wait in `gemsFromPayments` until he has seen them: the popup that shows them takes them from there.
class PurchaseGrant : public Object {
public:
    explicit PurchaseGrant(Core& core);
    void listen(); // to the core's payment manager

    int gemsFromPayments = 0; // bought, not yet shown
    bool areGemsDirty = false; // bought, and the server hasn't answered since
    GCallback1<int> onPackConfirmed;
    GCallback1<const std::string&> onPassConfirmed; // "E" and an event pass, "H" and the row of a story pass

private:
    void onPaymentCompleted_handler(const std::string& confirmedIds);
    void onPaymentFailure_handler();
    void grantPurchase(const std::string& id);
    void grantPack(int id);
    void grantGems(int id);
    void showResult(const std::string& last, bool hasGems);

    Core& _core;
};
