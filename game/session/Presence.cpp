#include "game/session/Presence.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "client/timers/TimeUtils.h"
#include "engine/Engine.h"
#include "engine/context/IGContext.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "host/services/IVideoRewardsExtension.h"
#include "host/services/StaticNativeExtension.h"
#include <algorithm>
#include <utility>

void Presence::init(Core* core) {
    _core = core;
    _lastTouch = Clock::sinceStart();
    Engine::instance().getContext()->onMouseInput.add(bind(this, &Presence::touched));
}

void Presence::touched(const GMouseInput&) {
    double idle = Clock::sinceStart() - std::exchange(_lastTouch, Clock::sinceStart());
    idle = std::min(idle, double(GetTimer::getTimeFromLastActivate())); // a return is a sign of him, too
    bool isBusy = !_core->isInGame() || StaticNativeExtension::instance().videoRewardsExtension()->isShowing();
    if (idle <= LONGEST_PAUSE || isBusy) return;
    MurroError::info("Back after " + formatNumber(idle) + " seconds without a touch");
    GTween::delay(0, bind(_core.get(), &Core::restart));
}
