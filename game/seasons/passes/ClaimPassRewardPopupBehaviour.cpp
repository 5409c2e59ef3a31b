#include "game/seasons/passes/ClaimPassRewardPopupBehaviour.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/RewardFilm.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/templates/Turning.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/Text.h"

using L = LocalizationManager;

static const Register<ClaimPassRewardPopupBehaviour, UIBehaviour>
    registered("ClaimPassRewardPopupBehaviour", [](auto& c) {
        using T = ClaimPassRewardPopupBehaviour;
        c.template members<&T::ClaimButton, &T::VideoButton, &T::TitleText, &T::Reward, &T::SandGlass,
                           &T::OnVideoButtonClicked, &T::OnClaimButtonClicked>();
    });

void ClaimPassRewardPopupBehaviour::Show() {
    Object* track = _openProperties["Track"].to<Object>();
    if (track && !track->isDisposed()) HostPopupBehaviour::Show();
    else _popupHolder->hideDialog();
}

void ClaimPassRewardPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    LoadersManager& loaders = *getCore()->getLoadersManager();
    _debt = _openProperties["Debt"].to<Debt>();
    ItemDef reward = _debt->getRewards().front();
    TitleText->setText(_openProperties["Name"].toText());
    ClaimButton->Text->setText(L::trans("GUI2287"));
    _videoRewardDef = loaders.getVideoRewardsLoader()->getVideoAdDefByType(getPlacement());
    if (reward.type == ItemType::USABLE)
        Reward->SetAmountPostfix("x " + loaders.getObjectValue(reward.object_id, reward.type));
    if (_videoRewardDef) Reward->SetDoubleRewardCoefficient(_videoRewardDef->coefficient);
    Reward->SetReward(reward, loaders, *this);
    EvaluateState();
    _assetsWrapper->loadAssets();
}

void ClaimPassRewardPopupBehaviour::EvaluateState() {
    bool isRunning = RewardFilm::isRunning(getPlacement());
    VideoButton->getUiObject()->SetActive(_isVideoAvailable && !isRunning);
    if (_videoRewardDef) VideoButton->Text->setText(L::trans(_videoRewardDef->coefficientLoc));
    ClaimButton->getUiObject()->SetActive(!isRunning);
    Reward->getUiObject()->SetActive(!isRunning);
    SandGlass->getUiObject()->SetActive(isRunning);
}

void ClaimPassRewardPopupBehaviour::Update(double deltaMilliseconds) {
    constexpr double TURN = 800;
    HostPopupBehaviour::Update(deltaMilliseconds);
    if (RewardFilm::isRunning(getPlacement())) turn(*SandGlass, deltaMilliseconds, TURN);
}

// The film

void ClaimPassRewardPopupBehaviour::OnVideoButtonClicked() {
    VideoRewardsManager* videos = VideoRewardsManager::of(getCore());
    if (!videos || !_debt) return;
    std::optional<VideoRewardGeneratedId> id = videos->getLastGeneratedVideoRewardID(getPlacement());
    _isVideoAvailable = id && _videoRewardDef && RewardFilm::canWatch(*getCore(), getPlacement());
    if (_isVideoAvailable) {
        ItemDef reward = _videoRewardDef->multiply(_debt->getRewards().front());
        auto pay = bind([reward, id, debt = _debt, multiplied = _openProperties["Multiplied"]](Core& core) {
            RewardFilm::raise(core, *debt, {reward});
            core.getDataManager()->processVideoReward(*id);
            multiplied(reward.amount);
        });
        using Popup = ClaimPassRewardPopupBehaviour;
        RewardFilm::watch(
            *getCore(),
            {getPlacement(), {}, id, pay, bind(this, &Popup::VideoSeen), bind(this, &Popup::EvaluateState)});
    } else {
        MurroError::warning("ClaimPassRewardPopupBehaviour.OnVideoButtonClicked_handler", "canShowVideo == false");
    }
    EvaluateState();
}

void ClaimPassRewardPopupBehaviour::VideoSeen() {
    _isVideoAvailable = false;
    Reward->DoubleReward();
    EvaluateState();
}

// Claiming

void ClaimPassRewardPopupBehaviour::OnClaimButtonClicked() {
    if (RewardFilm::isRunning(getPlacement())) return;
    getCore()->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    OnClose();
}

/// It may be closed from outside before anybody has seen it.
void ClaimPassRewardPopupBehaviour::Hide() {
    HostPopupBehaviour::Hide();
    Dynamic open = std::exchange(_openProperties, {});
    _debt = nullptr;
    if (Debt* debt = open["Debt"].to<Debt>()) {
        debt->pay();
        open["Callback"]();
    }
}
