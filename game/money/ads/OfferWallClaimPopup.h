#pragma once
#include "game/screens/AbstractPopup.h"

/// Gems for a job that is done. It only goes when they are taken, and owes them from the moment when he sees it. Its data:
/// "reward_id", "gem_amount".
class OfferWallClaimPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/offerwall_claim_popup_prototype.xml"; }
    void show_protected() override;
    bool canClose() const override { return false; } // the gems want to be taken

private:
    void claim();
    WeakRef<Debt> _debt;
};
