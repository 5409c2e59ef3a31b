#pragma once
#include "game/screens/AbstractScreen.h"
#include <map>

class Button;
class TeamTab;
class TeamsManager;
struct ItemDef;

/// The teams: the player's own one, others that he can join, the best of all, and the chat of his team. Who is new makes
/// himself a name first. It shows one page at a time, and follows what the teams manager tells.
class TeamScreen : public AbstractScreen {
public:
    static constexpr int CREATE_PLAYER = 1, TAB_JOIN_TEAM = 2, TAB_MY_TEAM = 3, TAB_LEADERBOARD_TEAM = 4, TAB_CHAT = 5;

    TeamScreen() { showLoading = true; }
    std::string getTopTitle() const override;
    void hideTextInputs() override;
    void restoreTextInputs() override;

    bool isScreenState(int state) const { return _screenState == state; }
    /// Not while a change of the team is on its way to the server.
    void setScreenState(int state);
    void invalidateScreen();
    void addLogoToElementById(const std::string& mobileAsset, GUIElement* element, int imageSize);

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void showStart() override;
    void showEnd() override;
    void fitScreen() override;
    void hideStart() override;
    void unpauseScreen() override;
    bool handleSystemBackButton() override;

private:
    TeamsManager* getTeamManager() const;
    void initTabButtons();
    void setupCallbackListeners();
    void createSubScreens();
    void invalidateState(); // the page that it opens with
    void tabPressed(int tab);
    void openTab(int tab);
    void myApplicationsRetrieved();
    void handleInvites();
    void invalidateMyTeamScreen();
    void invalidateJoinTeamTab();
    void acceptJoinRequestFailed();
    void followTeam(); // he may be in another one now
    void handOverGifts();
    int getTeamId() const; // of his own; 0: none
    bool hasNotch() const; // on either side
    void showDrop(const std::string& asset, GUIElement* element, const ItemDef& item);

    int _screenState = 0; // 0: the server hasn't told yet who he is, or that he has left
    int _shownTeam = 0; // in which the page finds him
    bool _showsProfile = false, _showsNotch = false;
    std::map<int, Ref<TeamTab>> _tabs; // by the state that shows each
    std::vector<Ref<Button>> _buttons;
};
