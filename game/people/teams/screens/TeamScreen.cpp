#include "game/people/teams/screens/TeamScreen.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/chat/TeamChat.h"
#include "game/people/chat/TeamChatTab.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/people/teams/TeamHelper.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamAssetWrapper.h"
#include "game/people/teams/screens/TeamCreatePlayerTab.h"
#include "game/people/teams/screens/TeamJoinTab.h"
#include "game/people/teams/screens/TeamLeaderboardTab.h"
#include "game/people/teams/screens/TeamMaterialsReceivedPopup.h"
#include "game/people/teams/screens/TeamMinipopup.h"
#include "game/people/teams/screens/TeamMyTab.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/player/hud/HudButton.h"
#include "game/player/hud/TopMenu.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static const Register<TeamScreen, AbstractScreen> registered("TeamScreen");
static const HudButton::Register
    button({.name = "teamButton",
            .icon = "ico_team",
            .isShown = [](Core& core) { return TeamHelper::canShowTeamButton(&core); },
            .open = [](Core& core) { core.showScreen(ScreenType::TEAM, {}); },
            .getText = [](Core&) { return LocalizationManager::trans("GUI3588"); },
            .getBadge =
                [](Core& core) {
                    const TeamsManager* manager = TeamVisuals::getManager(&core);
                    if (!manager) return 0;
                    return manager->currentPlayerHasTeam()
                               ? int(manager->getTeamChat()->hasUnseenMessage())
                               : int(manager->getTeamDataHandler()->getInvitationsReceivedByMe().size());
                }});

static constexpr const char* TAB_STATES[] = {"waiting",     "create_player",   "tab_join",
                                             "tab_my_team", "tab_leaderboard", "tab_chat"};

std::string TeamScreen::getTopTitle() const { return LocalizationManager::trans("GUI3372"); }
Ref<ScreenAssetWrapper> TeamScreen::getAssetWrapperInstance() { return make<TeamAssetWrapper>(_core.get()); }
TeamsManager* TeamScreen::getTeamManager() const { return TeamVisuals::getManager(_core); }
bool TeamScreen::handleSystemBackButton() { return _core->back(); }

// Showing

void TeamScreen::showStart() {
    getTeamManager()->getCurrentPlayer();
    setContent("assets/team/team_prototype.xml");
    _core->getTopMenu()->hideTopMenu();
    createSubScreens();
    initTabButtons();
    setupCallbackListeners();
    _screenState = 0;
    invalidateState();
    invalidateScreen();
    showEnd();
}

/// The phone may be turned or folded while he reads.
void TeamScreen::fitScreen() {
    if (hasNotch() != _showsNotch) invalidateScreen();
}

bool TeamScreen::hasNotch() const {
    return _core->getScreenShape()->hasNotch() || _core->getScreenShape()->hasRightNotch();
}

void TeamScreen::showEnd() {
    AbstractScreen::showEnd();
    getTeamManager()->showNotificationPopup();
}

void TeamScreen::unpauseScreen() {
    AbstractScreen::unpauseScreen();
    if (_core->getShowingScreen() == screenId) _core->getTopMenu()->hideTopMenu(); // else he is on his way elsewhere
}

void TeamScreen::createSubScreens() {
    auto element = [this](const char* holder, const char* prototype) {
        Ref<GUIElement> made = _assetWrapper->createGUIElement(std::string("assets/team/") + prototype);
        getGUIElement(holder)->addChild(made);
        return made.get();
    };
    Core* core = _core;
    ScreenAssetWrapper* pictures = _assetWrapper;
    _tabs[CREATE_PLAYER] = make<TeamCreatePlayerTab>(
        core, element("team_tab_create_player_holder", "team_tab_create_player_prototype.xml"), pictures);
    _tabs[TAB_JOIN_TEAM] =
        make<TeamJoinTab>(core, element("team_tab_join_holder", "team_tab_join_team_prototype.xml"), pictures);
    _tabs[TAB_MY_TEAM] =
        make<TeamMyTab>(core, element("team_tab_my_holder", "team_tab_my_team_prototype.xml"), pictures);
    _tabs[TAB_LEADERBOARD_TEAM] = make<TeamLeaderboardTab>(
        core, element("team_tab_leaderboard_holder", "team_tab_leaderboards_prototype.xml"), pictures);
    _tabs[TAB_CHAT] =
        make<TeamChatTab>(core, element("team_tab_chat_holder", "team_tab_chat_team_prototype.xml"), pictures);
}

