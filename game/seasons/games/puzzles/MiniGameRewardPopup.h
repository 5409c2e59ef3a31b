#pragma once
#include "game/screens/AbstractPopup.h"

/// A puzzle in a mine is solved: here is what it pays in this region. Its data: "minigame_def_id".
class MiniGameRewardPopup : public AbstractPopup {
public:
    static constexpr const char* PopupId = "MiniGameRewardPopup";
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/minigame_rewards_prototype.xml"; }
    void show_protected() override;
    void onClose() override { collectRewards(); }

private:
    void collectRewards();
    int _minigame_def_id = 0;
    WeakRef<Debt> _debt;
};
