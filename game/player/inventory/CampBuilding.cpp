#include "game/player/inventory/CampBuilding.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"

CampBuilding::CampBuilding(BuildingsLoaderCSV* loader, int instanceId, int def_id)
    : instanceId(instanceId), def_id(def_id) {
    if (!loader) return;
    columns = loader->getColumns(def_id);
    rows = loader->getRows(def_id);
    regen = loader->getStaminaReg(def_id);
    storage = loader->getMaxStamina(def_id);
    badge_mark = loader->getBadgeMark(def_id);
}

void CampBuilding::addInstance(int campState, int lineNumber, int slot) {
    _campState |= campState;
    _places[campState == CAMP_STATE_2] = {lineNumber, slot};
}

void CampBuilding::removeInstance(int campState) {
    _campState &= ~campState;
    _places[campState == CAMP_STATE_2] = {-1, -1};
}
