#include "game/seasons/games/pairs/FindThePairPopupBehaviour.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUILayout.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/http/SessionEnd.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/BaseAssetsWrapper.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/hud/HudButton.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/games/pairs/FindThePairCardBehaviour.h"
#include "game/seasons/games/pairs/FindThePairManager.h"
#include "game/seasons/games/pairs/FindThePairPanels.h"
#include "game/seasons/games/pairs/FindThePairRevealCardAction.h"
#include "host/wrapper/Prefab.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

static const Register<FindThePairPopupBehaviour, HostPopupBehaviour>
    registered("FindThePairPopupBehaviour", [](auto& c) {
        using Popup = FindThePairPopupBehaviour;
        c.template members<&Popup::CardItems, &Popup::CostHolder, &Popup::CostText, &Popup::FreeCostText,
                           &Popup::RemainingTimeText, &Popup::RewardsTooltip, &Popup::RewardsTooltipCardHolder,
                           &Popup::PossibleFindThePairRewardPrefab, &Popup::TooltipClickArea, &Popup::InfoPopup,
                           &Popup::GemWarningPopup, &Popup::ClaimPopup, &Popup::Board, &Popup::OnRewardsClicked,
                           &Popup::OnTooltipClickAreaClick, &Popup::OnInfoButtonClick>();
    });

static FindThePairManager* managerOf(Core& core) {
    return core.getGameManagers() ? core.getGameManagers()->getFindThePairManager() : nullptr;
}

static const HudButton::Register button(
    {.name = "findThePairButton",
     .icon = "ico_cards",
     .isShown =
         [](Core& core) {
             return core.getActiveScreen() == ScreenType::CAMP_UPPER && managerOf(core) &&
                    managerOf(core)->isFindThePairSpecialWeekActive();
         },
     .open =
         [](Core& core) {
             core.getPopupManager()->showDialogByPopupId(Popups::FindThePairPopup, {}, {.alwaysOnTop = true});
         },
     .getText =
         [](Core& core) { return LocalizationManager::formatTime(managerOf(core)->getFindThePairRemainingTime()); }});

namespace {

constexpr double UNTIL_CLAIM = 0.6; // seconds, while the pair glows

} // namespace

// Set-up

void FindThePairPopupBehaviour::Awake() {
    HostPopupBehaviour::Awake();
    _findThePairManager = managerOf(*getCore());
}

void FindThePairPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    setShown(ClaimPopup, false);
    createCardElements();
    refreshRevealPrice();
    for (RectTransform* panel : {RewardsTooltip.get(), TooltipClickArea.get(), InfoPopup.get(), GemWarningPopup.get()})
        setShown(panel, false);
    TopMenu& menu = *getCore()->getTopMenu();
    menu.setGemsOnTop(true, 0, 0);
    menu.setMouseEnabledOfSwappedElement(true);
    menu.changeCameraOfSwappedElement(true);
    checkForUnclaimedReward();
    preloadAssets();
}

void FindThePairPopupBehaviour::createCardElements() {
    static const char* const PLACE = "FindThePairPopupBehaviour.createCardElements";
    FindThePairManager& manager = *_findThePairManager;
    size_t index = 0;
    for (int row = 0; row < manager.getPlayboardRows(); ++row)
        for (int column = 0; column < manager.getPlayboardColumns(); ++column) {
            if (index >= CardItems.size()) {
                MurroError::warning(PLACE, "card index too high is null at index " + formatNumber(int(index)) +
                                               " CardItems.length " + formatNumber(int(CardItems.size())));
                break;
            }
            FindThePairCardBehaviour* card = CardItems[index];
            if (!card) {
                MurroError::warning(PLACE, "card is null at index " + formatNumber(int(index)) + " row " +
                                               formatNumber(row) + " column " + formatNumber(column));
                continue;
            }
            ++index;
            _findThePairCards.push_back(card);
            card->setup(this, row, column, getCore(), _assetsWrapper);
            card->clickSignal.add(bind(this, &FindThePairPopupBehaviour::cardClickHandler));
            int revealed = manager.getRevealedCard(row, column);
            if (!revealed) {
                card->animateShine();
                continue;
            }
            card->showFrontWithReward(revealed, _findThePairManager);
            ++_revealedCards;
            FindThePairCardBehaviour* partner = getCardByDefId(card->getPairCardWithId());
            if (!partner || !partner->isRevealed()) continue;
            card->displayClaimed();
            partner->displayClaimed();
        }
    constexpr size_t IN_A_LINE = 6, LINE = 178; // as in the template
    Board->setSizeDeltaY(double((index + IN_A_LINE - 1) / IN_A_LINE * LINE));
    Board->GetGUIElement()->setLayout(make<GUIScaledLayout>()); // many cards are smaller
    // the board is smaller than the template
    for (; index < CardItems.size(); ++index) setShown(CardItems[index], false);
}

