#include "client/AbstractGameObject.h"
#include "host/ads/HostVideoRewardsExtension.h"
#include "host/ads/IronsourceAdImpression.h"
#include <gtest/gtest.h>

namespace {

/// Takes down what it is told, and tells what the test wants.
struct Network : IAdMediationSdk {
    std::vector<std::string> told;
    Listener* listener = nullptr;
    bool isLoaded = false, hasFilm = false, isBroken = false;
    void setListener(Listener* value) override { listener = value; }
    void setUserId(const std::string& playerId) override { told.push_back("user " + playerId); }
    void setSegment(const std::string& name) override { told.push_back("segment " + name); }
    void init(const std::string& appKey) override {
        if (isBroken) throw std::runtime_error("no such class");
        told.push_back("init " + appKey);
    }
    void setConsent(bool value) override { told.push_back(value ? "consent" : "no consent"); }
    void onApplicationPause(bool isPaused) override { told.push_back(isPaused ? "pause" : "resume"); }
    bool isShowing() const override { return false; }
    bool isRewardedVideoAvailable() const override { return hasFilm; }
    void showRewardedVideo(const std::string& placement) override { told.push_back("show " + placement); }
    bool isRewardedVideoPlacementCapped(const std::string&) const override { return true; }
    void loadInterstitial() override { told.push_back("load"); }
    bool isInterstitialReady() const override { return isLoaded; }
    void showInterstitial(const std::string& placement) override { told.push_back("show " + placement); }
    bool isInterstitialPlacementCapped(const std::string&) const override { return true; }
    std::vector<std::string> take() { return std::exchange(told, {}); }
};

struct Analytics : IAnalyticsSdk {
    std::string events;
    void setUserId(const std::string&) override {}
    void logEvent(const std::string& name, const Dynamic& parameters) override { events += name + parameters.toJson(); }
};

using Lines = std::vector<std::string>;

TEST(HostVideoRewards, StartsTheNetworkOnceInAProcessAndListensAnewInEachSession) {
    HostVideoRewardsExtension::ANDROID_APP_KEY = "0a1b2c3d";
    Ref<Network> network = make<Network>();
    Ref<Analytics> analytics = make<Analytics>();
    Ref<HostVideoRewardsExtension> films =
        make<HostVideoRewardsExtension>(network, make<IronsourceAdImpression>(analytics));
    films->setActive(false);
    films->loadInterstitials();
    films->showInterstitial("early");
    EXPECT_EQ(network->take(), Lines{}); // before the start only films are the network's business
    EXPECT_FALSE(films->isInitialized() || films->isVideoAvailable() || films->isInterstitialPlacementCapped("x"));
    EXPECT_TRUE(films->isRewardedVideoPlacementCapped("x"));

    network->isBroken = true; // keeps nobody from playing
    films->initService("7", "whales");
    network->take();
    network->isBroken = false;
    films->initService("7", "whales");
    EXPECT_EQ(network->take(), (Lines{"user 7", "segment whales", "init 0a1b2c3d", "consent"}));
    films->initService("7", "whales");
    EXPECT_EQ(network->take(), Lines{});
    films->disposeService();
    EXPECT_EQ(network->listener, nullptr);
    network->hasFilm = true; // it says so while nobody listens
    films->initService("8", "");
    EXPECT_TRUE(films->isVideoAvailable());
    network->listener->onRewardedVideoAvailabilityChanged(false);
    films->initService("7", ""); // and the first one again
    EXPECT_EQ(network->take(), (Lines{"user 8", "user 7"}));
    network->onImpression.dispatch({.adNetwork = "net", .adUnit = "unit", .instanceName = "film", .revenue = {}});
    EXPECT_EQ(analytics->events, R"(ad_impression{"ad_platform":"ironSource","ad_source":"net","ad_unit_name":"unit",)"
                                 R"("ad_format":"film","currency":"USD","value":0})");

    films->loadInterstitials();
    network->isLoaded = true;
    films->loadInterstitials();
    EXPECT_EQ(network->take(), Lines{"load"});

    // What the network tells
    Ref<AbstractGameObject> owner = make<AbstractGameObject>();
    int changes = 0, failures = 0;
    films->videoAvailabilityChangeSignal.add(bind(owner, [&] { ++changes; }));
    films->onVideoShowFailSignal.add(bind(owner, [&](const std::string&) { ++failures; }));
    auto fail = [&](const std::string& description) {
        IAdMediationSdk::Error error{509, description};
        network->listener->onRewardedVideoAdShowFailed(&error);
        return films->isVideoAvailable();
    };
    network->listener->onRewardedVideoAvailabilityChanged(true);
    network->listener->onRewardedVideoAvailabilityChanged(true);
    EXPECT_EQ(changes, 1);
    EXPECT_TRUE(fail("The connection broke"));
    EXPECT_FALSE(fail("Server says: NO ADS to show"));
    network->listener->onRewardedVideoAdShowFailed(nullptr);
    EXPECT_EQ(failures, 3);
    EXPECT_EQ(changes, 1); // who offers films asks before he shows one
    int rewarded = 0, unpaid = 0;
    films->onVideoRewardedSignal.add(bind(owner, [&](const std::string&) {
        EXPECT_EQ(films->rewardedPlacement, "no_energy");
        ++rewarded;
    }));
    films->onVideoRewardedFailSignal.add(bind(owner, [&](const std::string&) { ++unpaid; }));
    IAdMediationSdk::Placement placement{"no_energy", "film", 1};
    network->listener->onRewardedVideoAdRewarded(&placement);
    network->listener->onRewardedVideoAdRewarded(nullptr);
    EXPECT_EQ(rewarded * 10 + unpaid, 11);
}

} // namespace
