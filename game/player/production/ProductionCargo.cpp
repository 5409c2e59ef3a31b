#include "game/player/production/ProductionCargo.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ProductionItemDef.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/GameHelper.h"

ProductionCargo::ProductionCargo(LoadersManager& loaders, const CargoDef& cargo)
    : asset(loaders.getObjectMobileAsset(cargo.object_id, cargo.type, "ProductionScreen.refreshSlotOnChange")),
      text(cargo.getAmount()) {
    if (cargo.type != ItemType::USABLE) return;
    double value = loaders.getUsablesLoader()->getValue(cargo.object_id);
    isEnergy = loaders.getUsablesLoader()->getAction(cargo.object_id) != InventoryManager::SPEEDUP_CTRL;
    text = isEnergy ? GameHelper::formatNumber(value) : LanguageFormat::hours(value);
}

bool ProductionCargo::isTokenVisible(LoadersManager& loaders, int tokenId) {
    return loaders.getTokensLoader()->getVisibility(tokenId) != 0;
}
