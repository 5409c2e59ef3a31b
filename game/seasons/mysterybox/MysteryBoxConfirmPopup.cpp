/*
 * Shows the contents of one unconfirmed mystery box and gives them to the player on claim. Setup
 * finds the box by its uuid and copies its items; the popup draws a tile for each one that can be
 * shown. Claiming checks that the box is still waiting, confirms it, and only then pays out the
 * copy.
 */
#include "game/seasons/mysterybox/MysteryBoxConfirmPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/RatingTime.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/seasons/mysterybox/MysteryBoxManager.h"
#include <algorithm>

static const Register<MysteryBoxConfirmPopup, AbstractPopup> registered("MysteryBoxConfirmPopup");

void MysteryBoxConfirmPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true;
    _uuid = dialogData["uuid"].toInt();
    // The items are copied because the claim still needs them after the box is confirmed. If no
    // box has this uuid, the list stays empty and no tiles appear.
    for (const MysteryBox& box : core->getGameManagers()->getMysteryBoxManager()->getUnconfirmedBoxes())
        if (box.uuid == _uuid) _rewards.assign(box.items.begin(), box.items.end());
    setAutoZoom();
}

void MysteryBoxConfirmPopup::show_protected() {
    LoadersManager& tables = *_core->getLoadersManager();
    addButton(Button::create(getElement("btn_claim"), bind(this, &MysteryBoxConfirmPopup::onBtnClaim), _core));
    setText("staticText", LocalizationManager::trans("GUI2838"));
    setText("rewardsLabel", LocalizationManager::trans("MOB042"));
    setText("txt_claim_label", LocalizationManager::trans("GUI2287"));
    for (const ItemDef& reward : _rewards) {
        // This hides only the tile. A token marked invisible stays in _rewards and is still
        // collected on claim.
        if (reward.type == ItemType::DECORATION || reward.type == ItemType::CAMP_SKIN ||
            (reward.type == ItemType::TOKEN && !tables.getTokensLoader()->getVisibility(reward.object_id)))
            continue;
        Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(reward, false);
        tile->setupReward(tables, *_assetWrapper);
        getElement("rewards")->addChild(tile->getElement());
        addRewardElement(tile->getElement());
    }
    // The tiles have asked the wrapper for their pictures by now, so loading comes after the loop.
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
}

// The order guards against paying twice: the box must still be in the unconfirmed list, and it is
// confirmed with both the data manager and the box manager before anything is given. A claim that
// finds it gone just closes the popup.
void MysteryBoxConfirmPopup::onBtnClaim() {
    const std::vector<MysteryBox>& waiting = _core->getGameManagers()->getMysteryBoxManager()->getUnconfirmedBoxes();
    if (std::ranges::find(waiting, _uuid, &MysteryBox::uuid) == waiting.end()) return hideDialog(); // it was taken
    _core->getDataManager()->confirmMysteryBox(_uuid);
    _core->getGameManagers()->getMysteryBoxManager()->confirmBox(_uuid);
    // Both the drops and the inventory use the full copy, including items that got no tile.
    createRewardDrops(_rewards);
    _core->getInventoryManager()->collectReward("MysteryBoxConfirmPopup.collectReward", _rewards);
    hideDialog();
    _core->getRatingTime()->ask();
}
