#include "desk/server/Leftovers.h"
#include "base/Text.h"
#include "desk/server/Dice.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "desk/server/features/Tower.h"
#include "game/backend/records/ItemType.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr int COOK_OFF = 21, FAIR = 22, PASS = 23, EVENT = 24; // in the table of mails
constexpr const char* TELL_OF_PASS = "pass_leftovers";
constexpr double DAY = 86400;

double now() { return std::floor(ServerClock::utcSeconds()); }

/// What he has of it is from its last time. It may run again by now.
bool isOver(Player& player, const Seasons::Span& span) { return !span.isRunning || Seasons::isNewRound(player); }

/// Lists come as such, or as "1,2,2".
int count(const Dynamic& list, int id) {
    int found = 0;
    for (const std::string& entry : split(list.isText() ? list.toText() : "", ","))
        found += Dynamic(entry).toInt() == id;
    for (const Dynamic& entry : list.items()) found += entry.toInt() == id;
    return found;
}

// Rewards

struct Rewards {
    Player& player;
    int region;
    Dynamic list = Dynamic::array();
    std::minstd_rand dice = makeDice(player, player.state["leftover_count"].toInt());

    void add(const std::string& type, int id, int amount) {
        if (amount < 1) return;
        if (type == "random_reward") return draw(id, amount);
        for (const Dynamic& same : list.items())
            if (same["type"].toText() == type && same["object_id"].toInt() == id)
                return (void)same.set("amount", same["amount"].toInt() + amount);
        list.push(Dynamic::object({{"type", type}, {"object_id", id}, {"amount", amount}}));
    }

    /// A row with the columns that all rewards have.
    void add(const char* table, int row, int times = 1, const char* film = nullptr) {
        int own = Tables::getInt(table, row, "region_id"), id = Tables::getInt(table, row, "object_id");
        std::string type = Tables::getText(table, row, "type");
        if (!own || own == region)
            add(type, id, Tables::getInt(table, row, "amount") * times * getBonus(film, type, id));
    }

    /// Chests: one thing of the pool for each.
    void draw(int pool, int times) {
        std::vector<int> rows, chances;
        for (int row : Tables::getList("random_rewards", pool, "items")) {
            int own = Tables::getInt("random_rewards_items", row, "region_id");
            if (own && own != region) continue;
            rows.push_back(row);
            chances.push_back(Tables::getInt("random_rewards_items", row, "chance"));
        }
        for (; times > 0 && !rows.empty(); --times) {
            int row = rows[size_t(std::discrete_distribution<int>(chances.begin(), chances.end())(dice))];
            std::string amount = replaceAll(Tables::getText("random_rewards_items", row, "amount"), "[level]",
                                            std::to_string(player.profile["level"].toInt(1)));
            add(Tables::getText("random_rewards_items", row, "type"),
                Tables::getInt("random_rewards_items", row, "object_id"), int(GameHelper::evaluateMath(amount)));
        }
    }

    /// Who has bought a pass gets at once what a film would double.
    static int getBonus(const char* film, const std::string& type, int id) {
        for (int ad : film ? Tables::getIds("video_ads") : std::vector<int>()) {
            if (Tables::getText("video_ads", ad, "type") != film) continue;
            for (int rule : Tables::getList("video_ads", ad, "reward_specs")) {
                std::string denied = Tables::getText("video_ads_reward_specs", rule, "deny");
                if (Tables::getText("video_ads_reward_specs", rule, "type") == type && !count(denied, id))
                    return std::max(1, Tables::getInt("video_ads", ad, "reward_coefficient"));
            }
        }
        return 1;
    }
};

void post(Player& player, int mail, const Dynamic& rewards) {
    if (!rewards.size()) return;
    int number = player.state["leftover_count"].toInt() + 1;
    player.state.set("leftover_count", number);
    player.part(Leftovers::MAILS, true)
        .push(Dynamic::object({{"num_id", "L" + std::to_string(number)}, {"def_id", mail}, {"rewards", rewards}}));
    if (mail == PASS) player.state.set(TELL_OF_PASS, true);
}

/// Calls `take(level, times)` for all that so much progress has reached. A chest at the end fills again and again.
template<class Take>
void forReached(const char* table, const std::vector<int>& levels, const char* column, int progress, const Take& take) {
    int needed = 0;
    for (int level : levels) {
        int step = Tables::getInt(table, level, column);
        bool isChest = Tables::getInt(table, level, "recurrent") == 1;
        if (isChest) take(level, progress >= needed && step > 0 ? (progress - needed) / step : 0);
        else if (progress >= (needed += step)) take(level, 1);
    }
}

