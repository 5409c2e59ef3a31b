#pragma once
#include "host/ads/IOfferWallAdapter.h"
#include "host/ads/ITapjoySdk.h"
#include <map>

/// The wall of Tapjoy. Each place of the game has a content of its own, which is fetched ahead; who opens the wall
/// earlier gets it as soon as it is there.
class TapJoyAdapter : public IOfferWallAdapter, public ITapjoySdk::Listener {
public:
    static inline std::string SDK_KEY_LIVE, SDK_KEY_DEV; // settings of a build
    TapJoyAdapter(Ref<ITapjoySdk> sdk, const std::string& playerId, const std::string& environment);
    std::string ProviderID() const override { return "Tapjoy"; }
    bool IsOfferWallAvailable() const override { return _isConnected; }
    void InitPlacement(const std::string& placement) override;
    bool IsPlacementReady(const std::string& placement) const override;
    void ShowOfferWall(const std::string& placement) override;

protected:
    void onDispose() override;

private:
    struct PlacementData {
        bool Requesting = false;
        bool ShowRequested = false; // somebody waits in front of it
    };
    void requestContent(const std::string& placement, bool isShown);
    void onConnectSuccess() override;
    void onConnectFailure() override;
    void onRequestSuccess(const std::string& placement) override;
    void onRequestFailure(const std::string& placement, const std::string& error) override;
    void onContentReady(const std::string& placement) override;
    void onContentShown(const std::string& placement) override { onEvent.dispatch({placement, "opened"}); }
    void onContentDismissed(const std::string& placement) override;

    Ref<ITapjoySdk> _sdk;
    std::map<std::string, PlacementData> _placements;
    static inline bool _isConnected = false; // the library, and so the process
};
