#include "game/seasons/passes/PassRewardCards.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "game/backend/loaders/IObjectLoader.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/screens/rewards/RewardAmount.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/passes/EventpassScreenController.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>
#include <cstdlib>

using L = LocalizationManager;

static const Register<EventPassReward, UIBehaviour> reward("EventPassReward", [](auto& c) {
    using T = EventPassReward;
    c.template members<&T::RewardImage, &T::EnergyImage, &T::RegionBadgeImage, &T::BasicBg, &T::Amount2Text,
                       &T::CountText, &T::Amount1Text, &T::Shine, &T::HighlightedBg, &T::LockImage, &T::ClaimedImage,
                       &T::OnClick>();
});
static const Register<EventPassRewardCard, UIBehaviour> card("EventPassRewardCard", [](auto& c) {
    using T = EventPassRewardCard;
    c.template members<&T::FillPanel, &T::ReachedMark, &T::BgImage, &T::ProgressText, &T::FreeReward,
                       &T::PremiumReward>();
});
static const Register<EventPassReccurentRewardCard, UIBehaviour> chest("EventPassReccurentRewardCard", [](auto& c) {
    using T = EventPassReccurentRewardCard;
    c.template members<&T::TitleText, &T::DescText, &T::ProgressValueText, &T::CountText, &T::ProgressBar,
                       &T::ProgressFill, &T::LockImage, &T::OrangeBg, &T::InfoIcon, &T::ChestImage,
                       &T::OnRecurrentClicked>();
});

namespace {

constexpr int MIN_FILL = 24; // a narrower bar would be all rim

template<class T> void activate(const WeakRef<T>& part, bool value) {
    if (part) part->getUiObject()->SetActive(value);
}

} // namespace

// A reward

void EventPassReward::set(const PassMilestoneRewardDef& reward, int rewardIndex, bool readyToClaim, bool hasPremium,
                          MurroBehaviour& parent) {
    LoadersManager& loaders = *getCore()->getLoadersManager();
    _rewardIndex = rewardIndex;
    _amount = reward.amount;
    if (_counting) std::exchange(_counting, nullptr)->dispose();
    _parentBehaviour = &parent;
    activate(LockImage, reward.premium && !hasPremium);
    activate(ClaimedImage, reward.claimed > 0);
    activate(HighlightedBg, readyToClaim && !reward.claimed);
    bool isCapacity = reward.type == ItemType::ENERGY_CAPACITY_INCREASE,
         isNamed = isCapacity || reward.type == ItemType::ENERGY_REGEN_INCREASE;
    activate(Shine, reward.highlighted && !reward.claimed);
    if (BasicBg) BasicBg->setColor(isCapacity ? 0xa9b8ff : isNamed ? 0xffc8ee : reward.premium ? 0xd8c8ff : 0xffffff);
    RewardImage->setA(reward.claimed > 0 ? 0.45 : 1);
    parent.LoadSpriteToImage(RewardImage, loaders.getObjectMobileAssetSmall(reward.object_id, reward.type),
                             RewardIcon::getIconFolder(reward.type), {}, false);

    bool ofRegion = reward.region_id > 0 && (reward.type == ItemType::BUILDING || reward.type == ItemType::USABLE);
    activate(RegionBadgeImage, ofRegion);
    if (ofRegion && RegionBadgeImage) RegionBadgeImage->setSprite("region_badge_" + std::to_string(reward.region_id));
    IObjectLoader* table = reward.type == ItemType::USABLE ? loaders.getObjectLoader(reward.type) : nullptr;
    activate(EnergyImage, table && table->getAction(reward.object_id) == "add_stamina");
    std::string amount = reward.type == ItemType::MURRO_SKIN
                             ? ""
                             : loaders.getObjectStringAmount(reward.object_id, reward.type, reward.getFinalAmount());
    activate(Amount1Text, isNamed);
    RewardImage->getRectTransform()->setAnchoredPositionY(isNamed ? 52 : 28);
    if (isNamed) { // a number alone wouldn't tell what grows
        Amount1Text->setText(amount);
        if (CountText) CountText->setText("");
        return Amount2Text->setText(L::trans(loaders.getObjectNameLoc(reward.object_id, reward.type)));
    }
    std::string worth = loaders.getObjectValue(reward.object_id, reward.type);
    std::erase_if(worth, [](char letter) { return letter < '0' || letter > '9'; });
    _worth = reward.type == ItemType::BUILDING ? std::atoi(worth.c_str()) : reward.amount;
    size_t count = amount.find('x') + 1;
    if (CountText) CountText->setText(amount.substr(0, count));
    Amount2Text->setText(count && CountText ? amount.substr(std::min(count + 1, amount.size())) : amount);
}

