/*
 * Plays somebody who comes at set hours, eats or leaves when he is tired, and goes on digging when
 * he is back. The words registered near the end set the hours and print what he owns; `rest` and
 * `awaitMine` hold the script up until he can go on. Both lead to `leaveUntilNextVisit`, which has
 * the driver leave for the computed time, waits for a screen, takes what lies there and, if he
 * keeps house, produces and builds. The list of hours is shared by all of this: while it is empty,
 * the methods of `Visits` return at once. Days and hours are counted in UTC.
 */
#include "desk/driver/Visits.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "desk/driver/Driver.h"
#include "desk/driver/SceneFinder.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/player/shop/SaleRules.h"
#include "game/screens/AbstractScreen.h"
#include "game/screens/ScreenManager.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/map/MapLocation.h"
#include "game/world/map/MapManager.h"
#include <algorithm>
#include <array>
#include <cstdio>
#include <optional>
#include <set>
#include <stdexcept>

namespace {

constexpr int64_t HOUR = 3600 * 1000, DAY = 24 * HOUR; // milliseconds
// Ids within the type "material". That type's total includes both, so they are subtracted where
// materials are printed: 500 in all with 300 coins and 20 gems leaves 180.
constexpr int COIN = 1, GEM = 2;

// Hours of the UTC day, kept in the order in which the script gives them. Empty means that he
// doesn't leave at all.
std::vector<int> hours; // at which he comes
bool keepsHouse = false;

// The static is set by the first call and stays for the whole run, so whoever calls first decides
// which day counts as day 1. The word `visits` calls it for just that.
int64_t firstDay() {
    static const int64_t day = Clock::utcMilliseconds() / DAY;
    return day;
}

/// The tower has an energy of its own, and nobody eats there.
int kindOfEnergy() {
    return BottomMenu::isOnTowerFloor(*Core::instance) ? EnergyManagers::TOWER_ENERGY : EnergyManagers::STAMINA;
}

double energyNow() { return Core::instance->getEnergyManager()->getCurrentEnergy(kindOfEnergy(), true); }

// Eats one thing at most and returns at once, so the loop doesn't go on over the usables after one
// is gone. The caller measures the energy again and comes back if that wasn't enough. False means
// that he holds nothing that adds stamina.
bool eat() {
    InventoryManager& larder = *Core::instance->getInventoryManager();
    for (const ShopItemStruct& item : larder.getUsables())
        if (Core::instance->getLoadersManager()->getUsablesLoader()->getAction(item.id) ==
            InventoryManager::ADD_STAMINA) {
            larder.eatUsable(item.id);
            return true;
        }
    return false;
}

// Counts from 1: on the day that `firstDay` keeps the difference is 0, which gives 1.
int today() { return int(Clock::utcMilliseconds() / DAY - firstDay()) + 1; }

// The first listed hour that is more than one hour away, today or else tomorrow. With 8 13 20 at
// 12:30, 13:00 is too near, so it is 20:00: 7.5 hours, or 27000 seconds. At 21:00 today has none
// left, and it is 8:00 tomorrow. The hours are tried as listed, so they must ascend for the
// nearest to win. An empty list throws.
double secondsToNextVisit() {
    int64_t now = Clock::utcMilliseconds(), midnight = now / DAY * DAY;
    for (int day : {0, 1})
        for (int hour : hours)
            if (int64_t then = midnight + day * DAY + hour * HOUR; then > now + HOUR) return double(then - now) / 1000;
    throw std::runtime_error("he never comes again");
}

// Prints one row of the table, with the column titles above the first row of the run. The widths
// in both formats belong together: a column changed in one has to change in the other.
void printStock(const std::string& where) {
    Core& core = *Core::instance;
    const InventoryManager& owned = *core.getInventoryManager();
    int64_t now = Clock::utcMilliseconds();
    int coins = owned.getItemAmount("material", COIN), gems = owned.getItemAmount("material", GEM);
    static bool titled = false;
    if (!std::exchange(titled, true))
        std::printf("%-28s day hour level    xp coins gems energy larder materials quests blocks\n", "");
    std::printf("%-28s %3d %4d %5d %5.0f %5d %4d %6.0f %6d %9d %6zu %6d\n", where.c_str(), today(),
                int(now % DAY / HOUR), owned.getLevel(), owned.getCurrentXp(), coins, gems, energyNow(),
                owned.getStoredEnergy(), owned.getItemAmountOfType("material") - coins - gems,
                core.getQuestManager()->getFinishedQuests().size(), Visits::blocks);
    // Standard output may be buffered when it goes to a file or a pipe; flushed, the row is there
    // even if the script fails right after it.
    std::fflush(stdout);
}

/// What he has got since the last time that this was asked: gems, materials, finished quests, blocks.
void printGains(const std::string& what) {
    const InventoryManager& owned = *Core::instance->getInventoryManager();
    int gems = owned.getItemAmount("material", GEM);
    std::array now{gems, owned.getItemAmountOfType("material") - owned.getItemAmount("material", COIN) - gems,
                   int(Core::instance->getQuestManager()->getFinishedQuests().size()), Visits::blocks};
    // Set by the first call, which therefore finds no gains. Later calls compare with the one
    // before: 50 gems then and 65 now print +15.
    static std::array before = now;
    // Without a text nothing is printed, but the amounts are still remembered below: that sets a
    // new starting point.
    if (!what.empty())
        std::printf("%-28s %3d      brings       %+11d              %+9d %+6d %+6d\n", what.c_str(), today(),
                    now[0] - before[0], now[1] - before[1], now[2] - before[2], now[3] - before[3]);
    before = now;
}

/// On whichever screen the game begins: not always in the camp.
bool isBack() {
    // The core, its screen manager and the screen are each checked for null, as this is asked in
    // every frame while the game may still be starting.
    ScreenManager* screens = Core::instance ? Core::instance->getScreenManager() : nullptr;
    AbstractScreen* screen = screens ? screens->getActiveScreenComponent() : nullptr;
    return screen && screen->isShown() && !Core::instance->isChangingScreen();
}

/// Of all that he can make there, what he has least of; of these what takes longest.
Ref<ProductionItemDef> chooseItem(const std::string& kind) {
    ProductionManager& production = *Core::instance->getGameManagers()->getProductionManager();
    InventoryManager& owned = *Core::instance->getInventoryManager();
    int chosen = 0;
    // Amount owned first, then the negative time, so the smallest pair is the best. With 3 owned
    // of two items that take 600 and 1800, (3, -1800) is below (3, -600) and the longer one wins;
    // an item of which he owns 2 beats both.
    std::pair<int, int> best;
    for (const Ref<ProductionItemDef>& item : production.getItems(kind)) {
        bool hasAll = std::ranges::all_of(item->getRequirements(), [&](const ItemDef& part) {
            return owned.hasItem(ItemType::MATERIAL, part.object_id, part.amount);
        });
        // The check for an empty cargo also protects the ranking below, which reads the first
        // piece of cargo and no other.
        if (!hasAll || item->isInactive() || item->cargo.empty() ||
            !production.isReached(item->getReqLevel(), item->getRegionID()))
            continue;
        std::pair rank(owned.getItemAmount(item->cargo[0].type, item->cargo[0].object_id),
                       -item->getStandardTravelTime());
        if (!chosen || rank < best) chosen = item->getDefId(), best = rank;
    }
    // A definition of its own is made from the id rather than handing out the one from the list.
    // Null tells the caller that nothing can be made; the id 0 stands for that here.
    return chosen ? make<ProductionItemDef>(Core::instance->getLoadersManager(), chosen) : nullptr;
}

void produce() {
    ProductionManager& production = *Core::instance->getGameManagers()->getProductionManager();
    for (const AddonBuildingInstance& place : production.getAddonBuildingInstances()) {
        std::string kind = place.getItemName();
        if (kind.empty()) continue;
        for (const Ref<ProductionSlot>& slot : production.getSlots(kind)) {
            // Unloading comes before the check for idleness, so that a slot emptied here can be
            // filled again in the same visit.
            if (slot->isDelivered()) production.unloadSlot(kind, slot->getIndexId());
            if (!slot->isIdle() || slot->isInactive()) continue;
            // Chosen anew for each slot, so that the choice goes by what he owns at that moment.
            Ref<ProductionItemDef> item = chooseItem(kind);
            if (!item) break;
            // The end is given as a point in server time, not as a duration, and must be set
            // before the production starts.
            slot->setProducedItem(item, ServerTime::getTimestamp() + item->getStandardTravelTime());
            production.initProduction(slot);
        }
    }
}

/// The latest building of the shop that he can pay for; each of them once.
std::optional<SaleItemStruct> findNewBuilding() {
    InventoryManager& owned = *Core::instance->getInventoryManager();
    SalesLoaderCSV& table = *Core::instance->getLoadersManager()->getSalesLoader();
    // Lives as long as the program and is never cleared. As an id is returned once at most, the
    // loop in `build` comes to an end even if a building couldn't be placed.
    static std::set<int> bought;
    std::optional<SaleItemStruct> latest;
    for (int id : table.getKeys()) {
        SaleItemStruct sale = table.getSale(id);
        // Leaves out what belongs to an event or a special shop and what is above his level.
        // Between equal levels the first in the table stays, as only a higher one replaces it.
        // Whether he can pay is asked last, for those that passed everything else.
        if (sale.sale_type == ItemType::BUILDING && !sale.event_id && !sale.shop_id && sale.level <= owned.getLevel() &&
            !bought.contains(id) && (!latest || latest->level < sale.level) &&
            SaleRules(Core::instance).canPay(sale, false))
            latest = sale;
    }
    if (latest) bought.insert(latest->sale_id);
    return latest;
}

void build(Driver& driver) {
    while (auto sale = findNewBuilding()) {
        // Opens the camp with the shop's own action for this sale, as if he had picked it there;
        // the lines below then confirm the place and go up until the elevator's button can be
        // found.
        Core::instance->showScreen(ScreenType::CAMP_LOWER, Dynamic::object({{"actionType", "shop"},
                                                                            {"saleItem", Dynamic::ofRecord(*sale)},
                                                                            {"objectId", sale->sale_object_id}}));
        for (const Driver::Words& line : {Driver::Words{"until", "confirmPlacementButton"},
                                          {"wait", "1"},
                                          {"tap", "confirmPlacementButton"},
                                          {"take", "all"},
                                          {"go", std::string(ScreenType::CAMP_UPPER)},
                                          {"until", "elevator_button"}})
            driver.runWords(line);
        // Tapping the button doesn't prove that the building stands, so the inventory is asked
        // whether the sale went through before anything is printed.
        if (!Core::instance->getInventoryManager()->getSaleBought(sale->sale_id, false))
            continue; // too high for his rope
        printStock("  builds: " + Core::instance->getText(Core::instance->getLoadersManager()->getObjectNameLoc(
                                      sale->sale_object_id, ItemType::BUILDING)));
    }
}

// The common way out and back in. What lies about is taken first, so that producing and building
// can already use it.
void leaveUntilNextVisit(Driver& driver) {
    driver.runWords({"leave", formatNumber(secondsToNextVisit())});
    for (int frames = 0; !isBack(); ++frames) {
        // Gives up after 3600 frames, so that a game that doesn't come back fails the script
        // instead of hanging it.
        if (frames > 60 * 60) throw std::runtime_error("he doesn't get in again");
        driver.frame();
    }
    driver.runWords({"take", "all"});
    if (keepsHouse) {
        produce();
        build(driver);
    }
}

void leaveMineUntilNextVisit(Driver& driver) {
    // Read before he leaves: what happens during the visit, such as building in the camp, leads to
    // other screens, and this is where he has to return.
    int mine = Core::instance->getDataManager()->getLastMine();
    printStock("  tired: " + Core::instance->getMapManager()->getLocation(mine)->getName());
    leaveUntilNextVisit(driver);
    do { // an event that begins may lead him out again
        driver.runWords({"enter", formatNumber(mine)});
        driver.runWords({"take", "all"});
    } while (Core::instance->getActiveScreen() != ScreenType::MINE);
}

// Runs while the program's static objects are made, so the words are known before any script is
// read.
const bool worded = [] {
    Driver::addWord("visits", [](Driver&, const Driver::Words& w) {
        firstDay();
        hours.clear();
        for (size_t i = 1; i < w.size(); ++i) hours.push_back(std::stoi(w[i]));
    });
    Driver::addWord("keeps", [](Driver&, const Driver::Words&) { keepsHouse = true; });
    Driver::addWord("awaits", [](Driver& driver, const Driver::Words& w) {
        bool isDay = w.size() > 2 && w[1] == "day";
        // The index of MINE. In `awaits day 30 in MINE` it is word 4, in `awaits TYPE ID AMOUNT in
        // MINE` word 5, counted from `awaits` as 0.
        size_t place = isDay ? 4 : 5;
        if (!isDay && w.size() < 4) throw std::runtime_error("awaits TYPE ID AMOUNT in MINE, or awaits day 30 in MINE");
        auto isThere = [&] {
            return isDay
                       ? today() >= std::stoi(w[2])
                       : Core::instance->getInventoryManager()->getItemAmount(w[1], std::stoi(w[2])) >= std::stoi(w[3]);
        };
        for (int visits = 0; !isThere(); ++visits) {
            // An amount may never come, so after 13 visits in vain it throws. A day comes by
            // itself and needs no such limit.
            if (visits > 12 && !isDay) throw std::runtime_error("he never gets it");
            if (!isDay) printStock("  awaits " + w[1] + " " + w[2]);
            if (w.size() > place) { // where what he needs for it grows again
                driver.runWords({"enter", w[place]});
                driver.runWords({"dig", "half"});
            }
            leaveUntilNextVisit(driver);
        }
    });
    Driver::addWord("brings", [](Driver&, const Driver::Words& w) {
        std::string what = w.size() > 1 ? w[1] : "";
        // Words keep the quotation marks of the script, so they are removed before printing.
        std::erase(what, '"');
        printGains(what);
    });
    Driver::addWord("stock", [](Driver&, const Driver::Words& w) {
        if (!Core::instance || !Core::instance->getInventoryManager()) throw std::runtime_error("nobody plays yet");
        std::string where = w.size() > 1 ? w[1] : "";
        std::erase(where, '"');
        printStock(where);
    });
    return true;
}();

} // namespace