void TeamScreen::initTabButtons() {
    _buttons.push_back(Button::create(getGUIElement("btn_back"), bind(this, [this] { _core->back(); }), _core));
    for (const auto& [name, text, state] : {std::tuple("team_top_tab_join", "GUI3221", TAB_JOIN_TEAM),
                                            {"team_top_tab_chat", "GUI3222", TAB_CHAT},
                                            {"team_top_tab_my", "GUI3223", TAB_MY_TEAM},
                                            {"team_top_tab_leaderboard", "GUI3224", TAB_LEADERBOARD_TEAM}}) {
        _buttons.push_back(
            Button::create(getGUIElement(name), bind(this, [this, state] { tabPressed(state); }), _core));
        GameHelper::setTextModel(getGUIElement(std::string(name) + "_label"), LocalizationManager::trans(text));
    }
}

void TeamScreen::setupCallbackListeners() {
    TeamsManager& manager = *getTeamManager();
    for (GCallback0* changed :
         {&manager.getTeamCreateSuccess(), &manager.getTeamJoinSuccess(), &manager.getLeaveCurrentTeamCallback(),
          &manager.getDeleteCurrentTeamCallback(), &manager.getTeamDataHandler()->getCurrentPlayerParsedCallback()})
        changed->add(bind(this, &TeamScreen::followTeam));
    manager.getTeamEditSuccess().add(bind(this, &TeamScreen::invalidateMyTeamScreen));
    manager.getTeamJoinCallback().add(bind(this, &TeamScreen::invalidateJoinTeamTab));
    manager.getAcceptJoinRequestFailed().add(bind(this, &TeamScreen::acceptJoinRequestFailed));
    manager.getAddedCoinsAndXpForHelpingTeammateCallback().add(bind(this, &TeamScreen::showDrop));
}

void TeamScreen::invalidateMyTeamScreen() { openTab(TAB_MY_TEAM); }
void TeamScreen::invalidateJoinTeamTab() { openTab(TAB_JOIN_TEAM); }
void TeamScreen::acceptJoinRequestFailed() { TeamMinipopup::showNotice(*_core, "GUI3360", "GUI3468"); }

/// A page stays as it is unless he is in another team now, or has only become known.
void TeamScreen::followTeam() {
    if (_tabs.empty() || getTeamManager()->isWaitingForServer()) return;
    handOverGifts();
    bool hasTeam = getTeamManager()->currentPlayerHasTeam();
    if (bool(getTeamManager()->getCurrentPlayerDef()) != _showsProfile || !_screenState) invalidateState();
    else if (getTeamId() != _shownTeam) setScreenState(hasTeam ? TAB_MY_TEAM : TAB_JOIN_TEAM);
    else return;
    invalidateScreen();
}

/// Who is in no team any more has no chat in which he could take what he was given.
void TeamScreen::handOverGifts() {
    TeamDataHandler& data = *getTeamManager()->getTeamDataHandler();
    if (getTeamManager()->currentPlayerHasTeam() || data.getDonationsSentToMe().empty()) return;
    Dynamic shown = Dynamic::array();
    for (const Ref<TeamDonationDef>& gift : data.takeDonationsSentToMe()) shown.push(gift);
    _core->getPopupManager()->showDialog<TeamMaterialsReceivedPopup>(Dynamic::object({{"donations", shown}}));
}

