#include "game/seasons/passes/EventpassScreenController.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "client/utils/ObjectsPool.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RandomRewardLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/money/payments/PaymentManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/popups/ClaimChestPopup.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/templates/HostPopup.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/passes/EventPassManager.h"
#include "game/seasons/passes/PassBoons.h"
#include "game/seasons/passes/StoryPassManager.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Text.h"
#include <algorithm>

using L = LocalizationManager;

static constexpr double DOUBLING = 1.4; // seconds that the amount takes to count up

static const Register<EventpassScreenController, UIBehaviour> registered("EventpassScreenController", [](auto& c) {
    using T = EventpassScreenController;
    c.template members<&T::SidePanel, &T::Scroll, &T::HeaderImage, &T::ProgressValueText, &T::PremiumText,
                       &T::OfferText, &T::BoughtText, &T::BoonTexts, &T::BuyButton, &T::PassRewardCardPrefab,
                       &T::PassReccurentRewardPrefab, &T::OnBuyClicked>();
});

PassManager& EventpassScreenController::getPassManager(PassType type) {
    GameManagers& managers = *Core::instance->getGameManagers();
    return type == PassType::STORY ? static_cast<PassManager&>(*managers.getStoryPassManager())
                                   : *managers.getEventPassManager();
}

void EventpassScreenController::Open(int passId, PassType passType, bool hideBuyButton) {
    _passType = passType;
    _hideBuyButton = hideBuyButton;
    PassManager& passes = getPassManager(passType);
    _pass = passes.getPassById(passId);
    if (!_pass)
        return MurroError::warning("EventpassScreenController.Open", "there is no pass " + std::to_string(passId));
    _itemsPool = make<ObjectsPool>();
    Scroll->SetUiCamera(getCore()->getUiCameraNew());
    ProgressValueText->setText(GameHelper::formatNumber(_pass->getCurrentProgress()));
    if (HeaderImage) HeaderImage->setSprite(passType == PassType::STORY ? "storypass_header" : "eventpass_header");
    Scroll->SetPoolMode();
    createRewards();
    InvalidateBuyButton();
    Scroll->WhenSized(bind(this, [this] { Scroll->SetToIndex(getFirstIndex()); }));
    passes.onPassPremiumBought.add(bind(this, &EventpassScreenController::PremiumBought_handler));
    PassManager::onPurchaseChanged.add(bind(this, &EventpassScreenController::InvalidateBuyButton));
    _pass->onOpenUI();
    sendShopOpened();
    LoadAssets();
}

void EventpassScreenController::sendShopOpened() const {
    bool isStory = _passType == PassType::STORY;
    const PaymentStruct* product = getCore()->getPaymentManager()->getProduct(
        isStory ? PaymentStruct::PRODUCT_TYPE_STORYPASS : PaymentStruct::PRODUCT_TYPE_EVENTPASS, _pass->getPassId());
    const char* shop = isStory ? "game_pass" : _passType == PassType::TOWER ? "tower_pass" : "event_pass";
    if (product) DWHEvents::sendShopOpened(shop, formatNumber(product->def_id));
}

void EventpassScreenController::OnDestroy() {
    if (_pass)
        getPassManager(_passType).onPassPremiumBought.remove(
            bind(this, &EventpassScreenController::PremiumBought_handler));
    PassManager::onPurchaseChanged.remove(bind(this, &EventpassScreenController::InvalidateBuyButton));
    MurroBehaviour::OnDestroy();
}

// The cards

