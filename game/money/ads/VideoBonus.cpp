#include "game/money/ads/VideoBonus.h"
#include "base/Lists.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/INpcQuests.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/RewardFilm.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/rewards/RewardStage.h"
#include "game/screens/utils/ButtonBase.h"
#include <algorithm>

VideoBonus::VideoBonus(Core* core, const std::string& placement, const Dynamic& trackingData, Debt* debt)
    : _core(core), _placement(placement), _trackingData(trackingData), _debt(debt) {
    VideoRewardsManager* videos = VideoRewardsManager::of(core);
    if (!videos || !videos->canShowVideo(placement)) return;
    // Each quest has an id of its own: two may end in the same moment.
    int quest = trackingData["quest_id"].toInt();
    _generatedRewardId = quest ? videos->findGeneratedVideoRewardID(placement, "_Q" + std::to_string(quest) + "_")
                               : videos->getLastGeneratedVideoRewardID(placement);
    if (_generatedRewardId)
        _definition = &core->getLoadersManager()->getVideoRewardsLoader()->getVideoAdDef(_generatedRewardId->def_id);
    else videos->addDebugLog("VideoBonus - no generated reward id: " + placement, true);
    if (_definition && quest && opensFilms(quest)) _definition = nullptr;
}

/// The quest that films wait for doesn't offer one itself.
bool VideoBonus::opensFilms(int quest) const {
    auto isOtherDone = [&](int id) { return id > 0 && id != quest && INpcQuests::instance->isQuestFinished(id); };
    const std::vector<int>&all = _definition->reqQuests, &any = _definition->reqOr;
    return contains(all, quest) || (contains(any, quest) && std::ranges::none_of(any, isOtherDone));
}

void VideoBonus::showRewards(AbstractPopup& popup, const std::string& row) {
    auto isBonus = [this](const ItemDef& reward) { return _definition && _definition->isAllowedReward(reward); };
    _tiles = RewardStage::show(popup, row, _debt->getRewards(), {.isBonus = isBonus});
    if (_definition)
        for (PopupRewardItemElement* tile : _tiles) tile->setDoubleRewardCoefficient(_definition->coefficient);
}

void VideoBonus::addButton(GUIElement& holder, ScreenAssetWrapper& assets) {
    _holder = &holder;
    holder.setVisible(_definition &&
                      std::any_of(_tiles.begin(), _tiles.end(), [](const auto& tile) { return tile->canBeBonus(); }));
    if (!holder.isVisible()) return;
    holder.addChild(assets.createGUIElement("assets/popups/show_video_button.xml"));
    holder.getChildByName("show_video_btn_txt", true)
        ->setModel(LocalizationManager::trans(_definition->coefficientLoc));
    _button = Button::create(&holder, bind(this, &VideoBonus::showVideo), _core);
}

bool VideoBonus::isVideoInProgress() const { return RewardFilm::isPlaying(_placement); }

void VideoBonus::showVideo() {
    _holder->setVisible(false);
    if (!RewardFilm::canWatch(*_core, _placement)) return;
    std::vector<ItemDef> raised;
    for (const PopupRewardItemElement* tile : _tiles) raised.push_back(_definition->multiply(tile->getItem()));
    bool isQuest = _placement == VideoRewardsConstants::PLACEMENT_QUEST_FINISHED;
    auto pay = bind([raised, isQuest, debt = _debt, id = *_generatedRewardId](Core& core) {
        std::map<int, int> usables;
        if (isQuest && !debt->isPaid()) usables = core.getInventoryManager()->getAfterClaimUsables(raised);
        RewardFilm::raise(core, *debt, raised);
        core.getDataManager()->processVideoReward(id, 0, usables);
    });
    RewardFilm::watch(*_core, {.placement = _placement,
                               .trackingData = _trackingData,
                               .id = _generatedRewardId,
                               .pay = pay,
                               .seen = bind(this, &VideoBonus::videoSeen),
                               .canRepeat = false});
}

void VideoBonus::videoSeen() {
    for (PopupRewardItemElement* tile : _tiles)
        if (tile->canBeBonus()) tile->doubleReward();
}

std::vector<ItemDef> VideoBonus::getRewards() const {
    std::vector<ItemDef> rewards;
    for (const PopupRewardItemElement* tile : _tiles) rewards.push_back(tile->getItem());
    return rewards;
}

void VideoBonus::onDispose() {
    if (_button) _button->dispose();
    Object::onDispose();
}
