/*
 * Fetches content for a fixed set of placements ahead and shows it on demand. Once connected, it
 * creates and requests them; Tapjoy's answers then settle the records in `_placements`, which say
 * whether a request is on its way and whether somebody waits for it. The connection belongs to the
 * process, the records to the adapter.
 */
#include "host/ads/TapJoyAdapter.h"
#include "engine/GDebug.h"
#include "host/services/DeviceLibraries.h"
#include <utility>

TapJoyAdapter::TapJoyAdapter(Ref<ITapjoySdk> sdk, const std::string& playerId, const std::string& environment)
    : _sdk(sdk) {
    _sdk->setListener(this);
    DeviceLibraries::use("TapJoyAdapter", [&] { // here, since it knows its listener by now
        // connect() may run once in a process. A later adapter only passes its player on and plays
        // the success through itself, since its own `_placements` is still empty.
        if (_isConnected) {
            _sdk->setUserId(playerId);
            onConnectSuccess();
        } else {
            _sdk->setUserConsent(true);
            _sdk->connect(environment == "dev" ? SDK_KEY_DEV : SDK_KEY_LIVE, playerId);
        }
    });
}

void TapJoyAdapter::onConnectSuccess() {
    _isConnected = true;
    for (const char* placement : {"gems_popup", "wheel_of_fortune_popup", "camp_offerwall_npc"}) {
        if (_placements.contains(placement)) continue;
        DeviceLibraries::use("TapJoyAdapter", [&] {
            _sdk->createPlacement(placement);
            requestContent(placement, false);
        });
    }
}

void TapJoyAdapter::onConnectFailure() { GDebug::warning("TapjoyAdapter: Handle Connect Failure"); }

void TapJoyAdapter::requestContent(const std::string& placement, bool isShown) {
    GDebug::info("TapjoyAdapter: request content " + placement);
    // Written before the call, so an answer that comes from inside it finds its record.
    _placements[placement] = {true, isShown};
    _sdk->requestContent(placement);
}

void TapJoyAdapter::InitPlacement(const std::string& placement) {
    if (!_isConnected || IsPlacementReady(placement)) return;
    auto found = _placements.find(placement);
    if (found != _placements.end()) requestContent(placement, found->second.ShowRequested); // who waits, waits on
    else GDebug::warning("TapjoyAdapter: init placement: not found: " + placement);
}

bool TapJoyAdapter::IsPlacementReady(const std::string& placement) const {
    return _placements.contains(placement) && _sdk->isContentAvailable(placement) && _sdk->isContentReady(placement);
}

void TapJoyAdapter::ShowOfferWall(const std::string& placement) {
    if (!_isConnected) return onEvent.dispatch({placement, "not_available", 1, "not connected"});
    onEvent.dispatch({placement, "requested"});
    auto found = _placements.find(placement);
    if (found == _placements.end())
        return onEvent.dispatch({placement, "not_available", 2, "placement is not created"});
    // Ready content is shown at once; content on its way only gets the mark that onContentReady
    // reads; after a failed or empty request a new one starts with the mark set.
    if (IsPlacementReady(placement)) _sdk->showContent(placement);
    else if (found->second.Requesting) found->second.ShowRequested = true;
    else requestContent(placement, true);
}

// What Tapjoy tells

/// Without any content nothing more comes.
void TapJoyAdapter::onRequestSuccess(const std::string& placement) {
    // The empty answer is passed on by hand: onContentReady clears the record and tells code 4 if
    // somebody waits.
    if (!_sdk->isContentAvailable(placement)) onContentReady(placement);
}

void TapJoyAdapter::onRequestFailure(const std::string& placement, const std::string& error) {
    GDebug::warning("TapjoyAdapter: HandlePlacementRequestFailure() - Request for " + placement +
                    " has failed because: " + error);
    // Both flags are cleared before the event, so a listener that opens the wall again from inside
    // it starts a new request instead of waiting for the one that failed.
    bool isAwaited = std::exchange(_placements[placement], {}).ShowRequested;
    if (isAwaited) onEvent.dispatch({placement, "not_available", 3, "OnRequestFailure - " + error});
}

void TapJoyAdapter::onContentReady(const std::string& placement) {
    bool isAwaited = std::exchange(_placements[placement], {}).ShowRequested;
    if (_sdk->isContentAvailable(placement)) {
        onEvent.dispatch({placement, "ready"});
        if (isAwaited) _sdk->showContent(placement);
        return;
    }
    GDebug::warning("TapjoyAdapter: No content available for " + placement);
    if (isAwaited) onEvent.dispatch({placement, "not_available", 4, "IsContentAvailable == false"});
}

void TapJoyAdapter::onContentDismissed(const std::string& placement) {
    _placements[placement] = {};
    // What was shown is used up, so the next content is fetched with nobody waiting for it.
    if (!_sdk->isContentReady(placement)) requestContent(placement, false);
}

void TapJoyAdapter::onDispose() {
    _sdk->setListener(nullptr);
    IOfferWallAdapter::onDispose();
}
