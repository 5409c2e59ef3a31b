#pragma once
#include "game/people/teams/screens/TeamTab.h"
#include "game/screens/OpenPanel.h"

class Button;

/// The player's own team: its card and its members. Each may leave; the leader changes the team, removes members, hands
/// the lead over to one whom he picks from the list, and dissolves the team when he is alone in it. Who has no team founds
/// one here.
class TeamMyTab : public TeamTab, public OpenPanel {
public:
    TeamMyTab(Core* core, GUIElement* tabPrototypeInstance, ScreenAssetWrapper* assetWrapper);
    void invalidate() override;
    void destroyScrollables() override;
    bool isTransferringLeadership() const { return _isTransferringLeadership; }
    void changeTransferringLeadership();
    bool closePanel() override;

protected:
    void showPlayer(TeamPlayerDef* player) override;
    void dispose_protected() override;

private:
    void showMyTeam();
    void initPlayerScrollableElement(TeamPlayerDef* player);
    void invalidateRow(const Row& row); // who leads, and whom he may remove
    void initMyTeamTabVisual(const TeamDef& team);
    void invalidateLeaveButton();

    void onCreateTeam_handler();
    void editMyTeamBtn_handler();
    void leaveMyTeamBtn_handler();
    void toggleInfoBubbleMyTeam_handler();
    void transferLeadershipConfirmed(int playerId);
    void kickPlayerConfirmed(int playerId);

    bool _isTransferringLeadership = false; // the next tap on a member picks the new leader
    bool _isOpen = false;
    std::string _shown; // all that it tells of the team
    std::vector<Ref<Button>> _buttons;
};