void EventpassScreenController::createRewards() {
    std::vector<int> sizes;
    int cardWidth = 0, total = 0, region = _pass->getStartedRegion(), chest = -1;
    const std::vector<PassMilestoneDef>& levels = _pass->getMilestones();
    for (int i = 0; i < int(levels.size()); ++i) {
        if (levels[size_t(i)].recurrent) {
            chest = i;
            continue;
        }
        const std::vector<PassMilestoneRewardDef>& rewards = levels[size_t(i)].rewards;
        std::vector<int> free, premium;
        for (int index = 0; index < int(rewards.size()); ++index)
            if (rewards[size_t(index)].isForRegion(region))
                (rewards[size_t(index)].premium ? premium : free).push_back(index);
        if (_passType != PassType::EVENT && free.size() + premium.size() != 2) {
            MurroError::warning("EventpassScreenController", "missing rewards for region: " + std::to_string(region));
            continue;
        }
        if (!cardWidth) { // the first card tells the size of all
            auto data = make<EventPassRewardData>();
            auto* card = static_cast<EventPassRewardCard*>(CreateElement(*data));
            cardWidth = roundHalfUp(card->getRectTransform()->getSizeDeltaX());
            Scroll->RemoveItem(card->GetGUIElement());
            card->getUiObject()->SetActive(false);
            _itemsPool->addToPool("", Ref<Object>(static_cast<Object*>(card)), false);
        }
        total += levels[size_t(i)].progress_requirement;
        size_t cards = std::max({size_t(1), free.size(), premium.size()});
        for (size_t card = 0; card < cards; ++card) {
            auto data = make<EventPassRewardData>();
            data->OrderIndex = i;
            if (card < free.size()) data->FreeIndex = free[card];
            if (card < premium.size()) data->PremiumIndex = premium[card];
            data->BeginsLevel = card == 0;
            data->EndsLevel = card + 1 == cards;
            data->Progress = total;
            data->Reached = _pass->milestoneReached(i);
            _rewards.push_back(data);
            sizes.push_back(cardWidth);
        }
    }
    if (!_rewards.empty()) _rewards.back()->Last = true;
    if (chest >= 0) {
        auto data = make<EventPassRewardData>();
        data->OrderIndex = chest;
        data->Recurrent = true;
        data->Element = CreateElement(*data); // until it is in view: a new one takes its place
        _recurrentItem->getUiObject()->SetActive(false);
        _rewards.push_back(data);
        sizes.push_back(roundHalfUp(_recurrentItem->getRectTransform()->getSizeDeltaX()));
    }
    Scroll->InvalidateCallback()->add(bind(this, &EventpassScreenController::InvalidateItems));
    Scroll->SetItemSizes(sizes);
}

/// The first reward that waits; if none does, the level that he works on.
int EventpassScreenController::getFirstIndex() const {
    int region = _pass->getStartedRegion(), current = 0;
    for (int i = 0; i < int(_rewards.size()); ++i) {
        if (!_rewards[size_t(i)]->Reached) continue;
        current = i;
        for (const PassMilestoneRewardDef& reward :
             _pass->getMilestones()[size_t(_rewards[size_t(i)]->OrderIndex)].rewards)
            if (reward.isForRegion(region) && !reward.claimed && (!reward.premium || _pass->isPremium())) return i;
    }
    return _pass->isMaxLevelReached() ? int(_rewards.size()) - 1 : current;
}

void EventpassScreenController::InvalidateItems(int dataIndex, bool hide, int anchor) {
    ScrollPoolHelper::InvalidateItems(_rewards, dataIndex, *Scroll, *_itemsPool, *this, hide, anchor);
}

Component* EventpassScreenController::CreateElement(ScrollData& data) {
    if (static_cast<EventPassRewardData&>(data).Recurrent) {
        _recurrentItem =
            PassReccurentRewardPrefab->InstantiatePrefab(Scroll->content)->GetComponent<EventPassReccurentRewardCard>();
        _recurrentItem->SetReccurentData(*_pass, *this);
        return _recurrentItem;
    }
    return PassRewardCardPrefab->InstantiatePrefab(Scroll->content)->GetComponent<EventPassRewardCard>();
}

void EventpassScreenController::InvalidateElement(ScrollData& data, Component* element) {
    if (auto* card = dynamic_cast<EventPassRewardCard*>(element))
        card->SetData(static_cast<EventPassRewardData&>(data), *_pass, *this);
    LoadAssets();
}

void EventpassScreenController::OnReturnToPool(Component* element) {
    if (auto* card = dynamic_cast<EventPassRewardCard*>(element)) card->OnReturnToPool();
}

void EventpassScreenController::LoadAssets() {
    if (BaseAssetsWrapper* wrapper = getAssetsWrapper()) wrapper->loadAssets();
}

// Taking rewards

const VideoAdsDef* EventpassScreenController::getVideo(const PassMilestoneRewardDef& reward) const {
    const VideoAdsDef* video =
        getCore()->getLoadersManager()->getVideoRewardsLoader()->getVideoAdDefByType(getPassVideoPlacement(*_pass));
    return !reward.premium && video && video->isAllowedReward(reward.getRewardAsItem()) ? video : nullptr;
}

