#pragma once
#include "game/backend/records/ItemDef.h"
#include "game/world/mine/LocationPopup.h"

class VideoBonus;

/// The last tile of a location is dug: it pays its reward. The data "callback" loads the mine anew.
class MineFinishedPopup : public LocationPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    void onClose() override;
    std::string getViewResourceId() const override { return "assets/popups/mine_finished_prototype.xml"; }
    void show_protected() override;
    void refreshed() override;
    bool isWatching() const override;
    std::string describeWait(const std::string& time) const override;
    void hide() override;

private:
    std::vector<ItemDef> getRewards() const;
    WeakRef<Debt> _debt;
    Ref<VideoBonus> _bonus; // null: it has paid
};
