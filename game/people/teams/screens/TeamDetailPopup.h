#pragma once
#include "game/screens/AbstractPopup.h"

class TeamDef;
class TeamList;
class TeamPlayerDef;

/// A team with its members, to look at and to join. It shows once the server has told about it. Its data: "teamId".
class TeamDetailPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/team_detail_popup_prototype.xml"; }
    void show_protected() override;

private:
    void giveUp();
    void teamDataRetrieved(TeamDef* team);
    void initTeamVisual(const TeamDef& team);
    void initPlayerScrollableElement(TeamPlayerDef* player);
    void onTeamDetailJoin_handler();
    void invalidateMyPlayerLogo(int logoId);

    Ref<TeamDef> _teamData;
    Ref<TeamList> _list;
    WeakRef<GUIElement> _myRow;
    bool _gaveUp = false;
};
