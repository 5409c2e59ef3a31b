#include "engine/Engine.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/screens/loading/ILoadingSnapshot.h"
#include "game/screens/loading/LoadingProgressCounterManager.h"
#include <gtest/gtest.h>

namespace {

struct Progress : testing::Test {
    Ref<LoadingProgressCounterManager> counter = make<LoadingProgressCounterManager>();
    std::string told;
    Progress() {
        counter->onProgress.add(bind([this](double value, const std::string& step) {
            told += step + " " + std::to_string(int(value * 100 + 0.5)) + ";";
        }));
        counter->addProgress("a", 28);
        counter->addProgress("b", 40);
        counter->addProgress("end", 99);
    }
    ~Progress() override { Engine::instance().disposeAll(); }
};

TEST_F(Progress, ComesNearTheStepsTargetAndNeverPassesIt) {
    counter->setStep("a");
    counter->setProgressCurrentValue(20);
    counter->update(16);
    EXPECT_NEAR(counter->getProgressCurrentValue(), 20.064, 1e-9);
    counter->setProgressCurrentValue(29);
    EXPECT_LT(counter->getProgressCurrentValue(), 21);
    counter->setStep("a");
    counter->setStep("b");
    EXPECT_EQ(told, "a 2000;a 2006;a 2800;");
    counter->setStep("unknown");
    EXPECT_EQ(counter->getProgressCurrentValue(), 40);
    counter->update(1000);
    EXPECT_EQ(counter->getProgressCurrentValue(), 40);
}

TEST_F(Progress, RunsToTheEndOnceAndCallsBackHoweverOftenItIsAsked) {
    int finished = 0;
    auto finish = [&] { counter->finish(bind([&] { ++finished; })); };
    counter->setStep("a");
    finish();
    finish(); // another screen was shown meanwhile
    for (int i = 0; i < 40; ++i) Engine::instance().frame(20);
    EXPECT_EQ(finished, 2);
    EXPECT_TRUE(told.ends_with("end 10000;")) << told;
    EXPECT_FALSE(counter->isActive());
    finish();
    EXPECT_EQ(finished, 2);
    for (int i = 0; i < 10; ++i) Engine::instance().frame(20);
    EXPECT_EQ(finished, 3);
}

TEST(LoadingSnapshot, IsAnEmptyPictureUnlessToldOtherwise) {
    GNode* made = nullptr;
    LoadingSnapshotFactory::createLoadingSnapshot()->createSnapshot(nullptr, bind([&](GNode* node) { made = node; }));
    EXPECT_TRUE(made);
}

} // namespace