void EventpassScreenController::claim(int levelIndex, EventPassReward& cell) {
    PassMilestoneRewardDef& reward = _pass->getMilestones()[size_t(levelIndex)].rewards[size_t(cell.getRewardIndex())];
    if (_claiming || reward.claimed || !_pass->milestoneReached(levelIndex)) return;
    if (reward.premium && !_pass->isPremium()) return OnBuyClicked();
    claimOthers(levelIndex, reward);
    const VideoAdsDef* video = getVideo(reward);
    VideoRewardsManager* videos = VideoRewardsManager::of(getCore());
    if (video && !_pass->isPremium() && videos && videos->canShowVideo(getPassVideoPlacement(*_pass)))
        return offerVideo(levelIndex, cell);

    bool isDoubled = video && _pass->isPremium(); // who has bought the pass needs no film
    credit(levelIndex, cell.getRewardIndex(), isDoubled ? video : nullptr);
    getPassManager(_passType).claimReward(*_pass, levelIndex, reward);
    getCore()->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    if (!isDoubled) return showClaimed(reward.getRewardAsItem(), &cell);
    cell.DoubleAnimation(reward.getFinalAmount());
    GTween::delay(DOUBLING, bind(this, [this, item = reward.getRewardAsItem(),
                                        shown = WeakRef<EventPassReward>(&cell)] { showClaimed(item, shown); }));
}

/// The server keeps which levels are claimed, and on which track: all rewards there come with the first.
void EventpassScreenController::claimOthers(int levelIndex, const PassMilestoneRewardDef& claimed) {
    std::vector<ItemDef> others;
    const std::vector<PassMilestoneRewardDef>& rewards = _pass->getMilestones()[size_t(levelIndex)].rewards;
    for (size_t i = 0; i < rewards.size(); ++i) {
        const PassMilestoneRewardDef& reward = rewards[i];
        bool isOnTrack = reward.premium == claimed.premium && reward.isForRegion(_pass->getStartedRegion());
        if (&reward == &claimed || !isOnTrack || reward.claimed) continue;
        credit(levelIndex, int(i), _pass->isPremium() ? getVideo(reward) : nullptr);
        others.push_back(reward.getRewardAsItem());
    }
    RewardDrop::showAll(*getCore(), others);
}

/// The server hears of the claim first, so that it can pay for the film. The player gets the reward with the popup's end.
void EventpassScreenController::offerVideo(int levelIndex, EventPassReward& cell) {
    int index = cell.getRewardIndex();
    PassMilestoneRewardDef& reward = _pass->getMilestones()[size_t(levelIndex)].rewards[size_t(index)];
    getPassManager(_passType).claimReward(*_pass, levelIndex, reward, getPassVideoPlacement(*_pass));
    reward.claimed = _claiming = true;
    auto credit = [core = getCore()](const std::vector<ItemDef>& rewards) {
        core->getInventoryManager()->collectReward("EventpassScreenController.claimReward", rewards);
    };
    Ref<Debt> debt = getCore()->getOwedRewards()->owe({reward.getRewardAsItem()}, bind(getCore(), credit));
    auto multiplied =
        bind(_pass, [pass = _pass.get(), levelIndex, index, shown = WeakRef<ScrollView>(Scroll)](int amount) {
            pass->setFinalAmount(levelIndex, index, amount);
            if (shown) shown->IvalidateScrollItems();
        });
    auto closed = bind(this, [this, levelIndex, index, shown = WeakRef<EventPassReward>(&cell)] {
        _claiming = false;
        showClaimed(_pass->getMilestones()[size_t(levelIndex)].rewards[size_t(index)].getRewardAsItem(), shown);
    });
    getCore()->getPopupManager()->showDialogByPopupId(
        Popups::ClaimPassRewardPopup, Dynamic::object({{"Debt", Dynamic(debt.get())},
                                                       {"Name", reward.getName(*getCore()->getLoadersManager())},
                                                       {"Placement", getPassVideoPlacement(*_pass)},
                                                       {"Track", Dynamic(this)},
                                                       {"Multiplied", multiplied},
                                                       {"Callback", closed}}));
}

