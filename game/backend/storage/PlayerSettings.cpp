/*
 * Keeps a player's choices in members and mirrors them in the persistent storage. `read` fills the
 * members from there, and each setter changes member and storage in one step, so the two agree
 * without a separate save. The keys have to be the same in `read` and in the setter, or a choice
 * is lost at the next reading.
 */
#include "game/backend/storage/PlayerSettings.h"
#include "client/storage/PersistentStorageService.h"

static PersistentStorageService& settings() { return PersistentStorageService::instance(); }

void PlayerSettings::read() {
    _gemConfirmation = settings().getBool("settings_gem_confirmation", true);
    _diggingQueueSettings = settings().getBool("settings_digging_queue", true);
    _enableParticleEffects = settings().getBool("effects", true);
    _enableOffScreenIndicator = settings().getBool("offScreenIndicator", true);
    // Without a stored value the current one stays, whereas the switches above fall back to true.
    _pairedAccountBonus = settings().getInt("link_account_bonus", _pairedAccountBonus);
}

void PlayerSettings::setGemConfirmation(bool value) {
    settings().setBool("settings_gem_confirmation", _gemConfirmation = value);
}
void PlayerSettings::setDiggingQueueSettings(bool value) {
    settings().setBool("settings_digging_queue", _diggingQueueSettings = value);
}
void PlayerSettings::setEnabledParticleEffects(bool value) {
    settings().setBool("effects", _enableParticleEffects = value);
}
void PlayerSettings::setEnabledOffScreenIndicator(bool value) {
    settings().setBool("offScreenIndicator", _enableOffScreenIndicator = value);
}
void PlayerSettings::setPairedAccountBonus(int value) {
    settings().setInt("link_account_bonus", _pairedAccountBonus = value);
}
