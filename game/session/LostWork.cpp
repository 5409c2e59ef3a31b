// Who played here without a network and went on elsewhere reads what became of it.
#include "game/Core.h"
#include "game/backend/http/UnsentPackets.h"
#include "game/player/unlocks/CampGuest.h"

static const CampWelcome lostWork([](Core& core, Dynamic) {
    if (UnsentPackets::takeLost()) core.showWarning(core.getText("LOST01"));
});
