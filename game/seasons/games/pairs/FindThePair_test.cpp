/*
 * Checks in which order a board lists what can be won, on small tables written in the test itself.
 * Seven pairs get one reward each for region 2, deliberately out of order, so the expected list
 * can only come from sorting.
 */
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/PlayboardLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include <gtest/gtest.h>

/// Cards 1 to 14, two and two. Each pair hides something else in region 2, and only coins in region 3.
TEST(Playboards, ListTheBestRewardsFirst) {
    Ref<LoadersManager> tables = make<LoadersManager>();
    tables->init(0);
    tables->getBuildingsLoader()->read("id|stamina_reg|max_stamina\n1|0|50\n2|1|0\n");
    tables->getUsablesLoader()->read("id|value\n1|10\n2|30\n");
    PlayboardLoaderCSV& boards = *tables->getPlayboardLoader();
    boards.read("id|cards|prices\n1|1,2,3,4,0,5,6,7,8,9,10,11,12,13,14|1\n");
    const char* rewards[] = {"5|material|100", "1|usable|2", "1|building|1", "9|token|3",
                             "2|building|1",   "2|usable|1", "9|token|8"};
    std::string cards = "id|pair_with|rewards\n", rows = "id|object_id|type|amount|region_id\n";
    for (int pair = 0; pair < 7; ++pair) {
        std::string first = std::to_string(pair * 2 + 1), second = std::to_string(pair * 2 + 2),
                    list = std::to_string(pair * 2 + 101) + "," + std::to_string(pair * 2 + 102);
        cards += first + "|" + second + "|" + list + "\n" + second + "|" + first + "|" + list + "\n";
        // Pair 1 is cards 3 and 4 with rewards 103 and 104: the first is a coin for region 3, the
        // second its usable for region 2.
        rows += std::to_string(pair * 2 + 101) + "|1|material|1|3\n" + std::to_string(pair * 2 + 102) + "|" +
                rewards[pair] + "|2\n";
    }
    boards.getCardsLoader()->read(cards);
    boards.getCardsLoader()->rewards().read(rows);

    // One card stands for each pair: buildings, usables, tokens, then material, even 100 of it.
    // Card 11 (value 30, once) precedes card 3 (value 10, twice).
    EXPECT_EQ(boards.getPossibleCards(1, 2, true), (std::vector{9, 5, 11, 3, 13, 7, 1}));
    // Without that flag both cards of a pair are listed; the 0 in the board's middle is no card.
    EXPECT_EQ(boards.getPossibleCards(1, 2, false).size(), 14u);
    EXPECT_EQ(boards.getCardsLoader()->getCardReward(3, 2)->type, "usable");
    EXPECT_FALSE(boards.getCardsLoader()->getCardReward(99, 2));
    tables->dispose();
}
