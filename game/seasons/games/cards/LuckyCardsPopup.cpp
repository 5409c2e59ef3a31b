#include "game/seasons/games/cards/LuckyCardsPopup.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/Config.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RandomRewardLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/OfferWallManager.h"
#include "game/money/ads/RewardFilm.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/FloatingTextElement.h"
#include "game/screens/decals/PulsingLight.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/screens/utils/SandGlass.h"
#include "game/seasons/games/cards/LuckyCardsChestSection.h"
#include <cmath>

static const Register<LuckyCardsPopup, AbstractPopup> registered("LuckyCardsPopup", [](auto& c) {
    c.method("besidePanel_handler", &LuckyCardsPopup::besidePanel_handler);
});

static constexpr const char* PLACEMENT = LuckyCardsController::VIDEO_PLACEMENT;

void LuckyCardsPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

VideoRewardsManager& LuckyCardsPopup::videos() const { return *VideoRewardsManager::of(_core); }

void LuckyCardsPopup::show_protected() {
    constexpr double DELAY = 0.3;
    _controller = make<LuckyCardsController>(_core);
    _controller->evaluateState();
    auto button = [this](const char* name, void (LuckyCardsPopup::*click)()) {
        return addButton(Button::create(getElement(name), bind(this, click), _core));
    };
    getElement("videoButtonHolder")->addChild(_assetWrapper->createGUIElement("assets/popups/show_video_button.xml"));
    _videoButton = button("videoButtonHolder", &LuckyCardsPopup::showVideoUp_handler);
    button("btn_open_chest", &LuckyCardsPopup::openChest);
    button("chestButton", &LuckyCardsPopup::chestUp_handler)->setSoundEnabled(false);
    button("btn_close", &LuckyCardsPopup::close);
    button("btn_close_additional_popup", &LuckyCardsPopup::closeAdditionalPopup_upHandler);
    _claimButton = button("btn_claim", &LuckyCardsPopup::closeAdditionalPopup_upHandler);
    _claimButton->setVisible(false);
    OfferWallManager* offers = _core->getGameManagers()->getOfferWallManager();
    getElement("offerWallBg")->setVisible(offers && offers->isAvailable());
    if (offers) offers->prepare(OfferWallManager::PLACEMENT_WHEEL_OF_FORTUNE_POPUP);
    addButton(Button::create(getElement("btnOfferWall"),
                             bind(this,
                                  [this] {
                                      if (isBusy()) return;
                                      _core->getGameManagers()->getOfferWallManager()->showOfferWall(
                                          OfferWallManager::PLACEMENT_WHEEL_OF_FORTUNE_POPUP);
                                      refreshOfferWall();
                                  }),
                             _core));
    _noteLight = make<PulsingLight>(getElement("questNoteLight"));
    refreshOfferWall();
    setText("title", LocalizationManager::trans("LCK001"));
    setText("btn_shuffle_txt", LocalizationManager::trans("LCK002"));
    setText("btn_open_chest_txt", LocalizationManager::trans("LCK003"));
    setText("btn_claim_txt", LocalizationManager::trans("GUI2129"));
    setText("possible_rewards_title", LocalizationManager::trans("LCK004"));

    _cardSection = make<LuckyCardsCardSection>(getElement("chest_content_holder"), _core, _assetWrapper, _controller);
    _cardSection->onStateChanged.add(bind(this, &LuckyCardsPopup::refresh));
    _cardSection->onAddItem.add(bind(this, &LuckyCardsPopup::onAddItem));
    _cardSection->onSelectionFinished.add(bind(this, &LuckyCardsPopup::refresh));
    addButton(Button::create(getElement("btn_shuffle"), bind(_cardSection, &LuckyCardsCardSection::shuffleCardsStart),
                             _core));
    _chestSection = make<LuckyCardsChestSection>(getElement("black_screen2"), _core, _assetWrapper);
    _chestSection->onFinished.add(bind(this, [this] { _claimButton->setVisible(true); }));
    videos().getVideoAvailabilityChangeSignal().add(bind(this, &LuckyCardsPopup::refreshVideoButton));

    _sandGlass = make<SandGlass>(getElement("sand_glass"));
    drawProgressBar();
    setVideoInProgress(false);
    refresh();
    _assetWrapper->loadAssets();
    DWHEvents::sendShopOpened("lucky_cards", "");
    addTween(GTween::delay(DELAY, bind(this, [this] { AbstractPopup::show_protected(); })));
}

