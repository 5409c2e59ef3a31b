#include "game/player/shop/PriceList.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/utils/Cells.h"
#include "game/screens/utils/GameHelper.h"

std::string PriceRow::getShortage() const { return isEnough() ? "" : "(" + GameHelper::formatNumber(owned) + ")"; }

std::string describeCosts(const std::vector<PriceRow>& price, LoadersManager& tables) {
    std::vector<std::string> lines;
    for (const PriceRow& cost : price)
        lines.push_back(LanguageFormat::amountOf(
            LocalizationManager::trans(tables.getObjectNameLoc(cost.material, ItemType::MATERIAL)), -cost.amount));
    return join(lines, "\n");
}

void showPriceRows(GUIElement& list, const std::vector<PriceRow>& price, ScreenAssetWrapper& assets,
                   LoadersManager& tables, const std::string& prototype) {
    std::vector<GUIElement*> rows = showCells(list, price.size(), assets, prototype);
    for (size_t i = 0; i < rows.size(); ++i) {
        const PriceRow& cost = price[i];
        rows[i]->setState(cost.isEnough() ? "default" : "short");
        GameHelper::setTextModel(rows[i]->getChildByName("priceValue"), GameHelper::formatNumber(cost.amount));
        GameHelper::setTextModel(rows[i]->getChildByName("priceHave"), cost.getShortage());
        GUIElement* icon = rows[i]->getChildByName("priceImage");
        AssetSkin::show(icon, assets.createAsset(tables.getObjectMobileAsset(cost.material, ItemType::MATERIAL), true),
                        icon->getPreferredWidth());
    }
}
