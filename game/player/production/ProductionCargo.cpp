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
#include "game/screens/utils/Cells.h"
#include "game/screens/utils/GameHelper.h"

static bool isFood(LoadersManager& tables, const CargoDef& cargo) {
    return cargo.type == ItemType::USABLE &&
           tables.getUsablesLoader()->getAction(cargo.object_id) != InventoryManager::SPEEDUP_CTRL;
}

static std::string describe(LoadersManager& tables, const CargoDef& cargo) {
    if (cargo.type != ItemType::USABLE) return cargo.getAmount();
    double value = tables.getUsablesLoader()->getValue(cargo.object_id);
    return (cargo.amount == 1 ? "" : cargo.getAmount() + "x ") +
           (isFood(tables, cargo) ? GameHelper::formatNumber(value) : LanguageFormat::hours(value));
}

void ProductionCargo::show(GUIElement& list, const std::vector<CargoDef>& cargo, double iconWidth,
                           ScreenAssetWrapper& assets, LoadersManager& tables) {
    std::vector<GUIElement*> cells =
        showCells(list, cargo.size(), assets, "assets/production/production_cargo_prototype.xml");
    for (size_t i = 0; i < cells.size(); ++i) {
        std::string asset =
            tables.getObjectMobileAsset(cargo[i].object_id, cargo[i].type, "ProductionScreen.refreshSlotOnChange");
        AssetSkin::show(cells[i]->getChildByName("cargoImage"),
                        assets.createAsset(asset, false, RewardIcon::getIconFolder(cargo[i].type)), iconWidth);
        GameHelper::setTextModel(cells[i]->getChildByName("cargoAmount"), describe(tables, cargo[i]));
        cells[i]->getChildByName("cargoEnergy")->setVisible(isFood(tables, cargo[i]));
    }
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
