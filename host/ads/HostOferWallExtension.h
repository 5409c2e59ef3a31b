#pragma once
#include "host/ads/IOfferWallAdapter.h"
#include "host/services/IOfferWallExtension.h"
#include <functional>
#include <map>

/// The offer wall of whichever company the game names. It knows what each of them calls the game's placements, tells the
/// game why a wall didn't open, and reports what happens there. A company's own part is its adapter.
class HostOferWallExtension : public IOfferWallExtension {
public:
    /// Null: there is none for that company.
    using MakeAdapter = std::function<Ref<IOfferWallAdapter>(const std::string& provider, const std::string& playerId,
                                                             const std::string& environment)>;
    explicit HostOferWallExtension(MakeAdapter makeAdapter = chooseAdapter) : _makeAdapter(std::move(makeAdapter)) {}
    GCallback1<const std::string&> onShowFailed; // of the last show only

    void initService(const std::string& playerId, const std::string& provider, const std::string& environment) override;
    void initPlacement(const std::string& placement) override;
    void showOfferWall(const std::string& placement, const Callback<const std::string&>& callback = {}) override;
    void onApplicationRestart() override;
    std::string getProvider() const override { return _provider; }
    bool isEnabled() const override { return true; }
    bool isPromotionSupported() const override { return true; }
    bool isOfferWallReady() const override { return _adapter && _adapter->IsOfferWallAvailable(); }
    bool isPlacementReady(const std::string& placement) const override;

private:
    static Ref<IOfferWallAdapter> chooseAdapter(const std::string& provider, const std::string& playerId,
                                                const std::string& environment);
    std::string getProviderId(const std::string& placement) const; // "": the company has no such placement
    void onEventReceived(const OfferWallEvent& event);
    MakeAdapter _makeAdapter;
    Ref<IOfferWallAdapter> _adapter;
    std::string _provider;
    std::map<std::string, std::string> _placementIDs; // the game's, and the company's
    std::string _shown; // the game's placement from which it was opened last
};
