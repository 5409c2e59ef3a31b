#pragma once
#include "game/screens/AbstractPopup.h"

/// Hands over the gems that a partner's device brings with it.
class PartnerRewardsPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void closeMouseUp_handler(const GMouseInput& input); // it can be taken later

protected:
    std::string getViewResourceId() const override { return "assets/popups/partner_rewards_popup_prototype.xml"; }
    void show_protected() override;

private:
    void rewardMouseUp_handler();
};
