#include "game/story/events/StoryFinishedPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static const Register<StoryFinishedPopup, AbstractPopup> registered("StoryFinishedPopup");

static constexpr double PICTURE = 1000;

void StoryFinishedPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "StoryFinishedPopup";
    _inputDelay = true;
    keepOnTop = true;
    setAutoZoom();
}

void StoryFinishedPopup::show_protected() {
    StoriesLoaderCSV& table = *_core->getLoadersManager()->getStoriesLoader();
    int id = GameHelper::getIntFromJSON(_data, "story_id");
    _core->getSoundManager()->playSound(SoundManager::SND_QUEST_COMPLETED);
    ImageAsset* picture = _assetWrapper->createAsset(table.getMobileAsset(id), false, "graphics/map/");
    if (auto* skin = dynamic_cast<AssetSkin*>(getElement("storyImage")->getSkin()); skin && picture)
        skin->attachAsset(picture, PICTURE);
    setText("storyTitle", LocalizationManager::transToUpperCase("WGL104"));
    setText("storyText", LocalizationManager::trans("MOB145", {LocalizationManager::trans(table.getNameLoc(id))}));
    setText("txt_claim_label", LocalizationManager::trans("GUI2287"));
    _rewards = table.getRewardsForSegmentedRegion(id, _core->getStoriesManager()->getSegmentedRegionId(id));
    for (const ItemDef& reward : _rewards) {
        Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(reward, false);
        tile->setupReward(*_core->getLoadersManager(), *_assetWrapper);
        getElement("storyRewards")->addChild(tile->getElement());
        addRewardElement(tile->getElement());
    }
    _assetWrapper->loadAssets();
    addButton(Button::create(getElement("btn_claim"), bind(this, &StoryFinishedPopup::onBtnClaim), _core));
    AbstractPopup::show_protected();
}

void StoryFinishedPopup::onBtnClaim() {
    std::vector<ItemDef> rewards = std::exchange(_rewards, {});
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    createRewardDrops(rewards);
    _core->getInventoryManager()->collectReward("StoryFinishedPopup.collectReward", rewards);
    hideDialog();
    if (_core->isRateTime()) _core->getPopupManager()->showDialog("SurveyPopup", Dynamic::object());
}
