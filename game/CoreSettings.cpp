// The player's switches, each stored as soon as it changes, and the locks on his input.
#include "client/storage/PersistentStorageService.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/MouseLock.h"
#include "gui/cameras/CameraDragManager.h"
#include "host/services/IVideoManager.h"

static PersistentStorageService& settings() { return PersistentStorageService::instance(); }

// The second argument is the value for a key that was never stored. For the account bonus that is
// whatever the field already holds. The keys must stay the same as in the setters below.
void Core::readSettings() {
    _gemConfirmation = settings().getBool("settings_gem_confirmation", true);
    _diggingQueueSettings = settings().getBool("settings_digging_queue", true);
    _pairedAccountBonus = settings().getInt("link_account_bonus", _pairedAccountBonus);
    _enableParticleEffects = settings().getBool("effects", true);
    _enableOffScreenIndicator = settings().getBool("offScreenIndicator", true);
}

// The assignment inside the call gives the field and the storage the same value in one step; the
// setters below work alike.
void Core::setGemConfirmation(bool value) { settings().setBool("settings_gem_confirmation", _gemConfirmation = value); }
void Core::setDiggingQueueSettings(bool value) { settings().setBool("settings_digging_queue", _diggingQueueSettings = value); }
void Core::setEnabledParticleEffects(bool value) { settings().setBool("effects", _enableParticleEffects = value); }
void Core::setEnabledOffScreenIndicator(bool value) { settings().setBool("offScreenIndicator", _enableOffScreenIndicator = value); }
void Core::setPairedAccountBonus(int value) { settings().setInt("link_account_bonus", _pairedAccountBonus = value); }

// Input

void Core::disableMouse(int lockType) {
    // Input is switched off only when addLock returns true; without a lock object nothing happens.
    if (_mouseLock && _mouseLock->addLock(lockType)) setMouseEnabled(false);
}

void Core::enableMouse(int lockType) {
    if (!_mouseLock) return;
    _mouseLock->removeLock(lockType);
    // Removing one lock is not enough: input returns only when no other lock is left and no video
    // is playing.
    if (!_mouseLock->isLocked() && !(_videoManager && _videoManager->isVideoPlaying())) setMouseEnabled(true);
}

void Core::setMouseEnabled(bool value) {
    // Without the core node the drag flag stays as it is too, so the node and camera dragging
    // never disagree through this method.
    if (!_coreNode) return;
    _coreNode->setMouseEnabled(value);
    _coreNode->setMouseChildren(value);
    CameraDragManager::enabled = value;
}
