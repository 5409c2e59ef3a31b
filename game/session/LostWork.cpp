// Who played here without a network and went on elsewhere reads what became of it.
#include "game/Core.h"
#include "game/backend/http/UnsentPackets.h"
#include "game/player/unlocks/CampGuest.h"

static const CampWelcome lostWork([](Core& core, Dynamic) {
    if (std::string why = UnsentPackets::takeLost(); !why.empty()) core.showWarning(core.getText(why));
});
