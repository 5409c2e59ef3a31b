#include "game/seasons/games/cards/LuckyCardsCardSection.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

using Card = LuckyCardsCardItem;

static constexpr double FIRST_GLOW = 0.5, REVEAL = 0.8, REVEAL_OTHERS = 1, NEXT_RARITY = 1.7; // seconds

LuckyCardsCardSection::LuckyCardsCardSection(GUIElement* holder, Core* core, ScreenAssetWrapper* assetWrapper,
                                             LuckyCardsController* controller)
    : _holder(holder), _core(core), _assetWrapper(assetWrapper), _controller(controller),
      _videoRewardItems(controller->getRewards()) {
    if (!_videoRewardItems.empty()) draw();
}

int LuckyCardsCardSection::getBestItem() const {
    auto best = std::min_element(_videoRewardItems.begin(), _videoRewardItems.end(),
                                 [](const auto& a, const auto& b) { return a.chance < b.chance; });
    return int(best - _videoRewardItems.begin());
}

void LuckyCardsCardSection::draw() {
    _mainCard = make<LuckyCardsShuffleAnimation>(_holder, _assetWrapper);
    _mainCard->reposition(Card::MIDDLE);
    _mainCard->setVisible(false);
    for (int i = 0; i < int(_videoRewardItems.size()); ++i) {
        Ref<Card> card = make<Card>(_holder, _core, _assetWrapper, _controller->getCurrentRarity());
        card->getElement()->setName("lucky_card_" + std::to_string(i));
        card->setItem(_videoRewardItems[size_t(i)]);
        card->showFrontSide(Card::NORMAL);
        if (i == getBestItem()) card->showFrontSide(Card::GLOWING, FIRST_GLOW);
        card->reposition(i);
        _cardItems.push_back(card);
    }
}

void LuckyCardsCardSection::setState(LuckyCardsController::State state) {
    _controller->setState(state);
    onStateChanged.dispatch();
}

// One round

void LuckyCardsCardSection::shuffleCardsStart() {
    if (!_mainCard) return;
    setState(LuckyCardsController::SHUFFLING);
    for (size_t i = 0; i < _cardItems.size(); ++i) _cardItems[i]->hide(double(i + 1) * 0.075 + 0.05);
    _mainCard->setVisible(true);
    _mainCard->playShuffle(_controller->getCurrentRarity(), bind(this, &LuckyCardsCardSection::displayChoosing));
    _core->getSoundManager()->playSound(SoundManager::SND_SHOP_QUICK_SWIPE);
}

void LuckyCardsCardSection::displayChoosing() {
    for (const Ref<Card>& card : _cardItems) {
        card->showBackSide();
        card->setVisible(true);
        card->setClickCallback(bind(this, &LuckyCardsCardSection::cardSelect));
    }
    _mainCard->setVisible(false);
    setState(LuckyCardsController::PICKING);
}

/// It pays what was drawn before the video. The others show what else there was.
void LuckyCardsCardSection::cardSelect(Card* selected) {
    std::vector<RandomRewardItemDef> others = _videoRewardItems;
    if (_obtainedReward)
        std::erase_if(others, [this](const auto& item) { return item.def_id == _obtainedReward->def_id; });
    for (size_t i = others.size(); i > 1; --i) std::swap(others[i - 1], others[size_t(Random::next() * double(i))]);
    _animatingSelect = true;
    for (const Ref<Card>& card : _cardItems) {
        card->setVisible(true);
        card->setClickCallback({});
        if (card == selected) continue;
        card->setItem(others.empty() ? std::nullopt : std::optional(others.back()));
        if (!others.empty()) others.pop_back();
        card->flipToFrontSide(Card::NORMAL, REVEAL_OTHERS);
    }
    selected->setItem(_obtainedReward);
    _holder->setChildIndex(selected->getElement(), int(_holder->getChildCount()) - 1);
    setState(LuckyCardsController::PICKED);
    selected->flipToFrontSide(Card::OUTLINED);
    GTween::delay(REVEAL, bind(this, [this, card = WeakRef<Card>(selected)] {
                      if (card) onAddItem.dispatch(card);
                  }));
    _animateActuator = GTween::delay(REVEAL_OTHERS, bind(this, [this] { checkToShowNextRarity(NEXT_RARITY); }));
}

// The next cards

void LuckyCardsCardSection::refreshCards() {
    _animatingSelect = true;
    checkToShowNextRarity(0);
}

void LuckyCardsCardSection::checkToShowNextRarity(double delay) {
    _controller->evaluateState();
    _videoRewardItems = _controller->getRewards();
    if (_controller->getState() == LuckyCardsController::VIDEO_READY) {
        _animateActuator = GTween::delay(delay, bind(this, &LuckyCardsCardSection::animateNextRarity));
        return;
    }
    for (const Ref<Card>& card : _cardItems) card->setRarity(_controller->getCurrentRarity());
    markSelectionAsFinished();
}

void LuckyCardsCardSection::animateNextRarity() {
    if (_videoRewardItems.size() != _cardItems.size())
        MurroError::warning("LuckyCardsCardSection.animateNextRarity",
                            "Invalid items for next rarity length: " + formatNumber(int(_videoRewardItems.size())));
    for (size_t i = 0; i < _cardItems.size(); ++i) {
        std::optional<RandomRewardItemDef> item;
        if (i < _videoRewardItems.size()) item = _videoRewardItems[i];
        _cardItems[i]->animateToRarity(_controller->getCurrentRarity(), item, int(i) == getBestItem(),
                                       i ? Callback<>() : bind(this, &LuckyCardsCardSection::markSelectionAsFinished));
    }
}

void LuckyCardsCardSection::markSelectionAsFinished() {
    _animatingSelect = false;
    onSelectionFinished.dispatch();
}

void LuckyCardsCardSection::onDispose() {
    _animateActuator.stop();
    for (const Ref<Card>& card : std::exchange(_cardItems, {})) card->dispose();
    if (_mainCard) _mainCard->dispose();
    Object::onDispose();
}
