#pragma once
#include "game/screens/AbstractPopup.h"

/// Asks before a building is sold, and says what it brings. Its data: "buildingId", and "callback" for a yes, which is
/// called with that id.
class SellBuildingPoupup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void okMouseDown_handler(const GMouseInput& input);

protected:
    std::string getViewResourceId() const override { return "assets/popups/sell_building_prototype.xml"; }
    void show_protected() override;
};
