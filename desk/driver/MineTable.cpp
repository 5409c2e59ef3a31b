/*
 * Adds the script word that prints a table of all mines: their blocks, energy, loot and what opens
 * them. For each mine the plan is read and each floor becomes a FloorSurvey, a grid of digging
 * costs on which the cheapest ways are dug one after the other. A MineSurvey sums up the floors
 * and sends them the objectives of the quests, once for the main story and once for all quests.
 * Nothing is played here: the numbers come from the plans and the loaded tables, so the game has
 * to be running with its tables in place.
 */
#include "base/Lists.h"
#include "base/Text.h"
#include "desk/driver/Driver.h"
#include "desk/server/MineMaps.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/world/map/MapLocation.h"
#include "game/world/map/MapManager.h"
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>
#include <set>
#include <stdexcept>

namespace {

LoadersManager& tables() { return *Core::instance->getLoadersManager(); }

/// A floor as it is drawn, and how much energy it takes to get past some of its cells. Gates, dark places, locked doors
/// and plates ask for what opens them first; the way of a crate or of a beam of light isn't counted.
class FloorSurvey {
public:
    explicit FloorSurvey(const Dynamic& plan) : _plan(plan), _columns(plan["start"]["columns"].toInt()) {
        // Cells are parted by semicolons and their fields by commas. The first field is the tile's
        // id, where 0 is an empty cell that costs nothing, and a "0" in the fifth marks a shut
        // cell. A cell's number is its place in this list, which is row * columns + column: with
        // 10 columns, row 2, column 3 is 23.
        for (const std::string& text : split(plan["start"]["tiles"].toText(), ";")) {
            std::vector<std::string> cell = split(text, ",");
            int id = Dynamic(cell[0]).toInt();
            _costs.push_back(id ? tables().getTilesLoader()->getStamina(id) : 0);
            if (cell[4] == "0") _shut.insert(int(_costs.size()) - 1);
        }
        const Dynamic start = plan["start"];
        // The start lists where the parts of a beacon stand, the plan's own beacons what they do;
        // the id joins the two.
        for (const Dynamic& part : start["beacons"].items()) {
            int id = part["def_id"].toInt(), cell = cellOf(part);
            _switches[id].push_back(cell);
            for (const Dynamic& beacon : plan["beacons"]["beacon"].items())
                if (beacon["beacon_id"].toInt() == id && isShut(beacon, part)) _shut.insert(cell);
        }
        for (const Dynamic& end : start["teleports"].items())
            for (const Dynamic& other : start["teleports"].items())
                if (other["def_id"].toInt() == end["target_teleport_id"].toInt()) _tunnels[cellOf(end)] = cellOf(other);
        // The hero's first cell. All ways grow from here, as each cell he passes becomes free too.
        _free.insert(start["cur_row"].toInt() * _columns + start["cur_column"].toInt());
    }

    int getBlocks() const {
        return int(std::count_if(_costs.begin(), _costs.end(), [](int cost) { return cost > 0; }));
    }
    int getEnergy() const {
        int sum = 0;
        for (int cost : _costs) sum += std::max(0, cost);
        return sum;
    }
    int getSpent() const { return _spent; }

    void reachPerson(int id) {
        for (const Dynamic& npc : _plan["start"]["npcs"].items())
            if (npc["def_id"].toInt() == id) reach(cellOf(npc));
    }
    // Digs up the first area that holds this thing, all of its tiles, and tells whether there was
    // one. Areas with a random count are passed over, since nobody can know which of their tiles
    // to dig.
    bool reachBuried(const std::string& type, int id) {
        for (const Dynamic& area : _plan["loot_areas"]["loot_area"].items())
            if (area["type"].toText() == type && area["object_id"].toInt() == id && !area.has("random")) {
                for (int cell : cellsOf(area["tiles"])) reach(cell);
                return true;
            }
        return false;
    }
    void reachStairsDown() {
        for (const Dynamic& exit : _plan["start"]["exits"].items()) reach(cellOf(exit));
    }

private:
    int cellOf(const Dynamic& record) const { return record["row"].toInt() * _columns + record["column"].toInt(); }
    std::vector<int> cellsOf(const Dynamic& tiles) const {
        std::vector<int> cells;
        for (const std::string& text : split(tiles.toText(), ";"))
            if (std::vector<std::string> parts = split(text, ","); parts.size() == 2)
                cells.push_back(Dynamic(parts[0]).toInt() * _columns + Dynamic(parts[1]).toInt());
        return cells;
    }
    // Only the beacon's first part decides its kind. Doors and pits start shut; a "door_r" does so
    // only while its state is 0.
    static bool isShut(const Dynamic& beacon, const Dynamic& part) {
        std::string kind = beacon["parts"]["part"][0]["activation"].toText();
        return kind == "door" || kind == "pit" || (kind == "door_r" && !part["state"].toInt());
    }

