#include "game/player/production/ProductionCargo.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ProductionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ProductionItemDef.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/GameHelper.h"

ProductionCargo::ProductionCargo(LoadersManager& loaders, const CargoDef& cargo)
    : asset(loaders.getObjectMobileAsset(cargo.object_id, cargo.type, "ProductionScreen.refreshSlotOnChange")),
      folder(RewardIcon::getIconFolder(cargo.type)), text(cargo.getAmount()) {
    if (cargo.type != ItemType::USABLE) return;
    double value = loaders.getUsablesLoader()->getValue(cargo.object_id);
    isEnergy = loaders.getUsablesLoader()->getAction(cargo.object_id) != InventoryManager::SPEEDUP_CTRL;
    text = isEnergy ? GameHelper::formatNumber(value) : LanguageFormat::hours(value);
}

bool ProductionCargo::isTokenVisible(LoadersManager& loaders, int tokenId) {
    return loaders.getTokensLoader()->getVisibility(tokenId) != 0;
}

void ProductionCargo::showEvent(Core& core, ScreenAssetWrapper& assets, const ProductionItemDef& item,
                                const GUIElement& card) {
    constexpr double SIZE = 100;
    LoadersManager& tables = *core.getLoadersManager();
    int event = tables.getProductionLoader()->getEventId(item.getDefId());
    std::string icon = event > 0 ? tables.getStoriesLoader()->getShopIconGraphics(event) : "";
    GUIElement *badge = card.getChildByName("event_new_badge", true),
               *picture = card.getChildByName("event_badge_asset", true);
    if (badge) badge->setVisible(!icon.empty());
    if (!icon.empty()) AssetSkin::show(picture, assets.createAsset(icon, true), SIZE);
}