void LuckyCardsPopup::hide() {
    AbstractPopup::hide();
    if (!_cardSection) return;
    _sandGlass->dispose();
    _cardSection->dispose();
    _chestSection->dispose();
    _core->getGameManagers()->getOfferWallManager()->seenNotification();
    if (VideoRewardsManager* manager = VideoRewardsManager::of(_core))
        manager->getVideoAvailabilityChangeSignal().remove(bind(this, &LuckyCardsPopup::refreshVideoButton));
}

// What it shows

void LuckyCardsPopup::refresh() {
    // Who has seen a film picks a card. Some networks tell that when it is long closed.
    if (_debt && !_debt->isPaid() && !isBusy() && !_additionalPopup)
        _controller->setState(LuckyCardsController::CARDS_READY_TO_SHUFFLE);
    static const std::map<LuckyCardsController::State, const char*> HINTS{
        {LuckyCardsController::VIDEO_READY, "LCK010"},
        {LuckyCardsController::VIDEO_COOLDOWN, "LCK011"},
        {LuckyCardsController::CHEST_FULL, "LCK012"},
        {LuckyCardsController::CARDS_READY_TO_SHUFFLE, "LCK013"},
        {LuckyCardsController::PICKING, "LCK014"},
        {LuckyCardsController::VIDEO_UNAVAILABLE, "LCK015"},
        {LuckyCardsController::VIDEO_PLACEMENT_ENDED, "LCK015"}};
    auto hint = HINTS.find(_controller->getState());
    setText("hint", hint != HINTS.end() && !_cardSection->isAnimatingSelection()
                        ? LocalizationManager::trans(hint->second)
                        : "");
    getElement("black_screen2")->setState("default");
    if (_additionalPopup) getElement("black_screen2")->setState("additional_popup");
    else {
        getElement("state_holder")->setState("default");
        getElement("state_holder")->setState(_controller->getStateName());
    }
    refreshVideoButton();
}

void LuckyCardsPopup::refreshVideoButton() {
    bool isReady = _controller->getState() == LuckyCardsController::VIDEO_READY;
    _videoButton->setEnabledWithGrayscale(_controller->canEnableButton());
    if (_videoInProgress) _videoButton->setEnabled(false);
    _videoButton->setVisible(!_cardSection->isAnimatingSelection() &&
                             (isReady || _controller->getState() == LuckyCardsController::VIDEO_COOLDOWN));
    refreshVideoButtonText();
}

void LuckyCardsPopup::refreshVideoButtonText() {
    bool waits = _controller->getState() == LuckyCardsController::VIDEO_COOLDOWN && _controller->isOnCooldown();
    int left = waits ? _controller->getRemainingCooldownSeconds() : videos().getRemainingCooldownSeconds(PLACEMENT);
    setText("show_video_btn_txt",
            left > 0 ? LocalizationManager::formatTime(left) : LocalizationManager::trans("NEF001"));
}

/// Gems for who does something for a sponsor, and how many more while a promotion runs.
void LuckyCardsPopup::refreshOfferWall() {
    const OfferWallManager* wall = _core->getGameManagers()->getOfferWallManager();
    if (!wall || !wall->isAvailable()) return;
    bool isPromoted = wall->isRunningPromotion();
    setText("offerWallDesc", isPromoted ? ""
                                        : LocalizationManager::trans(
                                              Config::isOperationSystem(Config::OS_ANDROID) ? "GUI3345" : "GUI3379"));
    getElement("promotion_notification")->setVisible(wall->isNotification());
    _noteLight->setOn(wall->isNotification());
    for (const char* part : {"offerWallEndHolder", "promotion_flag"}) getElement(part)->setVisible(isPromoted);
    if (!isPromoted) return;
    setText("offerWallPromotionText", wall->getPromotionText());
    setText("offerWallEnd", LocalizationManager::formatTime(wall->getPromotionRemainingTime()));
    setText("promotion_text", wall->getCurrentPromotion()->displayed_coefficient);
}

