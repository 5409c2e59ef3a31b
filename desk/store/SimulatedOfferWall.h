#pragma once
#include "game/screens/AbstractPopup.h"
#include "host/services/IOfferWallExtension.h"
#include <functional>
#include <set>

/// The sponsors of the desk: a board with three small jobs, each done by a tap, once a day. They tell the game server,
/// which prepares the gems.
class SimulatedOfferWall : public IOfferWallExtension {
public:
    using Pay = std::function<void(const std::string& rewardId, int gems)>;
    explicit SimulatedOfferWall(Pay pay) : _pay(std::move(pay)) {}
    void initService(const std::string&, const std::string& provider, const std::string&) override {
        _provider = provider;
    }
    void initPlacement(const std::string& placement) override {
        _prepared.insert(placement);
        onIsPlacementReady.dispatch(placement);
    }
    void showOfferWall(const std::string& placement, const Callback<const std::string&>& failed) override;
    void onApplicationRestart() override {}
    std::string getProvider() const override { return _provider; }
    bool isEnabled() const override { return true; }
    bool isPromotionSupported() const override { return true; }
    bool isOfferWallReady() const override { return !_provider.empty(); }
    bool isPlacementReady(const std::string& placement) const override {
        return isOfferWallReady() && _prepared.contains(placement);
    }

    static constexpr int JOBS = 3, GEMS[JOBS] = {2, 4, 6};
    int getGems(int job) const;                            // more while a promotion runs
    bool isDone(int job) const;                            // today
    void doJob(int job);

private:
    Pay _pay;
    std::string _provider;
    std::set<std::string> _prepared;                       // placements
};

/// The board.
class OfferWallBoard : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void jobMouseUp_handler(const GMouseInput& input);
    void cancelMouseUp_handler(const GMouseInput& input);

protected:
    void show_protected() override;

private:
    void refresh();
};
