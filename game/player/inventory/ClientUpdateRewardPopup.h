#pragma once
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/ItemType.h"
#include "game/screens/AbstractPopup.h"

/// Thanks the player for having updated the game, with some gems.
class ClientUpdateRewardPopup : public AbstractPopup {
public:
    static constexpr int REWARD_AMOUNT = 5;
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/client_update_reward_popup_prototype.xml"; }
    void show_protected() override;
    bool canClose() const override { return false; } // the gems want to be taken

private:
    void showRewards();
    void collectReward();
    std::vector<ItemDef> _rewards{{ItemId::ITEM_GEM, ItemType::MATERIAL, REWARD_AMOUNT}};
};
