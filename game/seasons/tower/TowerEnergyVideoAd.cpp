#include "game/seasons/tower/TowerEnergyVideoAd.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/money/ads/EnergyFilm.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/popups/ClaimChestPopup.h"
#include "game/screens/templates/Turning.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/tower/TowerEventManager.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

static const Register<TowerEnergyVideoAd, UIBehaviour> registered("TowerEnergyVideoAd", [](auto& c) {
    using T = TowerEnergyVideoAd;
    c.template members<&T::VideoButton, &T::VideoAmountText, &T::VideoCooldownText, &T::VideoLimitText, &T::VideoIcon,
                       &T::SandGlass, &T::OnVideoAdClicked>();
});

static constexpr const char* VIDEO_PLACEMENT = VideoRewardsConstants::PLACEMENT_NO_TOWER_ENERGY;

void TowerEnergyVideoAd::Start() {
    MurroBehaviour::Start();
    _film = make<EnergyFilm>(getCore(), VIDEO_PLACEMENT);
    EvaluateState();
}

int TowerEnergyVideoAd::GetRemainingSeconds() const {
    VideoRewardsManager* videos = VideoRewardsManager::of(getCore());
    if (!videos) return 0;
    if (videos->isLimitReachedForPlacement(VIDEO_PLACEMENT))
        return videos->getRemainingTimeToDailyReset(VIDEO_PLACEMENT);
    return videos->isVideoPossibleForPlacement(VIDEO_PLACEMENT) ? videos->getRemainingCooldownSeconds(VIDEO_PLACEMENT)
                                                                : 0;
}

TowerEnergyVideoAd::State TowerEnergyVideoAd::getState() const {
    if (_film->isRunning()) return IN_PROGRESS;
    return GetRemainingSeconds() > 0 ? COOLDOWN : _film->canWatch() ? AD_READY : NOT_AVAILABLE;
}

void TowerEnergyVideoAd::EvaluateState() {
    State state = getState();
    VideoRewardsManager* videos = VideoRewardsManager::of(getCore());
    const VideoAdsDef* offer =
        getCore()->getLoadersManager()->getVideoRewardsLoader()->getRunningVideoAdDefByType(VIDEO_PLACEMENT);
    int limit = offer ? offer->dailyLimit : 0;
    VideoButton->getUiObject()->SetActive(state != NOT_AVAILABLE && !TowerEventManager::current().isFinished());
    for (Component* part : {static_cast<Component*>(VideoAmountText.get()), static_cast<Component*>(VideoIcon.get())})
        setShown(part, state == AD_READY);
    setShown(VideoLimitText, state == AD_READY && limit > 0);
    setShown(VideoCooldownText, state == COOLDOWN);
    setShown(SandGlass, state == IN_PROGRESS);
    std::vector<int> amounts = _film->getAmounts();
    VideoAmountText->setText(amounts.empty() ? "???" : "+" + GameHelper::formatNumber(amounts.front()));
    VideoCooldownText->setText(LocalizationManager::formatTime(GetRemainingSeconds()));
    if (videos)
        VideoLimitText->setText(std::to_string(videos->getCurrentVideoLimitForPlacement(VIDEO_PLACEMENT)) + "/" +
                                std::to_string(limit));
}

void TowerEnergyVideoAd::Update(double deltaMilliseconds) {
    constexpr double TURN = 800, TWICE_A_SECOND = 500;
    MurroBehaviour::Update(deltaMilliseconds);
    if (!_film) return;
    if (_film->isRunning()) turn(*SandGlass, deltaMilliseconds, TURN);
    _delta += deltaMilliseconds;
    if (_delta < TWICE_A_SECOND) return;
    _delta = 0;
    EvaluateState();
}

void TowerEnergyVideoAd::OnVideoAdClicked() {
    if (getState() != AD_READY) return;
    _film->watch(Dynamic::object({{"tower_id", TowerEventManager::current().getTowerId()}}),
                 bind(this,
                      [this](const ItemDef& reward) {
                          getCore()->getPopupManager()->showDialog<ClaimChestPopup>(
                              Dynamic::object({{"rewards", Dynamic::ofRecord(std::vector{reward})}}),
                              {.alwaysOnTop = true});
                      }),
                 bind(this, &TowerEnergyVideoAd::EvaluateState));
    EvaluateState();
}