FindThePairCardBehaviour* FindThePairPopupBehaviour::getCardByDefId(int defId) const {
    for (const WeakRef<FindThePairCardBehaviour>& card : _findThePairCards)
        if (card && defId && card->getDefId() == defId) return card;
    return nullptr;
}

void FindThePairPopupBehaviour::preloadAssets() {
    LoadersManager& loaders = *getCore()->getLoadersManager();
    FindThePairManager& manager = *_findThePairManager;
    for (int card : manager.getPlayboardLoader()->getPossibleCards(manager.getPlayboardId(),
                                                                   manager.getStartingRegionId(), true)) {
        std::optional<FindThePairCardReward> reward =
            manager.getPlayboardCardsLoader()->getCardReward(card, manager.getStartingRegionId());
        std::string picture = reward ? loaders.getObjectMobileAssetSmall(reward->object_id, reward->type) : "";
        if (!picture.empty()) _assetsWrapper->createAsset(picture, false, RewardIcon::getIconFolder(reward->type));
    }
    _assetsWrapper->loadAssets();
}

// Prices and time

int FindThePairPopupBehaviour::getNextRevealPrice(int revealed) const {
    return _findThePairManager->getNextCardFlipPrice(revealed);
}

void FindThePairPopupBehaviour::refreshRevealPrice() {
    int price = getNextRevealPrice(_revealedCards);
    setShown(FreeCostText, price == 0);
    setShown(CostHolder, price > 0);
    if (price == 0)
        FreeCostText->setText(LocalizationManager::trans(
            "GUI3782", {formatNumber(_findThePairManager->getRemainingFreePrices(_revealedCards))}));
    if (price <= 0) return;
    if (_revealedCards >= 1 && getNextRevealPrice(_revealedCards - 1) < 1) _displayGemWarningAfterClaim = true;
    CostText->setText(LocalizationManager::trans("GUI3783", {GameHelper::formatNumber(price)}));
}

void FindThePairPopupBehaviour::checkAndDisplayGemWarningPopup() {
    if (std::exchange(_displayGemWarningAfterClaim, false)) setShown(GemWarningPopup, true);
}

void FindThePairPopupBehaviour::Update(double deltaMilliseconds) {
    HostPopupBehaviour::Update(deltaMilliseconds);
    int left = _findThePairManager->getFindThePairRemainingTime();
    if (left < 1) return isBusy() ? void() : HostPopupBehaviour::OnClose(); // once the board rests
    RemainingTimeText->setText(LocalizationManager::trans("GUI3328") + " " + LocalizationManager::formatTime(left));
}

// A turn

void FindThePairPopupBehaviour::cardClickHandler(FindThePairCardBehaviour* card) {
    if (isBusy() || card->isRevealed()) return;
    int price = getNextRevealPrice(_revealedCards);
    if (price < 1) return getCardToReveal(card);
    getCore()->getTopMenu()->changeCameraOfSwappedElement(false);
    auto back = bind(this, [this] { getCore()->getTopMenu()->changeCameraOfSwappedElement(true); });
    askForGems(*getCore(), [this] { return isBusy() ? NOT_FOR_SALE : getNextRevealPrice(_revealedCards); },
               bind(this,
                    [this, back, held = WeakRef<FindThePairCardBehaviour>(card)] {
                        if (!held || !_popupHolder || _popupHolder->isDisposed()) return;
                        back();
                        getCardToReveal(held);
                    }),
               {.cancelled = back, .leaving = back});
}

