#include "game/people/notifications/PushNotificationsManager.h"
#include <gtest/gtest.h>

TEST(Notifications, oneReminderForWhatIsReadyAtNearlyTheSameTime) {
    using Times = std::vector<int>;
    EXPECT_EQ(PushNotificationsManager::removeSpamArrivals({1700, 1000, 1601, 1300}, 600), (Times{1000, 1601}));
    EXPECT_EQ(PushNotificationsManager::removeSpamArrivals({1000, 1600}, 600), (Times{1000}))
        << "just as long after the first is too soon";
    EXPECT_EQ(PushNotificationsManager::removeSpamArrivals({1700, 1000}, 0), (Times{1700, 1000}));
}
