#include "base/Lists.h"
#include "desk/server/Dice.h"
#include "desk/server/Leftovers.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "game/backend/records/CookingEventDefs.h"
#include "game/backend/records/ItemType.h"
#include <algorithm>
#include <cmath>

/// The cooking event: what its mine yields, and what comes out of the sack.
namespace {

constexpr int EVENT = 1, BURNT_POT = 10; // an item
constexpr const char *INGREDIENT = "ingredient", *TROPHY = "trophy", *TICKET = "ticket", *GEMS = "gems";

int number(const char* column) { return Tables::getInt("cooking_events", EVENT, column); }
int ofItem(int item, const char* column) { return Tables::getInt("cooking_events_items", item, column); }
std::string kindOf(int item) { return Tables::getText("cooking_events_items", item, "type"); }

/// What the game tells of the player's tokens lies with his goods.
int owned(Player& player, int item) {
    return player.part("goods")["token"][std::to_string(ofItem(item, "token_id"))].toInt();
}

/// From 0 up to, but without, that count. Each draw has its number, which outlives the event.
int random(Player& player, int count) {
    Dynamic chance = player.part("cooking_chance");
    int number = chance["draws"].toInt() + 1;
    chance.set("draws", number);
    std::minstd_rand dice = makeDice(player, number);
    return std::uniform_int_distribution(0, std::max(1, count) - 1)(dice);
}

int checkpointBonus(int row) {
    double growth = Dynamic(Tables::getText("cooking_events", EVENT, "game_coefficient")).toDouble();
    return CookingEventDef{.checkpointRewardScore = number("game_reward_score"), .rewardCoefficient = growth}
        .getCheckpointBonus(row);
}

void start(Player& player, const ServerTask&, Dynamic&) {
    Dynamic sack = Dynamic::object(), event = player.part("cooking");
    for (int item : Tables::getList("cooking_events", EVENT, "items"))
        if (item == BURNT_POT || kindOf(item) == INGREDIENT) sack.set(std::to_string(item), owned(player, item));
    event
        .set("game",
             Dynamic::object({{"sack", sack}, {"drawn", Dynamic::object()}, {"score", 0}, {"tile", 0}, {"dead", 0}}))
        .set("last_cooking_game", std::floor(ServerClock::utcSeconds()));
    player.commands.emplace_back("CookingEventGame:Start", Dynamic::object({{"items", sack.toJson()}}));
}

/// The first of a kind counts ten, each further one twice as much. The last tile of a row has a bonus.
void draw(Player& player, const ServerTask&, Dynamic&) {
    Dynamic game = player.part("cooking")["game"];
    if (!game.isObject()) throw Refusal{"Nobody cooks", "DESK3"};
    int count = 0;
    for (const std::string& id : game["sack"].keys()) count += game["sack"][id].toInt();
    if (count < 1) throw Refusal{"The sack is empty", "DESK3"};
    int at = random(player, count);
    for (const std::string& id : game["sack"].keys()) {
        int amount = game["sack"][id].toInt();
        if ((at -= amount) >= 0) continue;
        game["sack"].set(id, amount - 1);
        int equal = game["drawn"][id].toInt() + 1, score = 0, tile = game["tile"].toInt();
        game["drawn"].set(id, equal);
        int item = Dynamic(id).toInt();
        constexpr int COLUMNS = CookingEventDef::TILES_IN_ROW;
        if (item == BURNT_POT) game.set("dead", game["dead"].toInt() + 1);
        else score = number("game_reward_step") * int(std::pow(ofItem(item, "coefficient"), equal - 1));
        if (tile % COLUMNS == COLUMNS - 1) score += checkpointBonus(tile / COLUMNS);
        if (game["dead"].toInt() >= number("max_death_tokens")) score = 0;
        else game.set("tile", tile + 1);
        game.set("score", game["score"].toInt() + score);
        player.commands.emplace_back(
            "CookingEventGame:AddItem",
            Dynamic::object({{"item_id", Dynamic(id).toInt()}, {"item_score", score}, {"game_score", game["score"]}}));
        return;
    }
}

void takeBack(Player& player, const ServerTask&, Dynamic&) {
    Dynamic game = player.part("cooking")["game"];
    if (!game.isObject()) return;
    game.set("dead", game["dead"].toInt() - 1);
    const std::string pot = std::to_string(BURNT_POT);
    game["sack"].set(pot, game["sack"][pot].toInt() + 1);
}

/// Three burnt pots spoil half of it.
void finish(Player& player, const ServerTask&, Dynamic&) {
    Dynamic event = player.part("cooking"), game = event["game"];
    if (!game.isObject()) return;
    int score = game["score"].toInt() / (game["dead"].toInt() >= number("max_death_tokens") ? 2 : 1);
    event.set("score", event["score"].toInt() + score).set("game", Dynamic());
    player.commands.emplace_back("CookingEventGame:AddGameScore",
                                 Dynamic::object({{"game_score", score}, {"total_score", event["score"]}}));
}

void give(Player& player, const char* type, int id, int amount) {
    Dynamic goods = player.part("goods");
    if (!goods.has(type)) goods.set(type, Dynamic::object());
    std::string key = std::to_string(id);
    goods[type].set(key, goods[type][key].toInt() + amount);
}

void dug(Player& player, const ServerTask& task, Dynamic&) {
    if (!contains(Seasons::getMines(Seasons::findEvent("cooking_event_id", EVENT).id), task.number("loc_id"))) return;
    Dynamic event = player.part("cooking");
    std::vector<int> possible;
    for (int item : Tables::getList("cooking_events", EVENT, "items")) {
        int had = kindOf(item) == TICKET ? event["claimed_tickets"].toInt() : owned(player, item);
        bool isLeft = item != BURNT_POT && had < ofItem(item, "limit");
        possible.insert(possible.end(), !isLeft ? 0u : kindOf(item) == INGREDIENT ? 4u : 1u, item);
    }
    if (possible.empty()) return;
    const int won = possible[size_t(random(player, int(possible.size())))];
    int finds = (event["death_token_progress"].toInt() + 1) % number("death_token_step");
    event.set("death_token_progress", finds);
    if (kindOf(won) == TROPHY) event.set("score", event["score"].toInt() + ofItem(won, "score"));
    if (kindOf(won) == TICKET) event.set("claimed_tickets", event["claimed_tickets"].toInt() + 1);
    // It is his from now on: the answer may get lost, and his game reports the same once he has collected it.
    give(player, "token", ofItem(won, "token_id"), 1);
    if (kindOf(won) == GEMS) give(player, "material", ItemId::ITEM_GEM, ofItem(won, "gems_amount"));
    player.commands.emplace_back("CookingEvent:ClaimCompletedMineReward",
                                 Dynamic::object({{"item_id", won}, {"death_token_progress", finds}}));
}

void claim(Player& player, const ServerTask& task, Dynamic&) {
    Dynamic event = player.part("cooking");
    std::string claimed = event["claimed_rewards"].toText();
    event.set("claimed_rewards", claimed + (claimed.empty() ? "" : ",") + task.text("level"));
}

void payWhatIsLeft(Player& player, Leftovers& left) {
    const Dynamic record = player.part("cooking"), game = record["game"];
    Seasons::Span span = Seasons::findEvent("cooking_event_id", EVENT);
    if (!Seasons::isOver(player, span) || !record.size()) return;
    // Nobody has stopped his last game: it counts as it stands.
    int score =
        record["score"].toInt() + game["score"].toInt() / (game["dead"].toInt() >= number("max_death_tokens") ? 2 : 1);
    auto pay = [&](int level, int) {
        if (Leftovers::count(record["claimed_rewards"], Tables::getInt("cooking_events_levels", level, "level_id")))
            return;
        for (int row : Tables::getList("cooking_events_levels", level, "rewards"))
            left.of(Leftovers::COOK_OFF, span.id).add("cooking_events_levels_rewards", row);
    };
    Leftovers::forReached("cooking_events_levels", Tables::getList("cooking_events", EVENT, "levels"), "score_req",
                          score, pay);
    player.state.set("cooking", Dynamic::object());
}

/// The login ends a game that was left. Who has drawn nothing yet hasn't cooked: what he has paid starts the next one.
void addProgress(Player& player, Dynamic& profile) {
    Dynamic event = player.part("cooking");
    if (event["game"].isObject() && event["game"]["drawn"].keys().empty())
        event.set("game", Dynamic()).set("last_cooking_game", 0);
    Dynamic sent = Dynamic::object({{"has_game_in_progress", event["game"].isObject() ? 1 : 0}});
    for (const char* field : {"score", "last_cooking_game", "death_token_progress", "claimed_tickets"})
        sent.set(field, event[field].toInt());
    profile.set("cooking_event", sent.set("claimed_rewards", event["claimed_rewards"].toText()));
}

} // namespace

static const ServerFeature cooking({
    .profile = addProgress,
    .ended = payWhatIsLeft,
    .actions = {{"CookingEventGame:StartFree", start},
                {"CookingEventGame:StartUsingGems", start},
                {"CookingEventGame:StartUsingTicket", start},
                {"CookingEventGame:AddItem", draw},
                {"CookingEventGame:RemoveDeathToken", takeBack},
                {"CookingEventGame:EndGame", finish},
                {"CookingEvent:ClaimReward", claim},
                {"mine_done", dug}},
});
