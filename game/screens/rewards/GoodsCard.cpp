#include "game/screens/rewards/GoodsCard.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/loaders/IObjectLoader.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/GameHelper.h"

Ref<GUIElement> GoodsCard::create(Core& core, ScreenAssetWrapper& assets, const ItemDef& item) {
    LoadersManager& tables = *core.getLoadersManager();
    Ref<GUIElement> card = assets.createGUIElement("assets/popups/packs_pack_card_prototype.xml");
    if (auto* picture = dynamic_cast<AssetSkin*>(card->getChildByName("rewardImage", true)->getSkin())) {
        picture->setPreferred(210, 210);
        picture->attachAsset(assets.createAsset(tables.getObjectMobileAsset(item.object_id, item.type), false,
                                                RewardIcon::getIconFolder(item.type)));
    }
    auto setText = [&](const char* name, const std::string& text) {
        GameHelper::setTextModel(card->getChildByName(name, true), text);
    };
    IObjectLoader* table = tables.getObjectLoader(item.type);
    int value = 0;
    const char* kind = "default";
    if (item.type == ItemType::BUILDING) {
        value = table->getMaxStamina(item.object_id);
        kind = value > 0 ? "storage" : "regen";
        if (value <= 0) value = table->getStaminaReg(item.object_id);
    } else if (item.type == ItemType::USABLE) {
        bool isFood = table->getAction(item.object_id) == "add_stamina";
        value = table->getValue(item.object_id);
        kind = isFood ? "energy" : "time";
    }
    card->setState(kind);
    setText("rewardValue",
            std::string(kind) == "time" ? LanguageFormat::hours(value) : GameHelper::formatNumber(value));
    bool isCounted = item.amount > 1 || !table || item.type == ItemType::MATERIAL;
    setText("rewardAmount", isCounted
                                ? GameHelper::formatNumber(item.amount) +
                                      (item.type == ItemType::USABLE || item.type == ItemType::BUILDING ? "x" : "")
                                : "");
    return card;
}
