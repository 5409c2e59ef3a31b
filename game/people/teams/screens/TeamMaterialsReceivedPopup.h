#pragma once
#include "game/screens/AbstractPopup.h"

/// What the team gave to the player's requests, which he has got already. Its data: "donations", a list of
/// `TeamDonationDef`, and "callback", called when it closes.
class TeamMaterialsReceivedPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;

protected:
    std::string getViewResourceId() const override {
        return "assets/popups/team_materials_received_popup_prototype.xml";
    }
    void show_protected() override;

private:
    void setupMaterials();
};