/// The card turns while the server is asked. Both have to end before it shows anything.
void FindThePairPopupBehaviour::getCardToReveal(FindThePairCardBehaviour* card) {
    getCore()->getTopMenu()->setMouseEnabledOfSwappedElement(false);
    _cardInRevealProgress = card;
    _cardFlipReady = _serverResponseReady = _serverResponseFoundPair = false;
    _serverResponseCardDefID = 0;
    getCore()->getSoundManager()->playSound(SoundManager::SND_TAB);
    card->flipCard(true, bind(this, &FindThePairPopupBehaviour::evaluateAfterFlip));
    // The server takes the price when it turns the card, and the game when it hears of that, whether this popup still
    // stands or not.
    auto turned = [core = getCore(), price = getNextRevealPrice(_revealedCards),
                   popup = WeakRef(this)](const Dynamic& reply) {
        if (price > 0 && !reply["records"].isNull())
            core->getInventoryManager()->removeItem(ItemType::MATERIAL, ItemId::ITEM_GEM, price);
        if (popup) popup->onServerCardRevealSuccess_handler(reply);
    };
    _request = make<FindThePairRevealCardAction>(
        getCore(),
        Dynamic::object({{"row", card->getRow()},
                         {"column", card->getColumn()},
                         {"playboard_id", _findThePairManager->getPlayboardId()}}),
        bind(getCore(), turned), bind(this, &FindThePairPopupBehaviour::onServerCardRevealFailed_handler));
    _request->callServerApi();
}

void FindThePairPopupBehaviour::evaluateAfterFlip(FindThePairCardBehaviour* card) {
    _cardFlipReady = true;
    if (_serverResponseReady) finishReaveling();
    else card->displayLoading();
}

void FindThePairPopupBehaviour::onServerCardRevealSuccess_handler(const Dynamic& reply) {
    Dynamic records = reply["records"];
    if (records.isArray()) records = records[0];
    // the board must not wait for ever
    if (!records.isObject()) return onServerCardRevealFailed_handler("no records", 0);
    if (!_cardInRevealProgress)
        return MurroError::warning("FindThePairPopupBehaviour.handleCardReveal", "_cardToReveal is null!");
    _serverResponseCardDefID = readInt(records["def_id"]);
    _serverResponseFoundPair = records["pair_found"].toBool();
    _serverResponseReady = true;
    if (_cardFlipReady) finishReaveling();
}

void FindThePairPopupBehaviour::onServerCardRevealFailed_handler(const std::string& text, int code) {
    if (SessionEnd::isMeant(code)) return; // he reads why
    MurroError::error("FindThePairPopup", "OnServerCardRevealFailed_handler: " + text);
}

void FindThePairPopupBehaviour::finishReaveling() {
    FindThePairCardBehaviour& card = *_cardInRevealProgress;
    card.showFrontWithReward(_serverResponseCardDefID, _findThePairManager);
    card.hideLoading();
    ++_revealedCards;
    _findThePairManager->addRevealedCardByData(card.getRow(), card.getColumn(), _serverResponseCardDefID);
    refreshRevealPrice();
    TopMenu& menu = *getCore()->getTopMenu();
    if (_serverResponseFoundPair) {
        card.animateClaimed();
        if (FindThePairCardBehaviour* partner = getCardByDefId(card.getPairCardWithId())) partner->animateClaimed();
        getCore()->getSoundManager()->playSound(SoundManager::SND_CELEBRATE);
        _delayTween = GTween::delay(UNTIL_CLAIM, bind(this, [this, id = card.getDefId()] { showClaimPopup(id); }));
        menu.changeCameraOfSwappedElement(false);
    } else {
        checkAndDisplayGemWarningPopup();
        _cardInRevealProgress = nullptr;
    }
    menu.setMouseEnabledOfSwappedElement(true);
}

// Claims

void FindThePairPopupBehaviour::checkForUnclaimedReward() {
    if (int id = _findThePairManager->getAndRemoveLastUnclaimedReward()) return showClaimPopup(id);
    checkAndDisplayGemWarningPopup();
}

