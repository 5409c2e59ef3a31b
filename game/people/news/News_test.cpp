#include "client/storage/PersistentStorageService.h"
#include "client/testing/MemoryStorage.h"
#include "game/people/news/DirectMessagesManager.h"
#include <gtest/gtest.h>

/// How often a survey was offered lies on the device, in a form that older versions wrote too.
TEST(DirectMessages, CountsTheViewsOfEachMessage) {
    if (!PersistentStorage::isInitialized())
        PersistentStorage::init([](const std::string&) -> Ref<IPersistentStorage> { return make<MemoryStorage>(); });
    struct Case {
        const char* stored;
        int message, views;
        const char* then;
    };
    for (const Case& c :
         {Case{"12:3,7:1", 7, 1, "12:3,7:2"}, {"", 7, 0, "7:1"}, {"17:4", 7, 0, "17:4,7:1"}, {"7", 7, 0, "7:1"}}) {
        PersistentStorageService::instance().setString("direct_message_views", c.stored);
        EXPECT_EQ(DirectMessagesManager::getNumberOfViews(c.message), c.views) << c.stored;
        EXPECT_EQ(PersistentStorageService::instance().getString("direct_message_views"), c.stored);
        EXPECT_EQ(DirectMessagesManager::getNumberOfViews(c.message, true), c.views);
        EXPECT_EQ(PersistentStorageService::instance().getString("direct_message_views"), c.then);
    }
}