void LuckyCardsPopup::drawProgressBar() {
    constexpr int WIDTH = 684;
    int progress = _controller->getChestProgress(), full = _controller->getChestMaxProgress();
    setText("chest_progress_fraction", GameHelper::formatNumber(progress) + "/" + GameHelper::formatNumber(full));
    getElement("chest_progress_fill")
        ->setPreferredWidth(full > 0 ? std::min(WIDTH, int(std::round(double(WIDTH) / full * progress))) : 0);
    getElement("chest_progress_fill")->setVisible(progress > 0);
}

void LuckyCardsPopup::update_protected(double deltaMs) {
    constexpr double SECOND = 1000;
    // no cross while it would do nothing
    getElement("btn_close")->setVisible(canClose());
    getElement("btn_close_additional_popup")->setVisible(_chestSection->isCloseAllowed());
    _refreshTime += deltaMs;
    if (_refreshTime < SECOND) return;
    _refreshTime = 0;
    refreshVideoButton(); // also the end of a pause between two films
    refreshOfferWall();
    if (!_controller->hasCooldownOccurred() || isBusy() || _additionalPopup) return;
    _controller->evaluateState(); // a new day
    _cardSection->refreshCards();
    refresh();
}

// Closing

bool LuckyCardsPopup::isBusy() const {
    return _videoInProgress || _controller->isChoosingReward() || _cardSection->isAnimatingSelection() || _openingChest;
}

bool LuckyCardsPopup::canClose() const { return !isBusy() || (_videoInProgress && !RewardFilm::isPlaying(PLACEMENT)); }

void LuckyCardsPopup::onClose() {
    if (_additionalPopup) closeAdditionalPopup_upHandler();
    else hideDialog();
}

/// The panel lies on its shade: taps on it come here, too.
void LuckyCardsPopup::besidePanel_handler(const GMouseInput& input) {
    auto* element = dynamic_cast<GUIElement*>(input.dispatcher.get());
    if (element && element->getName() == "black_screen2") close();
}

// A film, and what it wins

Dynamic LuckyCardsPopup::getTrackingData() const { return Dynamic::object({{"type", PLACEMENT}}); }

void LuckyCardsPopup::showVideoUp_handler() {
    if (_videoInProgress) return;
    if (!_controller->videoReadyToShow() || !findReward()) {
        _floatingText = make<FloatingTextElement>(_assetWrapper->getPrototypesCache());
        _floatingText->animate(getElement("video_unavailable_holder"), LocalizationManager::trans("GUI3582"));
        return;
    }
    setVideoInProgress(true);
    auto pay = bind([seed = *_videoRewardSeed, reward = _videoReward, index = _videoRewardIndex,
                     time = _videoRewardTimestamp, id = _generatedRewardId](Core& core) {
        VideoRewardsManager& videos = *VideoRewardsManager::of(&core);
        std::optional<VideoRewardGeneratedId> redeemed = id;
        if (!redeemed || videos.isSimulate()) {
            core.getDataManager()->scheduleLuckyCardsVideoReward(seed.getSeedForRandom(), reward.amount,
                                                                 seed.loginCount, index, seed.stackCounter, time);
            redeemed = videos.getLastGeneratedVideoRewardID(PLACEMENT);
        }
        if (redeemed) core.getDataManager()->processVideoReward(*redeemed, time);
        auto credit = bind(&core, [&core](const std::vector<ItemDef>& rewards) {
            core.getInventoryManager()->collectReward("lucky_cards_video", rewards);
        });
        // Some networks pay late: he may have closed the cards since, and opened them again.
        for (AbstractPopup* popup : core.getPopupManager()->getDialogsByClass(Class::of<LuckyCardsPopup>()))
            if (popup->getNode() && popup->getNode()->isOnStage())
                return static_cast<LuckyCardsPopup*>(popup)->letPick(reward, credit);
        credit({reward}); // there are no cards to pick from
        RewardDrop::showAll(core, {reward});
    });
    auto ended = bind(this, [this] {
        setVideoInProgress(false);
        refresh();
    });
    RewardFilm::watch(*_core, {PLACEMENT, getTrackingData(), {}, pay, {}, ended});
}

