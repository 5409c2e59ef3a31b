#pragma once
#include "game/screens/AbstractPopup.h"

class TeamList;

/// Lets the player choose a picture, for himself or for his team. Its data: "playerMode", "selectedId", and "callback",
/// which gets the chosen id.
class TeamPlayerLogoSelectionPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/team_logo_selection_popup_prototype.xml"; }
    void show_protected() override;

private:
    void initLogoScrollableElement(int id);
    void selectLogoById(int id);
    void onTeamLogoSelectBtn_handler();

    int _selectedLogoId = -1;
    Ref<TeamList> _list;
    std::vector<std::pair<int, Ref<GUIElement>>> _logos;
};
