#include "game/story/quests/QuestFinishedPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/VideoBonus.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/RatingTime.h"
#include "game/screens/login/LinkAccountPopup.h"
#include "game/screens/rewards/EventPassXp.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/quests/QuestPopup.h"
#include "game/world/hero/Npc.h"
#include "game/world/museum/RizavidManager.h"

static const Register<QuestFinishedPopup, AbstractPopup> registered("QuestFinishedPopup");

static void questFinished(Core& core, int id) {
    PopupManager& popups = *core.getPopupManager();
    QuestPopup::hideAll(core, id);
    // First one hears the thanks, or sees where the find flies.
    constexpr double FLIGHT = 2;
    double words = Npc::getLastWords();
    if (!core.getQuestManager()->isTechQuest(id)) {
        popups.showDialog<QuestFinishedPopup>(Dynamic::object({{"quest_id", id}}));
        popups.letSee(words > 0 ? words : FLIGHT);
    }
    if (core.getGameManagers()->getRizavidManager()->isRizavidFinishQuest(id))
        LinkAccountPopup::invite(&core, "quest", id);
    core.getBottomMenu()->refreshButtons();
}

void QuestFinishedPopup::listen(Core& core) {
    core.getQuestManager()->onQuestFinished.add(bind(&core, [&core](int id) { questFinished(core, id); }));
}

void QuestFinishedPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true;
    setAutoZoom();
    int id = dialogData["quest_id"].toInt(), event = core->getQuestManager()->getTable().getEventId(id);
    _debt = owe(
        EventPassXp::filterDisabledEventRewardsByEventId(
            core->getQuestManager()->getTable().getRewards(id, core->getStoriesManager()->getSegmentedRegionId(event)),
            event),
        bind(core, [core, event](const std::vector<ItemDef>& rewards) {
            core->getInventoryManager()->collectReward("QuestFinishedPopup.collectReward", rewards, event);
        }));
    _debt->event = event;
}

void QuestFinishedPopup::show_protected() {
    QuestManager& quests = *_core->getQuestManager();
    int id = _data["quest_id"].toInt();
    _core->getSoundManager()->playSound(SoundManager::SND_QUEST_COMPLETED);
    setText("header_title", LocalizationManager::transToUpperCase("WGL104"));
    setText("header_quest_title", quests.getHeading(id));
    setText("rewards_text", LocalizationManager::trans("GUI3566"));
    setText("collect_rewards_text", LocalizationManager::transToUpperCase("GUI0084"));
    _bonus = make<VideoBonus>(_core.get(), VideoRewardsConstants::PLACEMENT_QUEST_FINISHED,
                              Dynamic::object({{"quest_id", id}}), _debt);
    _bonus->showRewards(*this, "non_doubled_rewards");
    _bonus->addButton(*getElement("videoButtonHolder"), *_assetWrapper);
    if (getElement("videoButtonHolder")->isVisible()) _prototypeInstance->setState("film"); // more room
    _assetWrapper->loadAssets();
    addButton(Button::create(getElement("collect_rewards_button"), bind(this, &QuestFinishedPopup::onBtnClaim), _core));
    AbstractPopup::show_protected();
}

void QuestFinishedPopup::onBtnClaim() {
    if (!_bonus || _bonus->isVideoInProgress()) return;
    std::vector<ItemDef> rewards = _bonus->getRewards();
    std::exchange(_bonus, nullptr)->dispose();
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    createRewardDrops(rewards);
    _debt->pay();
    Core* core = _core;
    hideDialog();
    // Before the next task covers the counters he sees what he got fly there. A new house has its moment.
    constexpr double FLIGHT = 1, HOUSE = 2.6;
    bool isHouse = std::ranges::count(rewards, ItemType::ADDON_BUILDING, &ItemDef::type) > 0;
    core->getPopupManager()->letSee(isHouse ? HOUSE : FLIGHT);
    core->getRatingTime()->ask();
}

/// A quest may lead on to the next region.
void QuestFinishedPopup::hide() {
    Core* core = _core;
    AbstractPopup::hide();
    if (_bonus) std::exchange(_bonus, nullptr)->dispose();
    if (!core) return; // the session ends under it
    int region = core->getQuestManager()->getTable().getReqion(_data["quest_id"].toInt());
    if (region < 1 || region == core->getDataManager()->getLastRegion()) return;
    core->getDataManager()->setLastRegion(region);
    core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object(), {.force = true});
}
