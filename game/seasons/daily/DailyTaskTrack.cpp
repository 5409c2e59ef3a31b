#include "game/seasons/daily/DailyTaskTrack.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/daily/DailyTaskCard.h"
#include "game/seasons/daily/DailyTasksManager.h"
#include "gui/effects/GUIJumpBounceAnimator.h"

DailyTasksManager& DailyTaskTrack::manager() const { return *_core->getGameManagers()->getDailyTasksManager(); }

DailyTaskTrack::DailyTaskTrack(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* list)
    : _core(core), _assetWrapper(assetWrapper) {
    for (int reward = -1; reward < int(manager().getRewards().size()); ++reward) addPart(list, reward);
}

void DailyTaskTrack::addPart(GUIElement* list, int reward) {
    Ref<GUIElement> element =
        _assetWrapper->createGUIElement("assets/daily_tasks/daily_task_progressbar_normal_prototype.xml");
    bool isLast = reward == int(manager().getRewards().size()) - 1;
    element->setAnchorX(reward < 0 ? 0 : START_WIDTH + REWARD_WIDTH * reward);
    element->setState(isLast ? "last" : reward < 0 ? "start" : "default");
    element->setName("reward" + std::to_string(reward));
    list->addChild(element);
    _parts.push_back({element, nullptr, nullptr});
    auto* skin = dynamic_cast<AssetSkin*>(element->getChildByName("item_asset", true)->getSkin());
    skin->setPreferred(84, 84);
    if (reward < 0)
        return skin->attachAsset(
            _assetWrapper->createAsset(DailyTaskCard::TOKEN, false, AssetManager::PATH_GRAPHICS_DAILY_TASKS));
    const DailyTaskMainRewardDef& def = manager().getRewards()[size_t(reward)];
    GameHelper::setTextModel(element->getChildByName("dailies_progressbar_text", true),
                             GameHelper::formatNumber(def.req_total_tokens));
    element->getChildByName("daily_main_reward_holder", true)
        ->onMouseClick()
        .add(bind(this, [this, reward](const GMouseInput&) { claim(reward); }));
    if (def.rewards.empty()) return; // it is taken all the same: the tasks end with the last one
    skin->attachAsset(_assetWrapper->createAsset(
        _core->getLoadersManager()->getObjectMobileAsset(def.rewards[0].object_id, def.rewards[0].type), false,
        RewardIcon::getIconFolder(def.rewards[0].type)));
    GameHelper::setTextModel(element->getChildByName("item_amount", true),
                             GameHelper::formatNumber(def.rewards[0].amount));
}

/// While the player looks, the bar grows first, and the reward shows a moment later that it is reached.
void DailyTaskTrack::refresh(bool animated) {
    for (int i = 0; i + 1 < int(_parts.size()); ++i) {
        showFill(_parts[size_t(i)], manager().getFill(i), animated);
        if (animated && manager().getRewardState(i) == DailyTasksManager::RewardState::FINISHED)
            GTween::delay(1, bind(this, [this, i] { showState(i); }));
        else showState(i);
    }
}

void DailyTaskTrack::showFill(Part& part, double share, bool animated) {
    GUIElement* bar = part.element->getChildByName("dailies_progressbar_progress", true);
    int width =
        roundHalfUp(part.element->getChildByName("dailies_progress_size_holder", true)->getPreferredWidth() * share);
    GameHelper::disposeTween(part.fill, true);
    bar->setVisible(share > 0);
    if (animated && width != int(bar->getPreferredWidth()))
        part.fill = GTween::create(bar, 1)->to("preferredWidth", width)->ease(GQuad::easeOut);
    else bar->setPreferredWidth(width);
}

void DailyTaskTrack::showState(int reward) {
    if (reward + 1 >= int(_parts.size()) || !manager().isRunning()) return;
    Part& part = _parts[size_t(reward) + 1];
    DailyTasksManager::RewardState state = manager().getRewardState(reward);
    if (state == DailyTasksManager::RewardState::NOT_FINISHED) return;
    bool isFinished = state == DailyTasksManager::RewardState::FINISHED;
    part.element->setState(isFinished ? "finished" : "claimed");
    if (isFinished && !part.bounce) {
        auto* picture = dynamic_cast<AssetSkin*>(part.element->getChildByName("item_asset", true)->getSkin());
        // It hops about the size that it has once it is loaded.
        if (picture->isLoadingShown())
            return picture->getAsset()->onLoaded.addOnce(bind(this, [this, reward](Asset*) { showState(reward); }));
        part.bounce = make<GUIJumpBounceAnimator>(std::vector<GUITextureSkin*>{picture});
        part.bounce->start();
    } else if (!isFinished && part.bounce) {
        std::exchange(part.bounce, nullptr)->dispose();
    }
}

void DailyTaskTrack::claim(int reward) {
    if (!manager().isRunning() || manager().getRewardState(reward) != DailyTasksManager::RewardState::FINISHED) return;
    const std::vector<ItemDef>& items = manager().getRewards()[size_t(reward)].rewards;
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    if (!items.empty())
        make<RewardDrop>(_core, _assetWrapper, items[0])
            ->setAnimateDropEndOnly(true)
            ->showAtElementPosition(
                _parts[size_t(reward) + 1].element->getChildByName("daily_main_reward_holder", true));
    manager().claimMainReward(reward);
}

void DailyTaskTrack::onDispose() {
    for (Part& part : _parts) {
        if (part.bounce) part.bounce->dispose();
        GameHelper::disposeTween(part.fill);
        part.element->dispose();
    }
    _parts.clear();
    Object::onDispose();
}
