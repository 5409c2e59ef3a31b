/*
 * Puts the advertising network's wall behind the interface that all walls share. Calls go down to
 * `_sdk`, and its answers come back through the listener and leave as `onEvent`. The network names
 * no placement, so what it tells of an opened wall carries the one shown last.
 */
#include "host/ads/IronSourceOfferWallAdapter.h"
#include "engine/GDebug.h"
#include <utility>

IronSourceOfferWallAdapter::IronSourceOfferWallAdapter(Ref<IIronSourceWall> sdk) : _sdk(sdk) {
    _sdk->setListener(this);
}

void IronSourceOfferWallAdapter::ShowOfferWall(const std::string& placement) {
    if (!IsOfferWallAvailable()) return onEvent.dispatch({placement, "not_available", 1, "the network has no offers"});
    _placement = placement;
    onEvent.dispatch({placement, "requested"});
    _sdk->showOfferwall(placement);
}

void IronSourceOfferWallAdapter::onOfferwallAvailable(bool isAvailable) {
    GDebug::info(std::string("OfferWall: ready: ") + (isAvailable ? "true" : "false"));
    if (!isAvailable) return;
    // The set is emptied before the first event goes out: who calls InitPlacement from inside
    // "ready" waits for the next time.
    for (const std::string& placement : std::exchange(_awaited, {})) onEvent.dispatch({placement, "ready"});
}

void IronSourceOfferWallAdapter::onOfferwallShowFailed(int code, const std::string& description) {
    GDebug::warning("Offer wall '" + _placement + "' failed: " + description + " code: " + std::to_string(code));
    onEvent.dispatch({_placement, "failed", code, description});
}

void IronSourceOfferWallAdapter::onDispose() {
    _sdk->setListener(nullptr);
    IOfferWallAdapter::onDispose();
}