// The events

void endCookOff(Player& player) {
    constexpr int CONTEST = 1;
    Dynamic record = player.part("cooking");
    Seasons::Span span = Seasons::findEvent("cooking_event_id", CONTEST);
    if (!isOver(player, span) || !record.size()) return;
    const int mostBurnt = Tables::getInt("cooking_events", CONTEST, "max_death_tokens");
    const Dynamic game = record["game"]; // nobody has stopped it: it counts as it stands
    int score = record["score"].toInt() + game["score"].toInt() / (game["dead"].toInt() >= mostBurnt ? 2 : 1);
    Rewards rewards{player, Seasons::getRegion(player, span.id)};
    forReached("cooking_events_levels", Tables::getList("cooking_events", CONTEST, "levels"), "score_req", score,
               [&](int level, int) {
                   if (count(record["claimed_rewards"], Tables::getInt("cooking_events_levels", level, "level_id")))
                       return;
                   for (int row : Tables::getList("cooking_events_levels", level, "rewards"))
                       rewards.add("cooking_events_levels_rewards", row);
               });
    player.state.set("cooking", Dynamic::object());
    post(player, COOK_OFF, rewards.list);
}

/// "crafting:47:1766000000:0" is a place of the workshop: what, until when, and how much of it was taken.
void emptyWorkshop(Player& player, Rewards& rewards) {
    std::string left;
    for (const std::string& place : split(player.part("production")["places"].toText(), ",")) {
        std::vector<std::string> parts = split(place, ":");
        if (place.empty()) continue;
        bool isWorking = parts.size() == 4 && parts[0] == "crafting" && parts[2] != "0";
        left += (isWorking ? "crafting:0:0:0" : place) + ",";
        for (int row :
             isWorking ? Tables::getList("productions", Dynamic(parts[1]).toInt(), "cargo") : std::vector<int>())
            rewards.add(Tables::getText("productions_cargo", row, "type"),
                        Tables::getInt("productions_cargo", row, "object_id"),
                        Tables::getInt("productions_cargo", row, "max") - Dynamic(parts[3]).toInt());
    }
    if (!left.empty()) player.part("production").set("places", left);
}

void endFair(Player& player) {
    constexpr int FAIR_EVENT = 1;
    Dynamic record = player.part("crafting");
    Seasons::Span span = Seasons::findEvent("crafting_event_id", FAIR_EVENT);
    if (!isOver(player, span)) return;
    Rewards rewards{player, Seasons::getRegion(player, span.id)};
    int reached =
        record["progress"].toInt() / std::max(1, Tables::getInt("crafting_events", FAIR_EVENT, "reward_step"));
    rewards.add(Tables::getText("crafting_events", FAIR_EVENT, "reward_object_type"),
                Tables::getInt("crafting_events", FAIR_EVENT, "reward_object_id"),
                Tables::getInt("crafting_events", FAIR_EVENT, "reward_amount") * (reached - record["claimed"].toInt()));
    emptyWorkshop(player, rewards);
    player.state.set("crafting", Dynamic::object());
    post(player, FAIR, rewards.list);
}

/// "41:2:25:0:0" is an achievement: the level that he has reached, how far he is, and whether he has claimed it.
void endAchievement(const std::vector<std::string>& parts, Rewards& rewards) {
    int progress = Dynamic(parts[2]).toInt();
    for (int level : Tables::getList("achievements", Dynamic(parts[0]).toInt(), "levels")) {
        if (Tables::getInt("achievements_levels", level, "level_id") < Dynamic(parts[1]).toInt()) continue;
        if ((progress -= Tables::getInt("achievements_levels", level, "amount")) < 0) break;
        for (int row : Tables::getList("achievements_levels", level, "reward"))
            if (std::string type = Tables::getText("achievements_levels_reward", row, "type");
                type != ItemType::TOKEN && type != ItemType::EVENTPASS_XP) // its doors are shut, its pass is over
                rewards.add("achievements_levels_reward", row);
    }
}

/// Who hasn't used his golden ticket gets what it buys: the next one lies below the next colossus.
void useTickets(Player& player, int event, Rewards& rewards) {
    const int ticket = Seasons::getTicket(event),
              owned = player.part("goods")["material"][std::to_string(ticket)].toInt();
    for (int sale : owned ? Tables::findRows("sales", "event_id", event) : std::vector<int>())
        for (int price : Tables::getList("sales", sale, "requirements"))
            if (Tables::getInt("sales_requirements", price, "material_id") == ticket) rewards.add("sales", sale, owned);
}