void LuckyCardsPopup::letPick(const RandomRewardItemDef& reward, const Debt::Credit& credit) {
    _videoReward = reward;
    _cardSection->setObtainedReward(reward);
    _debt = owe({reward}, credit);
    if (!_additionalPopup) refresh(); // what is in front stays, and the cards wait behind it
}

bool LuckyCardsPopup::findReward() {
    int pool = _controller->getRandomRewardId();
    _videoRewardIndex = _controller->getPoolIndex();
    _videoRewardTimestamp = ServerTime::now();
    _videoRewardSeed = LuckyCardsSeed(*_core);
    std::optional<RandomRewardItemDef> reward;
    if (pool > 0)
        reward = _core->getLoadersManager()->getRandomRewardLoader()->getRandomRewardFromPool(
            pool, _core->getDataManager()->getLastRegion(), _videoRewardSeed->getSeedForRandom(),
            _core->getInventoryManager()->getLevel());
    if (!reward) {
        MurroError::warning("LuckyCardsPopup.findReward", "invalid random reward id " + formatNumber(pool));
        return false;
    }
    _videoReward = *reward;
    _cardSection->setObtainedReward(_videoReward);
    _generatedRewardId = videos().getLastGeneratedVideoRewardID(PLACEMENT); // of a film that was never paid
    return true;
}

void LuckyCardsPopup::setVideoInProgress(bool value) {
    _videoInProgress = value;
    _prototypeInstance->setState(value ? "videoInProgress" : "videoNotInProgress");
    _sandGlass->setTurning(value);
    refreshVideoButton();
}

void LuckyCardsPopup::onAddItem(LuckyCardsCardItem* card) {
    clearRewardElements();
    addRewardElement(card->getElement());
    createRewardDrops({_videoReward});
    _debt->pay();
    _controller->increaseProgress();
    _controller->evaluateState();
    drawProgressBar();
    refresh();
}

// The chest

void LuckyCardsPopup::chestUp_handler() {
    if (isBusy()) return;
    if (_controller->isChestFull()) return openChest();
    _core->getSoundManager()->playSound(SoundManager::SND_BTN);
    _additionalPopup = true;
    refresh();
    _chestSection->drawPossibleRewards();
}

void LuckyCardsPopup::openChest() {
    if (isBusy()) return;
    _additionalPopup = _openingChest = true;
    refresh();
    LuckyCardsSeed seed(*_core);
    _chestSection->openChest(seed);
    _core->getDataManager()->openLuckyCardsChest(seed.getSeedForRandom());
    const std::vector<RandomRewardItemDef>& items = _chestSection->getRewardedItems();
    auto credit = [core = _core.get(), full = _controller->getChestMaxProgress()](const std::vector<ItemDef>& rewards) {
        core->getInventoryManager()->collectReward("wof_chest", rewards);
        if (VideoRewardsManager* videos = VideoRewardsManager::of(core))
            videos->increaseStackCounterForPlacement(PLACEMENT, -full);
    };
    _debt = owe({items.begin(), items.end()}, bind(_core.get(), credit));
}

void LuckyCardsPopup::closeAdditionalPopup_upHandler() {
    if (!_chestSection->isCloseAllowed()) return;
    bool wasOpened = !_chestSection->getRewardedItems().empty();
    handleChestItems();
    _chestSection->clear();
    _claimButton->setVisible(false);
    _openingChest = _additionalPopup = false;
    if (wasOpened) _cardSection->refreshCards(); // they waited for it
    drawProgressBar();
    refresh();
}

void LuckyCardsPopup::handleChestItems() {
    const std::vector<RandomRewardItemDef>& items = _chestSection->getRewardedItems();
    if (items.empty()) return; // he only looked at what may be in it
    clearRewardElements();
    for (GUIElement* card : _chestSection->getCards()) addRewardElement(card);
    createRewardDrops({items.begin(), items.end()});
    _debt->pay();
    _controller->decreaseProgress();
}
