#include "game/popups/QuestFinishedPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/assets/ScreenAssetWrapper.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/events/StoriesManager.h"
#include "game/inventory/InventoryManager.h"
#include "game/localization/LocalizationManager.h"
#include "game/quests/QuestManager.h"
#include "game/rewards/PopupRewardItemElement.h"
#include "game/sound/SoundManager.h"
#include "game/utils/ButtonBase.h"

static const Register<QuestFinishedPopup, AbstractPopup> registered("QuestFinishedPopup");

void QuestFinishedPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "QuestFinishedPopup";
    _inputDelay = true;
    keepOnTop = true;
    setAutoZoom();
}

void QuestFinishedPopup::show_protected() {
    QuestManager& quests = *_core->getQuestManager();
    int id = _data["quest_id"].toInt();
    _core->getSoundManager()->playSound(SoundManager::SND_QUEST_COMPLETED);
    setText("header_title", LocalizationManager::transToUpperCase("WGL104"));
    setText("header_quest_title", quests.getHeading(id));
    setText("rewards_text", LocalizationManager::trans("GUI3566"));
    setText("collect_rewards_text", LocalizationManager::transToUpperCase("GUI0084"));
    _rewards = quests.getTable().getRewards(id, _core->getStoriesManager()->getSegmentedRegionId(quests.getTable().getEventId(id)));
    for (const ItemDef& reward : _rewards) {
        bool isHidden = reward.type == "decoration" || reward.type == "camp_skin" ||
                        (reward.type == "token" && !_core->getLoadersManager()->getTokensLoader()->getVisibility(reward.object_id));
        Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(reward, false);
        tile->setupReward(*_core->getLoadersManager(), *_assetWrapper);
        if (!isHidden) getElement("non_doubled_rewards")->addChild(tile->getElement());
        addRewardElement(tile->getElement());
    }
    _assetWrapper->loadAssets();
    addButton(Button::create(getElement("collect_rewards_button"), bind(this, &QuestFinishedPopup::onBtnClaim), _core));
    AbstractPopup::show_protected();
}

void QuestFinishedPopup::onBtnClaim() {
    std::vector<ItemDef> rewards = std::exchange(_rewards, {});
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    createRewardDrops(rewards);
    _core->getInventoryManager()->collectReward("QuestFinishedPopup.collectReward", rewards);
    hideDialog();
}