/// Achievements and treasures wait in the museum until the event begins anew.
void endStories(Player& player) {
    const Dynamic pieces = player.part("goods")["artifact"], taken = player.state["treasures_taken"];
    for (int event : Seasons::isNewRound(player) ? Tables::findRows("events", "premium", 0) : std::vector<int>()) {
        Rewards rewards{player, Seasons::getRegion(player, event)};
        for (int treasure : Tables::getList("events", event, "collections")) {
            std::vector<int> needed = Tables::getList("collections", treasure, "pieces");
            auto isOwned = [&](int piece) { return pieces[std::to_string(piece)].toInt() > 0; };
            if (!taken.isObject() || taken.has(std::to_string(treasure)) || !std::ranges::all_of(needed, isOwned))
                continue;
            taken.set(std::to_string(treasure), 1);
            for (int row : Tables::getList("collections", treasure, "reward")) rewards.add("collections_reward", row);
        }
        for (const std::string& entry : split(player.state["achievements"].toText(), ","))
            if (std::vector<std::string> parts = split(entry, ":");
                parts.size() == 5 && parts[3] == "0" && parts[4] == "0" &&
                Tables::getInt("achievements", Dynamic(parts[0]).toInt(), "event_id") == event)
                endAchievement(parts, rewards);
        useTickets(player, event, rewards);
        post(player, EVENT, rewards.list);
    }
}

/// Pairs that he had found and not taken.
void endPairs(Player& player) {
    const Dynamic board = player.part("pairs");
    if (!Seasons::isNewRound(player) || !board["unclaimed"].size()) return;
    Rewards rewards{player, board["region"].toInt()};
    for (const Dynamic& card : board["unclaimed"].items())
        for (int row : Tables::getList("playboards_cards", card.toInt(), "rewards"))
            rewards.add("playboards_cards_rewards", row);
    board.remove("unclaimed");
    post(player, EVENT, rewards.list);
}

/// The best of the tower win something.
void endTower(Player& player) {
    const Dynamic tower = player.part("tower")["state"];
    Seasons::Span span = Seasons::findEvent("tower_id", tower["tower_id"].toInt(), true);
    int place = isOver(player, span) ? Tower::getUnpaidPlace(player) : 0;
    Rewards rewards{player, Seasons::getRegion(player, span.id)};
    for (int row : Tables::getList("leaderboards", Tables::getInt("events", span.id, "leaderboard_id"), "positions"))
        if (place && Tables::getInt("leaderboards_positions", row, "position") == place)
            for (int prize : Tables::getList("leaderboards_positions", row, "rewards"))
                rewards.add("leaderboards_positions_rewards", prize);
    player.part("tower").set("claimed", place > 0 || player.part("tower")["claimed"].toBool());
    post(player, EVENT, rewards.list);
}

// Passes

/// Towers, and events that were bought, keep theirs while the shop is open.
Seasons::Span findPassEvent(Player& player, int pass) {
    Seasons::Span span = Seasons::findEvent("eventpass_id", pass);
    bool isBought = Tables::getInt("events", span.id, "premium") > 0;
    if (!isBought)
        return Tables::getInt("events", span.id, "tower_id") ? Seasons::findEvent("eventpass_id", pass, true) : span;
    for (const Dynamic& entry : player.part("events")["events"].items())
        if (const Dynamic event = entry["event"]; event["def_id"].toInt() == span.id)
            span.end = event["finished"].toDouble() + Tables::getInt("events", span.id, "sale_end") * DAY;
    span.isRunning = now() < span.end;
    return span;
}

void endEventPass(Player& player, const Dynamic& pass, int event) {
    Rewards rewards{player, Seasons::getRegion(player, event)};
    bool isBought = pass["eventpass_premium"].toInt() == 1;
    const char* film = !isBought ? nullptr : Tables::getInt("events", event, "tower_id") ? "tower_pass" : "event_pass";
    forReached("eventpasss_levels", Tables::getList("eventpasss", pass["eventpass_id"].toInt(), "levels"), "xp_req",
               pass["eventpass_xp"].toInt(), [&](int level, int times) {
                   int number = Tables::getInt("eventpasss_levels", level, "level_id");
                   for (int row : Tables::getList("eventpasss_levels", level, "rewards")) {
                       bool isPremium = Tables::getInt("eventpasss_levels_rewards", row, "premium") == 1;
                       int taken = count(pass[isPremium ? "eventpass_rewards_premium" : "eventpass_rewards"], number);
                       if (isBought || !isPremium)
                           rewards.add("eventpasss_levels_rewards", row, times - taken, isPremium ? nullptr : film);
                   }
               });
    post(player, PASS, rewards.list);
}

