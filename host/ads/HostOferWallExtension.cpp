#include "host/ads/HostOferWallExtension.h"
#include "base/Numbers.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "host/ads/IronSourceOfferWallAdapter.h"
#include "host/ads/RevUAdapter.h"
#include "host/ads/TapJoyAdapter.h"
#include "host/services/DeviceLibraries.h"
#include <exception>

namespace {

constexpr const char* NAME = "HostOferWallExtension";
constexpr const char* PLACEMENTS[] = {"gems_popup", "wheel_of_fortune_popup", "camp_offerwall_npc"};

/// Two of the companies use the game's names, the third has numbers.
std::map<std::string, std::string> getPlacementIds(const std::string& provider, bool isLive) {
    std::map<std::string, std::string> ids;
    if (provider == "IronSource" || provider == "Tapjoy")
        for (const char* placement : PLACEMENTS) ids[placement] = placement;
    else if (provider == "RevU")
        for (const char* placement : PLACEMENTS) ids[placement] = isLive ? "691" : "715";
    return ids;
}

} // namespace

void HostOferWallExtension::initService(const std::string& playerId, const std::string& provider,
                                        const std::string& environment) {
    _provider = provider;
    _placementIDs = getPlacementIds(provider, environment == "live");
    onApplicationRestart(); // a company's library tells only one of them
    DeviceLibraries::use(NAME, [&] { _adapter = _makeAdapter(provider, playerId, environment); });
    if (_adapter) _adapter->onEvent.add(bind(this, &HostOferWallExtension::onEventReceived));
}

Ref<IOfferWallAdapter> HostOferWallExtension::chooseAdapter(const std::string& provider, const std::string& playerId,
                                                            const std::string& environment) {
    const DeviceLibraries& libraries = DeviceLibraries::get();
    if (provider == "IronSource" && libraries.ironSourceWall)
        return make<IronSourceOfferWallAdapter>(libraries.ironSourceWall);
    if (provider == "Tapjoy" && libraries.tapjoy) return make<TapJoyAdapter>(libraries.tapjoy, playerId, environment);
    if (provider == "RevU" && !RevUAdapter::SITE.empty()) return make<RevUAdapter>(playerId);
    return nullptr;
}

void HostOferWallExtension::onApplicationRestart() {
    if (_adapter) std::exchange(_adapter, nullptr)->dispose();
}

std::string HostOferWallExtension::getProviderId(const std::string& placement) const {
    auto found = _placementIDs.find(placement);
    return found == _placementIDs.end() ? "" : found->second;
}

void HostOferWallExtension::initPlacement(const std::string& placement) {
    std::string id = getProviderId(placement);
    if (_adapter && !id.empty()) DeviceLibraries::use(NAME, [&] { _adapter->InitPlacement(id); });
    else
        MurroError::warning("HostOferWallExtension.initPlacement",
                            "Missing placement ID for " + _provider + " " + placement);
}

bool HostOferWallExtension::isPlacementReady(const std::string& placement) const {
    std::string id = getProviderId(placement);
    bool isReady = false;
    if (_adapter && !id.empty()) DeviceLibraries::use(NAME, [&] { isReady = _adapter->IsPlacementReady(id); });
    return isReady;
}

void HostOferWallExtension::showOfferWall(const std::string& placement, const Callback<const std::string&>& callback) {
    onShowFailed.removeAll();
    if (callback) onShowFailed.addOnce(callback);
    std::string id = getProviderId(placement);
    if (!_adapter || id.empty()) {
        MurroError::warning("HostOferWallExtension.showOfferWall",
                            "showOfferWall - Missing placement ID for " + _provider + " " + placement);
        return onShowFailed.dispatch("not available");
    }
    _shown = placement;
    try {
        _adapter->ShowOfferWall(id);
    } catch (const std::exception& error) {
        MurroError::warning("HostOferWallExtension.showOfferWall",
                            "showOfferWall - crash  " + _provider + " " + placement + " error: " + error.what());
        onShowFailed.dispatch("not available");
    }
}

void HostOferWallExtension::onEventReceived(const OfferWallEvent& event) {
    if (event.action == "ready") {
        onIsReady.dispatch();
        for (const auto& [placement, id] : std::map(_placementIDs))
            if (id == event.placement) onIsPlacementReady.dispatch(placement);
        return;
    }
    if (event.action == "not_available") {
        MurroError::warning("HostOferWallExtension",
                            "Offerwal [provider: " + _provider + ", placement: " + event.placement +
                                "] not available, error :" + formatNumber(event.errorCode) + " " + event.error);
        return onShowFailed.dispatch("not available");
    }
    if (event.action == "failed")
        onShowFailed.dispatch("Show offerwall failed. Error code: " + formatNumber(event.errorCode));
    DWHEvents::sendEventOfferWall(event.action, {_shown, event.action, _provider, event.errorCode});
}
