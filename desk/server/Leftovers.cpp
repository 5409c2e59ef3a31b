/*
 * Collects rewards a player has earned but not taken and puts them into his mails. The features
 * are asked in turn; each gets a reward list by kind and event from of(), adds to it directly or
 * from table rows, and send() then turns the lists that aren't empty into numbered mails. Chests
 * are drawn at once while adding, so a mail holds only their contents. The helpers at the end work
 * out which levels a progress has reached and how often an id is in a list.
 */
#include "desk/server/Leftovers.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "desk/server/Dice.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

/// What a film would do for those who haven't bought the pass.
static double getBonus(const char* film, const std::string& type, int id) {
    // Without a film there is nothing to search and the factor is 1. Otherwise the first rule that
    // fits the type and doesn't deny the id decides, and a coefficient below 1 counts as 1.
    for (int ad : film ? Tables::getIds("video_ads") : std::vector<int>()) {
        if (Tables::getText("video_ads", ad, "type") != film) continue;
        for (int rule : Tables::getList("video_ads", ad, "reward_specs")) {
            std::string denied = Tables::getText("video_ads_reward_specs", rule, "deny");
            if (Tables::getText("video_ads_reward_specs", rule, "type") == type && !Leftovers::count(denied, id))
                return std::max(1.0, Dynamic(Tables::getText("video_ads", ad, "reward_coefficient")).toDouble());
        }
    }
    return 1;
}

// One mail

Leftovers::Rewards::Rewards(Player& player, int region, int number)
    : _player(player), _region(region), _dice(makeDice(player, number)) {}

// The same type and id share one entry: 5 and then 3 make 8. A random_reward is never listed
// itself; draw() calls back here with what came out, so a pool may lead to another pool.
void Leftovers::Rewards::add(const std::string& type, int id, int amount) {
    bool isTowerEnergy = type.starts_with("special_energy") && id == EnergyManagers::TOWER_ENERGY;
    if (amount < 1 || isTowerEnergy) return; // the tower is over, and its energy with it
    if (type == "random_reward") return draw(id, amount);
    for (const Dynamic& same : _list.items())
        if (same["type"].toText() == type && same["object_id"].toInt() == id)
            return (void)same.set("amount", same["amount"].toInt() + amount);
    _list.push(Dynamic::object({{"type", type}, {"object_id", id}, {"amount", amount}}));
}

// A row without a region is for everyone, others only for the player's own. The bonus is cut to a
// whole number before it is multiplied: 5 with a factor of 1.5, three times, gives 7 * 3 = 21, not
// 22.
void Leftovers::Rewards::add(const char* table, int row, int times, const char* film) {
    int own = Tables::getInt(table, row, "region_id"), id = Tables::getInt(table, row, "object_id");
    std::string type = Tables::getText(table, row, "type");
    if (!own || own == _region)
        add(type, id, truncToInt(Tables::getInt(table, row, "amount") * getBonus(film, type, id)) * times);
}

/// Chests: one thing of the pool for each.
void Leftovers::Rewards::draw(int pool, int times) {
    // Both lists must grow together, because the index drawn from the chances picks the row.
    // Chances are relative: 1 and 3 mean a quarter and three quarters.
    std::vector<int> rows, chances;
    for (int row : Tables::getList("random_rewards", pool, "items")) {
        int own = Tables::getInt("random_rewards_items", row, "region_id");
        if (own && own != _region) continue;
        rows.push_back(row);
        chances.push_back(Tables::getInt("random_rewards_items", row, "chance"));
    }
    // With no row for this region the distribution would still yield index 0, which rows doesn't
    // have.
    for (; times > 0 && !rows.empty(); --times) {
        int row = rows[size_t(std::discrete_distribution<int>(chances.begin(), chances.end())(_dice))];
        // The amount is a formula in which the level may stand, so "10*[level]" is 60 at level 6.
        // A result below 1 is dropped by add().
        std::string amount = replaceAll(Tables::getText("random_rewards_items", row, "amount"), "[level]",
                                        std::to_string(_player.profile["level"].toInt(1)));
        add(Tables::getText("random_rewards_items", row, "type"),
            Tables::getInt("random_rewards_items", row, "object_id"), int(GameHelper::evaluateMath(amount)));
    }
}

// All of them

void Leftovers::gather(Player& player) {
    Leftovers left(player);
    ServerFeature::payWhatIsLeft(player, left);
    left.send();
}

// The lists already open are added to the stored count, so that each new one gets its own number
// for its dice. A later call for the same kind and event returns the existing list, with the
// region and dice of the first call.
Leftovers::Rewards& Leftovers::of(Kind kind, int event, int region) {
    int number = _player.state["leftover_count"].toInt() + int(_mails.size());
    if (!region) region = Seasons::getRegion(_player, event);
    return _mails.try_emplace({kind, event}, _player, region, number).first->second;
}

void Leftovers::send() {
    for (const auto& [mail, rewards] : _mails) {
        if (!rewards.getList().size()) continue;
        // The count lives in the player's state, so ids go on from the last mail: after 4 comes
        // L5. Empty lists use up no number.
        int number = _player.state["leftover_count"].toInt() + 1;
        _player.state.set("leftover_count", number);
        _player.part(MAILS, true)
            .push(Dynamic::object(
                {{"num_id", "L" + std::to_string(number)}, {"def_id", mail.first}, {"rewards", rewards.getList()}}));
    }
    // A second call must not send the same rewards again, and of() would count these lists twice.
    _mails.clear();
}

// For features

void Leftovers::forReached(const char* table, const std::vector<int>& levels, const char* column, int progress,
                           const std::function<void(int, int)>& take) {
    // Steps add up: with steps of 10 and 20 and a progress of 35, both levels are taken once, and
    // a recurrent chest with a step of 2 is taken (35 - 30) / 2 = 2 times. The chest must come
    // after the levels it builds on, and take() is called for it even with 0.
    int needed = 0;
    for (int level : levels) {
        int step = Tables::getInt(table, level, column);
        bool isChest = Tables::getInt(table, level, "recurrent") == 1;
        if (isChest) take(level, progress >= needed && step > 0 ? (progress - needed) / step : 0);
        else if (progress >= (needed += step)) take(level, 1);
    }
}

// Takes both forms of a list, text with commas or an array. Duplicates count, so "3,5,5" holds 5
// twice.
int Leftovers::count(const Dynamic& list, int id) {
    int found = 0;
    for (const std::string& entry : split(list.isText() ? list.toText() : "", ","))
        found += Dynamic(entry).toInt() == id;
    for (const Dynamic& entry : list.items()) found += entry.toInt() == id;
    return found;
}
