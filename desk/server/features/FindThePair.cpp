#include "base/Text.h"
#include "desk/server/Leftovers.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include <algorithm>
#include <random>

// Boards of hidden cards: each player has his own, laid out by his number. When all of its pairs are claimed, the next
// start of the game brings another, and so does the next week of cards.

namespace {

constexpr const char* GEMS = "2"; // among materials
constexpr int BOARD = 1;

int getColumns() { return Tables::getInt("playboards", BOARD, "columns"); }
int countCards() { return getColumns() * Tables::getInt("playboards", BOARD, "rows"); }

/// The card under each cell, row by row.
std::vector<int> layOut(Player& player) {
    std::vector<int> cards = Tables::getList("playboards", BOARD, "cards");
    std::minstd_rand dice(unsigned(Dynamic(player.id).toInt() * 31 + player.part("pairs")["round"].toInt() + 1));
    for (size_t i = cards.size(); i > 1; --i) std::swap(cards[i - 1], cards[dice() % i]);
    return cards;
}

int partnerOf(int card) { return Tables::getInt("playboards_cards", card, "pair_with"); }

bool isTurned(const Dynamic& turned, int card) {
    for (const Dynamic& one : turned.items())
        if (one["def_id"].toInt() == card) return true;
    return false;
}

/// What a card costs after so many.
void pay(Player& player, int turned) {
    std::vector<int> prices = Tables::getList("playboards", BOARD, "prices");
    Dynamic owned = player.part("goods")["material"];
    if (turned >= int(prices.size()) || !owned.has(GEMS)) return;
    int price = Tables::getInt("playboards_prices", prices[size_t(turned)], "gems");
    owned.set(GEMS, std::max(0, owned[GEMS].toInt() - price));
}

/// Pairs that he had found and not taken.
void payWhatIsLeft(Player& player, Leftovers& left) {
    const Dynamic board = player.part("pairs");
    if (!Seasons::isOver(player, Seasons::findWeek("find_the_pair"))) return;
    for (const Dynamic& card : board["unclaimed"].items())
        for (int row : Tables::getList("playboards_cards", card.toInt(), "rewards"))
            left.of(Leftovers::EVENT, 0, board["region"].toInt()).add("playboards_cards_rewards", row);
    board.remove("unclaimed");
}

} // namespace

static const ServerFeature findThePair({
    .profile =
        [](Player& player, Dynamic& profile) {
            Dynamic board = player.part("pairs");
            double week = Seasons::findWeek("find_the_pair").start;
            bool isDone = board["turned"].size() == countCards() && !board["unclaimed"].size();
            if (isDone || board["week"].toDouble(week) != week) {
                int round = board["round"].toInt() + 1;
                player.state.set("pairs", Dynamic::object({{"round", round}}));
                board = player.part("pairs");
            }
            board.set("week", week);
            if (!board.has("region")) board.set("region", std::max(1, profile["region"].toInt(1)));
            std::vector<std::string> unclaimed;
            for (const Dynamic& id : board["unclaimed"].items()) unclaimed.push_back(id.toText());
            profile.set(
                "find_the_pair",
                Dynamic::object({{"playboard_id", BOARD},
                                 {"flipped_cards", board["turned"].isArray() ? board["turned"] : Dynamic::array()},
                                 {"rewards_to_claim", join(unclaimed, ",")},
                                 {"region_id", board["region"]}}));
        },
    .ended = payWhatIsLeft,
    .actions = {{"find_the_pair_claim_reward",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     Dynamic board = player.part("pairs"), left = Dynamic::array();
                     for (const Dynamic& id : board["unclaimed"].items())
                         if (id.toInt() != task.number("card_def_id") &&
                             id.toInt() != partnerOf(task.number("card_def_id")))
                             left.push(id);
                     board.set("unclaimed", left);
                 }}},
    .calls = {{"find-the-pair/*/flip-card",
               [](Player& player, const ServerCall& call, Dynamic& reply) {
                   Dynamic board = player.part("pairs");
                   for (const char* list : {"turned", "unclaimed"})
                       if (!board.has(list)) board.set(list, Dynamic::array());
                   int row = call.body["row"].toInt(), column = call.body["column"].toInt();
                   if (row < 0 || column < 0 || column >= getColumns() || row * getColumns() + column >= countCards())
                       throw Refusal{"There is no such card", "DESK3"};
                   int card = layOut(player)[size_t(row * getColumns() + column)];
                   // An answer may get lost, and the card is asked for again: it is paid and found once.
                   if (!isTurned(board["turned"], card)) {
                       pay(player, board["turned"].size());
                       board["turned"].push(Dynamic::object({{"row", row}, {"column", column}, {"def_id", card}}));
                       if (isTurned(board["turned"], partnerOf(card))) board["unclaimed"].push(card);
                   }
                   bool found = false;
                   for (const Dynamic& id : board["unclaimed"].items()) found |= id.toInt() == card;
                   reply.set("records", Dynamic::object({{"def_id", card}, {"pair_found", found}}));
               }}},
});
