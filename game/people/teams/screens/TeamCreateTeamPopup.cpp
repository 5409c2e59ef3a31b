/*
 * Runs the popup in which a team is founded or edited; both use the same form. setup() settles the
 * mode and the starting values, show_protected() fills labels and buttons, and showReady() adds
 * the text fields once the popup stands. Arrows and logo picker change only the popup's own
 * values, which are sent together when the main button is pressed. awaitAnswer() then blocks the
 * button and listens for the manager's answer: success closes the popup, failure frees the button.
 * If a request is still open when the popup is shown, it takes up the wait again.
 */
#include "game/people/teams/screens/TeamCreateTeamPopup.h"
#include "base/Random.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/teams/TeamDef.h"
#include "game/people/teams/TeamHelper.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamMinipopup.h"
#include "game/people/teams/screens/TeamPlayerLogoSelectionPopup.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/text/WrittenText.h"
#include "host/services/TextInputWrapper.h"
#include <algorithm>

static const Register<TeamCreateTeamPopup, AbstractPopup> registered("TeamCreateTeamPopup");

static constexpr int COINS = 1, PICTURE_SIZE = 360;
static constexpr double SHOW_DELAY = 0.3;

void TeamCreateTeamPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
    TeamsManager* manager = TeamVisuals::getManager(core);
    const TeamDef *own = manager->getCurrentTeam(), *team = manager->getAwaitedTeam();
    const std::vector<int>& pictures = manager->getListOfPossibleTeamPictureIDs();
    // Editing needs a team of one's own; without one the popup founds a team, whatever the caller
    // asked for.
    _isEditing = dialogData["isEditing"].toBool() && own;
    // A team that still awaits its answer goes first, so the form shows what was sent. The present
    // team is used only when there is none.
    if (_isEditing && !team) team = own;
    _creationCost = manager->getCreationCost();
    _reqLvl = team ? team->levelReq : manager->getTeamMinLevel();
    _isOpen = !team || team->isOpen;
    // The picture of a known team is kept; only a new team gets one by chance.
    if (team) _selectedLogoId = team->teamPictureId;
    else if (!pictures.empty()) _selectedLogoId = pictures[size_t(Random::below(int(pictures.size())))];
}

void TeamCreateTeamPopup::show_protected() {
    // Editing is free, so the price is filled in only for a new team.
    if (_isEditing) _prototypeInstance->setState("isEditing");
    else setText("team_create_team_popup_btn_material_amount", GameHelper::formatNumber(_creationCost));
    setText("team_create_team_popup_btn_label", LocalizationManager::trans(_isEditing ? "GUI3237" : "GUI3234"));
    createButtons();
    setTeamLogo(_selectedLogoId);
    invalidate();
    // This popup object hasn't sent the request itself, so it has to connect to the answer and
    // block the button here.
    if (TeamVisuals::getManager(_core)->getAwaitedTeam()) awaitAnswer(); // he has closed the popup before it came
    // The base shows the popup only after the delay, when labels, logo and buttons are already in
    // place.
    addTween(GTween::delay(SHOW_DELAY, bind(this, [this] { AbstractPopup::show_protected(); })));
}

void TeamCreateTeamPopup::createButtons() {
    // Gives the button back so that the caller can go on with it, as the last one below does.
    auto button = [this](const char* element, const Callback<>& action) {
        return addButton(Button::create(getElement(element), action, _core));
    };
    button("btn_close", bind(this, &TeamCreateTeamPopup::close));
    button("create_player_logo_change_btn", bind(this, &TeamCreateTeamPopup::onChangeLogo_handler));
    // There are just two types, open or not, so both arrows do the same.
    button("team_create_team_popup_type_arrow_l", bind(this, &TeamCreateTeamPopup::swapOpenType));
    button("team_create_team_popup_type_arrow_r", bind(this, &TeamCreateTeamPopup::swapOpenType));
    button("team_create_team_popup_lvl_arrow_l", bind(this, &TeamCreateTeamPopup::onLvlLeft_handler));
    button("team_create_team_popup_lvl_arrow_r", bind(this, &TeamCreateTeamPopup::onLvlRight_handler));
    // Disabled and grey while the coins don't cover the cost: if it were 500, 499 would disable
    // the button and 500 would not. Editing ignores the coins.
    button("team_create_team_popup_btn", bind(this, &TeamCreateTeamPopup::onCreateTeamPopup_handler))
        ->setEnabledWithGrayscale(
            _isEditing || _core->getInventoryManager()->getItemAmount(ItemType::MATERIAL, COINS) >= _creationCost);
}

