#pragma once
#include "game/screens/AbstractPopup.h"
#include "host/ads/IOfferWallAdapter.h"
#include <functional>
#include <set>

/// The sponsors of the desk: a board with three small jobs, each done by a tap, once a day. They tell the game server,
/// which prepares the gems. They stand in for any company.
class SimulatedOfferWall : public IOfferWallAdapter {
public:
    using Pay = std::function<void(const std::string& rewardId, int gems)>;
    SimulatedOfferWall(const std::string& provider, Pay pay) : _provider(provider), _pay(std::move(pay)) {}
    std::string ProviderID() const override { return _provider; }
    bool IsOfferWallAvailable() const override { return true; }
    void InitPlacement(const std::string& placement) override;
    bool IsPlacementReady(const std::string& placement) const override { return _prepared.contains(placement); }
    void ShowOfferWall(const std::string& placement) override;
    void boardClosed() { onEvent.dispatch({_shown, "closed"}); }

    static constexpr int JOBS = 3, GEMS[JOBS] = {2, 4, 6};
    int getGems(int job) const; // more while a promotion runs
    bool isDone(int job) const; // today
    void doJob(int job);

private:
    std::string _provider;
    Pay _pay;
    std::set<std::string> _prepared; // placements
    std::string _shown;
};

/// The board.
class OfferWallBoard : public AbstractPopup {
public:
    void hide() override;
    void jobMouseUp_handler(const GMouseInput& input);
    void cancelMouseUp_handler(const GMouseInput& input);

protected:
    void show_protected() override;

private:
    void refresh();
};
