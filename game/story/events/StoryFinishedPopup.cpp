#include "game/story/events/StoryFinishedPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/RatingTime.h"
#include "game/screens/rewards/EventPassXp.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/rewards/RewardStage.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<StoryFinishedPopup, AbstractPopup> registered("StoryFinishedPopup");

static constexpr double PICTURE = 1000;

void StoryFinishedPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true;
    setAutoZoom();
    int id = getStoryId();
    _debt = owe(EventPassXp::filterDisabledEventRewardsByEventId(
                    core->getLoadersManager()->getStoriesLoader()->getRewardsForSegmentedRegion(
                        id, core->getStoriesManager()->getSegmentedRegionId(id)),
                    id),
                bind(core, [core, id](const std::vector<ItemDef>& rewards) {
                    core->getInventoryManager()->collectReward("StoryFinishedPopup.collectReward", rewards, id);
                }));
    _debt->event = id;
}

int StoryFinishedPopup::getStoryId() const { return readInt(_data["story_id"]); }

void StoryFinishedPopup::show_protected() {
    StoriesLoaderCSV& table = *_core->getLoadersManager()->getStoriesLoader();
    int id = getStoryId();
    _core->getSoundManager()->playSound(SoundManager::SND_QUEST_COMPLETED);
    showPicture("storyImage", table.getMobileAsset(id), PICTURE, "graphics/map/");
    setText("storyTitle", LocalizationManager::transToUpperCase("WGL104"));
    setText("storyText", LocalizationManager::trans("MOB145", {LocalizationManager::trans(table.getNameLoc(id))}));
    setText("txt_claim_label", LocalizationManager::trans("GUI2287"));
    RewardStage::show(*this, "storyRewards", _debt->getRewards());
    _assetWrapper->loadAssets();
    addButton(Button::create(getElement("btn_claim"), bind(this, &StoryFinishedPopup::onBtnClaim), _core));
    AbstractPopup::show_protected();
}

void StoryFinishedPopup::onBtnClaim() {
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    createRewardDrops(_debt->getRewards());
    _debt->pay();
    hideDialog();
    _core->getRatingTime()->ask();
}
