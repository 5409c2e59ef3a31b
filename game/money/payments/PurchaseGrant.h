#pragma once
#include "engine/GCallback.h"
#include "game/backend/records/ItemDef.h"
#include <functional>
#include <string>
#include <vector>

class Core;
class PurchaseProgress;

/// Gives what a confirmed purchase has paid for, and tells the player, unless the shop in which he bought it does.
///
/// Gems wait in `gemsFromPayments` until he has seen them: the popup that shows them hands them over.
class PurchaseGrant : public Object {
public:
    explicit PurchaseGrant(Core& core);
    void listen(); // to the core's payment manager

    /// For a shop that shows how far its purchases are; it disposes that when it closes.
    Ref<PurchaseProgress> follow(
        const std::function<bool(const std::string&)>& isMine, const std::function<int()>& getPause = [] { return 0; });

    /// What was put among his goods before this login: he reads that, as after any other purchase.
    void tellDelivered();
    int getReadCount() const; // of the purchases that he knows of; 0 while he has yet to read

    int gemsFromPayments = 0; // bought, not yet shown
    /// They are his, exactly once, whoever shows them first. `fly` shows how; `present`: that many come on top.
    void handOverGems(const std::function<void(const ItemDef&)>& fly, int present = 0);
    bool areGemsDirty = false; // bought, and the server hasn't answered since
    GCallback1<int> onPackConfirmed;
    GCallback1<const std::string&> onPassConfirmed; // "E" and an event pass, "H" and the row of a story pass
    /// It was worth nothing any more when its payment came. `why` is the key of the text that tells him so.
    void payBackPass(int gems, const std::string& why);

private:
    void onPaymentCompleted_handler(const std::string& confirmedIds);
    void onPaymentFailure_handler();
    bool isShownByShop(const std::string& ids) const;
    void grantPurchase(const std::string& id);
    void grantPack(int id);
    void grantGems(int id);
    void showResult(const std::string& last, bool hasGems);

    Core& _core;
    bool _hasToldDelivered = false;
    int _gemsForPass = 0; // of those that have just come
    std::string _whyNoPass;
    std::vector<WeakRef<PurchaseProgress>> _followed;
};
