#include "game/world/museum/RizavidManager.h"
#include "base/Lists.h"
#include "base/Text.h"
#include "engine/tween/GTween.h"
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
        _newPiece = itemId;
        return awaitStatue();
    }
}

void RizavidManager::awaitStatue() {
    constexpr double LONGEST = 5; // seconds
    _patience = GTween::delay(LONGEST, bind(this, &RizavidManager::showPopup));
    loadStatue(_lastTablet);
    SPINELoader& statue = *_core->getSpineManager()->getSpineLoader("tablet" + std::to_string(_lastTablet));
    if (statue.isLoaded()) return showPopup();
    statue.onEnded().add(bind(this,
                              [this, god = _lastTablet] {
                                  if (god == _lastTablet && _patience.isRunning()) showPopup();
                              }),
                         true);
    _core->getSpineManager()->batchLoad();
}

void RizavidManager::loadStatue(int godId) const {
    _core->getSpineManager()->batchAddSpine("tablet" + std::to_string(godId),
                                            "rizavid/" + table().getMobileAsset(godId));
}

/// On a slow network he sees it without the statue: nothing else comes up while a popup waits in the queue.
void RizavidManager::showPopup() {
    _patience.stop();
    if (!_core) return; // the session ends, and the statue's loading with it
    if (_popup) _popup->hideDialog();
    _popup = _core->getPopupManager()->showDialog("RizavidPopup",
                                                  Dynamic::object({{"tablet_id", _newPiece}, {"def_id", _lastTablet}}));
    _core->getPopupManager()->letSee(1);
}