void EventpassScreenController::credit(int levelIndex, int rewardIndex, const VideoAdsDef* film) {
    PassMilestoneRewardDef& reward = _pass->getMilestones()[size_t(levelIndex)].rewards[size_t(rewardIndex)];
    reward.claimed = 1;
    if (film) _pass->setFinalAmount(levelIndex, rewardIndex, film->multiply(reward.getRewardAsItem()).amount);
    getCore()->getInventoryManager()->addReward("EventpassScreenController.claimReward", reward.type, reward.object_id,
                                                reward.getFinalAmount());
}

void EventpassScreenController::showClaimed(const ItemDef& item, EventPassReward* cell) {
    if (cell)
        make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(), item)
            ->showAtElementPosition(cell->GetGUIElement());
    Scroll->IvalidateScrollItems();
    onClaimed();
}

void EventpassScreenController::OnPassClaimRecurrentClicked() {
    if (!_pass->isMaxLevelReached() || !_pass->isPremium() || _pass->getNumberOfUnclaimedChests() < 1)
        return getCore()->getPopupManager()->showDialogByPopupId(
            Popups::StoryPassChestPopup,
            Dynamic::object({{"PassId", _pass->getPassId()}, {"PassType", int(_passType)}}));
    const PassMilestoneRewardDef& chest = _pass->getRecurrentLevel()->rewards[0];
    if (chest.type != ItemType::RANDOM_REWARD)
        return MurroError::warning("OnEventPassClaimRecurrentClicked", "random reward required!");
    int seed = getPassManager(_passType).getChestSeed(*_pass);
    auto drawn = getCore()->getLoadersManager()->getRandomRewardLoader()->getRandomRewardFromPool(
        chest.object_id, _pass->getStartedRegion(), seed, getCore()->getInventoryManager()->getLevel());
    if (!drawn) return;
    bool isIntroduced = drawn->type == ItemType::MURRO_SKIN; // its own popup comes once the chest has gone
    getCore()->getPopupManager()->showDialog<ClaimChestPopup>(
        Dynamic::object(
            {{"rewards", Dynamic::ofRecord(std::vector<ItemDef>{*drawn})}, {"chest", ClaimChestPopup::PASS_CHEST}}),
        {.alwaysOnTop = !isIntroduced});
    _pass->claimRecurrentReward(*drawn, seed);
    _recurrentItem->InvalidateReccurentReward();
    onClaimed();
}

// The premium track

void EventpassScreenController::OnBuyClicked() {
    if (!_pass || _pass->isPremium() || _hideBuyButton ||
        PassManager::isProcessingPurchase(_passType, _pass->getPassId()))
        return;
    getCore()->getPopupManager()->showDialogByPopupId(
        Popups::StoryPassPopup, Dynamic::object({{"PassId", _pass->getPassId()}, {"PassType", int(_passType)}}));
}

void EventpassScreenController::HideBuyButton() {
    _hideBuyButton = true;
    if (_pass) InvalidateBuyButton();
}

void EventpassScreenController::InvalidateBuyButton() {
    bool isPremium = _pass->isPremium(),
         isProcessing = PassManager::isProcessingPurchase(_passType, _pass->getPassId());
    BuyButton->getUiObject()->SetActive(!isPremium && !_hideBuyButton);
    BuyButton->setEnabled(!isProcessing);
    BuyButton->Text->setText(L::trans(isProcessing ? "GUI3181" : "GUI3656"));
    PremiumText->setText(L::trans(isPremium ? "GUI3184" : "GUI3780"));
    OfferText->getUiObject()->SetActive(!isPremium && !_hideBuyButton);
    BoughtText->getUiObject()->SetActive(isPremium);
    std::vector<PassBoon> boons; // none of a pass that can't be had any more
    if (isPremium || !_hideBuyButton) boons = getPassBoons(*_pass, *getCore()->getLoadersManager());
    for (size_t i = 0; i < BoonTexts.size(); ++i) { // a name, then what is said of it
        const PassBoon* boon = i / 2 < boons.size() ? &boons[i / 2] : nullptr;
        BoonTexts[i]->getUiObject()->SetActive(boon);
        if (boon) BoonTexts[i]->setText(i % 2 ? boon->detail : boon->name);
    }
}

void EventpassScreenController::PremiumBought_handler(int passId) {
    if (passId != _pass->getPassId()) return;
    InvalidateBuyButton();
    Scroll->IvalidateScrollItems();
    if (_recurrentItem) _recurrentItem->InvalidateReccurentReward();
}
