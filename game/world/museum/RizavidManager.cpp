#include "game/world/museum/RizavidManager.h"
#include "base/Lists.h"
#include "base/Text.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RizavidLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/INpcQuests.h"
#include "game/backend/records/ItemType.h"
#include "game/media/spines/SpineManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/AbstractPopup.h"
#include "game/screens/PopupManager.h"
#include <algorithm>

static std::string reduce(const std::string& name) {
    return replaceAll(replaceAll(toLowerCase(name), "_", ""), " ", "");
}
bool RizavidStruct::isQuestLineForThisGod(const std::string& questLine) const {
    return !questLine.empty() && reduce(questLine) == reduce(name);
}

RizavidLoaderCSV& RizavidManager::table() const { return *_core->getLoadersManager()->getRizavidLoader(); }

void RizavidManager::init(Core* core) {
    _core = core;
    core->getInventoryManager()->onTabletAdded.add(bind(this, &RizavidManager::addTablet));
}

// The gods

std::vector<RizavidStruct> RizavidManager::getRizavid(const std::string& region,
                                                      const std::vector<int>& finishedQuests) const {
    std::vector<RizavidStruct> gods;
    for (int id : table().getKeys())
        if (id > 0 && table().getCategory(id) == region)
            gods.push_back({id, table().getOrderId(id), table().getLastQuest(id), table().getName(id),
                            LocalizationManager::trans(table().getNameLoc(id)), table().getBadgeAsset(id)});
    std::stable_sort(gods.begin(), gods.end(),
                     [](const RizavidStruct& a, const RizavidStruct& b) { return a.orderId < b.orderId; });
    int reached = 0;
    for (const RizavidStruct& god : gods)
        if (contains(finishedQuests, god.lastQuest)) reached = god.orderId;
    for (RizavidStruct& god : gods) {
        god.isFinished = reached >= 1 && god.orderId <= reached;
        god.isCurrent = reached < 1 ? &god == &gods.front() : god.orderId == reached + 1;
    }
    return gods;
}

std::vector<RizavidStruct> RizavidManager::getRizavid() const {
    return getRizavid(_core->getLoadersManager()->getRegionsLoader()->getName(_core->getDataManager()->getLastRegion()),
                      INpcQuests::instance->getFinishedQuests());
}

std::optional<RizavidStruct> RizavidManager::getCurrentPantheonGod(const std::string& region,
                                                                   const std::vector<int>& finishedQuests) const {
    for (const RizavidStruct& god : getRizavid(region, finishedQuests))
        if (god.isCurrent) return god;
    return std::nullopt;
}

bool RizavidManager::isRizavidFinishQuest(int questId) const {
    std::vector<int> gods = table().getKeys();
    return std::any_of(gods.begin(), gods.end(), [&](int god) { return table().getLastQuest(god) == questId; });
}

bool RizavidManager::isRizavidCompleted(int godId) const {
    const std::vector<int>& pieces = table().getPieces(godId);
    return std::all_of(pieces.begin(), pieces.end(), [this](int piece) {
        return _core->getInventoryManager()->getItemAmount(ItemType::TABLET, piece) > 0;
    });
}

// A new piece

void RizavidManager::addTablet(int itemId, bool initial) {
    if (initial) return;
    for (int god : table().getKeys()) {
        const std::vector<int>& pieces = table().getPieces(god);
        if (!contains(pieces, itemId)) continue;
        _lastTablet = god;
        return showPopup(god, itemId);
    }
}

void RizavidManager::loadStatue(int godId) const {
    _core->getSpineManager()->batchAddSpine("tablet" + std::to_string(godId),
                                            "rizavid/" + table().getMobileAsset(godId));
}

/// It waits in the queue until the statue has loaded.
void RizavidManager::showPopup(int godId, int itemId) {
    if (_popup) _popup->hideDialog();
    _popup = _core->getPopupManager()->showDialog(
        "RizavidPopup", Dynamic::object({{"tablet_id", itemId}, {"def_id", godId}}), {.delay = -1});
    loadStatue(godId);
    _core->getSpineManager()->onSpinesLoaded.addOnce(bind(this, &RizavidManager::spinesLoaded));
    _core->getSpineManager()->batchLoad();
}

void RizavidManager::spinesLoaded() {
    if (_popup) _core->getPopupManager()->setPopupDelay(_popup, 1);
}
