#include "game/seasons/passes/PassPopups.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/GamePassLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RandomRewardLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/money/payments/PaymentManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/rewards/RewardsListBehaviour.h"
#include "game/screens/templates/Turning.h"
#include "game/seasons/passes/EventPassManager.h"
#include "game/seasons/passes/EventpassScreenController.h"
#include "game/seasons/passes/PassBoons.h"
#include "game/seasons/passes/StoryPassManager.h"
#include "game/story/events/InfoPagesBehaviour.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Text.h"
#include <algorithm>
#include <cmath>

using L = LocalizationManager;

static const Register<StoryPassPopupBehaviour, UIBehaviour> purchase("StoryPassPopupBehaviour", [](auto& c) {
    using T = StoryPassPopupBehaviour;
    c.template members<&T::HeaderImage, &T::ShineImage, &T::TitleText, &T::DescText, &T::BuyButton, &T::Rewards,
                       &T::RewardGroups, &T::ToolTip, &T::ToolTipButton, &T::OnBuyClicked,
                       &HostPopupBehaviour::OnCloseButtonClick, &T::ShowInterstitialsTooltip,
                       &T::HideInterstitialsTooltip>();
});
static const Register<StoryPassChestPopupBehaviour, UIBehaviour> chest("StoryPassChestPopupBehaviour", [](auto& c) {
    using T = StoryPassChestPopupBehaviour;
    c.template members<&T::TitleText, &T::Scroll, &T::RewardsList, &T::ToggleImage, &T::OnToggleButtonClick,
                       &HostPopupBehaviour::OnCloseButtonClick>();
});
static const Register<StoryPassEndedPopupBehaviour, UIBehaviour> ended("StoryPassEndedPopupBehaviour", [](auto& c) {
    using T = StoryPassEndedPopupBehaviour;
    c.template members<&T::ProgressBar, &T::FillImage, &T::NotifImage, &T::NotifText, &T::OnViewClicked,
                       &HostPopupBehaviour::OnCloseButtonClick>();
});
static const Register<PassActivatedPopupBehaviour, UIBehaviour> activated("PassActivatedPopupBehaviour", [](auto& c) {
    c.template members<&PassActivatedPopupBehaviour::TitleText, &PassActivatedPopupBehaviour::DescText,
                       &HostPopupBehaviour::OnCloseButtonClick>();
});

static const Register<StoryPassInfoPopupBehaviour, UIBehaviour> infos("StoryPassInfoPopupBehaviour", [](auto& c) {
    c.template members<&StoryPassInfoPopupBehaviour::PagesHolder, &StoryPassInfoPopupBehaviour::InfoPages,
                       &HostPopupBehaviour::OnCloseButtonClick>();
});

PassManager& PassPopupBehaviour::getPassManager() const {
    return EventpassScreenController::getPassManager(getPassType());
}

// The offer

void StoryPassPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    TitleText->setText(L::trans("GUI3780"));
    if (getPassType() == PassType::TOWER) LoadSpriteToImage(HeaderImage, "murro_tower", "graphics/gui/tower/");
    else HeaderImage->setSprite(getPassType() == PassType::STORY ? "storypass_header" : "eventpass_header");
    setShown(ToolTipButton, VideoRewardsManager::seesInterstitials(getCore()));
    HideInterstitialsTooltip();
    showPrice();
    PassManager::onPurchaseChanged.add(
        bind(this, &StoryPassPopupBehaviour::showPrice)); // also when the store's list has come
    PassInstance* pass = getPass();
    if (!pass) return;
    std::string brings;
    for (const PassBoon& boon : getPassBoons(*pass, *getCore()->getLoadersManager()))
        brings += (brings.empty() ? "" : " · ") + boon.name;
    DescText->setText(brings);
    getPassManager().onPassPremiumBought.add(bind(this, [this, id = pass->getPassId()](int bought) {
        if (bought == id) OnCloseButtonClick(); // there is nothing to offer any more
    }));
    std::vector<ItemDef> best, kinds;
    for (const PassMilestoneDef& level : pass->getMilestones()) {
        if (level.recurrent) continue;
        for (const PassMilestoneRewardDef& reward : level.rewards) {
            if (!reward.isForRegion(pass->getStartedRegion())) continue;
            if (reward.popupRow == 1) best.push_back(reward.getRewardAsItem());
            if (reward.popupRow == 2 && std::ranges::find(kinds, reward.type, &ItemDef::type) == kinds.end())
                kinds.push_back(reward.getRewardAsItem());
        }
    }
    Rewards->ShowRewards(best, *this, *getCore()->getLoadersManager());
    RewardGroups->ShowRewards(kinds, *this, *getCore()->getLoadersManager());
    RewardGroups->ShowNames(kinds, *getCore()->getLoadersManager()); // it stands for its kind
    _assetsWrapper->loadAssets();
}

