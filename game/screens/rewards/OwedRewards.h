#pragma once
#include "base/Callback.h"
#include "engine/GCallback.h"
#include "game/backend/records/ItemDef.h"
#include <vector>

/// Goods that the server counts as paid, and that the player gets when he taps "Collect".
class Debt : public Object {
public:
    using Credit = Callback<const std::vector<ItemDef>&>;
    Debt(std::vector<ItemDef> rewards, const Credit& credit) : _rewards(std::move(rewards)), _credit(credit) {}
    void pay(); // credits what isn't credited yet; a second call does nothing
    /// A film has multiplied them. Returns what `pay` can't credit any more.
    std::vector<ItemDef> raise(std::vector<ItemDef> rewards);
    const std::vector<ItemDef>& getRewards() const { return _rewards; }
    bool isPaid() const { return _isPaid; }
    /// The server hears of it only when he takes it, and offers it again until then.
    bool isOfferedAgain = false;
    int event = 0; // its pass counts the experience among them

private:
    std::vector<ItemDef> _rewards;
    Credit _credit;
    bool _isPaid = false;
};

/// What popups owe the player. A popup may wait behind others or be closed from outside, and the system may end the app
/// while it is open: in the last moment all of it is paid. Popups use `AbstractPopup::owe`.
class OwedRewards : public Object {
public:
    /// `credit` is bound to the core: it outlives the popup.
    Ref<Debt> owe(std::vector<ItemDef> rewards, const Debt::Credit& credit);
    bool isOwing() const;
    std::vector<ItemDef> getCounted() const; // what is his already at the server; experience for a pass by its event
    GCallback0 onOwed; // more than before
    void payAll(); // until nothing is owed: experience may open a new level, which owes too
    /// Who shows something of this event that waits for a claim claims it: now its points still count.
    GCallback1<int> onEventEnds;
    void eventEnds(int id); // before anybody else hears of it

private:
    std::vector<Ref<Debt>> _debts;
};
