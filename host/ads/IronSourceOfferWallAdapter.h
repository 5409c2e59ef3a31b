#pragma once
#include "host/ads/IIronSourceWall.h"
#include "host/ads/IOfferWallAdapter.h"
#include <set>

/// The wall of the advertising network. It is there for all places of the game, or for none.
class IronSourceOfferWallAdapter : public IOfferWallAdapter, public IIronSourceWall::Listener {
public:
    explicit IronSourceOfferWallAdapter(Ref<IIronSourceWall> sdk);
    std::string ProviderID() const override { return "IronSource"; }
    bool IsOfferWallAvailable() const override { return _sdk->isOfferwallAvailable(); }
    void InitPlacement(const std::string& placement) override { _awaited.insert(placement); }
    bool IsPlacementReady(const std::string&) const override { return IsOfferWallAvailable(); }
    void ShowOfferWall(const std::string& placement) override;

protected:
    void onDispose() override;

private:
    void onOfferwallOpened() override { onEvent.dispatch({_placement, "opened"}); }
    void onOfferwallClosed() override { onEvent.dispatch({_placement, "closed"}); }
    void onOfferwallAvailable(bool isAvailable) override;
    void onOfferwallShowFailed(int code, const std::string& description) override;
    Ref<IIronSourceWall> _sdk;
    std::set<std::string> _awaited; // who wants to know when it comes
    std::string _placement; // where it was opened last
};