/// The fields lie where the popup has its places for them, so they wait until it stands.
void TeamCreateTeamPopup::showReady() {
    AbstractPopup::showReady();
    // Both fields get the same look; they differ in place, prompt and starting text.
    auto field = [this](const char* element, const char* prompt, const std::string& text) {
        Ref<TextInputWrapper> made = make<TextInputWrapper>(make<TextInput>(getElement(element)));
        made->setPromptText(LocalizationManager::trans(prompt));
        made->setRgbColor(0.35, 0.2, 0.1);
        made->setText(text);
        return made;
    };
    const TeamsManager& manager = *TeamVisuals::getManager(_core);
    // The same choice of team as in setup(), so the texts belong to the level, type and logo
    // already shown.
    const TeamDef* team = manager.getAwaitedTeam();
    if (!team && _isEditing) team = manager.getCurrentTeam();
    _tiTeamNameWrapper = field("team_create_popup_team_name_ti_holder", "GUI3249", team ? team->teamName : "");
    _tiTeamDescWrapper = field("team_create_popup_team_desc_ti_holder", "GUI3255", team ? team->teamDescription : "");
    _tiTeamDescWrapper->setLineType(TextInputWrapperLineType::MultiLineSubmit);
    _tiTeamDescWrapper->setAlignment(TextInputWrapperAlignment::UpperLeft);
}

void TeamCreateTeamPopup::hideTextInputs() {
    // The fields exist only between showReady() and hide(), so either may be null here.
    for (const Ref<TextInputWrapper>& field : {_tiTeamNameWrapper, _tiTeamDescWrapper})
        if (field) field->setVisible(false);
}

void TeamCreateTeamPopup::restoreTextInputs() {
    for (const Ref<TextInputWrapper>& field : {_tiTeamNameWrapper, _tiTeamDescWrapper})
        if (field) field->setVisible(true);
}

// Choices

void TeamCreateTeamPopup::invalidate() {
    setText("team_create_team_popup_lvl_lbl", std::to_string(_reqLvl));
    setText("team_create_team_popup_type_lbl", TeamVisuals::getTypeText(_isOpen));
}

void TeamCreateTeamPopup::onLvlLeft_handler() {
    // Stops at the lowest level allowed, even if a full step would pass it. If the step were 5 and
    // the minimum 10, a level of 12 would become 10, not 7.
    _reqLvl = std::max(_reqLvl - TeamsManager::TEAM_LEVEL_STEP, TeamVisuals::getManager(_core)->getTeamMinLevel());
    invalidate();
}

void TeamCreateTeamPopup::onLvlRight_handler() {
    // The player can't raise the demand above his own level. If the step were 5, a player of level
    // 23 could go from 15 to 20, but not on to 25. A refused step changes nothing.
    if (_core->getInventoryManager()->getLevel() >= _reqLvl + TeamsManager::TEAM_LEVEL_STEP)
        _reqLvl += TeamsManager::TEAM_LEVEL_STEP;
    invalidate();
}

void TeamCreateTeamPopup::swapOpenType() {
    _isOpen = !_isOpen;
    invalidate();
}

void TeamCreateTeamPopup::onChangeLogo_handler() {
    // The picker opens while this popup is still up, so it has to lie above it.
    _core->getPopupManager()->showDialog<TeamPlayerLogoSelectionPopup>(
        Dynamic::object({{"playerMode", false},
                         {"selectedId", _selectedLogoId},
                         {"callback", bind(this, &TeamCreateTeamPopup::setTeamLogo)}}),
        {.alwaysOnTop = true});
}

