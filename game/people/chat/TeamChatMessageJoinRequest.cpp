/*
 * Shows an application to the team, with buttons to accept or deny it and a tap area that opens
 * the applicant's details. All it shows comes from the record's joinRequestData and text, and is
 * written once, when the element is built. Decisions go to the teams manager by player id; the
 * message doesn't remove itself. Accepting is held back by a popup while the applicant's waiting
 * time runs.
 */
#include "game/people/chat/TeamChatMessageJoinRequest.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/people/teams/TeamJoinRequestDef.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamMinipopup.h"
#include "game/people/teams/screens/TeamPlayerDetailPopup.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/PopupManager.h"
#include "gui/text/GUITextLabel.h"
#include "gui/text/WrittenText.h"

const char* TeamChatMessageJoinRequest::getPrototype() const {
    return "assets/team/team_scrollable_join_request_message_prototype.xml";
}

void TeamChatMessageJoinRequest::prepareGuiElement() {
    const TeamJoinRequestDef& request = *_chatMessageData->joinRequestData;
    // Once he is refused the next one may come under the finger, and a second tap isn't meant for that one.
    _guiElement->setName("applicant" + std::to_string(request.playerId));
    // The name is taken from the request and not looked up among the members, so nameSender has
    // nothing to change here.
    showWritten(get("team_message_sender_name"), request.name);
    // An applicant without a logo keeps what the prototype shows.
    if (request.playerLogo > 0)
        TeamVisuals::showLogo(*_core, getAssetWrapper(), get("team_message_sender_logo"), request.playerLogo,
                              int(get("team_message_sender_logo")->getPreferredHeight()));
    setText("team_message_join_request_txt", _chatMessageData->text);
    setText("team_message_join_request_info_txt", LocalizationManager::trans("GUI3348"));
    get("clickable_holder")->onMouseClick().add(bind(this, [this](const GMouseInput&) {
        onTeamJoinRequestPlayerDetail_handler();
    }));
    addButton("team_message_join_request_deny_btn",
              bind(this, &TeamChatMessageJoinRequest::onTeamJoinRequestDenyBtn_handler));
    addButton("team_message_join_request_accept_btn",
              bind(this, &TeamChatMessageJoinRequest::onTeamJoinRequestAcceptBtn_handler));
}

void TeamChatMessageJoinRequest::onTeamJoinRequestPlayerDetail_handler() {
    const TeamJoinRequestDef& request = *_chatMessageData->joinRequestData;
    // The popup wants a player's record, so one is put together from the request for this
    // occasion.
    TeamPlayerDetailPopup::show(*_core, make<TeamPlayerDef>(request.playerId, request.playerLogo, request.name,
                                                            request.level, request.score, "XX", 0, 0));
    _core->getSoundManager()->playSound(SoundManager::SND_BTN);
}

void TeamChatMessageJoinRequest::onTeamJoinRequestDenyBtn_handler() {
    // Unlike accepting, a refusal doesn't depend on the waiting time.
    TeamVisuals::getManager(_core)->denyJoinRequest(_chatMessageData->joinRequestData->playerId);
}

int TeamChatMessageJoinRequest::getCooldown() const {
    // Worked out anew from teamLeftAt at each call, which is what lets the popup count down.
    return TeamVisuals::getManager(_core)->joinCooldownRemainingTime(_chatMessageData->joinRequestData->teamLeftAt);
}

/// Who has just left a team must wait. The popup counts down and closes itself when he may come.
void TeamChatMessageJoinRequest::onTeamJoinRequestAcceptBtn_handler() {
    // Zero and less mean he may come. With 1 second left the popup still opens.
    if (getCooldown() < 1)
        return TeamVisuals::getManager(_core)->acceptJoinRequest(_chatMessageData->joinRequestData->playerId);
    // The text starts empty because the callback writes the remaining time into the label.
    _core->getPopupManager()->showDialog<TeamMinipopup>(
        Dynamic::object({{"singleButton", true},
                         {"headerText", LocalizationManager::trans("GUI3497")},
                         {"text", ""},
                         {"updateCallback", bind(this, [this](TeamMinipopup* popup, GUITextLabel* label) {
                              // Closing accepts nobody: after a wait of, say, 90 seconds the
                              // leader has to tap the button again, and then the request goes
                              // through.
                              if (getCooldown() < 1) _core->getPopupManager()->hideDialog(popup);
                              else TeamsManager::onUpdateAcceptRequestWarningPopup(label, getCooldown());
                          })}}));
}
