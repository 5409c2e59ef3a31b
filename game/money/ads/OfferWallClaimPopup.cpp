#include "game/money/ads/OfferWallClaimPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/OfferWallManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static const Register<OfferWallClaimPopup, AbstractPopup> registered("OfferWallClaimPopup");

void OfferWallClaimPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void OfferWallClaimPopup::show_protected() {
    addButton(Button::create(getElement("btn_ok"), bind(this, &OfferWallClaimPopup::claim), _core));
    addRewardElement(getElement("gems"));
    setText("claim_title", LocalizationManager::trans("OFW007"));
    setText("gem_amount", GameHelper::formatNumber(_data["gem_amount"].toInt()));
    setText("btn_ok_text", LocalizationManager::transToUpperCase("OFW008"));
    AbstractPopup::show_protected();
}

void OfferWallClaimPopup::claim() {
    int gems = _data["gem_amount"].toInt();
    if (_data.has("reward_id"))
        _core->getGameManagers()->getOfferWallManager()->claimOfferWallReward(_data["reward_id"].toText());
    if (gems > 0) {
        std::vector<ItemDef> rewards{{ItemId::ITEM_GEM, ItemType::MATERIAL, gems}};
        createRewardDrops(rewards);
        _core->getInventoryManager()->collectReward("OfferWallClaimPopup.collectReward", rewards);
    }
    hideDialog();
}