void endStoryPass(Player& player, const Dynamic& pass) {
    Rewards rewards{player, pass["region_id"].toInt()};
    std::vector<Dynamic> held = pass["rows"].items();
    auto find = [&](int row) {
        auto own =
            std::ranges::find_if(held, [row](const Dynamic& one) { return one["game_pass_row_id"].toInt() == row; });
        return own == held.end() ? Dynamic() : *own;
    };
    std::vector<int> rows = Tables::getList("game_passs", pass["id"].toInt(), "rows");
    bool isBought = std::ranges::any_of(
        rows, [&](int row) { return Tables::getInt("game_passs_rows", row, "premium") == 1 && !find(row).isNull(); });
    for (int row : rows) {
        bool isPremium = Tables::getInt("game_passs_rows", row, "premium") == 1;
        if (isPremium && !isBought) continue;
        std::vector<int> levels = Tables::getList("game_passs_rows", row, "milestones");
        std::erase_if(levels, [&](int level) {
            int own = Tables::getInt("game_passs_rows_milestones", level, "region_id");
            return own && own != rewards.region;
        });
        forReached("game_passs_rows_milestones", levels, "progress_requirement", pass["progress"].toInt(),
                   [&](int level, int times) {
                       int left = times - count(find(row)["claimed_rewards"], level);
                       for (int reward : Tables::getList("game_passs_rows_milestones", level, "rewards"))
                           rewards.add("game_passs_rows_milestones_rewards", reward, left,
                                       isBought && !isPremium ? "game_pass" : nullptr);
                   });
    }
    post(player, PASS, rewards.list);
}

/// `isGone` says which of those that had been reported.
template<class IsGone> void endPasses(Player& player, const IsGone& isGone) {
    Dynamic known = player.part("events"), left = Dynamic::array();
    for (const Dynamic& pass : known["event_pass"].items()) {
        Seasons::Span span = findPassEvent(player, pass["eventpass_id"].toInt());
        if (isGone(pass, span)) endEventPass(player, pass, span.id);
        else left.push(pass);
    }
    if (known.has("event_pass")) known.set("event_pass", left);
}

} // namespace

void Leftovers::gather(Player& player) {
    endCookOff(player);
    endFair(player);
    endStories(player);
    endPairs(player);
    endTower(player);
    endPasses(player, [&player](const Dynamic&, const Seasons::Span& span) {
        return isOver(player, span) && !(span.isRunning && Tables::getInt("events", span.id, "premium"));
    });
    Dynamic known = player.part("events"), story = known["game_pass"];
    if (!story.isObject() || !isOver(player, Seasons::findStoryPass(story["id"].toInt()))) return;
    known.set("game_pass", Dynamic::array());
    endStoryPass(player, story);
}

void Leftovers::passesChanged(Player& player, const Dynamic& state) {
    endPasses(player, [&](const Dynamic& pass, const Seasons::Span& span) {
        for (const Dynamic& still : state["event_pass"].items())
            if (still["eventpass_id"].toInt() == pass["eventpass_id"].toInt()) return false;
        return !span.isRunning;
    });
    const Dynamic story = player.part("events")["game_pass"], next = state["game_pass"];
    bool isAnother = story.isObject() && story["id"].toInt() != next["id"].toInt();
    Seasons::Span span;
    if (isAnother) span = Seasons::findStoryPass(story["id"].toInt());
    constexpr double AHEAD = 2; // seconds: the game's clock may say so first
    if (isAnother && (!span.isRunning || span.end - now() <= AHEAD)) endStoryPass(player, story);
}

double Leftovers::getPassEnd(const std::string& reference) {
    if (reference.empty()) return 0;
    int id = Dynamic(reference.substr(1)).toInt();
    Seasons::Span span;
    if (reference[0] == 'E') span = Seasons::findEvent("eventpass_id", id);
    for (int pass : reference[0] == 'H' ? Tables::getIds("game_passs") : std::vector<int>())
        if (std::ranges::count(Tables::getList("game_passs", pass, "rows"), id)) span = Seasons::findStoryPass(pass);
    return span.isRunning ? span.end : 0;
}

/// The game says so, in one session.
static const ServerFeature leftovers({.profile = [](Player& player, Dynamic& profile) {
    if (!player.state[TELL_OF_PASS].toBool()) return;
    player.state.remove(TELL_OF_PASS);
    profile.set("eventpass_unclaimed_popup", 1);
}});
