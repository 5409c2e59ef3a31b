#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include <algorithm>
#include <cmath>
#include <random>

/// The cooking event: what its mine yields, and what comes out of the sack. The numbers are those of `cooking_events.quarn`
/// and `cooking_events_items.quarn`.
namespace {

enum Kind { INGREDIENT, TROPHY, TICKET, GEMS, DEATH_TOKEN };
struct Item {
    int id, token;
    Kind kind;
    int limit, score;
};
constexpr Item ITEMS[] = {{1, 901, INGREDIENT, 8, 0},  {2, 902, INGREDIENT, 8, 0}, {3, 903, INGREDIENT, 6, 0},
                          {4, 904, INGREDIENT, 6, 0},  {5, 905, INGREDIENT, 5, 0}, {6, 906, INGREDIENT, 4, 0},
                          {7, 907, TROPHY, 3, 60},     {8, 908, TICKET, 6, 0},     {9, 909, GEMS, 5, 0},
                          {10, 910, DEATH_TOKEN, 9, 0}};
constexpr int MINE = 301;
constexpr int DEATH_TOKEN_STEP = 4, STEP_SCORE = 10, COMBO = 2, BONUS = 20, TILES_IN_ROW = 5;
constexpr double GROWTH = 1.4;

/// What the game tells of the player's tokens lies with his goods.
int owned(Player& player, const Item& item) {
    return player.part("goods")["token"][std::to_string(item.token)].toInt();
}

int random(int count) {
    static std::mt19937 numbers{std::random_device{}()};
    return int(numbers() % unsigned(std::max(1, count)));
}

int checkpointBonus(int row) {
    int bonus = BONUS;
    for (int i = 0; i < row; ++i) {
        int grown = int(bonus * GROWTH);
        bonus = grown / 10 * 10 + (grown % 10 < 5 ? 5 : 10);
    }
    return bonus;
}

void start(Player& player, const ServerTask&, Dynamic&) {
    Dynamic sack = Dynamic::object(), event = player.part("cooking");
    for (const Item& item : ITEMS)
        if (item.kind == INGREDIENT || item.kind == DEATH_TOKEN) sack.set(std::to_string(item.id), owned(player, item));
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
    int at = random(count);
    for (const std::string& id : game["sack"].keys()) {
        int amount = game["sack"][id].toInt();
        if ((at -= amount) >= 0) continue;
        game["sack"].set(id, amount - 1);
        int equal = game["drawn"][id].toInt() + 1, score = 0, tile = game["tile"].toInt();
        game["drawn"].set(id, equal);
        bool isDead = Dynamic(id).toInt() == 10;
        if (isDead) game.set("dead", game["dead"].toInt() + 1);
        else score = STEP_SCORE * int(std::pow(COMBO, equal - 1));
        if (tile % TILES_IN_ROW == TILES_IN_ROW - 1) score += checkpointBonus(tile / TILES_IN_ROW);
        if (game["dead"].toInt() >= 3) score = 0;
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
    game["sack"].set("10", game["sack"]["10"].toInt() + 1);
}

/// Three burnt pots spoil half of it.
void finish(Player& player, const ServerTask&, Dynamic&) {
    Dynamic event = player.part("cooking"), game = event["game"];
    if (!game.isObject()) return;
    int score = game["score"].toInt() / (game["dead"].toInt() >= 3 ? 2 : 1);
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
    if (task.number("loc_id") != MINE) return;
    Dynamic event = player.part("cooking");
    std::vector<const Item*> possible;
    for (const Item& item : ITEMS) {
        bool left =
            item.kind == TICKET ? event["claimed_tickets"].toInt() < item.limit : owned(player, item) < item.limit;
        for (int i = 0; left && item.kind != DEATH_TOKEN && i < (item.kind == INGREDIENT ? 4 : 1); ++i)
            possible.push_back(&item);
    }
    if (possible.empty()) return;
    const Item& won = *possible[size_t(random(int(possible.size())))];
    int finds = (event["death_token_progress"].toInt() + 1) % DEATH_TOKEN_STEP;
    event.set("death_token_progress", finds);
    if (won.kind == TROPHY) event.set("score", event["score"].toInt() + won.score);
    if (won.kind == TICKET) event.set("claimed_tickets", event["claimed_tickets"].toInt() + 1);
    // It is his from now on: the answer may get lost, and his game reports the same once he has collected it.
    give(player, "token", won.token, 1);
    if (won.kind == GEMS) give(player, "material", 2, Tables::getInt("cooking_events_items", won.id, "gems_amount"));
    player.commands.emplace_back("CookingEvent:ClaimCompletedMineReward",
                                 Dynamic::object({{"item_id", won.id}, {"death_token_progress", finds}}));
}

void claim(Player& player, const ServerTask& task, Dynamic&) {
    Dynamic event = player.part("cooking");
    std::string claimed = event["claimed_rewards"].toText();
    event.set("claimed_rewards", claimed + (claimed.empty() ? "" : ",") + task.text("level"));
}

void addProgress(Player& player, Dynamic& profile) {
    Dynamic event = player.part("cooking"),
            sent = Dynamic::object({{"has_game_in_progress", event["game"].isObject() ? 1 : 0}});
    for (const char* field : {"score", "last_cooking_game", "death_token_progress", "claimed_tickets"})
        sent.set(field, event[field].toInt());
    profile.set("cooking_event", sent.set("claimed_rewards", event["claimed_rewards"].toText()));
}

} // namespace

static const ServerFeature cooking({
    .profile = addProgress,
    .actions = {{"CookingEventGame:StartFree", start},
                {"CookingEventGame:StartUsingGems", start},
                {"CookingEventGame:StartUsingTicket", start},
                {"CookingEventGame:AddItem", draw},
                {"CookingEventGame:RemoveDeathToken", takeBack},
                {"CookingEventGame:EndGame", finish},
                {"CookingEvent:ClaimReward", claim},
                {"mine_done", dug}},
});
