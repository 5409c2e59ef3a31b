#include "game/world/camp/CampLowerAssetWrapper.h"
#include "game/Core.h"
#include "game/backend/storage/ResourceId.h"

CampLowerAssetWrapper::CampLowerAssetWrapper(Core* core)
    : ScreenAssetWrapper(core, "CampLowerAssetWrapper", ResourceId::CAMP_LOWER) {}

void CampLowerAssetWrapper::initialize_internal() {
    ScreenAssetWrapper::initialize_internal();
    initializeSkins();
}

/// They are among the shared ones; the loading screen says what it waits for.
void CampLowerAssetWrapper::initializeSkins() { _core->setLoadingInfo("Initializing camp skins..."); }
