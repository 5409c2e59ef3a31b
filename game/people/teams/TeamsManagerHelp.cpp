#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamRequestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/TaskDef.h"
#include "game/people/chat/TeamChat.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/people/teams/TeamsManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/tasks/TaskManager.h"
#include "game/player/unlocks/StoriesManager.h"

// Members ask each other for materials. Who gives loses nothing, and gets coins and experience.

static constexpr int COINS = 1, EXPERIENCE = 1, ENERGY = 2;

TeamRequestAmountDef* TeamsManager::getRequestItems(int regionId) {
    return _requestItems = _core->getLoadersManager()->getTeamRequestsLoader()->getRequestsForRegion(
               regionId, _core->getStoriesManager()->getActiveEvents({.withTowerEvent = false}));
}

// Asking

bool TeamsManager::canRequestHelp() const {
    return ServerTime::now() - _myLastHelpRequestAt > REQUEST_BUTTON_COOLDOWN_IN_SECONDS;
}
int TeamsManager::getRequestHelpBtnCooldown() const {
    return canRequestHelp() ? 0 : _myLastHelpRequestAt + REQUEST_BUTTON_COOLDOWN_IN_SECONDS - ServerTime::now();
}

void TeamsManager::requestHelp(int id) {
    if (id < 0) return MurroError::warning("TeamsManager.requestHelp", "received invalid request id");
    if (!_currentPlayerTeam || !_teamDataHandler->canRequestHelpById(id)) return;
    putRequestOnCooldown(id);
    _dataManager->teamSendRequest(_currentPlayerTeam->teamId, id, awaited(Callback<>()));
}

void TeamsManager::putRequestOnCooldown(int id) {
    if (!_requestItems) getRequestItems(_dataManager->getLastRegion());
    for (const Ref<TeamRequestAmountItemDef>& item : _requestItems->requestAmountItems) {
        if (item->id != id) continue;
        item->current_cooldown = _core->getLoadersManager()->getTeamRequestsLoader()->getCooldownSeconds(id);
        _teamDataHandler->putRequestOnCooldown(id);
        _myLastHelpRequestAt = ServerTime::now();
        return _requestPutOnCooldown.dispatch(true);
    }
}

// Giving

void TeamsManager::donateHelpRequest(int requestId) {
    if (requestId < 1 || !_currentPlayerTeam) return;
    _dataManager->teamDonateRequest(_currentPlayerTeam->teamId, requestId);
    _core->getGlobalTaskManager()->doTaskAction(TaskDef::TASK_DONATE_TEAM_MEMBER, 1);
    _teamChat->donateHelpRequestSent(requestId);
}

/// One after the other they fly from the button.
void TeamsManager::addCoinsAndXpForHelpingTeammate(GUIElement* sourceElement, const std::vector<ItemDef>& items) {
    bool isFirst = true;
    for (const ItemDef& item : items) {
        bool isCoins = item.type == ItemType::MATERIAL && item.object_id == COINS;
        if (item.amount < 1 || (!isCoins && (item.type != ItemType::SYSTEM || item.object_id != EXPERIENCE))) continue;
        _core->getInventoryManager()->addReward(std::string("TeamsManager.addCoinsAndXpForHelpingTeammate - ") +
                                                    (isCoins ? "coins" : "xp"),
                                                item.type, item.object_id, item.amount);
        auto show = [this, item, icon = _core->getLoadersManager()->getObjectMobileAsset(item.object_id, item.type),
                     source = WeakRef<GUIElement>(sourceElement)] {
            _addedCoinsAndXpForHelpingTeammateCallback.dispatch(icon, source, item);
        };
        if (std::exchange(isFirst, false)) show();
        else GTween::delay(1, bind(this, show));
    }
}

// What a request looks like

std::string TeamsManager::getHelpRequestMobileAssetById(int id) const {
    LoadersManager& loaders = *_core->getLoadersManager();
    std::string type = loaders.getTeamRequestsLoader()->getType(id);
    int object = loaders.getTeamRequestsLoader()->getObjectId(id);
    if (type == ItemType::SYSTEM && object == ENERGY) return loaders.getObjectMobileAsset(0, ItemType::ENERGY);
    if (type == ItemType::SYSTEM && object != EXPERIENCE) return "";
    return type.empty() ? "" : loaders.getObjectMobileAsset(object, type);
}

int TeamsManager::getHelpRequestRegionBadgeIdById(int id) const {
    TeamRequestsLoaderCSV& table = *_core->getLoadersManager()->getTeamRequestsLoader();
    return table.getType(id) == ItemType::USABLE
               ? _core->getLoadersManager()->getUsablesLoader()->getBadgeMark(table.getObjectId(id))
               : 0;
}