// One thing is eaten per round, then the energy is measured again; when nothing is left to eat he
// leaves the mine until his next hour. In the tower eating isn't even tried, as food gives stamina
// and not the energy that is used there.
void Visits::rest(Driver& driver, int energy) {
    while (!hours.empty() && energyNow() < energy)
        if (kindOfEnergy() != EnergyManagers::STAMINA || !eat()) leaveMineUntilNextVisit(driver);
}

// May take several visits, since the mine is checked again after each. Without hours it returns at
// once, even if the mine is still refreshing.
void Visits::awaitMine(Driver& driver, int id) {
    while (!hours.empty() && Core::instance->getMapManager()->getLocation(id)->isRefreshing())
        leaveUntilNextVisit(driver);
}

bool Visits::isPuzzled() { return !hours.empty() && SceneFinder::find("autoSolveButton"); }

/// He looks at it until the game offers help.
bool Visits::solvePuzzle(Driver& driver) {
    // Checked here too, so a caller needn't ask first. Without hours this is false even when a
    // puzzle is open.
    if (!isPuzzled()) return false;
    for (const Driver::Words& line : {Driver::Words{"wait", "95"},
                                      {"tap", "autoSolveButton"},
                                      {"wait", "0.5"},
                                      {"tap", "solveCancelButton"},
                                      {"wait", "1"},
                                      {"tap", "continueButton"},
                                      {"wait", "2"},
                                      {"take", "all"}})
        driver.runWords(line);
    return true;
}