void TeamCreateTeamPopup::setTeamLogo(int id) {
    // Negative ids leave the logo as it is. Used for the first picture as well as for the picker's
    // answer.
    if (id < 0) return;
    _selectedLogoId = id;
    TeamVisuals::showLogo(*_core, _assetWrapper, getElement("team_detail_logo"), id, PICTURE_SIZE);
    _assetWrapper->loadAssets();
}

// Sending

void TeamCreateTeamPopup::onCreateTeamPopup_handler() {
    // Ignores presses while an answer is due, and before showReady() has made the fields that are
    // read below.
    if (_waitingForResponse || !_tiTeamNameWrapper) return;
    if (!_isEditing && !TeamVisuals::getManager(_core)->isNotInProcessOfJoinning()) return; // one team is enough
    // Membership may have changed since the popup opened. Founding makes no sense for a player who
    // now has a team, nor editing for one who has none, so the popup closes without sending.
    if (_isEditing != TeamVisuals::getManager(_core)->currentPlayerHasTeam()) return hideDialog();
    std::string name = cleanWritten(_tiTeamNameWrapper->getText()),
                description = cleanWritten(_tiTeamDescWrapper->getText());
    bool isNameOk = TeamHelper::NameStringCharsAreOk(name) && TeamHelper::TeamNameStringLengthIsOk(name);
    // One notice is shown at a time, and a bad name goes first. The text about the description
    // appears only if the name is fine.
    if (!isNameOk || !TeamHelper::DescriptionStringCharsAreOk(description) ||
        !TeamHelper::TeamDescriptionStringLengthIsOk(description))
        return TeamMinipopup::showNotice(*_core, "GUI3365", isNameOk ? "GUI3366" : "GUI3362");
    // Connects to the signals before the request goes out, so even an immediate answer is heard.
    awaitAnswer();
    TeamVisuals::getManager(_core)->verifyFreeTeamName(name, description, _isOpen, _reqLvl, _selectedLogoId,
                                                       _isEditing);
}

// Serves both a request just sent and one found open by show_protected(). Only the pair of signals
// that fits the mode is connected, so an answer to an edit doesn't reach a popup that founds a
// team.
void TeamCreateTeamPopup::awaitAnswer() {
    setText("team_create_team_popup_btn_label", LocalizationManager::trans(_isEditing ? "GUI3364" : "GUI3363"));
    _waitingForResponse = true;
    TeamsManager* manager = TeamVisuals::getManager(_core);
    (_isEditing ? manager->getTeamEditSuccess() : manager->getTeamCreateSuccess())
        .add(bind(this, &TeamCreateTeamPopup::onSuccess));
    (_isEditing ? manager->getTeamEditFail() : manager->getTeamCreateFail())
        .add(bind(this, &TeamCreateTeamPopup::onFail));
}

void TeamCreateTeamPopup::onSuccess() { hideDialog(); }

/// The manager says why.
void TeamCreateTeamPopup::onFail() {
    _waitingForResponse = false;
    // If the player has joined or left a team in the meantime, the form no longer fits and is
    // closed. Otherwise the label returns and he can try again with what he has typed.
    if (_isEditing != TeamVisuals::getManager(_core)->currentPlayerHasTeam()) return hideDialog();
    setText("team_create_team_popup_btn_label", LocalizationManager::trans(_isEditing ? "GUI3237" : "GUI3234"));
}

// Closing

void TeamCreateTeamPopup::hide() {
    // The fields go with the popup. Each member is emptied before its field is disposed, so
    // hideTextInputs(), restoreTextInputs() and the send handler find null from then on.
    AbstractPopup::hide();
    for (Ref<TextInputWrapper>* field : {&_tiTeamNameWrapper, &_tiTeamDescWrapper})
        if (Ref<TextInputWrapper> gone = std::exchange(*field, nullptr)) gone->dispose();
}