void FindThePairPopupBehaviour::showClaimPopup(int cardDefId) {
    _delayTween = nullptr;
    _claimIdInProgress = cardDefId;
    _cardInRevealProgress = nullptr;
    setShown(ClaimPopup, true);
    ClaimPopup->Setup(cardDefId, _findThePairManager, bind(this, &FindThePairPopupBehaviour::claimCallback), this,
                      getCore(), _assetsWrapper);
    getCore()->getTopMenu()->changeCameraOfSwappedElement(false);
}

void FindThePairPopupBehaviour::claimCallback() {
    FindThePairManager& manager = *_findThePairManager;
    std::optional<FindThePairCardReward> reward =
        manager.getPlayboardCardsLoader()->getCardReward(_claimIdInProgress, manager.getStartingRegionId());
    if (reward)
        getCore()->getInventoryManager()->addReward("find the pair reward: " + formatNumber(_claimIdInProgress),
                                                    reward->type, reward->object_id, reward->amount);
    getCore()->getDataManager()->claimFindThePairReward(manager.getPlayboardId(), _claimIdInProgress);
    getCore()->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    FindThePairCardBehaviour* card = getCardByDefId(_claimIdInProgress);
    if (reward && card && card->GetGUIElement())
        make<RewardDrop>(getCore(), _assetsWrapper, *reward, RewardDrop::Way{.usePopupCamera = true})
            ->setAllowBottomMenuTargets(true)
            ->setAnimateDropEndOnly(true)
            ->showAtElementPosition(card->GetGUIElement());
    setShown(ClaimPopup, false);
    getCore()->getTopMenu()->changeCameraOfSwappedElement(true);
    _claimIdInProgress = 0;
    GTween::delay(0, bind(this, &FindThePairPopupBehaviour::checkForUnclaimedReward));
}

// What can be won, and how

void FindThePairPopupBehaviour::OnRewardsClicked() {
    bool open = !isShown(RewardsTooltip);
    if (open && !std::exchange(_possibleRewardsCreated, true)) createPossibleRewards();
    setShown(RewardsTooltip, open);
    setShown(TooltipClickArea, open);
}

void FindThePairPopupBehaviour::createPossibleRewards() {
    FindThePairManager& manager = *_findThePairManager;
    for (int id : manager.getPlayboardLoader()->getPossibleCards(manager.getPlayboardId(),
                                                                 manager.getStartingRegionId(), true)) {
        Ref<UiObject> tile = PossibleFindThePairRewardPrefab->InstantiatePrefab(RewardsTooltipCardHolder);
        auto* card = tile->GetComponent<FindThePairCardBehaviour>();
        card->setup(this, 0, 0, getCore(), _assetsWrapper);
        card->showFrontWithReward(id, _findThePairManager);
        card->hideBackground();
    }
}

void FindThePairPopupBehaviour::OnInfoButtonClick() {
    if (isShown(RewardsTooltip)) OnRewardsClicked();
    getCore()->getTopMenu()->changeCameraOfSwappedElement(false);
    setShown(InfoPopup, true);
}

// The end: never in the middle of a turn or a claim

void FindThePairPopupBehaviour::OnClose() {
    if (_claimIdInProgress) return ClaimPopup->onSystemBackButton();
    if (isShown(InfoPopup)) {
        getCore()->getTopMenu()->changeCameraOfSwappedElement(true);
        return setShown(InfoPopup, false);
    }
    if (isShown(GemWarningPopup)) return setShown(GemWarningPopup, false);
    HostPopupBehaviour::OnClose();
}

void FindThePairPopupBehaviour::Hide() {
    if (std::exchange(_hidden, true)) return;
    _delayTween.stop();
    HostPopupBehaviour::Hide();
    for (const WeakRef<FindThePairCardBehaviour>& card : CardItems)
        if (card) card->stop();
    if (ClaimPopup) ClaimPopup->stop();
    TopMenu* menu = getCore() && !getCore()->isDisposed() ? getCore()->getTopMenu() : nullptr;
    if (!menu) return;
    menu->setMouseEnabledOfSwappedElement(true);
    menu->changeCameraOfSwappedElement(true);
    menu->setGemsOnTop(false);
}
