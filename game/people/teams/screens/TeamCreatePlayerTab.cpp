/*
 * Lets a player choose a name and a picture and sends both to the teams manager. invalidate()
 * prepares the name field and shows a picture, drawn by chance if none is chosen yet. The confirm
 * button checks the name, asks the player once more and then sends the request. The answer arrives
 * later through the manager's success or fail signal, and until then a flag blocks further
 * requests.
 */
#include "game/people/teams/screens/TeamCreatePlayerTab.h"
#include "base/Random.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/teams/TeamHelper.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamMinipopup.h"
#include "game/people/teams/screens/TeamPlayerLogoSelectionPopup.h"
#include "game/people/teams/screens/TeamScreen.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/text/WrittenText.h"
#include "host/services/TextInputWrapper.h"

static constexpr int PICTURE_SIZE = 280;

TeamCreatePlayerTab::TeamCreatePlayerTab(Core* core, GUIElement* tabPrototypeInstance, ScreenAssetWrapper* assetWrapper)
    : TeamTab(core, tabPrototypeInstance, assetWrapper) {
    _changeLogoButton = Button::create(get("create_player_logo_change_btn"),
                                       bind(this, &TeamCreatePlayerTab::onChangeLogo_handler), core);
    _createPlayerConfirmButton =
        Button::create(get("create_btn_confirm"), bind(this, &TeamCreatePlayerTab::createBtn_handler), core);
    // Connected before any request can be sent, so no answer is missed.
    getTeamManager()->getMemberCreateSuccess().add(bind(this, &TeamCreatePlayerTab::onMemberSuccessCreate));
    getTeamManager()->getMemberCreateFail().add(bind(this, &TeamCreatePlayerTab::onMemberFailCreate));
}

void TeamCreatePlayerTab::invalidate() {
    // Creates the name field on the first call. The confirm handlers read that field directly, so
    // this has to run before the button can be used.
    restoreTextInputs();
    const std::vector<int>& pictures = getTeamManager()->getListOfPossiblePlayerPictureIDs();
    // Ids below 1 mean that nothing is chosen. The drawn id is kept, so later calls show the same
    // picture instead of drawing again.
    if (_selectedPlayerPictureId < 1 && !pictures.empty())
        _selectedPlayerPictureId = pictures[size_t(Random::below(int(pictures.size())))];
    // With an empty list the id stays at -1; the logo is then left as it is.
    if (_selectedPlayerPictureId < 1)
        return MurroError::warning("TeamCreatePlayerTab.invalidate",
                                   "invalid _selectedPlayerPictureId " + std::to_string(_selectedPlayerPictureId));
    TeamVisuals::showLogo(*_core, _assetWrapper, get("create_player_logo"), _selectedPlayerPictureId, PICTURE_SIZE);
    _assetWrapper->loadAssets();
}

// The name

void TeamCreatePlayerTab::createBtn_handler() {
    if (_waitingForCreatePlayerResponse) return;
    std::string name = cleanWritten(_tiPlayerNameWrapper->getText());
    // Only characters and length are checked here. Whether the name is still free is asked after
    // the player has agreed.
    if (TeamHelper::NameMemberStringCharsAreOk(name) && TeamHelper::PlayerNameStringLengthIsOk(name))
        TeamMinipopup::ask(*_core, "GUI3374", name, bind(this, &TeamCreatePlayerTab::createBtnConfirmed_handler));
    else TeamMinipopup::showNotice(*_core, "GUI3360", "GUI3362");
}

// Runs once the player agrees in the small popup. The name is read from the field again and
// cleaned in the same way as for the check.
void TeamCreatePlayerTab::createBtnConfirmed_handler() {
    _waitingForCreatePlayerResponse = true;
    GameHelper::setTextModel(get("create_btn_confirm_lbl"), LocalizationManager::trans("GUI3363"));
    getTeamManager()->verifyFreePlayerName(cleanWritten(_tiPlayerNameWrapper->getText()), _selectedPlayerPictureId);
}

void TeamCreatePlayerTab::onMemberSuccessCreate() {
    _waitingForCreatePlayerResponse = false;
    getTeamManager()->getCurrentPlayer(); // with his score
    // The team screen may not be there when the answer comes; then there is nothing to switch.
    auto* screen = dynamic_cast<TeamScreen*>(_core->getScreenManager()->getScreen(ScreenType::TEAM));
    if (!screen) return;
    // The state is set first, so that the refresh that follows already works on the join tab.
    screen->setScreenState(TeamScreen::TAB_JOIN_TEAM);
    screen->invalidateScreen();
}

// Frees the button and restores its label so that the player can try another name. The reason is
// passed on where createBtn_handler() passes a text key.
void TeamCreatePlayerTab::onMemberFailCreate(const std::string& reason) {
    _waitingForCreatePlayerResponse = false;
    GameHelper::setTextModel(get("create_btn_confirm_lbl"), LocalizationManager::trans("GUI0098"));
    TeamMinipopup::showNotice(*_core, "GUI3360", reason);
}

// The field is only hidden, so what was typed is still there when restoreTextInputs() shows it
// again.
void TeamCreatePlayerTab::hideTextInputs() {
    if (_tiPlayerNameWrapper) _tiPlayerNameWrapper->setVisible(false);
}

void TeamCreatePlayerTab::restoreTextInputs() {
    if (!_tiPlayerNameWrapper) {
        _tiPlayerNameWrapper = make<TextInputWrapper>(make<TextInput>(get("create_player_name_txt")));
        _tiPlayerNameWrapper->setPromptText(LocalizationManager::trans("GUI3226"));
        _tiPlayerNameWrapper->setRgbColor(0.35, 0.2, 0.1);
    }
    _tiPlayerNameWrapper->setVisible(true);
}

// The picture

void TeamCreatePlayerTab::onChangeLogo_handler() {
    // The popup gets the current choice to start from and reports the new one to setPlayerLogo().
    _core->getPopupManager()->showDialog<TeamPlayerLogoSelectionPopup>(
        Dynamic::object({{"playerMode", true},
                         {"selectedId", _selectedPlayerPictureId},
                         {"callback", bind(this, &TeamCreatePlayerTab::setPlayerLogo)}}));
}

void TeamCreatePlayerTab::setPlayerLogo(int id) {
    // An id of 0 or less keeps the former choice; the tab is refreshed either way.
    if (id > 0) _selectedPlayerPictureId = id;
    invalidate();
}

void TeamCreatePlayerTab::dispose_protected() {
    // The member is emptied before the field is disposed, so hideTextInputs() finds null and not a
    // dead field.
    if (Ref<TextInputWrapper> field = std::exchange(_tiPlayerNameWrapper, nullptr)) field->dispose();
    for (const Ref<Button>& button : {_changeLogoButton, _createPlayerConfirmButton}) button->dispose();
    // The base comes last, after the field and the buttons that were built on the tab's elements.
    TeamTab::dispose_protected();
}
