/*
 * Prices and clears the rubble of the lower camp, one slot at a time. The constructor reads from
 * the profile how many slots of each line height were cleared. That count picks the next price
 * from the table, and clearing raises it, so the two lines of one height share a single row of
 * prices. remove() works out price and loot first, then changes the inventory, and tells the
 * listeners and tasks last.
 */
#include "game/world/camp/CampDebris.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/CampsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/LinesLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/tasks/TaskManager.h"
#include "game/player/unlocks/SpecialWeeks.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/EventAggregator.h"
#include "game/world/camp/CampEvents.h"
#include "game/world/camp/CampLines.h"
#include <algorithm>

// A part that is no number becomes 0 instead of dropping out, so the later ones keep their places.
static std::vector<int> readNumbers(const Dynamic& list) { // zeros count
    std::vector<int> numbers;
    for (const std::string& part : split(readText(list), ",")) numbers.push_back(parseInt(part).value_or(0));
    return numbers;
}

CampDebris::CampDebris(Core* core) : _core(core) {
    const Dynamic& camp = core->getDataManager()->getMainXml()["camp"];
    std::vector<int> heights = readNumbers(camp["bought_tile_h"]), counts = readNumbers(camp["bought_tile_c"]);
    // The two lists belong together by position: heights "2,3" with counts "5,8" mean 5 slots
    // cleared at height 2 and 8 at height 3. What one list has beyond the other is ignored.
    for (size_t i = 0; i < std::min(heights.size(), counts.size()); ++i) _bought_tile[heights[i]] = counts[i];
    checkDebrisData();
}

/// All slots of one height are either cleared, covered, or were open from the start.
void CampDebris::checkDebrisData() const {
    std::vector<int> blocked = readNumbers(_core->getDataManager()->getMainXml()["camp"]["lines_blocked"]);
    for (int height = 2; height <= 4; ++height) {
        // The list holds two numbers for each height, one after the other: height 3 reads places 2
        // and 3.
        size_t line = size_t(height - 2) * 2;
        auto known = _bought_tile.find(height);
        int bought = known != _bought_tile.end() ? known->second : 0,
            blocking = line + 1 < blocked.size() ? blocked[line] + blocked[line + 1] : 0, all = height == 2 ? 46 : 48;
        // Heights where nothing was cleared aren't checked. A wrong sum is only logged and the
        // counts stay as they are: at height 3, blocked 20 and 18 go with 10 bought, as the sum
        // has to be 48.
        if (bought < 1 || bought + blocking == all) continue;
        std::string number = std::to_string(height);
        MurroError::warning("CampLowerScreen.checkBoughtTiles",
                            "invalid data: bought" + number + " " + std::to_string(bought) + " blocking" + number +
                                " " + std::to_string(blocking) + " sum " + std::to_string(bought + blocking) +
                                " (should be " + std::to_string(all) + ")");
    }
}

// Its price

static double getDiscount() { return SpecialWeeks::getCoefficient(SpecialWeeksManager::SPECIAL_WEEK_DEBRIS_DISCOUNT); }

// The coefficient must be above 0 because prices are multiplied by it; 0 would make everything
// free.
bool CampDebris::isDiscount(const Core& core) {
    return core.getGameManagers()->getSpecialWeeksManager()->isSpecialWeekDebrisDiscount(
               core.getInventoryManager()->hasDebris()) &&
           getDiscount() > 0 && core.getStoriesManager()->requirementsForStoriesDone();
}

CampDebris::Price CampDebris::getPrice(int line) const {
    LinesLoaderCSV* table = _core->getLoadersManager()->getLinesLoader();
    int height = CampLines::getSize(line);
    auto known = _bought_tile.find(height);
    // The next piece is the one after those cleared at this height, on whichever line: after 5 at
    // height 3, both lines of that height ask for order 6.
    int order = (known != _bought_tile.end() ? known->second : 0) + 1;
    for (int id : table->getKeys()) {
        if (table->getHeight(id) != height || table->getOrder(id) != order) continue;
        Price price{id, table->getRequirements(id), table->getGems(id), table->getExp(id)};
        if (!isDiscount(*_core)) return price;
        // The coefficient is the share that is still paid: 0.7 turns 10 into 7, and 0.5 turns 5
        // into 3, as halves round up. Experience stays in full.
        for (ItemDef& cost : price.materials) cost.amount = roundHalfUp(getDiscount() * cost.amount);
        price.gems = roundHalfUp(getDiscount() * price.gems);
        return price;
    }
    table->handleUndefinedRecord();
    MurroError::warning("CampLowerScreen.getLineId()", "line not found! _activeBuildline: " + std::to_string(line) +
                                                           " my_height: " + std::to_string(height));
    return {};
}

bool CampDebris::canDestroyDebrisWithMaterials(int line) const {
    const Price price = getPrice(line);
    // The id has to be asked too: all_of holds for an empty list, so a price that wasn't found
    // would pass as one without costs.
    return price.id && std::ranges::all_of(price.materials, [this](const ItemDef& cost) {
               return _core->getInventoryManager()->hasItem(ItemType::MATERIAL, cost.object_id, cost.amount);
           });
}

// Clearing

std::vector<ItemDef> CampDebris::remove(int line, bool isPaidWithGems) {
    InventoryManager& owned = *_core->getInventoryManager();
    const Price price = getPrice(line); // before the slot counts as cleared
    CampsLoaderCSV* table = _core->getLoadersManager()->getCampLoader();
    int id = owned.getActiveBuildlineId(line), slot = CampLines(_core).getFirstDebris(line);
    bool isMirrored = table->getUndrgLinesOrientation(id) == "left";
    // A line that faces left is mirrored, so its loot is looked up from the other end: of 24
    // slots, slot 20 becomes 3.
    std::vector<ItemDef> loot = table->getUndrgLinesLoot(id, isMirrored ? CampLines::SLOTS - 1 - slot : slot);
    owned.removeDebris(line, isPaidWithGems ? "gems" : "standard", owned.getAfterClaimUsables(loot));
    // Experience joins the loot only now: removeDebris got the list without it, while the loop
    // below grants it and the caller gets it back.
    if (price.exp > 0) loot.push_back({ItemId::SYSTEM_XP, ItemType::SYSTEM, price.exp});
    for (const ItemDef& reward : loot)
        owned.addReward("createDebrisDrops", reward.type, reward.object_id, reward.amount);
    if (!isPaidWithGems)
        for (const ItemDef& cost : price.materials) owned.removeItem(ItemType::MATERIAL, cost.object_id, cost.amount);
    // Raised before the listeners are told, so that one who asks for a price gets that of the next
    // piece.
    ++_bought_tile[CampLines::getSize(line)];
    _core->getEventAggregator()->Trigger(CampActed{CampActed::debrisRemoved});
    _core->getGlobalTaskManager()->doTaskAction("remove_debris", 1);
    return loot;
}
