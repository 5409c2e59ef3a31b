// The player's switches, each stored as soon as it changes.
#include "client/storage/PersistentStorageService.h"
#include "game/Core.h"

static PersistentStorageService& settings() { return PersistentStorageService::instance(); }

void Core::readSettings() {
    _gemConfirmation = settings().getBool("settings_gem_confirmation", true);
    _diggingQueueSettings = settings().getBool("settings_digging_queue", true);
    _pairedAccountBonus = settings().getInt("link_account_bonus", _pairedAccountBonus);
    _enableParticleEffects = settings().getBool("effects", true);
    _enableOffScreenIndicator = settings().getBool("offScreenIndicator", true);
}

void Core::setGemConfirmation(bool value) { settings().setBool("settings_gem_confirmation", _gemConfirmation = value); }
void Core::setDiggingQueueSettings(bool value) { settings().setBool("settings_digging_queue", _diggingQueueSettings = value); }
void Core::setEnabledParticleEffects(bool value) { settings().setBool("effects", _enableParticleEffects = value); }
void Core::setEnabledOffScreenIndicator(bool value) { settings().setBool("offScreenIndicator", _enableOffScreenIndicator = value); }
void Core::setPairedAccountBonus(int value) { settings().setInt("link_account_bonus", _pairedAccountBonus = value); }
