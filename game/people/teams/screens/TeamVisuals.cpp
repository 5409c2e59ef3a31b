#include "game/people/teams/screens/TeamVisuals.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamLogosLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BaseAssetsWrapper.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/sound/SoundManager.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/people/teams/TeamDef.h"
#include "game/people/teams/TeamPlayerDef.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamMinipopup.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/text/GUITextLabel.h"
#include "gui/text/WrittenText.h"

TeamsManager* TeamVisuals::getManager(const Core* core) {
    return core && core->getGameManagers() ? core->getGameManagers()->getTeamsManager() : nullptr;
}

void TeamVisuals::setLabel(const GUIElement* holder, const char* element, const std::string& text) {
    if (GUIElement* label = holder ? holder->getChildByName(element, true) : nullptr) make<GUITextLabel>(label, text);
}

void TeamVisuals::showPicture(BaseAssetsWrapper* pictures, GUIElement* element, const std::string& mobileAsset,
                              int size) {
    auto* skin = dynamic_cast<AssetSkin*>(element ? element->getSkin() : nullptr);
    if (!pictures || !skin || mobileAsset.empty()) return;
    skin->setPreferred(size, size);
    skin->attachAsset(pictures->createAsset(mobileAsset, false, "graphics/all/", true, true));
}

void TeamVisuals::showLogo(const Core& core, BaseAssetsWrapper* pictures, GUIElement* element, int logoId, int size) {
    showPicture(pictures, element, core.getLoadersManager()->getTeamLogosLoader()->getMobileAsset(logoId), size);
}

void TeamVisuals::fillMember(const Core& core, BaseAssetsWrapper* pictures, GUIElement* row,
                             const TeamPlayerDef& player) {
    showWritten(row->getChildByName("team_player_name", true), player.playerName);
    setLabel(row, "team_player_level_lbl", LocalizationManager::trans("GUI0002"));
    setLabel(row, "team_player_score_lbl", LocalizationManager::trans("GUI3469"));
    GameHelper::setTextModel(row->getChildByName("team_player_level", true), std::to_string(player.playerLevel));
    GameHelper::setTextModel(row->getChildByName("team_player_score", true),
                             GameHelper::formatNumber(player.playerScore));
    showLogo(core, pictures, row->getChildByName("team_player_logo", true), player.playerPictureId);
    if (player.playerId == Dynamic(Session::getUid()).toInt()) row->setState("is_me");
}

void TeamVisuals::fillTeam(const Core& core, BaseAssetsWrapper* pictures, GUIElement* row, const TeamDef& team) {
    showWritten(row->getChildByName("team_name", true), team.teamName);
    setLabel(row, "team_score_lbl", LocalizationManager::trans("GUI3469"));
    GameHelper::setTextModel(row->getChildByName("team_score", true), GameHelper::formatNumber(team.teamScore));
    GameHelper::setTextModel(row->getChildByName("team_member_number", true),
                             std::to_string(team.memberCount) + " / " +
                                 std::to_string(getManager(&core)->getMaxMembers()));
    showLogo(core, pictures, row->getChildByName("team_logo", true), team.teamPictureId);
}

void TeamVisuals::fillScoreInfo(const GUIElement* holder) {
    setLabel(holder, "info_bubble_text_header", LocalizationManager::trans("GUI3244"));
    for (int i = 1; i <= 6; ++i)
        setLabel(holder, ("info_bubble_text_" + std::to_string(i)).c_str(),
                 LocalizationManager::trans("GUI" + std::to_string(3449 + i)));
}

std::string TeamVisuals::getTypeText(bool isOpen) { return LocalizationManager::trans(isOpen ? "GUI3230" : "GUI3481"); }

void TeamVisuals::onTap(Core& core, GUIElement* row, const Callback<>& action) {
    row->getChildByName("clickable_holder", true)->onMouseClick().add(bind(&core, [&core, action](const GMouseInput&) {
        if (!action) return;
        core.getSoundManager()->playSound(SoundManager::SND_BTN);
        action();
    }));
}

// Joining

void TeamVisuals::showJoinState(const Core& core, GUIElement* row, const TeamDef& team, const std::string& labels) {
    const TeamsManager& manager = *getManager(&core);
    auto label = [&](const char* name, const char* key) {
        setLabel(row, (labels + name).c_str(), LocalizationManager::trans(key));
    };
    bool isOpen = team.isOpen || manager.isInvitedTo(team);
    label("join_btn_lbl", isOpen ? "GUI3239" : "GUI3313");
    if (!isOpen) {
        bool hasApplied = manager.getTeamDataHandler()->alreadyAppliedToTeam(&team);
        if (hasApplied) label("already_applied_lbl", "GUI3356");
        row->setState(hasApplied ? "already_applied" : "is_not_open");
    }
    if (!manager.canJoin(team)) {
        label("cant_join_lbl", core.getInventoryManager()->getLevel() < team.levelReq ? "GUI3315" : "GUI3314");
        row->setState("cant_join");
    }
    if (manager.currentPlayerHasTeam()) row->setState("has_team");
}

bool TeamVisuals::join(Core& core, TeamDef& team, const Joining& how) {
    TeamsManager& manager = *getManager(&core);
    if (!manager.canJoin(team) || manager.currentPlayerHasTeam()) return false; // the answer of another one has come
    bool isInvited = manager.isInvitedTo(team), isOnlyAsked = how.appliesInPause && !team.isOpen;
    if (manager.isJoinCooldownRunning() && !isInvited && !isOnlyAsked) {
        TeamMinipopup::showWait(core, bind(&manager, &TeamsManager::onUpdateJoinWarningPopup));
        return false;
    }
    if (!team.isOpen && !isInvited) {
        manager.requestJoinTeam(&team);
        return true;
    }
    if (!manager.isNotInProcessOfJoinning()) return false;
    if (isInvited) manager.acceptInvitation(&team);
    else manager.joinTeam(&team);
    return true;
}
