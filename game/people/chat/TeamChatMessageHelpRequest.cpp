/*
 * Shows a team mate's request for help with its picture, region badge and progress, and lets
 * others give by a button. Names, logos and badges come from the teams manager, amounts from the
 * record's requestData, which must be there. When the record changes only the progress is drawn
 * again. A tap first hands out the reward and then reports the donation.
 */
#include "game/people/chat/TeamChatMessageHelpRequest.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamRequestHelpsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TeamRequestsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

// Coins and experience share the number 1; the ItemType given beside it tells them apart.
static constexpr int MAX_WIDTH = 1800, COINS = 1, EXPERIENCE = 1;

const char* TeamChatMessageHelpRequest::getPrototype() const {
    return "assets/team/team_scrollable_help_request_message_prototype.xml";
}
std::string TeamChatMessageHelpRequest::getSenderId() const {
    // The asker is in the request itself, so the record's chat uid plays no part.
    return formatNumber(_chatMessageData->requestData->requestedById);
}
int TeamChatMessageHelpRequest::getBgWidth(int available) const { return std::min(available, MAX_WIDTH); }

void TeamChatMessageHelpRequest::prepareSender() {
    const TeamsManager& teams = *TeamVisuals::getManager(_core);
    std::string name = teams.getTeamMemberNameById(getSenderId());
    // The player's own request has a fixed title. For others the name goes before the text, and
    // while it is unknown the text stands alone; nameSender can fill it in later.
    showSender(isMine() ? LocalizationManager::trans("GUI3369")
                        : (name.empty() ? "" : name + " ") + LocalizationManager::trans("GUI3480"),
               teams.getTeamMemberLogoById(getSenderId()));
}

void TeamChatMessageHelpRequest::prepareGuiElement() {
    const TeamsManager& teams = *TeamVisuals::getManager(_core);
    const TeamRequestAmountItemDef& request = *_chatMessageData->requestData;
    showPicture("team_message_help_request_logo", teams.getHelpRequestMobileAssetById(request.id));
    setText("team_message_help_request_txt",
            LocalizationManager::trans(_core->getLoadersManager()->getTeamRequestsLoader()->getNameLoc(request.id)));
    int badge = teams.getHelpRequestRegionBadgeIdById(request.id);
    get("region_badge_holder")->setVisible(badge >= 1);
    // Badge 3 selects the state "region3"; below 1 the holder stays hidden.
    if (badge >= 1) get("region_badge_holder")->setState("region" + formatNumber(badge));
    // Nobody can give to himself, so his own request gets no button.
    if (!isMine())
        addButton("team_message_help_request_btn",
                  bind(this, &TeamChatMessageHelpRequest::onTeamHelpRequestBtn_handler));
}

void TeamChatMessageHelpRequest::invalidate() {
    const TeamRequestAmountItemDef& request = *_chatMessageData->requestData;
    // An amount of 0 is divided as 1, and more than was asked for still fills just the whole bar.
    double filled = std::clamp(double(request.current_progress) / std::max(request.amount, 1), 0.0, 1.0);
    // With 30 of 40 on a background of 400 the bar is 300 - 10 = 290 wide. With 1 of 100 it would
    // be -6, and gets 10 instead.
    int width = roundHalfUp(filled * get("team_message_help_request_progress_bar_bg")->getPreferredWidth()) - 10;
    GUIElement* bar = get("team_message_help_request_progress_bar");
    bar->setPreferredWidth(width < 0 ? 10 : width);
    bar->setVisible(filled > 0);
    setText("team_message_help_request_progress_lbl",
            GameHelper::formatNumber(request.current_progress) + " / " + GameHelper::formatNumber(request.amount));
}

void TeamChatMessageHelpRequest::onTeamHelpRequestBtn_handler() {
    Ref<TeamChatMessageBase> self = this; // the message goes with the gift
    // Goes before the donation because it needs the button of this message's element, which may be
    // gone afterwards.
    prepareRewardItemsForHelpingAndDispatchThem();
    TeamVisuals::getManager(_core)->donateHelpRequest(_chatMessageData->requestData->request_id);
}

void TeamChatMessageHelpRequest::prepareRewardItemsForHelpingAndDispatchThem() {
    // The reward is sized by the giver's last region, not by the request.
    int region = _core->getDataManager()->getLastRegion();
    TeamRequestHelpsLoaderCSV& helps = *_core->getLoadersManager()->getTeamRequestHelpsLoader();
    TeamVisuals::getManager(_core)->addCoinsAndXpForHelpingTeammate(
        get("team_message_help_request_btn"), {{COINS, ItemType::MATERIAL, helps.getCoinsByRegion(region), region},
                                               {EXPERIENCE, ItemType::SYSTEM, helps.getXpByRegion(region), region}});
}
