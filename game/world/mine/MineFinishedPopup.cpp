#include "game/world/mine/MineFinishedPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/VideoBonus.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/rewards/EventPassXp.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/map/MapLocation.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"

static const Register<MineFinishedPopup, AbstractPopup> registeredFinished("MineFinishedPopup");

constexpr int POSTCARD_WEEK_XP = 9; // so many times more

using L = LocalizationManager;

void MineFinishedPopup::setup(Core* core, const Dynamic& dialogData) {
    LocationPopup::setup(core, dialogData);
    _inputDelay = true;
    _debt = owe(getRewards(), bind(core, [core, event = _location->getEventId()](const std::vector<ItemDef>& rewards) {
                    core->getInventoryManager()->collectReward("MineFinishedPopup.addRewards", rewards, event);
                }));
    _debt->event = _location->getEventId();
}

void MineFinishedPopup::show_protected() {
    showLocation();
    setText("cleared_label", L::trans("MOB109"));
    setText("reward_label", L::trans("MOB110"));
    addButton(Button::create(getElement("btn_ok"),
                             bind(this,
                                  [this] {
                                      if (!isWatching()) close();
                                  }),
                             _core));
    const char* placement = isRefreshing() ? VideoRewardsConstants::PLACEMENT_REFRESH_MINE_FINISHED
                                           : VideoRewardsConstants::PLACEMENT_MINE_FINISHED;
    _bonus = make<VideoBonus>(_core.get(), placement, Dynamic::object({{"location_id", _location->def_id}}), _debt);
    _bonus->showRewards(*this, "rewards");
    _bonus->addButton(*getElement("videoButtonHolder"), *_assetWrapper);
    setText("btn_ok_text", L::trans(_debt->getRewards().empty() ? "MOB103" : "GUI2287"));
    if (isRefreshing()) _prototypeInstance->setState("refresh");
    _assetWrapper->loadAssets();
    _core->getSoundManager()->playSound(SoundManager::SND_MINE_COMPLETED);
    AbstractPopup::show_protected();
}

std::vector<ItemDef> MineFinishedPopup::getRewards() const {
    std::vector<ItemDef> rewards;
    int event = _location->getEventId(),
        experience = _location->getRewardExp(_core->getStoriesManager()->getSegmentedRegionId(event));
    if (experience > 0) rewards.push_back({ItemId::SYSTEM_XP, ItemType::SYSTEM, experience});
    if (_location->getEventPassXP() > 0) rewards.push_back({0, ItemType::EVENTPASS_XP, _location->getEventPassXP()});
    int postcard = _core->getGameManagers()->getSpecialWeeksManager()->getPostcardId(),
        postcards = _core->getLoadersManager()->getLocationLoader()->getRewardPostcard(_location->def_id);
    if (postcard > 0 && postcards > 0 && _core->getStoriesManager()->requirementsForStoriesDone()) {
        rewards.push_back({ItemId::SYSTEM_XP, ItemType::SYSTEM, POSTCARD_WEEK_XP * experience});
        rewards.push_back({postcard, ItemType::MATERIAL, postcards});
    }
    return EventPassXp::filterDisabledEventRewardsByEventId(rewards, event);
}

bool MineFinishedPopup::isWatching() const { return _bonus && _bonus->isVideoInProgress(); }

std::string MineFinishedPopup::describeWait(const std::string& time) const { return L::trans("MOB111", {time}); }

void MineFinishedPopup::refreshed() {
    Dynamic callback = isClosed() ? Dynamic() : _data["callback"];
    close();
    callback();
}

void MineFinishedPopup::onClose() {
    if (!_bonus) return;
    createRewardDrops(_bonus->getRewards());
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    _debt->pay();
    std::exchange(_bonus, nullptr)->dispose();
    hideDialog();
}

void MineFinishedPopup::hide() {
    LocationPopup::hide();
    if (_bonus) std::exchange(_bonus, nullptr)->dispose();
}
