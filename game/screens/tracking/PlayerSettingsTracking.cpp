#include "game/screens/tracking/PlayerSettingsTracking.h"
#include "client/SystemUtil.h"
#include "client/log/DWHEvents.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/media/sound/SoundManager.h"
#include "game/screens/utils/GameHelper.h"

static constexpr const char* SAVED = "saved_settings"; // the server knows them

void PlayerSettingsTracking::report(Core* core, bool forceSend, double delaySeconds) {
    GameHelper::disposeTween(_delayTimer);
    if (!forceSend && PersistentStorageService::instance().getBool(SAVED) && !SystemUtil::instance().isSessionFirst())
        return;
    _delayTimer = GTween::delay(delaySeconds, bind(core, [core] { sendDWHEvent(*core); }));
}

void PlayerSettingsTracking::sendDWHEvent(Core& core) {
    Dynamic settings = Dynamic::array();
    auto add = [&](const char* name, bool isOn) {
        settings.push(Dynamic::object({{"setting", name}, {"value", isOn ? "1" : "0"}}));
    };
    add("music", core.getSoundManager()->isMusicOn());
    add("sound", core.getSoundManager()->isSoundOn());
    add("gems", core.getPlayerSettings()->isGemConfirmation());
    add("effects", core.getPlayerSettings()->isEnabledParticleEffects());
    add("queue", core.getPlayerSettings()->isDiggingQueueSettings());
    add("find_murro", core.getPlayerSettings()->isEnabledOffScreenIndicator());
    DWHEvents::sendNewEvent(
        "player_settings", Dynamic::object({{"device_id", AuthDeviceId::getDeviceId()}, {"settings", settings}}),
        bind(&core, [](const Dynamic&) { PersistentStorageService::instance().setBool(SAVED, true); }));
}