void EventPassReward::OnReturnToPool() {
    if (_parentBehaviour) _parentBehaviour->StopLoadSpriteToImage(RewardImage);
}

/// What has a number of pieces before its value counts those; a single building the energy that it gives.
void EventPassReward::DoubleAnimation(int amount) {
    bool hasCount = CountText && !CountText->getText().empty();
    WeakRef<Text> text = hasCount ? CountText : Amount2Text;
    _counting = make<RewardAmount>(hasCount ? _amount : _worth);
    _counting->coefficient = double(amount) / std::max(_amount, 1);
    if (hasCount) _counting->postfix = "x";
    _counting->onStep.add(bind(this, [this, text] { text->setText(_counting->getText()); }));
    _counting->multiply();
}

// A level

void EventPassRewardCard::SetData(const EventPassRewardData& data, PassInstance& pass,
                                  EventpassScreenController& track) {
    initProgressBar(data, pass);
    const std::vector<PassMilestoneRewardDef>& rewards = pass.getMilestones()[size_t(data.OrderIndex)].rewards;
    auto fill = [&](const WeakRef<EventPassReward>& cell, int index, bool isOpen) {
        activate(cell, index >= 0);
        if (index < 0) return;
        cell->set(rewards[size_t(index)], index, data.Reached && isOpen, pass.isPremium(), track);
        cell->onClicked = bind(&track, [&track, &cell = *cell, level = data.OrderIndex] { track.claim(level, cell); });
    };
    fill(FreeReward, data.FreeIndex, true);
    fill(PremiumReward, data.PremiumIndex, pass.isPremium());
}

void EventPassRewardCard::OnReturnToPool() {
    for (EventPassReward* cell : {FreeReward.get(), PremiumReward.get()}) cell->OnReturnToPool();
}

/// One bar goes through all cards. A level's mark stands in the middle of its card, so the way to it begins on the card before.
/// Between several cards of a level there is no way to go.
void EventPassRewardCard::initProgressBar(const EventPassRewardData& data, const PassInstance& pass) {
    int max = pass.getCurrentLevelMaxXp();
    double reached =
        pass.getAchievedLevel() +
        (pass.isMaxLevelReached() || max <= 0 ? 0 : std::clamp(double(pass.getCurrentLevelXp()) / max, 0.0, 1.0));
    double onCard =
        data.OrderIndex == 0 && reached <= 1 ? reached / 2 : std::clamp(reached - data.OrderIndex - 0.5, 0.0, 1.0);
    if (data.Reached && (!data.EndsLevel || (data.Last && pass.isMaxLevelReached()))) onCard = 1;
    if (!data.Reached && !data.BeginsLevel) onCard = 0;
    activate(FillPanel, onCard > 0);
    FillPanel->setSizeDeltaX(roundHalfUp(onCard * BgImage->getRectTransform()->getSizeDeltaX()));
    activate(ReachedMark, data.Reached);
    ProgressText->setText(GameHelper::formatNumber(data.Progress));
}

// The chest

void EventPassReccurentRewardCard::SetReccurentData(PassInstance& pass, EventpassScreenController& track) {
    _pass = &pass;
    _track = &track;
    TitleText->setText(L::trans("GUI3794"));
    DescText->setText(L::trans("GUI3795", {GameHelper::formatNumber(pass.getRecurrentLevel()->progress_requirement)}));
    InvalidateReccurentReward();
}

void EventPassReccurentRewardCard::InvalidateReccurentReward() {
    if (!_pass) return;
    bool filling = _pass->isMaxLevelReached();
    int waiting = _pass->isPremium() ? _pass->getNumberOfUnclaimedChests() : 0;
    activate(LockImage, !_pass->isPremium());
    activate(OrangeBg, waiting > 0);
    activate(InfoIcon, waiting < 1);
    activate(CountText, filling && _pass->getNumberOfUnclaimedChests() > 0);
    CountText->setText(GameHelper::formatNumber(_pass->getNumberOfUnclaimedChests()) + "x");
    activate(ProgressBar, filling);
    activate(ProgressValueText, filling || _pass->isPremium());
    if (!filling)
        ProgressValueText->setText(
            LanguageFormat::counted("GUI3484", _pass->getProgressRequired() - _pass->getCurrentProgress()));
    auto [inChest, needed] = _pass->getWayToReward();
    if (!filling || needed < 1) return;
    activate(ProgressFill, inChest > 0);
    ProgressFill->setSizeDeltaX(std::max(MIN_FILL, int(ProgressBar->getSizeDeltaX() * inChest / needed)));
    ProgressValueText->setText(GameHelper::formatNumber(inChest) + " / " + GameHelper::formatNumber(needed));
}

void EventPassReccurentRewardCard::OnRecurrentClicked() {
    if (_track) _track->OnPassClaimRecurrentClicked();
}
