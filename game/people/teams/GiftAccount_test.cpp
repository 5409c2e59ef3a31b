#include "game/people/teams/GiftAccount.h"
#include <gtest/gtest.h>

namespace {

const std::string WOOD = "material";
constexpr int ID = 5;

TEST(GiftAccount, anOldAnswerDoesNotBringBackWhatWasTaken) {
    GiftAccount account;
    int early = account.now();
    EXPECT_EQ(account.restOfList(WOOD, ID, 40, early), 40);
    account.take(WOOD, ID, 40, true);
    int onItsWay = account.now();
    account.confirm();
    int late = account.now();
    EXPECT_EQ(account.restOfList(WOOD, ID, 40, early), 0) << "asked before it was taken";
    EXPECT_EQ(account.restOfList(WOOD, ID, 60, onItsWay), 20) << "the server may not have known yet; 20 are new";
    EXPECT_EQ(account.restOfList(WOOD, ID, 40, late), 40) << "another gift, as large as the first";
    EXPECT_EQ(account.restOfList(WOOD, ID + 1, 40, early), 40) << "of another kind";
}

TEST(GiftAccount, whatWasListedIsNotCountedAgainAsProgress) {
    GiftAccount account;
    account.take(WOOD, ID, 40, true);
    int asked = account.now();
    EXPECT_EQ(account.restOfProgress(WOOD, ID, 50), 10) << "10 came since";
    EXPECT_EQ(account.restOfProgress(WOOD, ID, 20), 20) << "each is taken off once";
    account.take(WOOD, ID, 30, true);
    account.readProgress(asked);
    EXPECT_EQ(account.restOfProgress(WOOD, ID, 30), 0) << "that answer was older than the gift";
    account.take(WOOD, ID, 30, true);
    account.readProgress(account.now());
    EXPECT_EQ(account.restOfProgress(WOOD, ID, 30), 30) << "the progress had told of it, and goes on";
}

TEST(GiftAccount, whatWasTakenFromTheProgressIsNotListedAgain) {
    GiftAccount account;
    int asked = account.now();
    account.take(WOOD, ID, 10, false);
    EXPECT_EQ(account.restOfList(WOOD, ID, 10, asked), 0);
    EXPECT_EQ(account.restOfProgress(WOOD, ID, 10), 10);
}

} // namespace
