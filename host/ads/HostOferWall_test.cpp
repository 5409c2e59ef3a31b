#include "client/AbstractGameObject.h"
#include "client/log/DWHEvents.h"
#include "host/ads/HostOferWallExtension.h"
#include <gtest/gtest.h>

namespace {

struct Wall : IOfferWallAdapter {
    std::string shown;
    std::string ProviderID() const override { return "RevU"; }
    bool IsOfferWallAvailable() const override { return true; }
    void InitPlacement(const std::string& placement) override { onEvent.dispatch({placement, "ready"}); }
    bool IsPlacementReady(const std::string&) const override { return true; }
    void ShowOfferWall(const std::string& placement) override { shown = placement; }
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
    DWHEvents::sender = {};
}

} // namespace
