#pragma once
#include "host/ads/IOfferWallAdapter.h"

/// The wall of RevU: a page in the browser, which is always there.
class RevUAdapter : public IOfferWallAdapter {
public:
    static inline std::string SITE; // "https://..", a setting of the build
    explicit RevUAdapter(const std::string& playerId) : _playerId(playerId) {}
    std::string ProviderID() const override { return "RevU"; }
    bool IsOfferWallAvailable() const override { return true; }
    void InitPlacement(const std::string&) override {}
    bool IsPlacementReady(const std::string&) const override { return true; }
    void ShowOfferWall(const std::string& placement) override;

private:
    std::string _playerId;
};
