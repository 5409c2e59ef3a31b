#include "client/AbstractGameObject.h"
#include "client/log/DWHEvents.h"
#include "host/ads/HostOferWallExtension.h"
#include "host/ads/IIronSourceWall.h"
#include "host/ads/TapJoyAdapter.h"
#include "host/services/DeviceLibraries.h"
#include <gtest/gtest.h>

namespace {

struct Wall : IOfferWallAdapter {
    std::string shown;
    std::string ProviderID() const override { return "RevU"; }
    bool IsOfferWallAvailable() const override { return true; }
    void InitPlacement(const std::string& placement) override { onEvent.dispatch({placement, "ready"}); }
    bool IsPlacementReady(const std::string&) const override { return true; }
    void ShowOfferWall(const std::string& placement) override {
        if (placement == "715" && !shown.empty()) throw std::runtime_error("no window");
        shown = placement;
    }
};

// One company has one number for all places in the game: the game must hear its own names.
TEST(HostOferWall, TellsTheGameItsOwnPlacesAndWhyAWallDidNotOpen) {
    std::vector<std::string> reports, ready, failures;
    Ref<AbstractGameObject> owner = make<AbstractGameObject>();
    DWHEvents::sender =
        bind(owner, [&](const std::string& event, const Dynamic& fields, const Callback<const Dynamic&>&) {
            reports.push_back(event + " " + fields["action"].toText() + " " + fields["placement"].toText());
        });
    Ref<Wall> wall = make<Wall>();
    Ref<HostOferWallExtension> walls = make<HostOferWallExtension>(
        [&](const std::string&, const std::string&, const std::string&) { return Ref<IOfferWallAdapter>(wall); });
    walls->onIsPlacementReady.add(bind(owner, [&](const std::string& placement) { ready.push_back(placement); }));
    walls->initService("7", "RevU", "dev");
    walls->initPlacement("gems_popup");
    EXPECT_EQ(ready.size(), 3u);

    auto failed = bind(owner, [&](const std::string& text) { failures.push_back(text); });
    walls->showOfferWall("wheel_of_fortune_popup", failed);
    EXPECT_EQ(wall->shown, "715");
    wall->onEvent.dispatch({"715", "requested"});
    wall->onEvent.dispatch({"715", "failed", 3});
    wall->onEvent.dispatch({"715", "failed", 3}); // a company that says it twice opens one popup
    EXPECT_EQ(failures, std::vector<std::string>{"Show offerwall failed. Error code: 3"});
    EXPECT_EQ(reports, (std::vector<std::string>{"offer_wall requested wheel_of_fortune_popup",
                                                 "offer_wall failed wheel_of_fortune_popup",
                                                 "offer_wall failed wheel_of_fortune_popup"}));
    walls->showOfferWall("nowhere", failed);
    EXPECT_EQ(failures.size(), 2u);
    walls->showOfferWall("wheel_of_fortune_popup", failed); // it breaks down
    EXPECT_EQ(failures.size(), 3u);
    DWHEvents::sender = {};
}

struct Tapjoy : ITapjoySdk {
    Listener* listener = nullptr;
    std::string shown;
    int requests = 0;
    bool hasContent = true, isLoaded = false;
    void setListener(Listener* value) override { listener = value; }
    void setUserConsent(bool) override {}
    void connect(const std::string&, const std::string&) override {}
    void setUserId(const std::string&) override {}
    void createPlacement(const std::string&) override {}
    void requestContent(const std::string&) override { ++requests; }
    bool isContentAvailable(const std::string&) const override { return hasContent; }
    bool isContentReady(const std::string&) const override { return isLoaded; }
    void showContent(const std::string& placement) override { shown = placement; }
};

// They are asked at each login, and as soon as he stands in the camp.
TEST(HostOferWall, KeepsNobodyOutWhenALibraryThrows) {
    struct BrokenTapjoy : Tapjoy {
        void connect(const std::string&, const std::string&) override { throw std::runtime_error("no such class"); }
        void setUserId(const std::string&) override { throw std::runtime_error("no such class"); }
    };
    struct BrokenNetwork : IIronSourceWall {
        void setListener(Listener*) override {}
        bool isOfferwallAvailable() const override { throw std::runtime_error("no such class"); }
        void showOfferwall(const std::string&) override {}
    };
    Ref<BrokenTapjoy> tapjoy = make<BrokenTapjoy>();
    DeviceLibraries::get().tapjoy = tapjoy;
    DeviceLibraries::get().ironSourceWall = make<BrokenNetwork>();
    Ref<HostOferWallExtension> walls = make<HostOferWallExtension>();
    for (const char* provider : {"Tapjoy", "IronSource"}) {
        walls->initService("7", provider, "dev");
        if (tapjoy->listener) tapjoy->listener->onConnectFailure(); // whoever it knows is still there
        walls->initPlacement("gems_popup");
        EXPECT_FALSE(walls->isPlacementReady("gems_popup"));
    }
    DeviceLibraries::get() = {};
}

// Whoever opens the wall before its content is there gets it when it comes, or hears why it doesn't.
TEST(TapJoyAdapter, KeepsNobodyWaitingForNothing) {
    Ref<Tapjoy> sdk = make<Tapjoy>();
    Ref<TapJoyAdapter> wall = make<TapJoyAdapter>(sdk, "7", "dev");
    std::string told;
    wall->onEvent.add(bind(wall, [&](const OfferWallEvent& event) {
        told += event.action + (event.errorCode ? std::to_string(event.errorCode) : "") + " ";
    }));
    auto open = [&] { wall->ShowOfferWall("gems_popup"); };
    auto take = [&] { return std::exchange(told, ""); };
    open();
    EXPECT_EQ(take(), "not_available1 ");
    sdk->listener->onConnectFailure();
    sdk->listener->onConnectSuccess();
    EXPECT_EQ(sdk->requests, 3);
    open();
    sdk->listener->onRequestFailure("gems_popup", "no network");
    EXPECT_EQ(take(), "requested not_available3 ");
    open(); // it is asked for again
    sdk->hasContent = false;
    sdk->listener->onRequestSuccess("gems_popup");
    EXPECT_EQ(take(), "requested not_available4 ");
    open();
    wall->InitPlacement("gems_popup"); // somebody else asks for it, too
    sdk->hasContent = sdk->isLoaded = true;
    sdk->listener->onContentReady("gems_popup");
    EXPECT_EQ(take(), "requested ready ");
    EXPECT_EQ(sdk->shown, "gems_popup");
    wall->ShowOfferWall("elsewhere");
    EXPECT_EQ(take(), "requested not_available2 ");
    wall->dispose();
    EXPECT_EQ(sdk->listener, nullptr);
    make<TapJoyAdapter>(sdk, "8", "dev"); // after a restart it is still connected
    EXPECT_EQ(sdk->requests, 9);
}

} // namespace
