#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/records/TaskDef.h"
#include "game/world/map/MapManager.h"
#include <map>

namespace {

struct Place {
    std::string screen, tab;
};

/// Tasks that are done on another screen than a mine or the map.
const Place* findPlace(const std::string& type) {
    static const std::map<std::string, Place> places = {
        {TaskDef::TASK_SPEND_COINS, {ScreenType::SHOP, "building"}},
        {TaskDef::TASK_USE_CONSUMABLE, {ScreenType::STORAGE, "usable"}},
        {TaskDef::TASK_COLLECT_CARAVAN, {ScreenType::PRODUCTION_CARAVAN, ""}},
        {TaskDef::TASK_COOK_CONSUMABLE, {ScreenType::PRODUCTION_KITCHEN, ""}},
        {TaskDef::TASK_PRODUCE_ALLOY, {ScreenType::PRODUCTION_METALURG, ""}},
        {TaskDef::TASK_COMPLETE_QUEST, {ScreenType::QUEST, ""}},
        {TaskDef::TASK_REMOVE_DEBRIS, {ScreenType::CAMP_LOWER, ""}},
        {TaskDef::TASK_HAVE_REGEN, {ScreenType::CAMP_LOWER, ""}},
        {TaskDef::TASK_HAVE_STORAGE, {ScreenType::CAMP_LOWER, ""}}};
    auto found = places.find(type);
    return found != places.end() ? &found->second : nullptr;
}

bool isInRenewedMine(const std::string& type) {
    return type == TaskDef::TASK_COMPLETE_REFRESH_MINE || type == TaskDef::TASK_GATHER_MATERIAL;
}

} // namespace

/// What isn't done anywhere else is done in the last mine.
bool TaskDef::isTravelAllowed(Core* core) const {
    if (type == TASK_DONATE_TEAM_MEMBER) return false;
    return findPlace(type) || isInRenewedMine(type) ||
           !MapManager::isMineDisabled(core, core->getDataManager()->getLastMine());
}

void TaskDef::travelToTask(Core* core) const {
    if (!isTravelAllowed(core)) return;
    if (const Place* place = findPlace(type))
        core->showScreen(place->screen,
                         place->tab.empty() ? Dynamic::object() : Dynamic::object({{"activeTab", place->tab}}));
    else if (isInRenewedMine(type)) core->showMapScreen(core->getDataManager()->getLastRegion(), "refresh", 0, "");
    else MapManager::checkAndEnterMine(core, core->getDataManager()->getLastMine(), false);
}