int TeamScreen::getTeamId() const {
    const TeamDef* team = getTeamManager()->getCurrentTeam();
    return team ? team->teamId : 0;
}

// Pages

/// Only who is known to have no profile makes himself one.
void TeamScreen::invalidateState() {
    setScreenState(!getTeamManager()->isKnown()               ? 0
                   : !getTeamManager()->getCurrentPlayerDef() ? CREATE_PLAYER
                   : getTeamManager()->currentPlayerHasTeam() ? TAB_CHAT
                                                              : TAB_JOIN_TEAM);
}

void TeamScreen::setScreenState(int state) {
    if (!getTeamManager()->isWaitingForServer()) _screenState = state;
}

void TeamScreen::tabPressed(int tab) {
    if (getTeamManager()->isWaitingForServer()) return;
    _core->getDataManager()->ping();
    if (tab != _screenState) openTab(tab);
}

void TeamScreen::openTab(int tab) {
    setScreenState(tab);
    invalidateScreen();
}

void TeamScreen::invalidateScreen() {
    if (_tabs.empty() || (_screenState && getTeamManager()->isWaitingForServer())) return;
    _prototypeInstance->setState("default");
    _showsNotch = hasNotch();
    if (_showsNotch) _prototypeInstance->setState("notch");
    if (getTeamManager()->currentPlayerHasTeam()) _prototypeInstance->setState("in_team");
    else if (_screenState == TAB_MY_TEAM) _prototypeInstance->setState("create_new_team");
    _prototypeInstance->setState(TAB_STATES[_screenState]);
    for (const auto& [state, tab] : _tabs) tab->destroyScrollables();
    hideTextInputs();
    if (_screenState == TAB_JOIN_TEAM || _screenState == TAB_LEADERBOARD_TEAM)
        getTeamManager()->getMyApplications(bind(this, &TeamScreen::myApplicationsRetrieved));
    _showsProfile = getTeamManager()->getCurrentPlayerDef();
    _shownTeam = getTeamId();
    if (_screenState) _tabs[_screenState]->invalidate();
    handleInvites();
}

void TeamScreen::myApplicationsRetrieved() {
    if (!_tabs.empty() && _screenState) _tabs[_screenState]->invalidateAlreadyAppliedButtons();
}

void TeamScreen::handleInvites() {
    size_t count = getTeamManager()->currentPlayerHasTeam() || _screenState == TAB_JOIN_TEAM
                       ? 0
                       : getTeamManager()->getTeamDataHandler()->getInvitationsReceivedByMe().size();
    getGUIElement("team_top_tab_join_invites_holder")->setState(count ? "has_invites" : "default");
    GameHelper::setTextModel(getGUIElement("team_top_tab_join_invites_label"), std::to_string(count));
}

// What its pages and popups use

void TeamScreen::addLogoToElementById(const std::string& mobileAsset, GUIElement* element, int imageSize) {
    TeamVisuals::showPicture(_assetWrapper, element, mobileAsset, imageSize);
    if (_assetWrapper) _assetWrapper->loadAssets();
}

void TeamScreen::showDrop(const std::string&, GUIElement* element, const ItemDef& item) {
    if (element)
        make<RewardDrop>(_core.get(), _assetWrapper.get(), item, RewardDrop::Way{.useHDCamera = false})
            ->showAtElementPosition(element);
}

void TeamScreen::hideTextInputs() {
    for (const auto& [state, tab] : _tabs) tab->hideTextInputs();
}

void TeamScreen::restoreTextInputs() {
    if (!_tabs.empty() && _screenState) _tabs[_screenState]->restoreTextInputs();
}

// Hiding

void TeamScreen::hideStart() {
    for (const auto& [state, tab] : std::exchange(_tabs, {})) tab->dispose();
    for (const Ref<Button>& old : std::exchange(_buttons, {})) old->dispose();
    _core->getTopMenu()->showTopMenu();
    AbstractScreen::hideStart();
}
