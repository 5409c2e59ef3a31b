#include "game/seasons/games/cards/LuckyCardsChestSection.h"
#include "base/Random.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RandomRewardLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/utils/GameHelper.h"

/// One pool for each card that it gives.
std::vector<int> LuckyCardsChestSection::getPools() const {
    const VideoAdsDef* offer =
        _core->getLoadersManager()->getVideoRewardsLoader()->getVideoAdDefByType(LuckyCardsController::VIDEO_PLACEMENT);
    return offer ? offer->getRewardAfterXIdAsArray() : std::vector<int>();
}

void LuckyCardsChestSection::drawPossibleRewards() {
    _holder->setState("possible_rewards");
    if (std::exchange(_possibleRewardsDrawn, true)) return;
    int row = 0;
    for (int pool : getPools()) {
        GUIElement* holder = _holder->getChildByName("possible_rewards_holder" + std::to_string(++row), true);
        if (!holder) continue;
        for (const RandomRewardItemDef& item : _core->getLoadersManager()->getRandomRewardLoader()->getItems(
                 pool, _core->getDataManager()->getLastRegion(), _core->getInventoryManager()->getLevel())) {
            Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(item, false);
            tile->setupReward(*_core->getLoadersManager(), *_assetWrapper);
            holder->addChild(tile->getElement());
        }
    }
    _assetWrapper->loadAssets();
}

// How it opens

void LuckyCardsChestSection::wait(double seconds, void (LuckyCardsChestSection::*step)()) {
    _actuator = GTween::delay(seconds, bind(this, step));
}

void LuckyCardsChestSection::openChest(const LuckyCardsSeed& seed) {
    _closeAllowed = false;
    _chestRewards.clear();
    for (int pool : getPools())
        if (auto item = _core->getLoadersManager()->getRandomRewardLoader()->getRandomRewardFromPool(
                pool, _core->getDataManager()->getLastRegion(), seed.getSeedForRandom(),
                _core->getInventoryManager()->getLevel()))
            _chestRewards.push_back(*item);
    _holder->setState("opening_chest");
    GUIElement* glow = _holder->getChildByName("achievement_glow", true);
    glow->setAlpha(0);
    glow->setVisible(true);
    _actuator =
        GTween::create(glow, 1)->to("alpha", 0.8)->onComplete(bind(this, &LuckyCardsChestSection::setChestOpenedState));
}

void LuckyCardsChestSection::setChestOpenedState() {
    _core->getSoundManager()->playSound(SoundManager::SND_CELEBRATE);
    _holder->setState("chest_opened");
    wait(1, &LuckyCardsChestSection::displayRewardedItems);
}

void LuckyCardsChestSection::displayRewardedItems() {
    constexpr int FROM = 1; // the place in the middle of the upper row
    _holder->setState("display_cards");
    _holder->getChildByName("achievement_glow", true)->setVisible(false);
    for (size_t i = 0; i < _chestRewards.size(); ++i) {
        Ref<LuckyCardsCardItem> card = make<LuckyCardsCardItem>(_holder->getChildByName("card_holder", true), _core,
                                                                _assetWrapper, LuckyCardsRarity::GOLD);
        card->setItem(_chestRewards[i]);
        card->reposition(FROM);
        card->animateToPosition(int(i), 0.5 + Random::next() * 0.3);
        _rewardedItems.push_back(card);
    }
    wait(0.8, &LuckyCardsChestSection::showCards);
}

void LuckyCardsChestSection::showCards() {
    for (size_t i = 0; i < _rewardedItems.size(); ++i)
        _rewardedItems[i]->flipToFrontSide(LuckyCardsCardItem::NORMAL, double(i) * 0.8);
    wait(2, &LuckyCardsChestSection::finishAnimation);
}

void LuckyCardsChestSection::finishAnimation() {
    _closeAllowed = true;
    onFinished.dispatch();
}

std::vector<GUIElement*> LuckyCardsChestSection::getCards() const {
    std::vector<GUIElement*> elements;
    for (const Ref<LuckyCardsCardItem>& card : _rewardedItems) elements.push_back(card->getElement());
    return elements;
}

void LuckyCardsChestSection::clear() {
    _actuator.stop();
    _chestRewards.clear();
    for (const Ref<LuckyCardsCardItem>& card : std::exchange(_rewardedItems, {})) card->dispose();
    _closeAllowed = true;
}

void LuckyCardsChestSection::onDispose() {
    clear();
    Object::onDispose();
}