    // Digs the cheapest way from anything already free to the target and adds its cost to what was
    // spent. This is Dijkstra's search with many starts, so ground opened earlier is walked for
    // nothing and the order of calls can change the sum. A target that can't be reached costs
    // nothing.
    void reach(int target) {
        // Each target is tried once. This also ends the recursion when a lock and its switch lie
        // behind each other.
        if (!_wanted.insert(target).second) return;
        std::map<int, std::pair<int, int>> from; // cost so far, and the cell before
        std::set<std::pair<int, int>> open;
        for (int cell : _free) from[cell] = {0, cell}, open.emplace(0, cell);
        while (!open.empty()) {
            auto [cost, at] = *open.begin();
            open.erase(open.begin());
            // A cell can wait here several times with different costs; only its cheapest entry
            // counts.
            if (cost > from[at].first) continue;
            if (at == target) break;
            std::vector<int> next{at - 1, at + 1, at - _columns, at + _columns};
            if (_tunnels.contains(at)) next.push_back(_tunnels[at]);
            for (int cell : next) {
                if (cell < 0 || cell >= int(_costs.size()) || _costs[size_t(cell)] < 0) continue;
                constexpr int DETOUR = 20; // he opens only what he must
                // The detour steers the search but is never spent. A shut cell of cost 5 weighs
                // 25, so an open way round for 24 is preferred, yet passing the shut one adds just
                // 5.
                int sum = cost + _costs[size_t(cell)] + (_shut.contains(cell) ? DETOUR : 0);
                if (auto known = from.find(cell); known != from.end() && known->second.first <= sum) continue;
                from[cell] = {sum, at};
                open.emplace(sum, cell);
            }
        }
        if (!from.contains(target)) return;
        std::vector<int> way;
        // Followed back from the target to the first free cell, then turned round, so that locks
        // are opened in the order he meets them.
        for (int at = target; !_free.contains(at); at = from[at].second) way.push_back(at);
        std::reverse(way.begin(), way.end());
        for (int cell : way) {
            // Must come before the cell is freed. Opening may call reach again and free cells of
            // this same way, and the insert below then keeps them from being paid for twice.
            if (_shut.contains(cell)) openUp(cell);
            if (!_free.insert(cell).second) continue; // opened on the way to its switch
            _spent += _costs[size_t(cell)];
        }
    }

    // Reaches what a shut cell asks for. If a part of a beacon stands on it, that is the token its
    // first part requires; if a beacon's action covers it from elsewhere, it is all the parts of
    // that beacon. Actions on the "focus" layer don't count as covering.
    void openUp(int cell) {
        for (const Dynamic& beacon : _plan["beacons"]["beacon"].items()) {
            // The reference outlives the recursion below, even if that adds entries, because a
            // std::map doesn't move its elements.
            const std::vector<int>& parts = _switches[beacon["beacon_id"].toInt()];
            bool stands = contains(parts, cell);
            const Dynamic part = beacon["parts"]["part"][0];
            if (stands && part.has("req_material")) reachBuried("token", part["req_material"].toInt());
            for (const Dynamic& action : beacon["actions"]["action"].items()) {
                std::vector<int> cells = cellsOf(action["tiles"]);
                if (stands || action["layer"].toText() == "focus" || !contains(cells, cell)) continue;
                for (int place : parts) reach(place);
                break;
            }
        }
    }

    Dynamic _plan;
    int _columns, _spent = 0;
    std::vector<int> _costs; // below 0: rock
    // Shut cells stay listed after they were opened; being in _free is what makes a cell passable
    // at no cost.
    std::set<int> _shut, _free, _wanted;
    std::map<int, std::vector<int>> _switches;
    std::map<int, int> _tunnels;
};

/// What all floors of a mine take and give.
struct MineSurvey {
    // story is the energy that the main quests' objectives take, asked that of all quests, while
    // energy would clear every block.
    int blocks = 0, energy = 0, coins = 0, food = 0, story = 0, asked = 0;
    explicit MineSurvey(int mine) {
        Dynamic plan = MineMaps::readPlan(mine);
        std::vector<FloorSurvey> forStory, forAll;
        for (const Dynamic& floor : plan["floor"].items()) {
            // Two copies of each floor, because a survey keeps what was dug: the story's ways
            // would otherwise make the others cheaper.
            forStory.emplace_back(floor), forAll.emplace_back(floor);
            blocks += forAll.back().getBlocks(), energy += forAll.back().getEnergy();
            for (const Dynamic& loot : floor["loot_areas"]["loot_area"].items()) countLoot(loot);
        }
        story = wayPast(forStory, mine, true);
        asked = wayPast(forAll, mine, false);
    }

private:
    void countLoot(const Dynamic& loot) {
        // The average amount, times the number of random tiles if there are any. It is halved
        // last, so it is rounded only once: 2 to 5 on 3 tiles is 7 * 3 / 2 = 10.
        int id = loot["object_id"].toInt(), tiles = std::max(1, loot["random"].toInt()),
            amount = (loot["min"].toInt() + loot["max"].toInt()) * tiles / 2;
        if (loot["type"].toText() == "material" && id == 1) coins += amount;
        UsablesLoaderCSV& usables = *tables().getUsablesLoader();
        if (loot["type"].toText() == "usable" && usables.getAction(id) == "add_stamina")
            food += amount * usables.getValue(id);
    }

