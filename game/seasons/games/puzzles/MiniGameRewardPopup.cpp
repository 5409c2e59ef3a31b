/*
 * Shows what a solved puzzle pays and hands it over when the player collects or closes. Setup
 * works out the rewards for the last region and records them as a debt; the popup then shows and
 * pays from that same debt, so what is seen and what is given can't differ.
 */
#include "game/seasons/games/puzzles/MiniGameRewardPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MiniGamesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/rewards/EventPassXp.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/rewards/RewardStage.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<MiniGameRewardPopup, AbstractPopup> registered("MiniGameRewardPopup");

void MiniGameRewardPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true;
    _name = PopupId;
    _minigame_def_id = readInt(dialogData["minigame_def_id"]);
    setAutoZoom();
    LoadersManager& loaders = *core->getLoadersManager();
    std::vector<ItemDef> rewards =
        loaders.getMiniGamesLoader()->getRewards(_minigame_def_id, core->getDataManager()->getLastRegion());
    // Decorations and camp skins go before the debt is made, so they are neither shown nor paid
    // here.
    std::erase_if(rewards, [](const ItemDef& reward) {
        return reward.type == ItemType::DECORATION || reward.type == ItemType::CAMP_SKIN;
    });
    // The event decides which rewards are filtered out below, and it goes along with the payment.
    int event = loaders.getMiniGamesLoader()->getEventIdByMinigame(_minigame_def_id, loaders.getLocationLoader(),
                                                                   core->getReplacesManager());
    // The payment is bound to the core and captures core and event by value, not the popup, so it
    // doesn't depend on this popup's members. The popup itself holds the debt only weakly.
    _debt = owe(EventPassXp::filterDisabledEventRewardsByEventId(rewards, event),
                bind(core, [core, event](const std::vector<ItemDef>& paid) {
                    core->getInventoryManager()->collectReward("MiniGameRewardPopup.collectReward", paid, event);
                }));
    _debt->event = event;
}

void MiniGameRewardPopup::show_protected() {
    setText("header_title", LocalizationManager::transToUpperCase("GUI3706"));
    setText("rewards_text", LocalizationManager::transToUpperCase("GUI3566"));
    setText("collect_rewards_text", LocalizationManager::transToUpperCase("GUI0084"));
    RewardStage::show(*this, "non_doubled_rewards", _debt->getRewards());
    AssetSkin::show(getElement("murro_solved_asset"),
                    _assetWrapper->createAsset("murro_solved_puzzle", false, AssetManager::PATH_GRAPHICS_MINIGAMES),
                    260);
    addButton(
        Button::create(getElement("collect_rewards_button"), bind(this, &MiniGameRewardPopup::collectRewards), _core));
    // Loading starts once the picture above has been requested from the wrapper.
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
}

// Runs from the button and from onClose, so closing the popup collects as well. The drops are made
// from the debt's list before it is paid.
void MiniGameRewardPopup::collectRewards() {
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    createRewardDrops(_debt->getRewards());
    _debt->pay();
    hideDialog();
}