void StoryPassPopupBehaviour::showPrice() {
    BuyButton->Text->setText(PassManager::getPassCost(getPassType(), _openProperties["PassId"].toInt()));
}

void StoryPassPopupBehaviour::Update(double deltaMilliseconds) {
    constexpr double TURN = 6000;
    HostPopupBehaviour::Update(deltaMilliseconds);
    turn(*ShineImage, deltaMilliseconds, TURN);
    if (!getPassManager().getPassById(_openProperties["PassId"].toInt(), false)) OnCloseButtonClick(); // it is over
}

void StoryPassPopupBehaviour::ShowInterstitialsTooltip() { setShown(ToolTip); }
void StoryPassPopupBehaviour::HideInterstitialsTooltip() { setShown(ToolTip, false); }

void StoryPassPopupBehaviour::OnBuyClicked() {
    PassInstance* pass = getPass();
    bool isHis = pass && (pass->isPremium() || PassManager::isProcessingPurchase(getPassType(), pass->getPassId()));
    if (isHis) return OnCloseButtonClick();
    bool begun = PassManager::buy(getPassType(), _openProperties["PassId"].toInt());
    Core* core = getCore();
    OnCloseButtonClick();
    if (!begun) core->showWarning(core->getPaymentManager()->getFailureText());
}

// The chest

void StoryPassChestPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    TitleText->setText(L::trans("GUI3796"));
    Scroll->SetUiCamera(getCore()->getUiCameraNew());
    PassInstance* pass = getPass();
    const PassMilestoneDef* level = pass ? pass->getRecurrentLevel() : nullptr;
    std::vector<RandomRewardItemDef> items;
    if (level && !level->rewards.empty())
        items = getCore()->getLoadersManager()->getRandomRewardLoader()->getItems(
            level->rewards[0].object_id, pass->getStartedRegion(), getCore()->getInventoryManager()->getLevel());
    int totalChance = 0;
    for (const RandomRewardItemDef& item : items) totalChance += item.chance;
    RewardsList->ShowRewards(items, *this, *getCore()->getLoadersManager(), totalChance);
    ToggleImage->getUiObject()->SetActive(false);
    Scroll->InvalidateLayouts();
    Scroll->SetItemSizes({roundHalfUp(RewardsList->getRectTransform()->getSizeDeltaY())});
    _assetsWrapper->loadAssets();
}

void StoryPassChestPopupBehaviour::OnToggleButtonClick() {
    _showChances = !_showChances;
    ToggleImage->getUiObject()->SetActive(_showChances);
    RewardsList->ShowChances(_showChances);
}

// Its end

void StoryPassEndedPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    StoryPassManager& passes = *getCore()->getGameManagers()->getStoryPassManager();
    passes.OnEndedPopupShown();
    PassInstance* pass = passes.getEndedPass() ? passes.getEndedPass() : passes.getPassById(0);
    _passId = pass ? pass->getPassId() : 0;
    int unclaimed = pass ? pass->getNumberOfUnclaimedRewards() : 0;
    FillImage->setSizeDeltaX(
        std::round(ProgressBar->getSizeDeltaX() * std::clamp(pass ? pass->getRewardProgress() : 0, 0.07, 1.0)));
    NotifImage->getUiObject()->SetActive(unclaimed > 0);
    NotifText->setText(std::to_string(unclaimed));
}

void StoryPassEndedPopupBehaviour::OnViewClicked() {
    Core* core = getCore();
    OnCloseButtonClick();
    core->showScreen(ScreenType::STORYPASS_SCREEN, Dynamic::object({{"PassId", _passId}}));
}

// Bought

void PassActivatedPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    TitleText->setText(L::trans("GUI3184"));
    auto* ofEvent = dynamic_cast<EventPassInstance*>(getPass());
    DescText->setText(L::trans(ofEvent && !ofEvent->getTowerId() ? "GUI3185" : "GUI3766"));
}

// How it works

void StoryPassInfoPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    LoadersManager& tables = *getCore()->getLoadersManager();
    int pass = _openProperties["PassId"].toInt();
    std::vector<EventInfoData> pages;
    std::string folder =
        getPassType() == PassType::STORY ? "graphics/gui/storypass/" : AssetManager::PATH_GRAPHICS_EVENT_PASS;
    for (const InfoScreenItemDef& page :
         (getPassType() == PassType::STORY ? tables.getGamePassLoader()->getInfos(pass)
                                           : tables.getEventPassLoader()->getInfos(pass))
             .items)
        pages.push_back({.DescLoca = page.desc, .Asset = page.asset, .AssetPath = folder});
    InfoPages->InstantiatePrefab(PagesHolder->getTransform())->GetComponent<InfoPagesBehaviour>()->Open(pages);
}