    // Sends the objectives set in this mine to each floor, and those that don't have the person or
    // thing ignore it. Returns the energy spent on all floors together.
    static int wayPast(std::vector<FloorSurvey>& floors, int mine, bool onlyStory) {
        QuestsLoaderCSV& quests = *tables().getQuestsLoader();
        for (int quest : quests.getKeys()) {
            if (onlyStory && quests.getQuestType(quest) != "main") continue;
            for (int step : quests.getSteps(quest))
                for (int objective : quests.steps().getObjectives(step)) {
                    auto& all = quests.objectives();
                    if (all.getLocationType(objective) != MapLocationType::MINE_STR ||
                        all.getLocationId(objective) != mine)
                        continue;
                    for (FloorSurvey& floor : floors) {
                        if (all.getType(objective) == "talk") floor.reachPerson(all.getObjectId(objective));
                        else floor.reachBuried(all.getObjectType(objective), all.getObjectId(objective));
                    }
                }
        }
        int spent = 0;
        // From the deepest floor up. As soon as one took energy, all floors above it must be dug
        // to their stairs, and this happens before their own sums are read. If only the third of
        // three floors has something, the first two still add their way down. Asking for the same
        // stairs again costs nothing.
        for (size_t i = floors.size(); i-- > 0;) {
            if (spent || floors[i].getSpent()) {
                for (size_t above = 0; above < i; ++above) floors[above].reachStairsDown();
            }
            spent += floors[i].getSpent();
        }
        return spent;
    }
};

// Puts together only the conditions that the mine has, each with a space in front; the text is
// empty if there are none.
std::string opensBy(const MapLocation& mine) {
    std::string text;
    if (mine.getReqLevel() > 1) text += " level " + std::to_string(mine.getReqLevel());
    if (int quest = mine.getReqQuestF())
        text += " \"" + Core::instance->getText(tables().getQuestsLoader()->getHeadingText(quest)) + "\"";
    if (mine.getReqStartTime() > 0) text += " a day";
    if (mine.getEventId()) text += " event " + std::to_string(mine.getEventId());
    return text;
}

/// `mines` prints what each mine takes and gives.
const bool worded = [] {
    Driver::addWord("mines", [](Driver&, const Driver::Words&) {
        if (!Core::instance || !Core::instance->getMapManager()) throw std::runtime_error("nobody plays yet");
        std::vector<int> ids;
        // The mine's id is what follows the seven characters of the prefix: "floors_12" gives 12.
        for (const auto& file : std::filesystem::directory_iterator(MineMaps::folder))
            if (std::string name = file.path().stem().string(); name.starts_with("floors_"))
                ids.push_back(Dynamic(name.substr(7)).toInt());
        // A directory is listed in no certain order.
        std::sort(ids.begin(), ids.end());
        std::printf("%4s %-24s %6s %6s %6s %6s %6s %5s %5s  %s\n", "mine", "", "region", "blocks", "energy", "story",
                    "asked", "coins", "food", "xp  opened by");
        for (int id : ids) {
            MineSurvey mine(id);
            MapLocation& location = *Core::instance->getMapManager()->getLocation(id);
            // The xp column is the energy of all blocks plus the mine's own reward.
            std::printf("%4d %-24s %6d %6d %6d %6d %6d %5d %5d %4d %s\n", id, location.getName().c_str(),
                        location.getRegionId(), mine.blocks, mine.energy, mine.story, mine.asked, mine.coins, mine.food,
                        mine.energy + location.getRewardExp(), opensBy(location).c_str());
        }
        // Output that goes to a file or pipe is held back otherwise, and the table would come
        // late.
        std::fflush(stdout);
    });
    return true;
}();

} // namespace
