/*
 * Asks again for assets that didn't load, with growing pauses. add starts a timer, the timer leads
 * to askFor, and ended either starts the next pause or erases the entry and dispatches onCame.
 */
#include "game/media/assets/MissingAssets.h"
#include "engine/tween/GTween.h"
#include "game/backend/storage/LocalStorageService.h"
#include "game/media/assets/Asset.h"
#include <algorithm>

static constexpr double FIRST_PAUSE = 15, LONGEST_PAUSE = 240; // seconds

MissingAssets::MissingAssets() { LocalStorageService::onArrival().add(bind(this, &MissingAssets::networkCame)); }

/// Nobody waits out a pause that has grown while there was no network.
void MissingAssets::networkCame() {
    for (auto& [id, missing] : _missing) {
        // A timer that isn't running means the pause is over and the request is already under way;
        // a new timer would ask twice.
        if (missing.pause <= FIRST_PAUSE || !missing.timer.isRunning()) continue;
        missing.pause = FIRST_PAUSE;
        missing.timer = GTween::delay(FIRST_PAUSE, missing.askAgain);
    }
}

void MissingAssets::add(Asset* asset) {
    if (!_missing.contains(asset->getId())) wait(asset);
}

void MissingAssets::wait(Asset* asset) {
    // The weak reference lets the asset go while its pause runs.
    wait(asset->getId(), bind(this, [this, asset = WeakRef<Asset>(asset)] {
             if (asset) askFor(asset);
         }));
}

void MissingAssets::wait(const std::string& id, const Callback<>& askAgain) {
    Missing& missing = _missing[id];
    // Pauses run 15, 30, 60, 120, 240 and then stay at 240.
    missing.pause = missing.pause ? std::min(missing.pause * 2, LONGEST_PAUSE) : FIRST_PAUSE;
    missing.askAgain = askAgain;
    missing.timer = GTween::delay(missing.pause, askAgain);
}

void MissingAssets::askFor(Asset* asset) {
    if (!asset->isWanting()) return ended(asset); // it came for somebody else
    asset->onLoaded.addOnce(bind(this, &MissingAssets::ended));
    asset->onFailed.addOnce(bind(this, &MissingAssets::ended));
    asset->load();
}

void MissingAssets::ended(Asset* asset) {
    // At most one of the two signals has fired, so the other listener has to be taken off before
    // askFor adds both again.
    asset->onLoaded.remove(bind(this, &MissingAssets::ended));
    asset->onFailed.remove(bind(this, &MissingAssets::ended));
    if (!_missing.contains(asset->getId())) return; // nobody waits any more
    if (asset->isWanting()) return wait(asset);
    _missing.erase(asset->getId());
    onCame.dispatch(asset);
}

void MissingAssets::onDispose() {
    clear();
    Object::onDispose();
}
