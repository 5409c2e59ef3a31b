/*
 * Shows gems earned at the offer wall and hands them over when the player taps the button.
 * show_protected() turns the popup's data into a debt, whose credit function tells the server and
 * fills the inventory; claim() shows the drops, pays the debt and closes.
 */
#include "game/money/ads/OfferWallClaimPopup.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/OfferWallManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static const Register<OfferWallClaimPopup, AbstractPopup> registered("OfferWallClaimPopup");

void OfferWallClaimPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

/// Owed from now on. While it waited behind others, the server kept them: it tells of them at each login.
void OfferWallClaimPopup::show_protected() {
    std::vector<ItemDef> gems;
    // Zero or less adds nothing to the list, though the popup still opens.
    if (int amount = _data["gem_amount"].toInt(); amount > 0)
        gems.push_back({ItemId::ITEM_GEM, ItemType::MATERIAL, amount});
    // Holds the core and a copy of the data instead of the popup, so that it doesn't depend on the
    // popup being there.
    auto credit = [core = _core.get(), data = _data](const std::vector<ItemDef>& paid) {
        if (data.has("reward_id"))
            core->getGameManagers()->getOfferWallManager()->claimOfferWallReward(data["reward_id"].toText());
        core->getInventoryManager()->collectReward("OfferWallClaimPopup.collectReward", paid);
    };
    _debt = owe(gems, bind(_core.get(), credit));
    _debt->isOfferedAgain = true;
    addButton(Button::create(getElement("btn_ok"), bind(this, &OfferWallClaimPopup::claim), _core));
    addRewardElement(getElement("gems"));
    setText("claim_title", LocalizationManager::trans("OFW007"));
    setText("gem_amount", GameHelper::formatNumber(_data["gem_amount"].toInt()));
    setText("btn_ok_text", LocalizationManager::transToUpperCase("OFW008"));
    AbstractPopup::show_protected();
}

void OfferWallClaimPopup::claim() {
    // The drops take their rewards while the debt is still unpaid; the popup refers to it weakly
    // and shouldn't count on it after pay().
    createRewardDrops(_debt->getRewards());
    _debt->pay();
    hideDialog();
}
