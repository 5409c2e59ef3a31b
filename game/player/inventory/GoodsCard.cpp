#include "game/player/inventory/GoodsCard.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/loaders/IObjectLoader.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/BuildingGround.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

static constexpr double PICTURE = 180;

/// Its ground is smaller here than on the cards of the shop. The picture goes there; gives its width.
static double showGround(GUIElement& card, Core& core, int building) {
    BuildingsLoaderCSV& table = *core.getLoadersManager()->getBuildingsLoader();
    int rows = table.getRows(building), columns = table.getColumns(building);
    if (!showBuildingGround(card, rows, columns)) return PICTURE;
    double cell = rows == 2 ? 60 : rows == 3 ? 50 : 38;
    GUIElement* ground = card.getChildByName("grid" + std::to_string(rows), true);
    ground->setAnchorX(cell * (4 - columns) * 0.5);
    card.getChildByName("rewardImage", true)->setAnchorY(ground->getAnchorY() - rows * cell / 2);
    return columns * cell;
}

Ref<GUIElement> GoodsCard::create(Core& core, ScreenAssetWrapper& assets, const ItemDef& item) {
    LoadersManager& tables = *core.getLoadersManager();
    Ref<GUIElement> card = assets.createGUIElement("assets/popups/packs_pack_card_prototype.xml");
    auto setText = [&](const char* name, const std::string& text) {
        GameHelper::setTextModel(card->getChildByName(name, true), text);
    };
    IObjectLoader* table = tables.getObjectLoader(item.type);
    int value = 0, badge = 0;
    double width = PICTURE;
    const char* kind = "default";
    if (item.type == ItemType::BUILDING) {
        value = table->getMaxStamina(item.object_id);
        kind = value > 0 ? "storage" : "regen";
        if (value <= 0) value = table->getStaminaReg(item.object_id);
        width = showGround(*card, core, item.object_id);
        badge = core.getLoadersManager()->getBuildingsLoader()->getBadgeMark(item.object_id);
    } else if (item.type == ItemType::USABLE) {
        bool isFood = table->getAction(item.object_id) == "add_stamina";
        value = table->getValue(item.object_id);
        kind = isFood ? "energy" : "time";
        badge = core.getLoadersManager()->getUsablesLoader()->getBadgeMark(item.object_id);
    }
    card->setState(kind);
    setText("rewardValue",
            std::string(kind) == "time" ? LanguageFormat::hours(value) : GameHelper::formatNumber(value));
    bool isPiece = item.type == ItemType::USABLE || item.type == ItemType::TOKEN;
    bool isCounted = isPiece || item.amount > 1 || !table || item.type == ItemType::MATERIAL;
    std::string amount = isCounted ? GameHelper::formatNumber(item.amount) : "";
    if (isCounted && (isPiece || item.type == ItemType::BUILDING)) amount += "x";
    if (isCounted && std::string(kind) == "energy")
        amount += " (" + GameHelper::formatNumber(value * item.amount) + ")";
    if (item.type == ItemType::BUILDING) {
        int limit = core.getLoadersManager()->getBuildingsLoader()->getLimit(item.object_id);
        int owned = std::min(core.getInventoryManager()->getBuildingCount(item.object_id), limit); // presents go beyond
        if (limit > 0 && !amount.empty()) amount += "  ";
        if (limit > 0) amount += std::to_string(owned) + "/" + std::to_string(limit);
    }
    setText("rewardAmount", amount);
    bool isNamed = item.type == ItemType::BUILDING || item.type == ItemType::USABLE || item.type == ItemType::TOKEN ||
                   item.type == ItemType::MURRO_SKIN;
    setText("rewardLabel",
            isNamed ? LocalizationManager::trans(tables.getObjectNameLoc(item.object_id, item.type)) : "");
    showRegionBadge(*card, badge, 0);
    std::string own =
        item.type == ItemType::BUILDING ? tables.getBuildingsLoader()->getPackMobileAsset(item.object_id) : "";
    if (auto* picture = dynamic_cast<AssetSkin*>(card->getChildByName("rewardImage", true)->getSkin())) {
        picture->setPreferred(width, PICTURE);
        picture->attachAsset(
            assets.createAsset(own.empty() ? tables.getObjectMobileAsset(item.object_id, item.type) : own, false,
                               RewardIcon::getIconFolder(item.type)));
    }
    return card;
}
