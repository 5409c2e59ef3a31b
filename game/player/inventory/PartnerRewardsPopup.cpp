#include "game/player/inventory/PartnerRewardsPopup.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/capabilities/ICapabilities.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/ItemType.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/Greeting.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

static const Register<PartnerRewardsPopup, AbstractPopup> registered("PartnerRewardsPopup", [](auto& c) {
    c.method("closeMouseUp_handler", &PartnerRewardsPopup::closeMouseUp_handler);
});

/// Its maker or its brand says so, in letters of any size.
static bool isPartnersDevice() {
    const ICapabilities* device = Capabilities::instance();
    if (!device) return false;
    std::string error;
    Dynamic build = Dynamic::fromJson(device->getDeviceInfoJson(), &error);
    std::vector<std::string> names = {device->manufacturer(), build["pf"].toText(), build["pb"].toText()};
    return std::ranges::any_of(names, [](const std::string& name) { return toUpperCase(name) == "PARTNER"; });
}

static void checkPartnerRewardsPopup(Core& core) {
    if (core.getDataManager()->getProfile().partner_reward_gems > 0 && isPartnersDevice())
        core.getPopupManager()->showDialog<PartnerRewardsPopup>();
}

static const Greeting::Register gems({.name = "partner", .waits = false, .tell = checkPartnerRewardsPopup});

void PartnerRewardsPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void PartnerRewardsPopup::show_protected() {
    addButton(Button::create(getElement("btn_reward"), bind(this, &PartnerRewardsPopup::rewardMouseUp_handler), _core));
    addRewardElement(getElement("btn_reward"));
    setText("gems", GameHelper::formatNumber(_core->getDataManager()->getProfile().partner_reward_gems) + "x");
    setText("title", LocalizationManager::trans("MOB251"));
    setText("get_reward", LocalizationManager::trans("MOB252"));
    AbstractPopup::show_protected();
}

void PartnerRewardsPopup::rewardMouseUp_handler() {
    DataManager* data = _core->getDataManager();
    if (data->getProfile().partner_reward_gems < 1 || !_core->getInventoryManager()) return;
    std::vector<ItemDef> reward{
        {ItemId::ITEM_GEM, ItemType::MATERIAL, std::exchange(data->getProfile().partner_reward_gems, 0)}};
    data->addPartnerReward();
    _core->getInventoryManager()->collectReward("PartnerRewardsPopup.rewardMouseUp_handler", reward);
    if (_core->getSoundManager()) _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    createRewardDrops(reward);
    hideDialog();
}

void PartnerRewardsPopup::closeMouseUp_handler(const GMouseInput&) { close(); }
