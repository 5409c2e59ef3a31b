#include "game/money/ads/VideoBonus.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/ShowVideoCommand.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/utils/ButtonBase.h"
#include <algorithm>

VideoBonus::VideoBonus(Core* core, const std::string& placement, const Dynamic& trackingData, Debt* debt)
    : _core(core), _placement(placement), _trackingData(trackingData), _debt(debt) {
    VideoRewardsManager* videos = VideoRewardsManager::of(core);
    if (!videos || !videos->canShowVideo(placement)) return;
    _generatedRewardId = videos->getLastGeneratedVideoRewardID(placement);
    if (_generatedRewardId)
        _definition = &core->getLoadersManager()->getVideoRewardsLoader()->getVideoAdDef(_generatedRewardId->def_id);
    else videos->addDebugLog("VideoBonus - no generated reward id: " + placement, true);
}

std::vector<PopupRewardItemElement*> VideoBonus::addRewards(GUIElement& holder, ScreenAssetWrapper& assets) {
    std::vector<ItemDef> rewards = _debt->getRewards();
    auto isBonus = [this](const ItemDef& reward) { return _definition && _definition->isAllowedReward(reward); };
    std::stable_partition(rewards.begin(), rewards.end(), isBonus);
    std::vector<PopupRewardItemElement*> tiles;
    for (const ItemDef& reward : rewards) {
        if (!tiles.empty() && tiles.back()->canBeBonus() && !isBonus(reward))
            PopupRewardItemElement::addRewardsSeparator(holder);
        _tiles.push_back(make<PopupRewardItemElement>(reward, isBonus(reward)));
        tiles.push_back(_tiles.back());
        tiles.back()->setupReward(*_core->getLoadersManager(), assets);
        if (_definition && _definition->coefficient) tiles.back()->setDoubleRewardCoefficient(_definition->coefficient);
        holder.addChild(tiles.back()->getElement());
    }
    return tiles;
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

void VideoBonus::showVideo() {
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    if (_showVideoCommand || !videos) return;
    _holder->setVisible(false);
    if (videos->canShowVideo(_placement))
        _showVideoCommand =
            make<ShowVideoCommand>(_core, _placement, _trackingData, bind(this, &VideoBonus::videoEnded));
}

void VideoBonus::videoEnded() {
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    if (!_showVideoCommand || !videos) return;
    bool isPaid = videos->isLastShownVideoReadyToReward();
    if (!isPaid && videos->isLastShownVideoInProgress()) return;           // it calls again
    std::exchange(_showVideoCommand, nullptr)->dispose();
    if (!isPaid) return;
    for (PopupRewardItemElement* tile : _tiles)
        if (tile->canBeBonus()) tile->doubleReward();
    _debt->raise(getRewards());
    _core->getDataManager()->processVideoReward(*_generatedRewardId);
    videos->consumeLastGeneratedVideoRewardID(_placement);                 // it pays once
}

std::vector<ItemDef> VideoBonus::getRewards() const {
    std::vector<ItemDef> rewards;
    for (const PopupRewardItemElement* tile : _tiles) rewards.push_back(tile->getItem());
    return rewards;
}

void VideoBonus::onDispose() {
    if (_showVideoCommand) _showVideoCommand->dispose();
    if (_button) _button->dispose();
    Object::onDispose();
}
